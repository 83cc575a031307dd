namespace Blastrix;

/// <summary>Makes a small enemy that stands below the player's unit leap up at it, since it can only crawl along rock.</summary>
public class State_LeapAtPlayer : MonoStateComponent
{
    /// <summary>Faster than this, it is still on its last leap.</summary>
    const float FastestStart = 3;
    const float Overshoot = 0.4f;

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physics = new();
    /// <summary>How far the unit may be to the side, and how high above.</summary>
    [Authored] Vector2 _reach = new(1.6f, 2.6f);
    [Authored] float _leastHeight = 0.7f;
    /// <summary>The shortest and the longest time between two leaps.</summary>
    [Authored] Vector2 _pause = new(0.8f, 1.6f);

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Leap());
        UntilExit(StopAllRoutines);
    }

    IEnumerator Leap()
    {
        while (true)
        {
            yield return Wait.Seconds(Chance.Range(_pause.X, _pause.Y));
            if (BRIXPlayerHelper_Blastrix.BlastrixActor.OrNull() is not { } unit || _physics.Required.Rigidbody is not { } body) continue;
            var way = unit.MovementTransform.Position.XY() - body.Position;
            if (way.Y < _leastHeight || way.Y > _reach.Y || MathF.Abs(way.X) > _reach.X || body.Velocity.Length() > FastestStart) continue;
            var gravity = -Physics.Gravity.Y;
            var up = MathF.Sqrt(2 * gravity * (way.Y + Overshoot));
            body.SetVelocity(new Vector2(way.X * gravity / up, up));
        }
    }
}
