namespace Blastrix;

/// <summary>
/// Opens the haul panel when the player comes home with something to sell; the way home goes on once it closes. A haul left by a
/// run that was cut short is offered as soon as the level starts.
/// </summary>
public class State_CollectedPanelTrigger : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IInventory> _collectedContainedInventory = new();
    [Authored] ItemRepresentationListForLoadableReference _representationList = null!;
    [Authored] Actor _panel = null!;
    [Authored] AsyncEventField _preBaseEvent = new();
    DS_IToggleable? shown;
    bool holdsWayHome;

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
        Leave();
        _preBaseEvent.TryUnregisterEvent(Actor);
    }

    IEnumerator OfferLeftoverHaul()
    {
        yield return Wait.Until(() => BrixGameStateProvider.GameState != BlastrixGameState.None);
        if (BrixGameStateProvider.PlayerInBase && HasAnything()) yield return Show();
    }

    void OnPreBase(IEventContext? context)
    {
        holdsWayHome = HasAnything();
        if (holdsWayHome) StartRoutine(Show());
        else _preBaseEvent.FinishOperation();
    }

    bool HasAnything()
    {
        foreach (var item in _representationList.KeyDictionary.Keys)
            if (_collectedContainedInventory.Required.GetItemCount(item) > 0) return true;
        return false;
    }

    // By the next frame the dark screen has begun to open.
    IEnumerator Show()
    {
        yield return Wait.Frame;
        shown = _panel.GetDataSet<DS_IToggleable>();
        shown.onBeginClosing += OnClosing;
        ToggleableRequestProvider.OpenToggleable(_panel.ActorID);
    }

    void OnClosing(DS_IToggleable panel)
    {
        var wasHolding = holdsWayHome;
        Leave();
        if (wasHolding) _preBaseEvent.FinishOperation();
    }

    void Leave()
    {
        if (shown is not null) shown.onBeginClosing -= OnClosing;
        (shown, holdsWayHome) = (null, false);
    }
}
