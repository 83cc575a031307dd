namespace Norvane;

/// <summary>Lends scratch arrays of exactly the length asked for. They are never cleared: each holds what its last user left.</summary>
public static class HArrayPool<T>
{
    static readonly HashSet<T[]> _activeLists = new(ReferenceEqualityComparer.Instance);
    static readonly Dictionary<int, Queue<T[]>> _inactiveLists = [];

    public static T[] Get(int size)
    {
        var array = _inactiveLists.TryGetValue(size, out var free) && free.TryDequeue(out var used) ? used : new T[size];
        _activeLists.Add(array);
        return array;
    }

    /// <summary>Takes a lent array back; one that is not out on loan is refused, or two users could get it at once.</summary>
    public static void Return(T[] instance)
    {
        if (!_activeLists.Remove(instance)) return;
        if (!_inactiveLists.TryGetValue(instance.Length, out var free)) _inactiveLists[instance.Length] = free = new();
        free.Enqueue(instance);
    }
}
