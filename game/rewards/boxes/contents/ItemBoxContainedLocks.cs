namespace Blastrix;

/// <summary>Only includes the item in boxes until the player has dug below a certain depth on a map.</summary>
[Toolkit]
public class ItemBoxContainedLock_MapDepth : IItemBoxContainedLock
{
    public bool DoNotGiveIfUnlocked;
    public ItemKeyProvider? UnlockedMap;
    public float UnlockStartDepth;
    string _itemKey = "";

    public void Initialize(string itemKey) => _itemKey = itemKey;

    public bool IsUnlocked()
    {
        if (DoNotGiveIfUnlocked && !IsItemStillLocked()) return false;
        var reached = GlobalDataSets.GetDataSet<DS_MapStatPersistent>().TryGetMapStat(UnlockedMap, out var stats) ? stats.MaxDepth : 0;
        return reached <= UnlockStartDepth;
    }

    bool IsItemStillLocked() =>
        GlobalDataSets.TryGetDataSet<InventoryRepresentationKeeper>(out var items)
        && !items[_itemKey].GetDataSet<DS_LockedItem>().IsUnlocked;
}

/// <summary>Only includes a card in boxes while it is useful: its item must be unlocked and not at the maximum level.</summary>
public class ItemBoxContainedLock_UpgradeCard : IItemBoxContainedLock
{
    string _itemKey = "";
    ItemKeyProvider? _upgradedItemKeyProvider;

    public void Initialize(string itemKey) => (_itemKey, _upgradedItemKeyProvider) = (itemKey, null);

    public bool IsUnlocked()
    {
        var item = _upgradedItemKeyProvider ??= HInventoryExtensions.GetItemKeyProviderFromItemKey(_itemKey)
            .GetVariable<ItemKeyProvider>().Value;
        return !item.GetDataSet<UpgradeAbleItemDataset>().IsMaxLevel(DefaultPlayerInventory.Data)
            && (!item.TryGetDataSet<DS_LockedItem>(out var locked) || locked.IsUnlocked);
    }
}
