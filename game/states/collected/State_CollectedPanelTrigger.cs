namespace Blastrix;

/// <summary>
/// Opens the haul panel when the player comes home with something to sell; the way home goes on once it closes. A haul left by a
/// run that was cut short is offered as soon as the level starts.
/// </summary>
public class State_CollectedPanelTrigger : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IInventory> _collectedContainedInventory = new();
    [Authored] ItemRepresentationListForLoadableReference _representationList = null!;
    [Authored] GenericKey _panelKey = null!;
    [Authored] AsyncEventField _preBaseEvent = new();
    readonly PanelHold panel;

    public State_CollectedPanelTrigger() => panel = new(this);

    protected override void OnEnter()
    {
        base.OnEnter();
        _preBaseEvent.TryRegisterEvent(Actor, OnPreBase, PreBaseDelegationPriorities.CollectedPanel, "CollectedPanelLoad");
        StartRoutine(OfferLeftoverHaul());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        panel.Release();
        _preBaseEvent.TryUnregisterEvent(Actor);
    }

    IEnumerator OfferLeftoverHaul()
    {
        yield return Wait.Until(() => BrixGameStateProvider.GameState != BlastrixGameState.None);
        if (BrixGameStateProvider.PlayerInBase && HasAnything()) panel.Show(_panelKey);
    }

    void OnPreBase(IEventContext? context)
    {
        if (HasAnything()) panel.Show(_panelKey, onDone: _preBaseEvent.FinishOperation);
        else _preBaseEvent.FinishOperation();
    }

    bool HasAnything()
    {
        foreach (var item in _representationList.KeyDictionary.Keys)
            if (_collectedContainedInventory.Required.GetItemCount(item) > 0) return true;
        return false;
    }
}
