namespace Norvane;

/// <summary>Tracks which copies are free (oldest first) and which are in use. Moving a copy between the two takes constant time.</summary>
sealed class PoolBooks<T> where T : EngineObject
{
    readonly LinkedList<T> _free = [], _used = [];
    readonly Dictionary<T, LinkedListNode<T>> _places = [];

    public int FreeCount => _free.Count;
    public int UsedCount => _used.Count;
    public int Count => _places.Count;
    public IEnumerable<T> All => _used.Concat(_free);

    public bool IsUsed(T copy) => _places.TryGetValue(copy, out var node) && node.List == _used;
    public bool IsFree(T copy) => _places.TryGetValue(copy, out var node) && node.List == _free;

    public void AddFree(T copy) => _places[copy] = _free.AddLast(copy);
    public void AddUsed(T copy) => _places[copy] = _used.AddLast(copy);

    public T? OldestFree => _free.First?.Value;
    public T? NewestFree => _free.Last?.Value;

    public void Use(T copy) => Move(copy, _used);
    public void Release(T copy) => Move(copy, _free);

    public void Remove(T copy)
    {
        if (_places.Remove(copy, out var node)) node.List!.Remove(node);
    }

    /// <summary>Removes copies that were destroyed without the pool being told.</summary>
    public void DropDestroyed()
    {
        foreach (var copy in _places.Keys.ToArray())
            if (!copy.IsAlive()) Remove(copy);
    }

    public void Clear()
    {
        _free.Clear();
        _used.Clear();
        _places.Clear();
    }

    // Reuses the list node, so that retrieving and returning allocate nothing.
    void Move(T copy, LinkedList<T> to)
    {
        var node = _places[copy];
        node.List!.Remove(node);
        to.AddLast(node);
    }
}
