namespace Blastrix;

/// <summary>Shows the discard panel before the menu continues, while the player has more boxes than fit on the shelf.</summary>
public class State_ItemBoxDiscardPanelTrigger : MonoStateComponent
{
    [Authored] AsyncEventField _menuFlow = new();
    [Authored] GenericKey _panelKey, _shelfKey;

    PanelHold Hold => field ??= new(this);

    protected override void OnEnter()
    {
        base.OnEnter();
        _menuFlow.TryRegisterEvent(Actor, _ => AskOrContinue(), MenuFlowPriorities.DiscardItemBox, "DiscardItemBox");
    }

    protected override void OnExit()
    {
        base.OnExit();
        Hold.Release();
        _menuFlow.TryUnregisterEvent(Actor);
    }

    void AskOrContinue()
    {
        Panel_ItemBoxDiscard? panel = null;
        if (TrimQueue() > 0) Hold.Show(_panelKey, opened => panel = (Panel_ItemBoxDiscard)opened, OnClosing);
        else _menuFlow.FinishOperation();

        void OnClosing()
        {
            if (panel is { IsShelfWanted: true }) Hold.Show(_shelfKey, onDone: AskOrContinue);
            else _menuFlow.FinishOperation();
        }
    }

    /// <summary>Reduces each pending count to the boxes that are still too many, and returns the total.</summary>
    static int TrimQueue()
    {
        var queue = DS_ItemBoxGlobalPersistent.GlobalSingle.ItemBoxCountsToDiscard;
        var known = InventoryRepresentationKeeper.GlobalSingle.KnownItemMinimizedKeys;
        var total = 0;
        foreach (var (id, count) in queue.Where(entry => entry.Value > 0).ToArray())
        {
            var excess = known.TryGetValue(id, out var box) ? DefaultPlayerInventory.Data.CountAboveStackLimit(box) : 0;
            if (excess > 0) total += queue[id] = Math.Min(count, excess);
            else queue.Remove(id);
        }
        return total;
    }
}
