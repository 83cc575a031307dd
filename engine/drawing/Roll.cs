using System.Collections;

namespace Engine;

/// <summary>The active components of a type, in the order in which they were enabled. It can change during iteration.</summary>
sealed class Roll<T> : IEnumerable<T?> where T : Component
{
    readonly List<T?> items = [];
    readonly Dictionary<T, int> places = [];

    public Roll() => Statics.OnReset(() =>
    {
        items.Clear();
        places.Clear();
    });

    public int Count => places.Count;

    public void Add(T item)
    {
        if (places.TryAdd(item, items.Count)) items.Add(item);
    }

    public void Remove(T item)
    {
        if (places.Remove(item, out var place)) items[place] = null;
    }

    /// <summary>Removes the gaps, which appear as null during iteration. Don't call it while iterating.</summary>
    public void Close()
    {
        if (items.Count < places.Count * 2 + 16 && items.Count - places.Count < 64) return;
        var next = 0;
        for (var i = 0; i < items.Count; i++)
        {
            if (items[i] is not { } item) continue;
            places[item] = next;
            items[next++] = item;
        }
        items.RemoveRange(next, items.Count - next);
    }

    public Enumerator GetEnumerator() => new(items);
    IEnumerator<T?> IEnumerable<T?>.GetEnumerator() => GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public struct Enumerator(List<T?> items) : IEnumerator<T?>
    {
        int at = -1;

        public readonly T? Current => items[at];
        readonly object? IEnumerator.Current => Current;
        public bool MoveNext() => ++at < items.Count;
        public void Reset() => at = -1;
        public readonly void Dispose() { }
    }
}
