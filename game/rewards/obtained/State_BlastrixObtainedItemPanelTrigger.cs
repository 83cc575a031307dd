/*
 * Answers show requests by opening a panel through PanelHold and filling it with the merged
 * rewards and the header. FinishOperation ends a request: at once if it has no items, through the
 * callback given to Hold.Show, or when the player is released.
 */
namespace Blastrix;

/// <summary>The last presenter of a show request. Shows all remaining items, and continues when the panel has closed.</summary>
public class State_BlastrixObtainedItemPanelTrigger : MonoStateComponent
{
    [Authored] AsyncEventField<ItemObtainShowRequest> _obtainedPanelShow = new();
    [Authored] EventField _playerReleased = new();
    [Authored] GenericKey _panelKey;

    /// <summary>
    /// Created on first use, since a field initializer cannot refer to this.
    /// </summary>
    PanelHold Hold => field ??= new(this);
    public AsyncEventField<ItemObtainShowRequest> ShowEvent => _obtainedPanelShow;

    protected override void OnEnter()
    {
        base.OnEnter();
        _obtainedPanelShow.TryRegisterEvent(Actor, ShowPanel, ObtainedRequestPriorities.MenuObtainedPanel, "Blastrix Obtained Panel");
        RegisterToEventField(_playerReleased, OnPlayerReleased);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Hold.Release();
        _obtainedPanelShow.TryUnregisterEvent(Actor);
    }

    void ShowPanel(IEventContext? context, ItemObtainShowRequest request)
    {
        var items = request.ItemKeyProviderCountPackArray;
        // An empty request opens no panel, so no callback would come to finish it.
        if (items.Count == 0) _obtainedPanelShow.FinishOperation();
        else Hold.Show(_panelKey, panel => Fill(panel, request), _obtainedPanelShow.FinishOperation);
    }

    static void Fill(IActor panel, ItemObtainShowRequest request)
    {
        var merged = new ItemKeyProviderCountPackArray();
        foreach (var pack in request.ItemKeyProviderCountPackArray) merged.AddUnique(pack);
        // Cleared only after its packs have been merged into a separate array. The emptied request
        // would now count as having nothing to show.
        request.ItemKeyProviderCountPackArray.Clear();
        panel.GetDataSet<DS_ObtainedItemPanel>().GivenItems = merged;
        panel.GetDataSet<DS_BrixObtainedPanel>().HeaderText.Text = request.RequestHeader;
    }

    void OnPlayerReleased(EventArgs args)
    {
        Hold.Release();
        _obtainedPanelShow.FinishOperation();
    }
}
