namespace Blastrix;

/// <summary>A look-up table that is written in content files and stored in saves. Each table of the game closes it over its types.</summary>
public class EngineSerializedDictionary<TKey, TValue> : Dictionary<TKey, TValue> where TKey : notnull;

public class IntIntDictionary : EngineSerializedDictionary<int, int>;
public class IntFloatDictionary : EngineSerializedDictionary<int, float>;

public static class DictionaryExtensions
{
    /// <summary>Puts the entries in the order of their keys, for all who walk through them and for the next save.</summary>
    public static void Sort<T>(this Dictionary<int, T> dictionary)
    {
        // An emptied dictionary keeps the order in which it is filled.
        var entries = dictionary.OrderBy(entry => entry.Key).ToArray();
        dictionary.Clear();
        foreach (var (key, value) in entries) dictionary.Add(key, value);
    }
}
