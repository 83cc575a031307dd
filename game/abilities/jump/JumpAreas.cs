namespace Blastrix;

/// <summary>On a collider of a non-sticky layer: a jumping unit can stick to it anyway.</summary>
public class BrixJumpStickSurface : Component;

/// <summary>Multiplies the speed of jumps that start inside its trigger.</summary>
public class JumpPowerUpArea : Component, ITriggerListener
{
    [Authored] float _jumpPowerMultiplier = 1;
    [Authored] InteractionFilter _filter = new();
    readonly HashSet<IBlastrixJumpservice> _registeredJumpServices = [];

    protected override void WhenDisabled()
    {
        foreach (var service in _registeredJumpServices) service.JumpSpeedMultipliers.Remove(this);
        _registeredJumpServices.Clear();
    }

    void ITriggerListener.WhenTriggerEntered(Collider other)
    {
        if (ServiceOf(other) is not { } service) return;
        service.JumpSpeedMultipliers[this] = _jumpPowerMultiplier;
        _registeredJumpServices.Add(service);
    }

    void ITriggerListener.WhenTriggerExited(Collider other)
    {
        if (ServiceOf(other) is { } service && _registeredJumpServices.Remove(service)) service.JumpSpeedMultipliers.Remove(this);
    }

    IBlastrixJumpservice? ServiceOf(Collider other) =>
        _filter.ApplyFilter(other.sceneObject, out var actor) ? actor?.TryGetDataSet<IBlastrixJumpservice>() : null;
}

/// <summary>While enabled, adds a rectangle, as large as the object's scale, in which a jump needs no touch.</summary>
public class InstantJumpArea : Component
{
    [Authored] DSGetter<ListDataSet<Rect>> _areas = DSGetter<ListDataSet<Rect>>.Global(DataSetInstallType.Key);
    Rect _area;

    protected override void WhenEnabled()
    {
        _area = transform.ScaledRect();
        _areas.GetDataSet(null)!.Add(_area);
    }

    protected override void WhenDisabled() => _areas.Data?.Remove(_area);
}
