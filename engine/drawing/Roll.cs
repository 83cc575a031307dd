using System.Collections;

namespace Engine;

/// <summary>The active components of a type, in the order in which they were enabled. It can change during iteration.</summary>
sealed class Roll<T> : IEnumerable<T?> where T : Component
{
    readonly List<T?> _items = [];
    readonly Dictionary<T, int> _places = [];

    public Roll() => Statics.OnReset(() =>
    {
        _items.Clear();
        _places.Clear();
    });

    public int Count => _places.Count;

    public void Add(T item)
    {
        if (_places.TryAdd(item, _items.Count)) _items.Add(item);
    }

    public void Remove(T item)
    {
        if (_places.Remove(item, out var place)) _items[place] = null;
    }

    /// <summary>Removes the gaps, which appear as null during iteration. Don't call it while iterating.</summary>
    public void Close()
    {
        if (_items.Count < _places.Count * 2 + 16 && _items.Count - _places.Count < 64) return;
        var next = 0;
        for (var i = 0; i < _items.Count; i++)
        {
            if (_items[i] is not { } item) continue;
            _places[item] = next;
            _items[next++] = item;
        }
        _items.RemoveRange(next, _items.Count - next);
    }

    public Enumerator GetEnumerator() => new(_items);
    IEnumerator<T?> IEnumerable<T?>.GetEnumerator() => GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();

    public struct Enumerator(List<T?> items) : IEnumerator<T?>
    {
        int _at = -1;

        public readonly T? Current => items[_at];
        readonly object? IEnumerator.Current => Current;
        public bool MoveNext() => ++_at < items.Count;
        public void Reset() => _at = -1;
        public readonly void Dispose() { }
    }
}
