namespace Blastrix;

/// <summary>Counts everything that is added to the inventory, for the active map.</summary>
public class StatController_Collect : StatControllerBase
{
    InventoryRepresentationKeeper _inventoryRepresentationKeeper = null!;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _inventoryRepresentationKeeper = InventoryRepresentationKeeper.GlobalSingle;
        var inventory = GlobalDataSets.GetDataSet<IInventory>();
        inventory.onItemAdded += OnCurrencyChange;
        UntilDestroyed(() => inventory.onItemAdded -= OnCurrencyChange);
    }

    void OnCurrencyChange(string key, int added)
    {
        if (ActiveMapStat is { } map && _inventoryRepresentationKeeper.KnownItemKeys.TryGetValue(key, out var item))
            Add(map.MapAnyCollectedItems, item.MinimizedKey, added);
    }
}

/// <summary>Counts how much of each currency was earned. Spending does not reduce it.</summary>
public class StatController_Currency : StatControllerBase
{
    [Authored] ItemRepresentationList _currencyList;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        var inventory = GlobalDataSets.GetDataSet<IInventory>();
        foreach (var key in _currencyList.KeyDictionary.Keys)
        {
            inventory.RegisterItemChange(key, OnCurrencyChange);
            UntilDestroyed(() => inventory.UnregisterItemChange(key, OnCurrencyChange));
        }
    }

    void OnCurrencyChange(string key, int oldCount, int newCount)
    {
        if (newCount <= oldCount) return;
        Count<ITotalEarnedCurrencyStat, (string, int)>((_currencyList.KeyDictionary[key].MinimizedKey, newCount - oldCount),
            ApplyToStandart);
    }

    static void ApplyToStandart(ITotalEarnedCurrencyStat pack, (string Currency, int Amount) gain) =>
        Add(pack.TotalEarnedCurrency, gain.Currency, gain.Amount);
}

/// <summary>Counts the boxes that were opened.</summary>
public class StatController_Chest : StatControllerBase
{
    DS_ChestStatPersistent _chestStatPersistent = null!;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _chestStatPersistent = GlobalDataSets.GetDataSet<DS_ChestStatPersistent>();
        ItemBoxOpenEvent.OnItemBoxOpened += OnChestCountChanged;
        UntilDestroyed(() => ItemBoxOpenEvent.OnItemBoxOpened -= OnChestCountChanged);
    }

    void OnChestCountChanged(ItemBoxOpenEvent opened) =>
        _chestStatPersistent.GetOrAddStat(opened.ItemBoxKey.MinimizedKey).OpenCount += opened.OpenCount;
}
