namespace Norvane;

/// <summary>Something that can describe itself as an entry of a dictionary.</summary>
public interface IDictionaryPairProvider<TKey, TValue>
{
    TKey DictionaryKey { get; }
    TValue DictionaryValue { get; }
}

/// <summary>Operations on dictionaries, called as if the dictionary had them; above all, indexes from a key to many values.</summary>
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

    /// <summary>Takes one copy of the value from the key's list, and the key itself once its list is empty.</summary>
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

    /// <summary>Removes every entry whose value meets the test; the test must leave the dictionary alone.</summary>
    public static void RemoveWithValues<TKey, TValue>(this IDictionary<TKey, TValue> dict, Predicate<TValue> valuePredicate)
    {
        List<TKey> keys = [];
        foreach (var (key, value) in dict)
            if (valuePredicate(value)) keys.Add(key);
        foreach (var key in keys) dict.Remove(key);
    }

    public static void DoIfValue<TKey, TValue>(this IDictionary<TKey, TValue> dict, Predicate<TValue> valuePredicate, EngineAction<TKey, TValue>? doAction)
    {
        foreach (var (key, value) in dict)
            if (valuePredicate(value)) doAction?.Invoke(key, value);
    }

    /// <summary>Adds the entries whose keys are new; the first provider of a key wins.</summary>
    public static void InsertListToDictionary<TKey, TValue, TProvider>(this Dictionary<TKey, TValue> dictionary, List<TProvider> concretePairProviders)
        where TKey : notnull where TProvider : IDictionaryPairProvider<TKey, TValue>
    {
        foreach (var provider in concretePairProviders) dictionary.TryAddPair(provider);
    }

    public static bool TryAddPair<TKey, TValue>(this Dictionary<TKey, TValue> dictionary, IDictionaryPairProvider<TKey, TValue> pairProvider)
        where TKey : notnull
    {
        var key = pairProvider.DictionaryKey;
        if (dictionary.ContainsKey(key)) return false;
        dictionary.Add(key, pairProvider.DictionaryValue);
        return true;
    }

    /// <summary>Removes the provider's key, whatever value is stored under it.</summary>
    public static bool TryRemovePair<TKey, TValue>(this Dictionary<TKey, TValue> dictionary, IDictionaryPairProvider<TKey, TValue> pairProvider)
        where TKey : notnull => dictionary.Remove(pairProvider.DictionaryKey);
}

public static class TempListExtension
{
    /// <summary>The list itself if there is one, else the other list's elements, with empty entries for those of another type.</summary>
    public static List<TTo> GetOrAssignIfNullFrom<TTo, TFrom>(this List<TTo>? toList, List<TFrom> fromList) where TTo : class =>
        toList ?? [.. fromList.Select(element => (element as TTo)!)];
}
