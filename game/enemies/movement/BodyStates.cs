/*
 * One state swaps the type of the actor's body on enter and exit. The other hands a push to the
 * PlatformerMotor where the body has one, because the motor rewrites the horizontal velocity in
 * its fixed steps and would wear away a push given to the body.
 */
namespace Blastrix;

/// <summary>Changes the type of the actor's body while it runs.</summary>
[Toolkit]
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
        // Read before the next line overwrites it, since exit may have to restore it.
        _initialType = Body.Type;
        Body.Type = _enterType;
    }

    protected override void OnExit()
    {
        base.OnExit();
        Body.Type = _returnToInitialOnExit ? _initialType : _exitType;
    }
}

/// <summary>Also works for targets that walk with a motor.</summary>
public class State_Effect_RigidbodyForce_Platformer : State_Effect_RigidbodyForce
{
    protected override void Apply(Body body, Vector2 push)
    {
        if (body.TryGetComponent<PlatformerMotor>(out var motor)) motor.AddForce(push);
        else base.Apply(body, push);
    }
}
