namespace Blastrix;

/// <summary>Makes a small crawling enemy jump at the player's unit when the unit is above it, out of its reach.</summary>
public class State_LeapAtPlayer : MonoStateComponent
{
    /// <summary>Above this speed, it is still in its last jump.</summary>
    const float FastestStart = 3;
    const float Overshoot = 0.4f;

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physics = new();
    /// <summary>The greatest horizontal distance and height of the unit.</summary>
    [Authored] Vector2 _reach = new(1.6f, 2.6f);
    [Authored] float _leastHeight = 0.7f;
    /// <summary>Range of the time between two jumps.</summary>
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
