namespace Norvane;

/// <summary>Values for a group of keys, independent of the order of the keys.</summary>
public interface IKeySetPair<TKey, TValue>
{
    HashSet<TKey> KeySet { get; set; }
    List<TValue> ValueList { get; set; }
}

/// <summary>The form for lookups.</summary>
[Toolkit]
public class KeySetPair<TKey, TValue> : IKeySetPair<TKey, TValue>
{
    HashSet<TKey> _keySet = [];
    List<TValue> _valueList = [];

    public KeySetPair() { }

    /// <summary>Copies the keys. The list of values is shared, unless it is to be copied too.</summary>
    public KeySetPair(KeyListPair<TKey, TValue> listPair, bool copyList)
    {
        _keySet = listPair.KeyList.CreateSet();
        _valueList = copyList ? [.. listPair.ValueList] : listPair.ValueList;
    }

    public virtual HashSet<TKey> KeySet { get => _keySet; set => _keySet = value; }
    public virtual List<TValue> ValueList { get => _valueList; set => _valueList = value; }
}

/// <summary>The form for content files: two plain lists.</summary>
public class KeyListPair<TKey, TValue>
{
    public List<TKey> KeyList = [];
    public List<TValue> ValueList = [];

    public KeyListPair() { }

    public KeyListPair(IKeySetPair<TKey, TValue> setPair)
    {
        KeyList = setPair.KeySet.CreateList();
        ValueList = [.. setPair.ValueList];
    }
}

public static class KKeySetPairUtility
{
    public static List<KeySetPair<TKey, TValue>> ConvertToKeySetPairList<TKey, TValue>(
        this List<KeyListPair<TKey, TValue>> keyListPairList) =>
            [.. keyListPairList.Select(pair => new KeySetPair<TKey, TValue>(pair, copyList: true))];

    /// <summary>Returns the values of the first group with exactly these keys. This is the group's own list, not a copy.</summary>
    public static bool TryGetKeyGroupValues<TKey, TValue>(this List<KeySetPair<TKey, TValue>> setPairList, ICollection<TKey> collection,
        [NotNullWhen(true)] out List<TValue>? valueList)
    {
        valueList = setPairList.Find(pair => pair.KeySet.SetEquals(collection))?.ValueList;
        return valueList is not null;
    }

    public static bool ContainsKeySet<TKey, TValue>(this List<KeySetPair<TKey, TValue>> setPairList, ICollection<TKey> keys) =>
        setPairList.Exists(pair => pair.KeySet.SetEquals(keys));
}
