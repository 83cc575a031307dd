namespace Norvane;

/// <summary>A shared list that raises events when it is changed through its own methods.</summary>
public class ListDataSet<T> : DataSet
{
    [Authored] protected List<T> _list = [];

    public event Action? onListModified;
    public event Action<T>? onItemAdded;

    /// <summary>The underlying list. Changing it directly raises no events.</summary>
    public List<T> List => _list;
    public int Count => _list.Count;

    public T this[int index]
    {
        get => _list[index];
        set => _list[index] = value;
    }

    public T Get(int index) => _list[index];
    public void Set(int index, T value) => _list[index] = value;
    public void RemoveAt(int index) => _list.RemoveAt(index);
    public bool Contains(T value) => _list.Contains(value);

    public void Add(T value)
    {
        _list.Add(value);
        onItemAdded?.Invoke(value);
        onListModified?.Invoke();
    }

    public void Remove(T value)
    {
        _list.Remove(value);
        onListModified?.Invoke();
    }
}
