namespace Norvane;

/// <summary>Says how many of an item are meant, each time it is asked.</summary>
public interface IItemCountProvider
{
    int GetCount(ItemKeyProvider requestedItemKey);
}

/// <summary>So many of one item: a price, a reward, a line of a bill. The count is fixed, or asked for at each reading.</summary>
public class ItemKeyProviderCountPack : ILoaded
{
    public ItemKeyProvider ItemKey;
    [Authored] int _count;
    [Authored] bool _useCountProvider;
    [Authored] IItemCountProvider? _itemCountProvider;

    public ItemKeyProviderCountPack() { }
    public ItemKeyProviderCountPack(ItemKeyProvider itemKey, int count) => (ItemKey, _count) = (itemKey, count);

    internal bool IsPooled { get; set; }
    public bool UseCountProvider { get => _useCountProvider; set => _useCountProvider = value; }
    public IItemCountProvider? ItemCountProvider { get => _itemCountProvider; set => _itemCountProvider = value; }

    public int Count
    {
        get => _useCountProvider ? _itemCountProvider!.GetCount(ItemKey) : _count;
        set
        {
            if (!_useCountProvider) _count = value;
        }
    }

    /// <summary>A pack of its own that asks the same provider.</summary>
    public ItemKeyProviderCountPack DeepClone() => new(ItemKey, _useCountProvider ? 0 : _count)
    {
        _useCountProvider = _useCountProvider,
        _itemCountProvider = _itemCountProvider,
    };

    // Whoever writes a provider means it.
    void ILoaded.WhenLoaded() => _useCountProvider |= _itemCountProvider is not null;
}

/// <summary>Packs in their order: a price, the contents of a chest, the payout of a sale.</summary>
public class ItemKeyProviderCountPackArray : PackList<ItemKeyProviderCountPack>
{
    public ItemKeyProviderCountPackArray() : base([]) { }
    /// <summary>Stands for the given list itself.</summary>
    public ItemKeyProviderCountPackArray(List<ItemKeyProviderCountPack> list) : base(list) { }
    public ItemKeyProviderCountPackArray(IEnumerable<ItemKeyProviderCountPack> packs) : base([.. packs]) { }
    public ItemKeyProviderCountPackArray(IReadOnlyDictionary<ItemKeyProvider, int> counts) : base([.. counts.Select(entry => new ItemKeyProviderCountPack(entry.Key, entry.Value))]) { }

    /// <summary>Items and counts, as inventories take them; each count is asked for as it is reached.</summary>
    public IEnumerable<(ItemKeyProvider, int)> Counts
    {
        get
        {
            foreach (var pack in this) yield return (pack.ItemKey, pack.Count);
        }
    }

    /// <summary>Raises the item's pack, or adds one. A pack that asks for its count stays as it is.</summary>
    public void AddUnique(ItemKeyProvider item, int count)
    {
        foreach (var pack in this)
        {
            if (pack.ItemKey != item) continue;
            if (!pack.UseCountProvider) pack.Count = ((long)pack.Count + count).ToInt();
            return;
        }
        Add(new(item, count));
    }

    public void AddUnique(ItemKeyProviderCountPack pack) => AddUnique(pack.ItemKey, pack.Count);
}

/// <summary>A count that depends on what an inventory already holds of an item.</summary>
public abstract class HeldItemCountProvider : IItemCountProvider, IInitializedNorvaneObject<string>
{
    [Authored] DSGetter<IInventory> _inventoryData = DSGetter<IInventory>.SingleGlobal();
    [Authored] int _baseCount;

    /// <summary>The item that is counted; the one asked about if none is set.</summary>
    [RunTime] public string? InventoryContainedItem;

    public int BaseCount { get => _baseCount; set => _baseCount = value; }
    public IInventory Inventory => _inventoryData.Data ?? _inventoryData.GetDataSet(null)!;
    public bool IsInitialized { get; set; }

    public void Initialize(string param)
    {
        InventoryContainedItem = param;
        IsInitialized = true;
        _inventoryData.GetDataSet(null);
    }

    public int GetCount(ItemKeyProvider requestedItemKey) => GetCount(Inventory.GetItemCount(InventoryContainedItem ?? requestedItemKey.Key));
    public abstract int GetCount(int inventoryContainedCount);
}

/// <summary>A count that grows along a curve.</summary>
public class InventoryIncrementalCountProvider : HeldItemCountProvider
{
    [Authored] AnimationCurve _incrementCurve = new();
    [Authored] bool _additionalIncrement;

    public override int GetCount(int inventoryContainedCount)
    {
        var step = _incrementCurve.Evaluate(inventoryContainedCount);
        return _additionalIncrement ? ((long)BaseCount + step.RoundToInt()).ToInt() : (step * BaseCount).RoundToInt();
    }
}

/// <summary>A count that is rolled at each reading, both ends included.</summary>
public class RandomRangeCountProvider : IItemCountProvider
{
    [Authored] Vector2Int _range;

    public Vector2Int Range { get => _range; set => _range = value; }

    public int GetCount(ItemKeyProvider requestedItemKey) => Chance.Range(_range.X, _range.Y + 1);
}

/// <summary>Lends packs for short-lived lists.</summary>
public static class ItemKeyCountPackPool
{
    const int MostKept = 10000;
    static readonly Stack<ItemKeyProviderCountPack> _free = new();

    static ItemKeyCountPackPool() => Statics.OnReset(_free.Clear);

    public static ItemKeyProviderCountPack Retreive(ItemKeyProvider itemKeyProvider, int count)
    {
        if (!_free.TryPop(out var pack)) pack = new();
        pack.IsPooled = false;
        pack.ItemKey = itemKeyProvider;
        pack.Count = count;
        return pack;
    }

    public static void ReturnToPool(ItemKeyProviderCountPack pack)
    {
        if (pack.IsPooled) throw new InvalidOperationException("This pack has been returned already.");
        pack.IsPooled = true;
        pack.ItemKey = null!;
        pack.ItemCountProvider = null;
        pack.UseCountProvider = false;
        pack.Count = 0;
        if (_free.Count < MostKept) _free.Push(pack);
    }
}
