namespace Blastrix;

/// <summary>
/// Base class for a chamber's states that depend on whether the unit is inside. Notified on entry, and then on every change.
/// </summary>
public abstract class InterLayerPresenceFollower : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_InterLayer> _interLayer = new();

    protected DS_InterLayer InterLayer => _interLayer.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        var layer = InterLayer;
        layer.onIsPlayerInLayerChanged += OnPresenceChanged;
        UntilExit(() => layer.onIsPlayerInLayerChanged -= OnPresenceChanged);
        Evaluate(layer.IsPlayerInLayer);
    }

    protected abstract void Evaluate(bool isInside);

    void OnPresenceChanged(IActor? chamber, bool isInside) => Evaluate(isInside);
}
