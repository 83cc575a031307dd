using System.Text.Json;

namespace Norvane;

/// <summary>A dictionary that is synced with a map field of the player's cloud document and raises an event for each change.</summary>
public class SyncedDictionaryVar<TKey, TValue>
    : IDictionary<TKey, TValue>, IDictionary, ISyncVar<Dictionary<TKey, TValue>>, IContainerSyncDateUpdater where TKey : notnull
{
    [Authored] Dictionary<TKey, TValue> _dictionary = [];
    [Authored] bool _isDirty;

    public event Action<TKey, TValue>? onElementAdded;
    public event Action<TKey, TValue>? onElementRemoved;
    /// <summary>Raised with the key, the old value and the new value.</summary>
    public event Action<TKey, TValue, TValue>? onElementChanged;
    public event Action? onDictionaryCleared;
    /// <summary>Raised after each change of elements, but not when the whole dictionary is replaced.</summary>
    public event Action? onDictionaryChanged;
    public event Action<Dictionary<TKey, TValue>, Dictionary<TKey, TValue>>? onValueChanged;

    public int Count => _dictionary.Count;
    public ICollection<TKey> Keys => _dictionary.Keys;
    public ICollection<TValue> Values => _dictionary.Values;
    public bool IsReadOnly => false;
    public bool IsFixedSize => false;
    public bool IsSynchronized => false;
    public object SyncRoot => ((ICollection)_dictionary).SyncRoot;
    public Type ValueType => typeof(Dictionary<TKey, TValue>);
    public string ValueTypeName => GetType().Name;
    public ICloudDatabaseSynced? SyncedData { get; protected set; }

    public TValue this[TKey key]
    {
        get => _dictionary[key];
        set
        {
            if (!_dictionary.TryGetValue(key, out var old)) Add(key, value);
            else if (DetectChange(old, value))
            {
                _dictionary[key] = value;
                onElementChanged?.Invoke(key, old, value);
                NotifyChanged();
            }
        }
    }

    public Dictionary<TKey, TValue> Value
    {
        get => _dictionary;
        set
        {
            var old = _dictionary;
            _dictionary = value ?? [];
            if (ReferenceEquals(value, old)) return;
            onValueChanged?.Invoke(old, _dictionary);
            IsDirty = true;
        }
    }

    /// <summary>
    /// The setter never throws for invalid data, because that would skip the rest of the table. It logs what it cannot use.
    /// </summary>
    public object? BoxedValue
    {
        get => _dictionary;
        set
        {
            var old = _dictionary;
            switch (value)
            {
                case IEnumerable<KeyValuePair<object, object?>> pairs:
                    _dictionary = [];
                    foreach (var (key, item) in pairs)
                        if (!TryConvertInstance(key, item))
                            Log.Error($"Invalid key or value type: {key?.GetType().Name}, {item?.GetType().Name}");
                    break;
                case IDictionary map:
                    _dictionary = [];
                    foreach (var key in map.Keys)
                        if (!TryConvertInstance(key, map[key])) Log.Error($"Invalid key or value type: {key}, {map[key]}");
                    break;
                case string json:
                    if (Read(json) is not { } read) return;
                    _dictionary = read;
                    break;
                default:
                    Log.Exception(new ArgumentException("Invalid value type for SyncedDictionaryVar, type: " + value?.GetType().FullName));
                    return;
            }
            onValueChanged?.Invoke(old, _dictionary);
        }
    }

    public bool IsDirty
    {
        get => _isDirty;
        set
        {
            if (value) SyncedData?.DeclareLocalDataIsUpdated();
            _isDirty = value;
        }
    }

    public void IntroduceDatabaseSynced(ICloudDatabaseSynced syncedData) => SyncedData = syncedData;

    /// <summary>Sets the dictionary from a JSON object. Unreadable text is logged and changes nothing.</summary>
    public void ParseValue(string value)
    {
        if (Read(value) is { } read) Value = read;
    }

    /// <summary>Does nothing if the key already exists.</summary>
    public void Add(TKey key, TValue value)
    {
        if (!_dictionary.TryAdd(key, value)) return;
        onElementAdded?.Invoke(key, value);
        NotifyChanged();
    }

    public bool Remove(TKey key)
    {
        if (!_dictionary.Remove(key, out var old)) return false;
        onElementRemoved?.Invoke(key, old);
        NotifyChanged();
        return true;
    }

    public void Clear()
    {
        if (_dictionary.Count == 0) return;
        _dictionary.Clear();
        onDictionaryCleared?.Invoke();
        NotifyChanged();
    }

    public void Add(KeyValuePair<TKey, TValue> item) => Add(item.Key, item.Value);
    public bool Remove(KeyValuePair<TKey, TValue> item) => Contains(item) && Remove(item.Key);
    public bool Contains(KeyValuePair<TKey, TValue> item) => _dictionary.TryGetValue(item.Key, out var held)
        && !DetectChange(held, item.Value);
    public bool ContainsKey(TKey key) => _dictionary.ContainsKey(key);
    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value) => _dictionary.TryGetValue(key, out value);
    public Dictionary<TKey, TValue>.Enumerator GetEnumerator() => _dictionary.GetEnumerator();

    public void CopyTo(KeyValuePair<TKey, TValue>[] array, int arrayIndex)
    {
        CheckRoom(array, arrayIndex, nameof(arrayIndex));
        foreach (var pair in _dictionary) array[arrayIndex++] = pair;
    }

    ICollection IDictionary.Keys => _dictionary.Keys;
    ICollection IDictionary.Values => _dictionary.Values;

    object? IDictionary.this[object key]
    {
        get => key is TKey typedKey ? this[typedKey] : null;
        set
        {
            if (key is TKey typedKey && value is TValue typedValue) this[typedKey] = typedValue;
        }
    }

    void IDictionary.Add(object key, object? value)
    {
        if (key is TKey typedKey && value is TValue typedValue) Add(typedKey, typedValue);
    }

    void IDictionary.Remove(object key)
    {
        if (key is TKey typedKey) Remove(typedKey);
    }

    void ICollection.CopyTo(Array array, int index)
    {
        CheckRoom(array, index, nameof(index));
        if (array.Rank != 1) throw new ArgumentException("Only single dimensional arrays are supported for the requested action.");
        var element = array.GetType().GetElementType();
        if (element != typeof(KeyValuePair<TKey, TValue>) && element != typeof(DictionaryEntry) && element != typeof(object))
            throw new ArgumentException("Invalid array type");
        ((ICollection)_dictionary).CopyTo(array, index);
    }

    bool IDictionary.Contains(object key) => key is TKey typedKey && ContainsKey(typedKey);
    IEnumerator<KeyValuePair<TKey, TValue>> IEnumerable<KeyValuePair<TKey, TValue>>.GetEnumerator() => GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
    IDictionaryEnumerator IDictionary.GetEnumerator() => ((IDictionary)_dictionary).GetEnumerator();

    /// <summary>Adds a pair from the cloud's map. Returns false if it cannot be converted or the key already exists.</summary>
    protected virtual bool TryConvertInstance(object? key, object? value) =>
        SyncVarExtension.TryConvertTo<TKey>(key, out var typedKey) && SyncVarExtension.TryConvertTo<TValue>(value, out var typedValue)
        && _dictionary.TryAdd(typedKey, typedValue);

    protected bool DetectChange(TValue currentValue, TValue newValue) => !EqualityComparer<TValue>.Default.Equals(currentValue, newValue);

    void NotifyChanged()
    {
        onDictionaryChanged?.Invoke();
        IsDirty = true;
    }

    void CheckRoom(Array array, int start, string startName)
    {
        ArgumentNullException.ThrowIfNull(array);
        if (start < 0 || start >= array.Length) throw new ArgumentOutOfRangeException(startName);
        if (array.Length - start < Count)
            throw new ArgumentException(
                $"The number of elements in the source dictionary is greater than the available space from {startName} to the end of the destination array.");
    }

    static Dictionary<TKey, TValue>? Read(string json)
    {
        try { return JsonSerializer.Deserialize<Dictionary<TKey, TValue>>(json) ?? []; }
        catch (JsonException error)
        {
            Log.Exception(error);
            return null;
        }
    }
}
