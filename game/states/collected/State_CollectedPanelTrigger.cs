namespace Blastrix;

/// <summary>
/// Opens the haul panel when the player comes home with anything, and continues the way home after it has closed. If the game was closed
/// during a run, its haul is offered as soon as the level starts.
/// </summary>
public class State_CollectedPanelTrigger : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IInventory> _collectedContainedInventory = new();
    [Authored, Resolved] DSVarGetter<int> _attemptCount = new();
    [Authored] ItemRepresentationListForLoadableReference _representationList;
    [Authored] GenericKey _panelKey;
    [Authored] AsyncEventField _preBaseEvent = new();
    [Authored] AsyncEventField _menuFlowEvent = new();
    readonly PanelHold _panel;
    bool _isFirstTimeAtBase;

    public State_CollectedPanelTrigger() => _panel = new(this);

    protected override void OnEnter()
    {
        base.OnEnter();
        _preBaseEvent.TryRegisterEvent(Actor, OnPreBase, PreBaseDelegationPriorities.CollectedPanel, "CollectedPanelLoad");
        _menuFlowEvent.TryRegisterEvent(Actor, OfferLeftoverHaul, MenuFlowPriorities.CollectedPanel, "LeftoverHaul");
        _isFirstTimeAtBase = true;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _panel.Release();
        _preBaseEvent.TryUnregisterEvent(Actor);
        _menuFlowEvent.TryUnregisterEvent(Actor);
    }

    void OfferLeftoverHaul(IEventContext? context)
    {
        // In the first tutorials, the interrupted run continues and keeps its haul.
        var isLeftOver = _isFirstTimeAtBase && HasAnything() && !GlobalDataSets.GetDataSet<DS_TutorialPersistent>().ShouldReleaseOnStart;
        _isFirstTimeAtBase = false;
        if (isLeftOver) _panel.Show(_panelKey, onDone: _menuFlowEvent.FinishOperation);
        else _menuFlowEvent.FinishOperation();
    }

    void OnPreBase(IEventContext? context)
    {
        if (HasAnything() && _attemptCount.Value != 0) _panel.Show(_panelKey, onDone: _preBaseEvent.FinishOperation);
        else _preBaseEvent.FinishOperation();
    }

    bool HasAnything()
    {
        foreach (var item in _representationList.KeyDictionary.Keys)
            if (_collectedContainedInventory.Required.GetItemCount(item) > 0) return true;
        return false;
    }
}
