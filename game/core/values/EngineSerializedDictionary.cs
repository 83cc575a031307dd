namespace Blastrix;

/// <summary>A dictionary that content files and saves can contain. The game derives a closed type for each combination it needs.</summary>
public class EngineSerializedDictionary<TKey, TValue> : Dictionary<TKey, TValue> where TKey : notnull;

[Toolkit]
public class IntIntDictionary : EngineSerializedDictionary<int, int>;
[Toolkit]
public class IntFloatDictionary : EngineSerializedDictionary<int, float>;

public static class DictionaryExtensions
{
    /// <summary>Sorts the entries by key, for enumeration and for the save file.</summary>
    public static void Sort<T>(this Dictionary<int, T> dictionary)
    {
        // After Clear, a dictionary enumerates in insertion order.
        var entries = dictionary.OrderBy(entry => entry.Key).ToArray();
        dictionary.Clear();
        foreach (var (key, value) in entries) dictionary.Add(key, value);
    }
}
