namespace Norvane;

/// <summary>A first-in, first-out pool of scratch collections. They are handed out empty, and steady use allocates nothing.</summary>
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

    /// <summary>Returns a collection to the pool. One that is not in use is ignored, or it could be handed to two users at once.</summary>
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

/// <summary>Gets and returns a pooled dictionary that the caller keeps in a field.</summary>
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
