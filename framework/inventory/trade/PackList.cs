/*
 * Wraps one List and forwards the IList operations to it, so that a derived type can be passed
 * around as a single value and still be used as a list.
 */
namespace Norvane;

/// <summary>An ordered list of packs as one value. In content files it is written as a plain list.</summary>
public abstract class PackList<T> : IList<T> where T : class
{
    [Authored] List<T> _list;

    /// <summary>
    /// Keeps the given list itself, so changes made through either reference show up in both.
    /// </summary>
    protected PackList(List<T> list) => _list = list;

    public int Count => _list.Count;
    public bool IsReadOnly => false;
    public T this[int index] { get => _list[index]; set => _list[index] = value; }
    public void Add(T pack) => _list.Add(pack);
    public void Insert(int index, T pack) => _list.Insert(index, pack);
    public void RemoveAt(int index) => _list.RemoveAt(index);
    public bool Remove(T pack) => _list.Remove(pack);
    public bool Contains(T pack) => _list.Contains(pack);
    public int IndexOf(T pack) => _list.IndexOf(pack);
    public void CopyTo(T[] array, int arrayIndex) => _list.CopyTo(array, arrayIndex);
    public void Clear() => _list.Clear();
    /// <summary>
    /// Returns the list's struct enumerator, so a foreach over the concrete type allocates nothing;
    /// the interface versions below box it.
    /// </summary>
    public List<T>.Enumerator GetEnumerator() => _list.GetEnumerator();
    IEnumerator<T> IEnumerable<T>.GetEnumerator() => _list.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => _list.GetEnumerator();
}
