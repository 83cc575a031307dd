namespace Norvane;

/// <summary>
/// A dictionary with events for added, removed and changed values. Operations with a key add the entries from the content first. Before
/// other operations, call <see cref="InitializeIfNot"/>.
/// </summary>
public class SignalingDictionary<TKeyAbs, TValueAbs, TKeyCon, TValueCon> : IDictionary<TKeyAbs, TValueAbs>
    where TKeyAbs : notnull where TKeyCon : TKeyAbs where TValueCon : TValueAbs
{
    readonly Dictionary<TKeyAbs, TValueAbs> _dictionary = [];
    bool _isInitialized;
    [Authored] List<Setup> _setups = [];

    public event Action<SignalingDictionary<TKeyAbs, TValueAbs, TKeyCon, TValueCon>, TKeyAbs, TValueAbs>? onAdd;
    /// <summary>Raised when a key was removed, with its value.</summary>
    public event Action<SignalingDictionary<TKeyAbs, TValueAbs, TKeyCon, TValueCon>, TKeyAbs, TValueAbs>? onRemove;
    /// <summary>Raised after both of the others, and also when the value of a key was changed.</summary>
    public event Action<SignalingDictionary<TKeyAbs, TValueAbs, TKeyCon, TValueCon>>? onChange;

    public ICollection<TKeyAbs> Keys => _dictionary.Keys;
    public ICollection<TValueAbs> Values => _dictionary.Values;
    public int Count => _dictionary.Count;
    public bool IsReadOnly => false;

    /// <summary>Adds the entries from the content, once and without events.</summary>
    public void InitializeIfNot()
    {
        if (_isInitialized) return;
        foreach (var setup in _setups) _dictionary.Add(setup.Key, setup.Value);
        _isInitialized = true;
    }

    public TValueAbs this[TKeyAbs key]
    {
        get
        {
            InitializeIfNot();
            return _dictionary[key];
        }
        set
        {
            InitializeIfNot();
            var isKnown = _dictionary.TryGetValue(key, out var old);
            if (isKnown && EqualityComparer<TValueAbs>.Default.Equals(old, value)) return;
            _dictionary[key] = value;
            if (!isKnown) onAdd?.Invoke(this, key, value);
            onChange?.Invoke(this);
        }
    }

    public void Add(TKeyAbs key, TValueAbs value)
    {
        InitializeIfNot();
        _dictionary.Add(key, value);
        onAdd?.Invoke(this, key, value);
        onChange?.Invoke(this);
    }

    public bool Remove(TKeyAbs key)
    {
        InitializeIfNot();
        if (!_dictionary.Remove(key, out var old)) return false;
        onRemove?.Invoke(this, key, old);
        onChange?.Invoke(this);
        return true;
    }

    public bool ContainsKey(TKeyAbs key) => _dictionary.ContainsKey(key);
    public bool TryGetValue(TKeyAbs key, [MaybeNullWhen(false)] out TValueAbs value) => _dictionary.TryGetValue(key, out value);

    // The overloads with pairs, and Clear, raise no events.
    public void Add(KeyValuePair<TKeyAbs, TValueAbs> item) => _dictionary.Add(item.Key, item.Value);
    public bool Remove(KeyValuePair<TKeyAbs, TValueAbs> item) => _dictionary.Remove(item.Key);
    public bool Contains(KeyValuePair<TKeyAbs, TValueAbs> item) => _dictionary.ContainsKey(item.Key);
    public void Clear() => _dictionary.Clear();
    public void CopyTo(KeyValuePair<TKeyAbs, TValueAbs>[] array, int arrayIndex) =>
        ((ICollection<KeyValuePair<TKeyAbs, TValueAbs>>)_dictionary).CopyTo(array, arrayIndex);

    public Dictionary<TKeyAbs, TValueAbs>.Enumerator GetEnumerator() => _dictionary.GetEnumerator();
    IEnumerator<KeyValuePair<TKeyAbs, TValueAbs>> IEnumerable<KeyValuePair<TKeyAbs, TValueAbs>>.GetEnumerator() =>
        _dictionary.GetEnumerator();
    System.Collections.IEnumerator System.Collections.IEnumerable.GetEnumerator() => _dictionary.GetEnumerator();

    public class Setup
    {
        public TKeyCon Key = default!;
        public TValueCon Value = default!;
    }
}

/// <summary>For entries whose types in the content are the same as those of the dictionary.</summary>
public class SignalingDictionary<TKey, TValue> : SignalingDictionary<TKey, TValue, TKey, TValue> where TKey : notnull;
