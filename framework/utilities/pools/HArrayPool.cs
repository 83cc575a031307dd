namespace Norvane;

/// <summary>A pool of scratch arrays of an exact length. Arrays are not cleared between uses.</summary>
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

    /// <summary>Returns an array to the pool. One that is not in use is rejected, or it could be handed to two users at once.</summary>
    public static void Return(T[] instance)
    {
        if (!_activeLists.Remove(instance)) return;
        if (!_inactiveLists.TryGetValue(instance.Length, out var free)) _inactiveLists[instance.Length] = free = new();
        free.Enqueue(instance);
    }
}
