namespace Norvane;

/// <summary>An object that can provide its own dictionary entry.</summary>
public interface IDictionaryPairProvider<TKey, TValue>
{
    TKey DictionaryKey { get; }
    TValue DictionaryValue { get; }
}

/// <summary>Extension methods for dictionaries, especially for those with several values per key.</summary>
public static class KDictionaryExtension
{
    public static void Add<TKey, TValue>(this IDictionary<TKey, TValue> dict, Pair<TKey, TValue> pair) => dict.Add(pair.Key, pair.Value);

    public static bool TryAdd<TKey, TValue>(this IDictionary<TKey, TValue> dict, Pair<TKey, TValue> pair)
    {
        if (dict.ContainsKey(pair.Key)) return false;
        dict.Add(pair.Key, pair.Value);
        return true;
    }

    public static bool NotContainsKey<TKey, TValue>(this IDictionary<TKey, TValue> dict, TKey key) => !dict.ContainsKey(key);

    public static void AddOrCreate<TKey, TValue>(this IDictionary<TKey, List<TValue>> dict, TKey key, TValue value)
    {
        if (dict.TryGetValue(key, out var values)) values.Add(value);
        else dict.Add(key, [value]);
    }

    public static void AddOrCreate<TKey, TValue>(this IDictionary<TKey, HashSet<TValue>> dict, TKey key, TValue value)
    {
        if (dict.TryGetValue(key, out var values)) values.Add(value);
        else dict.Add(key, [value]);
    }

    public static void AddOrCreate<TKey, TValue>(this IDictionary<TKey, ListHashSet<TValue>> dict, TKey key, TValue value)
    {
        if (dict.TryGetValue(key, out var values)) values.AddItem(value);
        else dict.Add(key, [value]);
    }

    /// <summary>Removes one occurrence of the value from the key's list, and the key if its list is empty then.</summary>
    public static void DecreaseOrRemove<TKey, TValue>(this IDictionary<TKey, List<TValue>> dict, TKey key, TValue value)
    {
        if (!dict.TryGetValue(key, out var values)) return;
        values.Remove(value);
        if (values.Count == 0) dict.Remove(key);
    }

    public static void DecreaseOrRemove<TKey, TValue>(this IDictionary<TKey, HashSet<TValue>> dict, TKey key, TValue value)
    {
        if (!dict.TryGetValue(key, out var values)) return;
        values.Remove(value);
        if (values.Count == 0) dict.Remove(key);
    }

    /// <summary>Removes all entries whose value matches. The predicate must not change the dictionary.</summary>
    public static void RemoveWithValues<TKey, TValue>(this IDictionary<TKey, TValue> dict, Predicate<TValue> valuePredicate)
    {
        List<TKey> keys = [];
        foreach (var (key, value) in dict)
            if (valuePredicate(value)) keys.Add(key);
        foreach (var key in keys) dict.Remove(key);
    }

    public static void DoIfValue<TKey, TValue>(this IDictionary<TKey, TValue> dict, Predicate<TValue> valuePredicate,
        EngineAction<TKey, TValue>? doAction)
    {
        foreach (var (key, value) in dict)
            if (valuePredicate(value)) doAction?.Invoke(key, value);
    }

    /// <summary>Adds the entries whose keys do not exist yet. For duplicate keys, the first one is used.</summary>
    public static void InsertListToDictionary<TKey, TValue, TProvider>(this Dictionary<TKey, TValue> dictionary,
        List<TProvider> concretePairProviders)
        where TKey : notnull where TProvider : IDictionaryPairProvider<TKey, TValue>
    {
        foreach (var provider in concretePairProviders) dictionary.TryAddPair(provider);
    }

    public static bool TryAddPair<TKey, TValue>(this Dictionary<TKey, TValue> dictionary,
        IDictionaryPairProvider<TKey, TValue> pairProvider)
        where TKey : notnull
    {
        var key = pairProvider.DictionaryKey;
        if (dictionary.ContainsKey(key)) return false;
        dictionary.Add(key, pairProvider.DictionaryValue);
        return true;
    }

    /// <summary>Removes the provider's key, whatever its value is.</summary>
    public static bool TryRemovePair<TKey, TValue>(this Dictionary<TKey, TValue> dictionary,
        IDictionaryPairProvider<TKey, TValue> pairProvider)
        where TKey : notnull => dictionary.Remove(pairProvider.DictionaryKey);
}

public static class TempListExtension
{
    /// <summary>
    /// Returns the list if it is not null. Otherwise returns a new list with the other list's elements, with null for those of another
    /// type.
    /// </summary>
    public static List<TTo> GetOrAssignIfNullFrom<TTo, TFrom>(this List<TTo>? toList, List<TFrom> fromList) where TTo : class =>
        toList ?? [.. fromList.Select(element => (element as TTo)!)];
}
