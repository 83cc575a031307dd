/*
 * Wraps a hash set, to which the set operations are passed on, and converts it to and from two
 * authored fields. No other member calls Serialize or Deserialize, so the owner must call the
 * first before the fields are stored and the second after they are loaded.
 */
namespace Norvane;

/// <summary>
/// A set that can be copied to serializable fields and back. The fields are only up to date right after <see cref="Serialize"/> or <see
/// cref="Deserialize"/>.
/// </summary>
[Toolkit]
public class SerializableHashSet<T> : ISet<T>
{
    HashSet<T> _set = [];
    /// <summary>
    /// Holds one half of the stored set; the other is the object list below. Both are written and
    /// read together, so they must come from the same Serialize call.
    /// </summary>
    [Authored] string _serializedJson_set = "";
    [Authored] List<EngineObject> _serializedObject_set = [];

    public void Serialize() => HSerialization.GraphSerialize(_set, out _serializedObject_set, out _serializedJson_set);

    public void Deserialize()
    {
        HSerialization.GraphDeserialize<HashSet<T>>(out var stored, _serializedObject_set, _serializedJson_set);
        // Replaces the whole set, dropping changes made since the last Serialize. A null result
        // becomes an empty set, because the other members use _set without a check.
        _set = stored ?? [];
    }

    public int Count => _set.Count;
    public bool IsReadOnly => false;
    public bool Add(T item) => _set.Add(item);
    void ICollection<T>.Add(T item) => _set.Add(item);
    public bool Remove(T item) => _set.Remove(item);
    public void Clear() => _set.Clear();
    public bool Contains(T item) => _set.Contains(item);
    public void CopyTo(T[] array, int arrayIndex) => _set.CopyTo(array, arrayIndex);
    public HashSet<T>.Enumerator GetEnumerator() => _set.GetEnumerator();
    IEnumerator<T> IEnumerable<T>.GetEnumerator() => _set.GetEnumerator();
    System.Collections.IEnumerator System.Collections.IEnumerable.GetEnumerator() => _set.GetEnumerator();

    public void ExceptWith(IEnumerable<T> other) => _set.ExceptWith(other);
    public void IntersectWith(IEnumerable<T> other) => _set.IntersectWith(other);
    public void SymmetricExceptWith(IEnumerable<T> other) => _set.SymmetricExceptWith(other);
    public void UnionWith(IEnumerable<T> other) => _set.UnionWith(other);
    public bool IsProperSubsetOf(IEnumerable<T> other) => _set.IsProperSubsetOf(other);
    public bool IsProperSupersetOf(IEnumerable<T> other) => _set.IsProperSupersetOf(other);
    public bool IsSubsetOf(IEnumerable<T> other) => _set.IsSubsetOf(other);
    public bool IsSupersetOf(IEnumerable<T> other) => _set.IsSupersetOf(other);
    public bool Overlaps(IEnumerable<T> other) => _set.Overlaps(other);
    /// <summary>
    /// Ignores order and repetition: {1, 2} equals the sequence 2, 1, 1.
    /// </summary>
    public bool SetEquals(IEnumerable<T> other) => _set.SetEquals(other);
}
