/*
 * Handles a batch of items moved to the inventory and picks out those that are boxes. For each
 * such pack, the number above the stack limit is queued for discarding, and each timed box that is
 * kept gets an opening time. Both are stored in the global persistent data, which OnGetData
 * fetches together with the inventory before the handler uses them.
 */
namespace Blastrix;

/// <summary>
/// When boxes are moved from the haul to the inventory, starts the timers of timed boxes and marks those above the stack limit for
/// discarding.
/// </summary>
public class State_ItemBoxMovedToInventoryResponse : MonoStateComponent
{
    [Authored] EventField<ItemKeyProviderCountPackArray> _nonSellableItemsMoved = new();

    DS_ItemBoxGlobalPersistent _itemBoxGlobalPersistent = null!;
    IInventory _directGivenInventory = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        _itemBoxGlobalPersistent = DS_ItemBoxGlobalPersistent.GlobalSingle;
        _directGivenInventory = GlobalDataSets.GetDataSet<IInventory>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_nonSellableItemsMoved, OnNonSellableItemsMoved);
    }

    public void OnNonSellableItemsMoved(EventArgs _, ItemKeyProviderCountPackArray itemPacks)
    {
        foreach (var (item, count) in itemPacks.Counts)
        {
            if (!item.TryGetDataSet<DS_ItemBox>(out var box)) continue;
            var owned = _directGivenInventory.GetItemCount(item);
            // Boxes marked for discarding get no opening time, so the timers below are started
            // only for the rest.
            var kept = count - AddToDiscardIfNeeded(item, box, count, owned);
            if (box.LockType != ChestLockType.Timed) continue;
            for (var i = 0; i < kept; i++)
                _itemBoxGlobalPersistent.AddItemBoxOpenTime(item, Clock.LocalTime.AddHours(box.TimedLockDurationInHours));
            _itemBoxGlobalPersistent.SaveData(null);
        }
    }

    /// <summary>Returns how many of the collected boxes were marked.</summary>
    public int AddToDiscardIfNeeded(ItemKeyProvider itemBoxKey, DS_ItemBox itemBox, int collectedCount, int totalInventoryCount)
    {
        if (itemBox.IsUnlimitedStack(_directGivenInventory) || totalInventoryCount <= itemBox.StackLimitCount) return 0;
        // The total is taken to include the collected boxes. With a limit of 4, a total of 6 and 3
        // collected, 2 are discarded and 1 is kept. With only 1 collected, the result is capped at
        // 1, so this event does not mark boxes that were there before.
        var discarded = Math.Min(totalInventoryCount - itemBox.StackLimitCount, collectedCount);
        Log.Info($"Inventory count for item {itemBoxKey.MinimizedKey} exceeds stack limit. Discarding excess count: {discarded}, " +
            $"Inventory count: {totalInventoryCount} Collected count: {collectedCount}");
        _itemBoxGlobalPersistent.AddItemBoxToDiscard(itemBoxKey, discarded);
        return discarded;
    }
}
