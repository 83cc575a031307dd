namespace Blastrix;

/// <summary>A rock in the void. It attracts nearby bodies, and close to it the unit can steer instead of using the hook.</summary>
public class VoidAreaRock : Component
{
    [Authored] TriggerArea2D _gravityZone, _movementZone;
    [Authored] Collider _collisionCollider;
    [Authored] GenericKey _inMovementZoneTag;
    [Authored] float _gravityForce = 2, _movementForce = 5;

    readonly Dictionary<IActor, Body> _pulled = [];
    readonly Dictionary<IActor, (Body Body, DS_InputDataset Input)> _steering = [];

    protected override void WhenEnabled()
    {
        _gravityZone.onTriggerEnterEvent += GravityZoneEntered;
        _gravityZone.onTriggerExitEvent += GravityZoneExited;
        _movementZone.onTriggerEnterEvent += MovementZoneEntered;
        _movementZone.onTriggerExitEvent += MovementZoneExited;
    }

    protected override void WhenDisabled()
    {
        _gravityZone.onTriggerEnterEvent -= GravityZoneEntered;
        _gravityZone.onTriggerExitEvent -= GravityZoneExited;
        _movementZone.onTriggerEnterEvent -= MovementZoneEntered;
        _movementZone.onTriggerExitEvent -= MovementZoneExited;
        foreach (var actor in _steering.Keys) actor.OrNull()?.RemoveTag(_inMovementZoneTag.ID);
        _pulled.Clear();
        _steering.Clear();
    }

    protected override void WhenFixedTicked()
    {
        foreach (var body in _pulled.Values)
            body.AddForce(body.Position.DirectionTo(_collisionCollider.ClosestPoint(body.Position)) * _gravityForce);
        foreach (var (body, input) in _steering.Values)
            if (input.HasDirectionalInput) body.AddForce(input.InputDirection * input.Input * _movementForce);
    }

    void GravityZoneEntered(Collider collider, IActor? actor)
    {
        if (actor is not null && collider.Body is { } body) _pulled.TryAdd(actor, body);
    }

    void GravityZoneExited(Collider collider, IActor? actor)
    {
        if (actor is not null) _pulled.Remove(actor);
    }

    void MovementZoneEntered(Collider collider, IActor? actor)
    {
        if (collider.Body is { } body && actor is not null && actor.TryGetDataSet<DS_InputDataset>(out var input)
            && _steering.TryAdd(actor, (body, input)))
            actor.AddTag(_inMovementZoneTag.ID);
    }

    void MovementZoneExited(Collider collider, IActor? actor)
    {
        if (actor is not null && _steering.Remove(actor)) actor.RemoveTag(_inMovementZoneTag.ID);
    }
}
