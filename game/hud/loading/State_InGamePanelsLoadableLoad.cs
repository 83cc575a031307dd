namespace Blastrix;

/// <summary>Loads the run's HUD and inventory when a run starts, and releases both on the way home.</summary>
public class State_InGamePanelsLoadableLoad : MonoStateComponent
{
    /// <summary>The inventory is loaded later, so that the start of the run does not wait for both.</summary>
    const int InventoryDelayFrames = 60;

    [Authored] AsyncEventField _release = new();
    [Authored] AsyncEventField _preBaseRequested = new();
    [Authored] GenericKey _inGamePanelKey;
    [Authored] GenericKey _inGamePanelInventoryKey;
    readonly PanelHold _mainPanel, _inventoryPanel;

    public State_InGamePanelsLoadableLoad() => (_mainPanel, _inventoryPanel) = (new(this), new(this));

    protected override void OnEnter()
    {
        base.OnEnter();
        _release.TryRegisterEvent(Actor, PreRelease, PreReleasePriorities.LoadInGamePanels, "LoadInGamePanels");
        _preBaseRequested.TryRegisterEvent(Actor, PlayerReleasedChanged, PreBaseDelegationPriorities.ClearGameMode, "ReleaseInGamePanels");
    }

    protected override void OnExit()
    {
        base.OnExit();
        ReleasePanels();
        _preBaseRequested.TryUnregisterEvent(Actor);
        _release.TryUnregisterEvent(Actor);
    }

    void PreRelease(IEventContext? context) => StartRoutine(DelayedLoad());

    IEnumerator DelayedLoad()
    {
        _mainPanel.Prepare(_inGamePanelKey, OnPanelLoaded, onFailed: _release.FinishOperation);
        for (var i = 0; i < InventoryDelayFrames; i++) yield return Wait.Frame;
        _inventoryPanel.Prepare(_inGamePanelInventoryKey);
    }

    void OnPanelLoaded(IActor panel) => StartRoutine(DelayedFinish());

    IEnumerator DelayedFinish()
    {
        yield return Wait.Frame;
        _release.FinishOperation();
    }

    void PlayerReleasedChanged(IEventContext? context)
    {
        ReleasePanels();
        _preBaseRequested.FinishOperation();
    }

    void ReleasePanels()
    {
        StopAllRoutines(); // after a very short run, the inventory has not been requested yet
        _mainPanel.Release();
        _inventoryPanel.Release();
    }
}
