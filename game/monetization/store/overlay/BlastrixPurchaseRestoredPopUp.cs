namespace Blastrix;

/// <summary>
/// Informs the player that purchases have been restored. The popup is only loaded for this purpose, and closes by deactivating itself.
/// </summary>
public class BlastrixPurchaseRestoredPopUp : Component
{
    [Authored] EventField _onPurchaseRestored = new();
    [Authored] LoadableReferenceHandlerSceneObject _panelBlueprint = new();
    SceneObject? _panelInstance;

    protected override void WhenEnabled() => _onPurchaseRestored.Register(null, ShowPopUp);
    protected override void WhenDisabled() => _onPurchaseRestored.Unregister(null, ShowPopUp);

    void ShowPopUp(EventArgs args)
    {
        if (!_panelInstance.IsAlive()) Show().Forget(this);
    }

    async Task Show()
    {
        var blueprint = await _panelBlueprint.RequestAsset(this, null);
        if (!this.IsAlive()) return;
        var popup = _panelInstance = Objects.Clone(blueprint!, transform);
        popup.SetActive(true);
        await Wait.Until(() => !popup.IsAlive() || !popup.ActiveSelf);
        if (popup.IsAlive()) Objects.Destroy(popup);
        _panelBlueprint.RequestRelease(this, null);
        _panelInstance = null;
    }
}
