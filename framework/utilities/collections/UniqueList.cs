namespace Norvane;

/// <summary>A small list without duplicates that raises events for changes.</summary>
public class UniqueList<T>
{
    [Authored] List<T> _elements = [];
    readonly HashSet<T> _set = [];

    public event Action<UniqueList<T>, T>? onAdded;
    public event Action<UniqueList<T>, T>? onRemoved;
    /// <summary>Raised after each of the other two.</summary>
    public event Action<UniqueList<T>>? onChanged;

    /// <summary>The items in order. Do not change this list.</summary>
    public List<T> Elements => _elements;

    public bool Contains(T item) => _set.Contains(item);

    public void Add(T item)
    {
        if (!_set.Add(item)) return;
        _elements.Add(item);
        onAdded?.Invoke(this, item);
        onChanged?.Invoke(this);
    }

    public void Remove(T item)
    {
        if (!_set.Remove(item)) return;
        _elements.Remove(item);
        onRemoved?.Invoke(this, item);
        onChanged?.Invoke(this);
    }

    /// <summary>Replaces all items. Removed items raise no event, and added ones only if requested.</summary>
    public void CreateFrom(List<T> list, bool withEvents)
    {
        _elements.Clear();
        _set.Clear();
        foreach (var item in list)
        {
            if (withEvents) Add(item);
            else if (_set.Add(item)) _elements.Add(item);
        }
    }
}
