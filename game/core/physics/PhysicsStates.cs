namespace Blastrix;

/// <summary>Records the body's velocities, so that they are still known after an impact.</summary>
public class SavePhysicStatsState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsStatsDataset> _physicsStatsDataset = new();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new();

    protected override void OnEnter() => RegisterUpdate(UpdateMode.LateUpdate, Save);

    void Save()
    {
        var (stats, physics) = (_physicsStatsDataset.Required, _physicsDataset.Required);
        stats.LatestVelocity = physics.Velocity;
        stats.LatestAngularSpeed = physics.Rigidbody!.AngularVelocity;
    }
}

/// <summary>Freezes a body in mid-air, and restores its velocity afterwards.</summary>
[Toolkit]
public class State_FreezeTimePhysics : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new();
    Vector2 _initialVelocity;
    float _initialAngularVelocity;

    protected override void OnEnter()
    {
        var physics = _physicsDataset.Required;
        _initialVelocity = physics.Rigidbody!.Velocity;
        _initialAngularVelocity = physics.Rigidbody.AngularVelocity;
        physics.IsStatic = true;
    }

    protected override void OnExit()
    {
        var physics = _physicsDataset.Required;
        physics.IsStatic = false;
        physics.Rigidbody.SetVelocity(_initialVelocity);
        physics.Rigidbody.SetAngularVelocity(_initialAngularVelocity);
    }
}

/// <summary>Moves the actor's transform to its body, at once or smoothly.</summary>
[Toolkit]
public class State_FollowPhysicsRigidbody : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new();
    [Authored] UpdateMode _updateMode;
    [Authored] bool _lerp = true;
    [Authored] float _lerpSpeed = 10;
    [Authored] Vector3 _offset;

    Vector3 Target => _physicsDataset.Required.Position + _offset;

    protected override void OnEnter()
    {
        Actor.MovementTransform.Position = Target;
        RegisterUpdate(_updateMode, Follow);
    }

    void Follow()
    {
        var follower = Actor.MovementTransform;
        // Both update modes use the physics step, so that the speed is the same.
        follower.Position = _lerp ? Vector3.Lerp(follower.Position, Target, (Clock.FixedStep * _lerpSpeed).Clamp01()) : Target;
    }
}

/// <summary>Turns the top of a sprite in the body's direction of movement, or upright at rest.</summary>
[Toolkit]
public class LootAtRigidbodyVelocityState : MonoStateComponent
{
    const float TurnSpeed = 10;

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new();
    [Authored] Transform _transform;

    protected override void OnEnter()
    {
        RegisterUpdate(UpdateMode.LateUpdate, Turn);
        FinishIfNot();
    }

    void Turn()
    {
        var direction = HVectorMath.Normalize(_physicsDataset.Required.Rigidbody!.Velocity, out _);
        var angle = MathF.Atan2(-direction.X, direction.Y) * HMath.RadiansToDegrees;
        _transform.Rotation = Quaternion.Lerp(_transform.Rotation, Rotations.AboutZ(angle), (Clock.Delta * TurnSpeed).Clamp01());
    }
}
