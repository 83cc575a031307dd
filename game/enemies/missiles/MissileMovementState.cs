namespace Blastrix;

/// <summary>Base class for states that steer a missile's body in each physics step.</summary>
public abstract class MissileMovementState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<LaunchedEnemyBaseSpeedDataset> _directionalMissileDataset = new();
    [Authored, Resolved] DSGetter<IRigidbodyDataset> _physicsDataset = new();
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _movementSpeedAttribute = new();

    /// <summary>Multiplies every speed; 1 leaves it unchanged.</summary>
    public float MovementSpeedAttribute => SpeedAttribute.Current;
    public Vector2 Velocity { get => Rigidbody.Velocity.XY(); set => Rigidbody.Velocity = value.XYZ(); }
    public Vector2 Position { get => Rigidbody.Position.XY(); set => Rigidbody.Position = value.XYZ(); }

    protected NumericAttributeDataSet SpeedAttribute => _movementSpeedAttribute.Required;
    protected IRigidbodyDataset Rigidbody => _physicsDataset.Required;
    protected Transform Pose => Actor.MovementTransform;
    protected Vector2 Heading { get => Pose.Up.XY(); set => Pose.Rotation = MissileSteps.Facing(value, Pose.Rotation); }

    protected override void OnEnter()
    {
        base.OnEnter();
        UntilExit(StopAllRoutines);
    }

    /// <summary>Returns the velocity after one step of thrust in a direction.</summary>
    protected Vector2 Thrust(Vector2 direction) =>
        _directionalMissileDataset.Required.GetVelocity(direction, Velocity, MovementSpeedAttribute);
}

/// <summary>Flies straight ahead, and never finishes.</summary>
public class DirectionalMissileMovementState : MissileMovementState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.FixedUpdate, () => Velocity = Thrust(Heading));
    }
}

/// <summary>Flies straight ahead under a speed curve, and stops the missile when the time is up.</summary>
public class IronSpeedOverTimeMovementState : MissileMovementState
{
    [Authored, Resolved] DSGetter<SpeedOverTimeMovementMissileDataset> _speedOverTimeMissileDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _speedOverTimeMissileDataset.Required.Timer.Reset();
        StartRoutine(MovementRoutine());
    }

    protected virtual void OnMovementEnded()
    {
        FinishIfNot();
        Actor.StopIfNot();
    }

    IEnumerator MovementRoutine()
    {
        var profile = _speedOverTimeMissileDataset.Required;
        while (!profile.Timer.IsFinished)
        {
            Velocity = profile.SpeedCurve.Evaluate(profile.Timer.Percentage) * Thrust(Heading);
            profile.Timer.TickFixed();
            yield return Wait.Step;
        }
        OnMovementEnded();
    }
}
