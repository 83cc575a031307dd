namespace Blastrix;

/// <summary>Remembers how fast the body was, for those who ask after an impact.</summary>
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

/// <summary>Stops a body in mid-air and lets it fly on as before.</summary>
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

/// <summary>Keeps what the actor moves beside its body, at once or gliding after it.</summary>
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
        // The speed counts by physics steps in every mode.
        follower.Position = _lerp ? Vector3.Lerp(follower.Position, Target, (Clock.FixedStep * _lerpSpeed).Clamp01()) : Target;
    }
}

/// <summary>Turns a picture's upper side to where its body flies, and upright at rest.</summary>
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
