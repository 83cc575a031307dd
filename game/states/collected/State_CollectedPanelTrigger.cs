namespace Blastrix;

/// <summary>Whoever comes home with something to sell does that first: the way home goes on once the panel closes.</summary>
public class State_CollectedPanelTrigger : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IInventory> _collectedContainedInventory = new();
    [Authored] ItemRepresentationListForLoadableReference _representationList = null!;
    [Authored] Actor _panel = null!;
    [Authored] AsyncEventField _preBaseEvent = new();
    DS_IToggleable? shown;

    protected override void OnEnter()
    {
        base.OnEnter();
        _preBaseEvent.TryRegisterEvent(Actor, OnPreBase, PreBaseDelegationPriorities.CollectedPanel, "CollectedPanelLoad");
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        Leave();
        _preBaseEvent.TryUnregisterEvent(Actor);
    }

    void OnPreBase(IEventContext? context)
    {
        if (HasAnything()) StartRoutine(Show());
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
        Leave();
        _preBaseEvent.FinishOperation();
    }

    void Leave()
    {
        if (shown is not null) shown.onBeginClosing -= OnClosing;
        shown = null;
    }
}
