/*
 * Hands out clones of one engine object and takes them back for reuse, with PoolBooks recording
 * which copies are free and which are in use. Initialize must run first, since it sets the object
 * that Clone copies. Retrieve moves the oldest free copy to the used side and Return moves it
 * back, and both raise events at the point where the free side becomes empty or stops being empty.
 * EngineObjectPoolCreationSetup builds such a pool from authored values.
 */
namespace Norvane;

/// <summary>
/// A simple pool of copies of an engine object, such as a material or an asset. It raises events when it runs out and when a copy
/// becomes available again.
/// </summary>
public class EngineObjectPool
{
    readonly PoolBooks<EngineObject> _books = new();
    readonly UsageCalculator _usageCalculator = new();
    bool _canCloneAtNeed;

    /// <summary>
    /// Raised by Return when no copy was free before it. ReturnForDestroy stays silent.
    /// </summary>
    public event Action<EngineObjectPool>? onObjectBecomeAvailable;
    public event Action<EngineObjectPool>? onNoAvailableObjectLeft;

    public EngineObject ClonedEngineObject { get; private set; } = null!;
    public float AverageInactiveCountPerRetrieve => _usageCalculator.AverageUsageCount;
    public bool HasAvailableObject => _books.FreeCount > 0;

    public void Initialize(EngineObject clonedObject, List<EngineObject> alreadyInstantiatedObjects, int initialCloneCount,
        bool canCloneAtNeed)
    {
        _books.Clear();
        _canCloneAtNeed = canCloneAtNeed;
        ClonedEngineObject = clonedObject;
        RegisterInstantiatedObjects(alreadyInstantiatedObjects);
        for (var i = 0; i < initialCloneCount; i++) Clone();
        _usageCalculator.SetInitial();
    }

    public void RegisterInstantiatedObjects(List<EngineObject> objects)
    {
        foreach (var one in objects)
            if (!_books.IsFree(one)) _books.AddFree(one);
    }

    public EngineObject? Retrieve()
    {
        if (_books.FreeCount == 0 && !_canCloneAtNeed)
        {
            Log.Error("No available object left for " + ClonedEngineObject
                + " pool! But you are trying to retrieve one and _canCloneAtNeed is false! Make it true or make sure you have enough object in pool before retrieval.");
            return null;
        }
        // A free entry can be a destroyed object, because ReturnForDestroy puts dying copies on
        // the free side. Such an entry is not null but not alive, so it is dropped; null means
        // nothing is free, so a clone is added. The loop ends when a live copy is in front.
        while (!_books.OldestFree.IsAlive())
            if (_books.OldestFree is { } destroyed) _books.Remove(destroyed);
            else Clone();

        var copy = _books.OldestFree!;
        _books.Use(copy);
        Sample();
        if (_books.FreeCount == 0) onNoAvailableObjectLeft?.Invoke(this);
        return copy;
    }

    public void Return(EngineObject obj)
    {
        if (!_books.IsUsed(obj))
        {
            Log.Error("Somethings really fishy, " + obj.name + " wasn't considered as active by this pool", obj);
            return;
        }
        // Read before Release, which adds a free copy and would hide that there were none.
        var wasEmpty = _books.FreeCount == 0;
        _books.Release(obj);
        if (wasEmpty) onObjectBecomeAvailable?.Invoke(this);
        Sample();
    }

    public void ReturnForDestroy(EngineObject obj)
    {
        if (!_books.IsUsed(obj)) return;
        _books.Release(obj);
        Sample();
    }

    public void DeleteInactive(int deletedCount)
    {
        for (; deletedCount > 0 && _books.OldestFree is { } copy; deletedCount--)
        {
            _books.Remove(copy);
            Objects.Destroy(copy);
        }
    }

    public void DeleteAllInactive() => DeleteInactive(_books.FreeCount);

    public void Remove()
    {
        foreach (var copy in _books.All) Objects.Destroy(copy);
        _books.Clear();
    }

    public void EvaluateUsage() => _usageCalculator.EvaluateUsage(_books.UsedCount - _books.FreeCount);

    /// <summary>
    /// Free copies weigh 1.5 times here: 4 used and 2 free give 4 - 3 = 1, while the public
    /// EvaluateUsage would pass 2.
    /// </summary>
    void Sample() => _usageCalculator.EvaluateUsage(_books.UsedCount - 1.5f * _books.FreeCount);

    void Clone()
    {
        var copy = Objects.Clone(ClonedEngineObject);
        // The count is read before the copy is added, so the first clone of an empty pool ends in
        // [Pooled_0].
        copy.name = copy.name.Replace("(Clone)", $" [Pooled_{_books.Count}]");
        _books.AddFree(copy);
    }
}

/// <summary>An authored pool of scene objects.</summary>
[Toolkit]
public class SceneObjectPoolCreationSetup : EngineObjectPoolCreationSetup<SceneObject>;

/// <summary>An authored pool of engine objects of one type.</summary>
public class EngineObjectPoolCreationSetup<T> where T : EngineObject
{
    [Authored] T _clonedObject;
    [Authored] List<T> _alreadyInPoolObjects = [];
    [Authored] int _initialCloneCount;

    public EngineObjectPool CreatePool()
    {
        var pool = new EngineObjectPool();
        pool.Initialize(_clonedObject, [.. _alreadyInPoolObjects], _initialCloneCount, canCloneAtNeed: true);
        return pool;
    }
}
