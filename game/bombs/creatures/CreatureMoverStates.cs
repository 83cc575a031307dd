namespace Blastrix;

/// <summary>Base class for states that move a creature's head along a spline and rotate it in the direction of movement.</summary>
public abstract class CreatureMoverState : CreatureState
{
    [Authored] protected float _moveSpeed = 5;
    /// <summary>On the head.</summary>
    [Authored] protected PathFollower _splineController;
    Vector2 _previous;

    protected override void OnExit()
    {
        base.OnExit();
        _splineController.enabled = false;
    }

    protected void MoveHeadToStart() => Head.Position = Actor.MovementTransform.Position;

    /// <summary>Replaces the spline's points, and starts along them.</summary>
    protected void Follow(List<Vector3> points)
    {
        _splineController.Path.SetPositions(points);
        StartMoving();
    }

    protected void StartMoving()
    {
        (_splineController.Speed, _splineController.Share, _splineController.enabled) = (_moveSpeed, 0, true);
        _splineController.Play();
        _previous = Head.Position.XY();
    }

    protected void TurnHead()
    {
        Creature.Face(_previous.DirectionTo(Head.Position.XY()));
        _previous = Head.Position.XY();
    }

    protected IEnumerator KeepTurningHead()
    {
        while (true)
        {
            yield return Wait.Frame;
            TurnHead();
        }
    }
}

/// <summary>Wanders at random, starting along the creature's up axis, and stays below the surface.</summary>
public class RandomMovingCreatureState : CreatureMoverState
{
    [Authored] float _maxTurnDegree = 90;
    [Authored] float _stepLength = 1;

    protected override IEnumerator Live()
    {
        MoveHeadToStart();
        yield return Wait.Frame;
        Head.LocalRotation = Quaternion.Identity;
        // Longer than the way it can crawl during its life, so that it never stops.
        var length = Creature.WormActiveTime * _moveSpeed * MathF.Sqrt(2);
        Follow(CreaturePaths.RandomWalk(Head.Position, Head.Up.XY(), length, _stepLength, _maxTurnDegree));
        yield return KeepTurningHead();
    }
}

/// <summary>Moves in zigzags from target to target, and ends the creature's life at the last one.</summary>
public class TargetedMovingCreatureState : CreatureMoverState
{
    const float ShareAtEnd = 0.99f;

    [Authored] float _stepLength = 1;
    /// <summary>The width of the zigzag on each side.</summary>
    [Authored] float _pathDeviation = 1;

    protected override IEnumerator Live()
    {
        // The pooled head is still at the end of its last path.
        MoveHeadToStart();
        yield return Wait.Frame;
        var path = CreaturePaths.Zigzag(Actor.MovementTransform.Position, Creature.MovementTargets, _stepLength, _pathDeviation);
        yield return Wait.Frame;
        Follow(path);
        do
        {
            yield return Wait.Frame;
            TurnHead();
        } while (_splineController.Share < ShareAtEnd);
        Creature.WormActiveTimer.Percentage = 1;
    }
}

/// <summary>Follows the spline that is authored in the creature's blueprint.</summary>
[Toolkit]
public class State_SplineFollowingCreature : CreatureMoverState
{
    protected override IEnumerator Live()
    {
        MoveHeadToStart();
        yield return Wait.Frame;
        Head.LocalRotation = Quaternion.Identity;
        if (_moveSpeed <= 0) yield break;
        StartMoving();
        yield return KeepTurningHead();
    }
}
