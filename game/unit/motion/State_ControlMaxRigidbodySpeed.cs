/*
 * Shortens the velocity to the controller's current maximum in each physics step and keeps its
 * direction.
 */
namespace Blastrix;

/// <summary>Limits the unit's speed to the maximum of its movement controller.</summary>
[Toolkit]
public class State_ControlMaxRigidbodySpeed : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new();
    [Authored, Resolved] DSGetter<IBlastrixMovementController> _movementDataset = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.FixedUpdate, Limit);
    }

    void Limit()
    {
        var (body, topSpeed) = (_physicsDataset.Required.Rigidbody!, _movementDataset.Required.MaxRigidbodySpeed);
        var direction = HVectorMath.Normalize(body.Velocity, out var speed);
        // With a maximum of 10, (12, 16) has the length 20 and becomes (6, 8); slower velocities
        // stay untouched.
        if (speed > topSpeed) body.SetVelocity(direction * topSpeed);
    }
}
