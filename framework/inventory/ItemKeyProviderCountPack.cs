namespace Norvane;

/// <summary>Says how many of an item, at the moment it is asked.</summary>
public interface IItemCountProvider
{
    int GetCount(ItemKeyProvider requestedItemKey);
}

/// <summary>So many of one item: a line of a price, a reward or a payout. The count is fixed, or asked for at each reading.</summary>
public class ItemKeyProviderCountPack
{
    public ItemKeyProvider ItemKey = null!;
    [Authored] int _count;
    [Authored] bool _useCountProvider;
    [Authored] IItemCountProvider? _itemCountProvider;

    public ItemKeyProviderCountPack() { }
    public ItemKeyProviderCountPack(ItemKeyProvider itemKey, int count) => (ItemKey, _count) = (itemKey, count);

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

    /// <summary>Another pack of the same; a provider serves both.</summary>
    public ItemKeyProviderCountPack DeepClone() => new(ItemKey, _useCountProvider ? 0 : _count)
    {
        UseCountProvider = _useCountProvider,
        ItemCountProvider = _itemCountProvider,
    };
}

/// <summary>Any whole number of the range, both ends included.</summary>
public class RandomRangeCountProvider : IItemCountProvider
{
    [Authored] Vector2Int _range;

    public Vector2Int Range { get => _range; set => _range = value; }

    public int GetCount(ItemKeyProvider requestedItemKey) => Chance.Range(_range.X, _range.Y + 1);
}
