namespace Blastrix;

/// <summary>Rotates the missile in the direction of its velocity. At rest it keeps its rotation.</summary>
public class RotateThroughVelocityState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IRigidbodyDataset> _physicsDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.FixedUpdate, Turn);
    }

    void Turn() =>
        Actor.MovementTransform.Rotation = MissileSteps.Facing(_physicsDataset.Required.Velocity.XY(), Actor.MovementTransform.Rotation);
}

/// <summary>Scales a part of the missile during its speed curve.</summary>
public class IronSpeedOverTimeScaleState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<SpeedOverTimeMovementMissileDataset> _speedOverTimeMissileDataset = new();
    [Authored] Transform _scaledTransform;
    [Authored] AnimationCurve _scaleCurve = AnimationCurve.Linear(0, 1, 1, 1);
    [Authored] float _baseMultiplier = 0.5f;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, Scale);
        FinishIfNot();
    }

    void Scale() =>
        _scaledTransform.LocalScale = new(_scaleCurve.Evaluate(_speedOverTimeMissileDataset.Required.Timer.Percentage) * _baseMultiplier);
}

/// <summary>Keeps the collider of the actor's area damage behind it.</summary>
[Toolkit]
public class IronDamagerOverlapColliderFollowState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<GlobalDamagerDataset> _globalDamagerDataset = new();
    [Authored] float _followSpeed;
    /// <summary>In the actor's local frame.</summary>
    [Authored] Vector2 _followOffset;
    Vector3 _position;

    protected override void OnEnter()
    {
        base.OnEnter();
        _position = Actor.MovementTransform.Position;
        RegisterUpdate(UpdateMode.Update, Follow);
    }

    void Follow()
    {
        var pose = Actor.MovementTransform;
        _position = Vector3.Lerp(_position, pose.Position, Math.Clamp(Clock.Delta * _followSpeed, 0, 1));
        _globalDamagerDataset.Required.OverlapCollider!.transform.Position = _position + pose.TransformVector(_followOffset.XYZ());
    }
}
