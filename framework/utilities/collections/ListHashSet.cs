/*
 * Pairs a hash set, which answers membership and set questions, with a list, which gives order and
 * index. The set is built from the list when Items is first read, and later operations apply their
 * changes to both. Changes by item or index, and Clear, report through events, at a moment that
 * differs between operations. The bulk set operations work on the set alone and then rebuild the
 * list from it.
 */
namespace Norvane;

/// <summary>
/// A set that also keeps its items in order and by index. It only raises events if that is enabled in content. <see cref="List"/> can be
/// filled directly before the first operation, and must only be changed through the set afterwards.
/// </summary>
public class ListHashSet<T> : ISet<T>, IList<T>
{
    /// <summary>
    /// Each flag gates only its own event: with just _enableChangedEvent set, Add calls the
    /// onChanged handlers but not those of onAdd.
    /// </summary>
    [Authored] internal bool _enableAddEvent;
    [Authored] internal bool _enableRemoveEvent;
    [Authored] internal bool _enableChangedEvent;
    public List<T> List = [];

    /// <summary>
    /// Stays empty until Items replaces it, so methods that use this field directly must call
    /// EnsureSet or read Items first.
    /// </summary>
    HashSet<T> _set = [];
    bool _isSetCreated;

    public event Action<ListHashSetAddArgs<T>>? onAdd;
    public event Action<ListHashSetRemoveArgs<T>>? onRemove;
    public event Action<ListHashSetChangeArgs<T>>? onChanged;

    /// <summary>Creates the set from the list on first use.</summary>
    public void EnsureSet() => _ = Items;

    HashSet<T> Items
    {
        get
        {
            if (_isSetCreated) return _set;
            _isSetCreated = true;
            return _set = [.. List];
        }
    }

    public int Count => Items.Count;
    public bool IsReadOnly => false;

    public T this[int index]
    {
        get
        {
            EnsureSet();
            return List[index];
        }
        set
        {
            // A value that is already present leaves everything as it is: with [a, b], setting
            // index 0 to b does nothing.
            if (Items.Contains(value)) return;
            var old = List[index];
            // Both events come before the replacement, so handlers still find the old item in the
            // list and set. Only onChanged sees the new state.
            RaiseRemove(old);
            RaiseAdd(value);
            List[index] = value;
            _set.Remove(old);
            _set.Add(value);
            RaiseChanged();
        }
    }

    public void AddItem(T item) => Add(item);

    public bool Add(T item)
    {
        // The set decides whether the item is new, which avoids searching the list.
        if (!Items.Add(item)) return false;
        List.Add(item);
        RaiseChanged();
        RaiseAdd(item);
        return true;
    }

    void ICollection<T>.Add(T item) => Add(item);

    /// <summary>Inserts the item without checking whether the set already contains it.</summary>
    public void Insert(int index, T item)
    {
        EnsureSet();
        List.Insert(index, item);
        _set.Add(item);
        RaiseChanged();
    }

    public bool Remove(T item)
    {
        // An absent item is rejected here by hash, before the linear search in the list.
        if (!Items.Remove(item)) return false;
        List.Remove(item);
        RaiseChanged();
        RaiseRemove(item);
        return true;
    }

    public void RemoveAt(int index)
    {
        EnsureSet();
        var item = List[index];
        List.RemoveAt(index);
        _set.Remove(item);
        RaiseChanged();
        RaiseRemove(item);
    }

    /// <summary>Raises the events while all items are still in the set. Handlers must not change it.</summary>
    public void Clear()
    {
        EnsureSet();
        // Checked once here, to skip the loop when no event would be raised.
        if (_enableRemoveEvent)
            foreach (var item in List) RaiseRemove(item);
        List.Clear();
        _set.Clear();
        RaiseChanged();
    }

    public bool Contains(T item) => Items.Contains(item);
    /// <summary>
    /// An empty collection gives false here, but true in ContainsAll and ContainsNone.
    /// </summary>
    public bool ContainsAny(ICollection<T> collection) => Items.Overlaps(collection);
    public bool ContainsAll(ICollection<T> collection) => Items.IsSupersetOf(collection);
    public bool ContainsNone(ICollection<T> collection) => !Items.Overlaps(collection);

    public int IndexOf(T item)
    {
        EnsureSet();
        return List.IndexOf(item);
    }

    /// <summary>
    /// Copying and enumerating follow the set, whose order can differ from the indices, for example
    /// after Insert at 0.
    /// </summary>
    public void CopyTo(T[] array, int arrayIndex) => Items.CopyTo(array, arrayIndex);
    public HashSet<T>.Enumerator GetEnumerator() => Items.GetEnumerator();
    IEnumerator<T> IEnumerable<T>.GetEnumerator() => Items.GetEnumerator();
    System.Collections.IEnumerator System.Collections.IEnumerable.GetEnumerator() => Items.GetEnumerator();

    public bool IsProperSubsetOf(IEnumerable<T> other) => Items.IsProperSubsetOf(other);
    public bool IsProperSupersetOf(IEnumerable<T> other) => Items.IsProperSupersetOf(other);
    public bool IsSubsetOf(IEnumerable<T> other) => Items.IsSubsetOf(other);
    public bool IsSupersetOf(IEnumerable<T> other) => Items.IsSupersetOf(other);
    public bool Overlaps(IEnumerable<T> other) => Items.Overlaps(other);
    public bool SetEquals(IEnumerable<T> other) => Items.SetEquals(other);

    // Set operations raise no events, and leave the list in the order of the set.

    public void ExceptWith(IEnumerable<T> other)
    {
        Items.ExceptWith(other);
        RefillList();
    }

    public void IntersectWith(IEnumerable<T> other)
    {
        Items.IntersectWith(other);
        RefillList();
    }

    /// <summary>
    /// Keeps what is in exactly one of the two: {1, 2} with {2, 3} becomes {1, 3}.
    /// </summary>
    public void SymmetricExceptWith(IEnumerable<T> other)
    {
        Items.SymmetricExceptWith(other);
        RefillList();
    }

    public void UnionWith(IEnumerable<T> other)
    {
        Items.UnionWith(other);
        RefillList();
    }

    /// <summary>
    /// Reads _set directly, so callers must have gone through Items before. The List instance stays
    /// the same.
    /// </summary>
    void RefillList()
    {
        List.Clear();
        List.AddRange(_set);
    }

    void RaiseAdd(T item)
    {
        if (_enableAddEvent) onAdd?.Invoke(new(this, item));
    }

    void RaiseRemove(T item)
    {
        if (_enableRemoveEvent) onRemove?.Invoke(new(this, item));
    }

    void RaiseChanged()
    {
        if (_enableChangedEvent) onChanged?.Invoke(new(this));
    }
}

/// <summary>
/// After Add, Sender already contains the item; when an index is set, it does not yet.
/// </summary>
public readonly record struct ListHashSetAddArgs<T>(ListHashSet<T> Sender, T Added);

public readonly record struct ListHashSetRemoveArgs<T>(ListHashSet<T> Sender, T Removed);

public readonly record struct ListHashSetChangeArgs<T>(ListHashSet<T> Sender);
