/*
 * Transfers the displayed finds from the haul to the player's inventory when the panel reports
 * completion, then announces them in one event. Completion can be reported twice for one haul, so
 * the transfer must bear repetition.
 */
namespace Blastrix;

/// <summary>Moves the finds of a run to the player's inventory when the haul panel is completed.</summary>
public class State_CollectedPanelNonSellable : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_CollectedPanel> _collectedPanel = new();
    [Authored, Resolved] DSGetter<DS_ItemDisplays> _nonSellableDisplays = new();
    [Authored, Resolved] DSGetter<IInventory> _collectedContainedInventory = new();
    [Authored, Resolved] DSGetter<IInventory> _collectedGivenInventory = DSGetter<IInventory>.SingleGlobal();
    [Authored] EventField<ItemKeyProviderCountPackArray> _nonSellableItemsMoved = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var panel = _collectedPanel.Required;
        panel.OnPanelCompleted += OnPanelCompleted;
        UntilExit(() => panel.OnPanelCompleted -= OnPanelCompleted);
    }

    void OnPanelCompleted()
    {
        var (haul, inventory) = (_collectedContainedInventory.Required, _collectedGivenInventory.Required);
        var moved = new ItemKeyProviderCountPackArray();
        foreach (var item in _nonSellableDisplays.Required.ItemKeyProviderActorDictionary.Keys)
        {
            var count = haul.GetItemCount(item);
            moved.Add(new(item, count));
            // On a repeated call the entries are already gone from the haul, so nothing is added
            // twice; the event then lists these items with a count of 0.
            if (count == 0) continue;
            // Neither step saves by itself, because a save between them would store a find that is
            // in neither inventory.
            haul.DeleteItemEntry(item.Key, saveImmediately: false);
            inventory.AddItem(item.Key, count, saveImmediately: false);
            // Kinds outside the item box list are moved as well, but not queued for display in the
            // menu.
            if (DS_ItemBoxGlobal.GlobalSingle.ItemBoxList.KeyDictionary.ContainsKey(item.Key))
                DS_MenuCollectedItemShowRequest.GlobalSingle.Add(item, count);
        }
        _nonSellableItemsMoved.Raise(Actor, moved);
        inventory.SaveData(null);
        haul.SaveData(null);
    }
}
