namespace Blastrix;

/// <summary>A bomb's price. It rises with every bomb of the kind that the player holds, and with the player's level.</summary>
public class BombPriceProvider : IItemCountProvider, IInitializedNorvaneObject<string>
{
    const int PriceStep = 5;

    [Authored] DSGetter<IInventory> _inventoryData = DSGetter<IInventory>.SingleGlobal();
    [Authored] int _baseCount;
    [Authored] float _incrementPerItem = 0.1f;

    public int BaseCount { get => _baseCount; set => _baseCount = value; }
    public float IncrementPerItem { get => _incrementPerItem; set => _incrementPerItem = value; }
    /// <summary>The item whose count drives the price; if null, the requested one.</summary>
    public string? InventoryContainedItem { get; set; }
    public IInventory Inventory => _inventoryData.Data ?? _inventoryData.GetDataSet(null)!;
    public bool IsInitialized { get; set; }

    public void Initialize(string param)
    {
        InventoryContainedItem = param;
        IsInitialized = true;
        _inventoryData.GetDataSet(null);
    }

    public int GetCount(ItemKeyProvider requestedItemKey) => GetCount(Inventory.GetItemCount(InventoryContainedItem ?? requestedItemKey.Key));

    public int GetCount(int inventoryContainedCount)
    {
        var price = ((_incrementPerItem * inventoryContainedCount + 1) * _baseCount).RoundToInt();
        var level = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel;
        return FloatValueRounder.RoundToValue(DS_PlayerLogic.GlobalSingle.BombPriceMultiplierPerLevel.Evaluate(level) * price, PriceStep);
    }
}
