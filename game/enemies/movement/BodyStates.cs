namespace Blastrix;

/// <summary>Gives the actor's body another type while it runs.</summary>
public class State_ChangeRb2DState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsData = new();
    [Authored] BodyType _enterType;
    [Authored] BodyType _exitType;
    [Authored] bool _returnToInitialOnExit;

    BodyType _initialType;

    Body Body => _physicsData.Required.Rigidbody!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _initialType = Body.Type;
        Body.Type = _enterType;
    }

    protected override void OnExit()
    {
        base.OnExit();
        Body.Type = _returnToInitialOnExit ? _initialType : _exitType;
    }
}

/// <summary>A state of an effect: pushes the effect's target away from the attacker.</summary>
public class State_Effect_RigidbodyForce_Platformer : MonoStateComponent
{
    [Authored, Resolved] DSGetter<EffectApplierDataset> _applier = new();
    /// <summary>Resolved against the target.</summary>
    [Authored] DSGetter<BasePhysicsDataSet> _physics = new();
    [Authored] Vector2 _force;
    [Authored] bool _resetVelocityOnForce;
    [Authored] bool _ignoreY;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_physics.TryGetDataSet(Actor.FinalUser, out var physics) && _applier.Required.EffectFinalOwner is { } attacker)
            Push(physics, attacker.MovementTransform.Position);
        FinishIfNot();
    }

    void Push(BasePhysicsDataSet physics, Vector3 from)
    {
        var body = physics.Rigidbody!;
        var direction = from.DirectionTo(physics.Collider?.Bounds.Center ?? body.Position.XYZ()).XY();
        if (_ignoreY) direction = Vector2.Zero.DirectionTo(direction.WithY(0));
        if (_resetVelocityOnForce) body.SetVelocity(default);
        var push = direction * Chance.Range(0.8f, 1.2f) * _force;
        if (body.TryGetComponent<PlatformerMotor>(out var motor)) motor.AddForce(push);
        else body.AddForce(push, ForceMode.Impulse);
    }
}
