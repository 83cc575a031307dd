namespace Norvane;

/// <summary>Calculates a count each time it is read.</summary>
public interface IItemCountProvider
{
    int GetCount(ItemKeyProvider requestedItemKey);
}

/// <summary>An amount of one item: a price, a reward, a line of a bill. The amount is fixed, or calculated on each read.</summary>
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

    /// <summary>Returns a copy that uses the same provider.</summary>
    public ItemKeyProviderCountPack DeepClone() => new(ItemKey, _useCountProvider ? 0 : _count)
    {
        _useCountProvider = _useCountProvider,
        _itemCountProvider = _itemCountProvider,
    };

    // If a provider is set, always use it.
    void ILoaded.WhenLoaded() => _useCountProvider |= _itemCountProvider is not null;
}

/// <summary>An ordered list of packs: a price, the contents of a chest, the proceeds of a sale.</summary>
public class ItemKeyProviderCountPackArray : PackList<ItemKeyProviderCountPack>
{
    public ItemKeyProviderCountPackArray() : base([]) { }
    /// <summary>Uses the given list itself, not a copy.</summary>
    public ItemKeyProviderCountPackArray(List<ItemKeyProviderCountPack> list) : base(list) { }
    public ItemKeyProviderCountPackArray(IEnumerable<ItemKeyProviderCountPack> packs) : base([.. packs]) { }
    public ItemKeyProviderCountPackArray(IReadOnlyDictionary<ItemKeyProvider, int> counts)
        : base([.. counts.Select(entry => new ItemKeyProviderCountPack(entry.Key, entry.Value))]) { }

    /// <summary>The items and counts. Each count is calculated when it is enumerated.</summary>
    public IEnumerable<(ItemKeyProvider, int)> Counts
    {
        get
        {
            foreach (var pack in this) yield return (pack.ItemKey, pack.Count);
        }
    }

    /// <summary>Adds to the item's existing pack, or adds a new one. A pack with a calculated count does not change.</summary>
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

/// <summary>Base class for counts that depend on how many of an item an inventory contains.</summary>
public abstract class HeldItemCountProvider : IItemCountProvider, IInitializedNorvaneObject<string>
{
    [Authored] DSGetter<IInventory> _inventoryData = DSGetter<IInventory>.SingleGlobal();
    [Authored] int _baseCount;

    /// <summary>The item whose count is used; null for the item itself.</summary>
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

    public int GetCount(ItemKeyProvider requestedItemKey) =>
        GetCount(Inventory.GetItemCount(InventoryContainedItem ?? requestedItemKey.Key));
    public abstract int GetCount(int inventoryContainedCount);
}

/// <summary>A count that increases along a curve.</summary>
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

/// <summary>A random count on each read, both ends inclusive.</summary>
public class RandomRangeCountProvider : IItemCountProvider
{
    [Authored] Vector2Int _range;

    public Vector2Int Range { get => _range; set => _range = value; }

    public int GetCount(ItemKeyProvider requestedItemKey) => Chance.Range(_range.X, _range.Y + 1);
}

/// <summary>Pools packs for temporary lists.</summary>
public static class ItemKeyCountPackPool
{
    const int MaxKept = 10000;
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
        if (_free.Count < MaxKept) _free.Push(pack);
    }
}
