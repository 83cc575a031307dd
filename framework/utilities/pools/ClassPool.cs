namespace Norvane;

/// <summary>A first-in, first-out pool of plain objects that are expensive to build, all created from the same key.</summary>
public class ClassPool<TKey, T> where T : class, new()
{
    const int MaxEmptyEntriesSkipped = 1000;

    List<T?> _activeObjectList = [];
    HashSet<T?> _activeObjectSet = [];
    List<T?> _inactiveObjectList = [];
    HashSet<T?> _inactiveObjectSet = [];
    bool _isInitialized;

    protected TKey _key = default!;

    public bool IsInitialized => _isInitialized;

    public void Initialize(TKey key, IEnumerable<T> alreadyInstantiatedObjects, int initialCloneCount)
    {
        _key = key;
        (_activeObjectList, _activeObjectSet, _inactiveObjectList, _inactiveObjectSet) = ([], [], [], []);
        RegisterInstantiatedObjects(alreadyInstantiatedObjects);
        for (var i = 0; i < initialCloneCount; i++) Clone();
        OnInitializePool();
        _isInitialized = true;
    }

    protected virtual void OnInitializePool() { }

    /// <summary>Creates a new object. Subclasses build it from the key.</summary>
    protected virtual T? CloneOperation() => new();

    public void RegisterInstantiatedObjects(IEnumerable<T> objects)
    {
        foreach (var item in objects)
            if (_inactiveObjectSet.Add(item)) _inactiveObjectList.Add(item);
    }

    public T? Retrieve()
    {
        T? item = null;
        for (var tries = 0; item is null && tries <= MaxEmptyEntriesSkipped; tries++) item = TakeOldest();
        if (item is null) return null;

        _activeObjectSet.Add(item);
        _activeObjectList.Add(item);
        return item;
    }

    T? TakeOldest()
    {
        if (_inactiveObjectList.Count == 0) Clone();
        var item = _inactiveObjectList[0];
        _inactiveObjectList.RemoveAt(0);
        _inactiveObjectSet.Remove(item);
        return item;
    }

    public void Return(T item)
    {
        if (!TakeBack(item)) Log.Error($"Somethings really fishy, {item} wasn't considered as active by this pool");
    }

    /// <summary>Returns an object whose owner is being destroyed. Does nothing if it was already returned.</summary>
    public void ReturnForDestroy(T item) => TakeBack(item);

    bool TakeBack(T item)
    {
        if (!_activeObjectSet.Remove(item)) return false;
        _activeObjectList.Remove(item);
        _inactiveObjectList.Add(item);
        _inactiveObjectSet.Add(item);
        return true;
    }

    void Clone()
    {
        var item = CloneOperation();
        _inactiveObjectList.Add(item);
        _inactiveObjectSet.Add(item);
    }
}

/// <summary>The initial contents of one key's pool.</summary>
public record struct ClassPoolInitializeArgs<TKey, T>(TKey Key, int InitialCount, List<T> AlreadyInstantiatedObjects)
{
    public TKey Key = Key;
    public int InitialCount = InitialCount;
    public List<T> AlreadyInstantiatedObjects = AlreadyInstantiatedObjects;
}

/// <summary>Keeps one pool per key, so that callers only need the key.</summary>
public static class ClassPoolDictionary<TKey, TPool, T>
    where TKey : notnull
    where TPool : ClassPool<TKey, T>, new()
    where T : class, new()
{
    static readonly Dictionary<TKey, TPool> _classPoolDictionary = [];

    static ClassPoolDictionary() => Statics.OnReset(_classPoolDictionary.Clear);

    /// <summary>Creates the pools in advance. Keys that already have a pool are skipped.</summary>
    public static void Initialize(IEnumerable<ClassPoolInitializeArgs<TKey, T>> initialKeys)
    {
        foreach (var (key, count, objects) in initialKeys)
            if (!_classPoolDictionary.ContainsKey(key)) AddPool(key, objects, count);
    }

    public static T? Retrieve(TKey key) =>
        (_classPoolDictionary.TryGetValue(key, out var pool) ? pool : AddPool(key, [], 1)).Retrieve();

    public static void Return(TKey key, T value)
    {
        if (_classPoolDictionary.TryGetValue(key, out var pool)) pool.Return(value);
    }

    static TPool AddPool(TKey key, List<T> objects, int count)
    {
        var pool = new TPool();
        pool.Initialize(key, objects ?? [], count);
        return _classPoolDictionary[key] = pool;
    }
}
