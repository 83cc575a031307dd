namespace Norvane;

/// <summary>Tracks which copies are free (oldest first) and which are in use. Moving a copy between the two takes constant time.</summary>
sealed class PoolBooks<T> where T : EngineObject
{
    readonly LinkedList<T> free = [], used = [];
    readonly Dictionary<T, LinkedListNode<T>> places = [];

    public int FreeCount => free.Count;
    public int UsedCount => used.Count;
    public int Count => places.Count;
    public IEnumerable<T> All => used.Concat(free);

    public bool IsUsed(T copy) => places.TryGetValue(copy, out var node) && node.List == used;
    public bool IsFree(T copy) => places.TryGetValue(copy, out var node) && node.List == free;

    public void AddFree(T copy) => places[copy] = free.AddLast(copy);
    public void AddUsed(T copy) => places[copy] = used.AddLast(copy);

    public T? OldestFree => free.First?.Value;
    public T? NewestFree => free.Last?.Value;

    public void Use(T copy) => Move(copy, used);
    public void Release(T copy) => Move(copy, free);

    public void Remove(T copy)
    {
        if (places.Remove(copy, out var node)) node.List!.Remove(node);
    }

    /// <summary>Removes copies that were destroyed without the pool being told.</summary>
    public void DropDestroyed()
    {
        foreach (var copy in places.Keys.ToArray())
            if (!copy.IsAlive()) Remove(copy);
    }

    public void Clear()
    {
        free.Clear();
        used.Clear();
        places.Clear();
    }

    // Reuses the list node, so that retrieving and returning allocate nothing.
    void Move(T copy, LinkedList<T> to)
    {
        var node = places[copy];
        node.List!.Remove(node);
        to.AddLast(node);
    }
}
