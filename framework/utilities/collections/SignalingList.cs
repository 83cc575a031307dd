namespace Norvane;

/// <summary>
/// A list with events for every change. They are raised after the change, with <see cref="onChange"/> last. If <see cref="IsUnique"/> is
/// set, the list contains no duplicates, which suits lists of requesters.
/// </summary>
public class SignalingList<TAbstract, TConcrete> : IList<TAbstract> where TConcrete : TAbstract
{
    readonly List<TAbstract> _list = [];
    [Authored] List<TConcrete> _concreteList = [];
    [Authored] bool _unique;
    readonly HashSet<TAbstract> _set = [];
    bool _isInitialized;

    public event Action<SignalingList<TAbstract, TConcrete>, TAbstract>? onAdd;
    public event Action<SignalingList<TAbstract, TConcrete>, TAbstract>? onRemove;
    public event Action<SignalingList<TAbstract, TConcrete>>? onChange;
    /// <summary>Raised when an item was replaced. Arguments: list, index, old item, new item.</summary>
    public event Action<SignalingList<TAbstract, TConcrete>, int, TAbstract, TAbstract>? onSetIndex;

    /// <summary>Set it before the first item is added.</summary>
    public bool IsUnique { get => _unique; set => _unique = value; }

    /// <summary>The items as a set. Only correct if the list is unique.</summary>
    public HashSet<TAbstract> Set => _set;
    public bool IsInitialized => _isInitialized;
    public int Count => _list.Count;
    public bool IsReadOnly => false;

    /// <summary>Adds the items from the content, once and without events.</summary>
    public void InitializeIfNot()
    {
        if (_isInitialized) return;
        foreach (var item in _concreteList)
            if (_set.Add(item) || !_unique) _list.Add(item);
        _isInitialized = true;
    }

    public TAbstract this[int index]
    {
        get => _list[index];
        set
        {
            var old = _list[index];
            if (_unique && _set.Contains(value)) return;
            _list[index] = value;
            if (_set.Add(value)) _set.Remove(old);
            onSetIndex?.Invoke(this, index, old, value);
            onChange?.Invoke(this);
        }
    }

    public void Add(TAbstract item) => Insert(_list.Count, item);

    public void Insert(int index, TAbstract item)
    {
        if (_unique && _set.Contains(item)) return;
        _list.Insert(index, item);
        _set.Add(item);
        onAdd?.Invoke(this, item);
        onChange?.Invoke(this);
    }

    public bool Remove(TAbstract item)
    {
        if (!_set.Remove(item) && _unique) return false;
        var isFound = _list.Remove(item);
        // Unless the list is unique, also raised for an item that it did not contain.
        onRemove?.Invoke(this, item);
        onChange?.Invoke(this);
        return isFound;
    }

    public void RemoveAt(int index)
    {
        var item = _list[index];
        _list.RemoveAt(index);
        _set.Remove(item);
        onRemove?.Invoke(this, item);
        onChange?.Invoke(this);
    }

    /// <summary>Raises one change event, and none for the individual items.</summary>
    public void Clear()
    {
        _set.Clear();
        _list.Clear();
        onChange?.Invoke(this);
    }

    public bool Contains(TAbstract item) => _unique ? _set.Contains(item) : _list.Contains(item);
    public int IndexOf(TAbstract item) => _list.IndexOf(item);
    public void CopyTo(TAbstract[] array, int arrayIndex) => _list.CopyTo(array, arrayIndex);
    public List<TAbstract>.Enumerator GetEnumerator() => _list.GetEnumerator();
    IEnumerator<TAbstract> IEnumerable<TAbstract>.GetEnumerator() => _list.GetEnumerator();
    System.Collections.IEnumerator System.Collections.IEnumerable.GetEnumerator() => _list.GetEnumerator();
}

/// <summary>For items whose type in the content is the same as that of the list.</summary>
public class SignalingList<T> : SignalingList<T, T>;
