namespace Norvane;

/// <summary>
/// Lends scratch collections for one pass of work. Each comes empty, the one returned first goes out first, and a steady
/// rhythm of taking and returning allocates nothing.
/// </summary>
public abstract class ScratchPool<TCollection, T> where TCollection : class, ICollection<T>, new()
{
    static readonly HashSet<TCollection> _activeLists = new(ReferenceEqualityComparer.Instance);
    static readonly Queue<TCollection> _inactiveLists = new();

    public static TCollection Get()
    {
        if (!_inactiveLists.TryDequeue(out var collection)) collection = new();
        _activeLists.Add(collection);
        return collection;
    }

    /// <summary>Takes a lent collection back; one that is not out on loan stays as it is, or two users could get it at once.</summary>
    public static void Return(TCollection instance)
    {
        if (!_activeLists.Remove(instance)) return;
        instance.Clear();
        _inactiveLists.Enqueue(instance);
    }
}

public abstract class HListPool<T> : ScratchPool<List<T>, T>;

public abstract class HHashSetPool<T> : ScratchPool<HashSet<T>, T>;

public abstract class HDictionaryPool<TKey, TValue> : ScratchPool<Dictionary<TKey, TValue>, KeyValuePair<TKey, TValue>>
    where TKey : notnull;

/// <summary>Lends and takes back a dictionary that the caller keeps in a field.</summary>
public static class HPoolUtility
{
    public static void AssignDictionary<TKey, TValue>(ref Dictionary<TKey, TValue>? dictionary) where TKey : notnull =>
        dictionary = HDictionaryPool<TKey, TValue>.Get();

    public static void ReturnDictionary<TKey, TValue>(ref Dictionary<TKey, TValue>? dictionary) where TKey : notnull
    {
        if (dictionary is not null) HDictionaryPool<TKey, TValue>.Return(dictionary);
        dictionary = null;
    }
}
