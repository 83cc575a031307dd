namespace Blastrix;

/// <summary>Queries about the boxes and keys in an inventory.</summary>
public static class ItemBoxExtension
{
    static IEnumerable<ItemKeyProvider> AllBoxes => DS_ItemBoxGlobal.GlobalSingle.ItemBoxList.KeyDictionary.Values;

    public static List<ItemKeyProvider> GetOwnedItemBoxes(this IInventory inventory) =>
        [.. AllBoxes.Where(box => inventory.GetItemCount(box) > 0)];

    /// <summary>
    /// Returns the owned key items of all locked boxes, even if the player does not own the box. A key for two boxes is listed twice.
    /// </summary>
    public static List<ItemKeyProvider> GetOwnedItemBoxUnlockKeys(this IInventory inventory) =>
        [.. AllBoxes.Select(item => item.GetDataSet<DS_ItemBox>()).Where(box => HoldsKey(inventory, box)).Select(box => box.KeyItemLock!)];

    public static ItemKeyProvider? CheckFirstReadyToOpenItemBox(this IEnumerable<ItemKeyProvider> keys, IInventory inventory) =>
        keys.FirstOrDefault(item => IsReady(item, inventory));

    public static bool CheckIfAnyOpenReady(this IEnumerable<ItemKeyProvider> keys, IInventory inventory) =>
        keys.CheckFirstReadyToOpenItemBox(inventory) is not null;

    /// <summary>Returns whether the inventory contains the box and its key. A timed box does not need to be ready.</summary>
    public static bool HoldsBoxAndKey(this IInventory inventory, ItemKeyProvider item) =>
        inventory.GetItemCount(item) > 0 && item.TryGetDataSet<DS_ItemBox>(out var box)
        && (box.LockType != ChestLockType.KeyItem || HoldsKey(inventory, box));

    public static int CountAboveStackLimit(this IInventory inventory, ItemKeyProvider item) =>
        item.TryGetDataSet<DS_ItemBox>(out var box) && !box.IsUnlimitedStack(inventory)
            ? Math.Max(0, inventory.GetItemCount(item) - box.StackLimitCount)
            : 0;

    static bool IsReady(ItemKeyProvider item, IInventory inventory)
    {
        var count = inventory.GetItemCount(item);
        if (count < 1 || !item.TryGetDataSet<DS_ItemBox>(out var box)) return false;
        return box.LockType switch
        {
            ChestLockType.None => true,
            ChestLockType.Timed => Enumerable.Range(0, count)
                .Any(copy => Clock.LocalTime >= DS_ItemBoxGlobalPersistent.GlobalSingle.GetItemBoxOpenTime(item, copy)),
            _ => HoldsKey(inventory, box),
        };
    }

    static bool HoldsKey(IInventory inventory, DS_ItemBox box) =>
        box.RequiredKey is { } key && inventory.GetItemCount(key) > 0;
}
