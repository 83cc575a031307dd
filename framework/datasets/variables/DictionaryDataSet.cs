/*
 * Holds shared key-value data, either under a free key type or under an actor's PersistenceID.
 * Authored pairs wait in a list until OnInitializeData copies them into the dictionary, on which
 * the accessors then work directly. Both classes hand out the dictionary itself, so a change made
 * through it changes the shared data too.
 */
namespace Norvane;

/// <summary>A shared dictionary. Entries added before initialization win over the authored ones.</summary>
public class DictionaryDataSet<TKey, TValue> : DataSet where TKey : notnull
{
    [Authored] List<TarvosDictionaryPair<TKey, TValue>> _initialValues = [];
    readonly Dictionary<TKey, TValue> _dictionary = [];

    public Dictionary<TKey, TValue> Dictionary => _dictionary;
    public int Count => _dictionary.Count;

    public TValue this[TKey key]
    {
        get => _dictionary[key];
        set => _dictionary[key] = value;
    }

    public TValue Get(TKey key) => _dictionary[key];
    public void Set(TKey key, TValue value) => _dictionary[key] = value;
    /// <summary>
    /// Throws if the key is already present, whereas Set and the indexer overwrite the entry.
    /// </summary>
    public void Add(TKey key, TValue value) => _dictionary.Add(key, value);
    public void Remove(TKey key) => _dictionary.Remove(key);
    public bool ContainsKey(TKey key) => _dictionary.ContainsKey(key);
    public bool TryGetValue(TKey key, [MaybeNullWhen(false)] out TValue value) => _dictionary.TryGetValue(key, out value);

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // TryAdd keeps an entry that is already there: if code has set a key to 5 and the authored
        // pair says 10, it stays 5. Of two authored pairs with the same key, the first wins.
        foreach (var pair in _initialValues) _dictionary.TryAdd(pair.Key, pair.Value);
    }
}

/// <summary>Stores values per actor, keyed by the actor's persistence ID.</summary>
[Toolkit]
public class DS_ActorDictionary<T> : DataSet
{
    [Authored] List<TarvosDictionaryPair<Actor, T>> _initialValues = [];
    readonly Dictionary<string, T> _dictionary = [];

    public Dictionary<string, T> Dictionary => _dictionary;
    public int Count => _dictionary.Count;

    public T this[IActor actor]
    {
        get => _dictionary[actor.PersistenceID];
        set => _dictionary[actor.PersistenceID] = value;
    }

    public T Get(IActor actor) => _dictionary[actor.PersistenceID];
    public void Set(IActor actor, T value) => _dictionary[actor.PersistenceID] = value;
    public void Add(IActor actor, T value) => _dictionary.Add(actor.PersistenceID, value);
    public void Remove(IActor actor) => _dictionary.Remove(actor.PersistenceID);
    public bool ContainsKey(IActor actor) => _dictionary.ContainsKey(actor.PersistenceID);

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        // The ID is read here and not followed later, so it must be final by now. Actors with
        // equal IDs share one entry.
        foreach (var pair in _initialValues) _dictionary.TryAdd(pair.Key.PersistenceID, pair.Value);
    }
}
