/*
 * Works like a two-level map from context to key to entry, where an entry holds a data set and its
 * change listeners. SetDataInternal handles both owned and shared data, but runs the initialize,
 * remove and rejoin hooks for owned data only. The first key of a context subscribes to its
 * requestRemoveData event, and dropping the last key unsubscribes. When the context asks for
 * removal, its entries are emptied one by one and then dropped together.
 */
namespace Norvane;

/// <summary>Stores data sets of a type by context and key. The entries are removed with their context.</summary>
public static class ContextKeyDataSetRegistry<T> where T : class
{
    static readonly LeanDictionary<IDataSetContext, LeanDictionary<string, DataSetWrapper<T>>> _data =
        new(ReferenceEqualityComparer.Instance);

    static ContextKeyDataSetRegistry() => Statics.OnReset(_data.Clear);

    public static IReadOnlyDictionary<IDataSetContext, LeanDictionary<string, DataSetWrapper<T>>> Data => _data.ToDictionary();

    public static void SetData(IDataSetContext context, T? data, string key) => SetDataInternal(context, data, key, isShared: false);
    public static void ShareData(IDataSetContext context, T data, string key) => SetDataInternal(context, data, key, isShared: true);

    public static void UnShareData(IDataSetContext context, T sharedData, string key)
    {
        if (Entry(context, key) is not { } entry || !ReferenceEquals(entry.DataSet, sharedData)) return;
        entry.Put(null, false);
        if (entry.onDataSetChange is null) Drop(context, key);
        else entry.Tell(context, sharedData, null, false);
    }

    /// <summary>
    /// Registering before there is data creates an empty entry, which keeps the listener until data
    /// arrives.
    /// </summary>
    public static void RegisterDataChanged(IDataSetContext context, string key, Action<DataChangeArgs<T>> action) =>
        GetOrAdd(context, key).onDataSetChange += action;

    public static void UnRegisterDataChanged(IDataSetContext context, string key, Action<DataChangeArgs<T>> action)
    {
        if (Entry(context, key) is not { } entry) return;
        entry.onDataSetChange -= action;
        if (entry.IsVoid) Drop(context, key);
    }

    internal static T? Find(IDataSetContext context, string key) => Entry(context, key)?.DataSet;
    /// <summary>
    /// The elements are typed as object, so a caller has to match them back to DataSetWrapper, as
    /// DataSetRegistry.GetAllDataOfContext does.
    /// </summary>
    internal static IEnumerable<object?> EntriesOf(IDataSetContext context) => _data.Find(context) is { } entries ? entries.Values : [];

    static DataSetWrapper<T>? Entry(IDataSetContext context, string key) =>
        _data.Find(context)?.Find(key);

    static void SetDataInternal(IDataSetContext context, T? data, string key, bool isShared)
    {
        if (data is null)
        {
            if (isShared)
            {
                Log.Error("Can not set shared data to null. Unshare it first.");
                return;
            }
            // Empties the entry and tells its listeners; the code below then finds no old data and
            // does not tell them again.
            RemoveData(context, key);
        }
        else
        {
            if (!isShared) Owning.Initialize(data, context);
            // Shared data gets its key as well, so an instance shared under "a" and then under "b"
            // ends up with "b". For owned data this comes after InitializeData, which therefore
            // runs before the key is assigned.
            if (data is IInstallAwareData aware) aware.Key = key;
        }

        var entry = GetOrAdd(context, key);
        var old = entry.DataSet;
        if (entry.Owns) Owning.Remove(old, context);
        entry.Put(data, isShared);
        if (!isShared) Owning.Rejoin(data, context);
        if (old is not null) entry.Tell(context, old, data, false);
    }

    static void RemoveData(IDataSetContext context, string key)
    {
        if (Entry(context, key) is not { } entry) return;
        var old = entry.DataSet;
        if (entry.Owns) Owning.Remove(old, context);
        entry.Put(null, false);
        // Without listeners there is nobody to tell, so the entry can go. Otherwise it stays,
        // empty, to keep them.
        if (entry.onDataSetChange is null) Drop(context, key);
        else entry.Tell(context, old, null, false);
    }

    static DataSetWrapper<T> GetOrAdd(IDataSetContext context, string key)
    {
        if (!_data.TryGetValue(context, out var entries))
        {
            _data[context] = entries = new();
            context.requestRemoveData += OnRequestRemoveData;
        }
        return entries.TryGetValue(key, out var entry) ? entry : entries[key] = new();
    }

    static void Drop(IDataSetContext context, string key)
    {
        if (!_data.TryGetValue(context, out var entries)) return;
        entries.Remove(key);
        // With keys "a" and "b", dropping "a" leaves a count of 1 and the subscription stays;
        // dropping "b" leaves 0 and the context is released.
        if (entries.Count == 0) Drop(context);
    }

    static void Drop(IDataSetContext context)
    {
        if (_data.Remove(context)) context.requestRemoveData -= OnRequestRemoveData;
    }

    static void OnRequestRemoveData(IDataSetContext context)
    {
        if (!_data.TryGetValue(context, out var entries)) return;
        // Iterates over a copy of the keys, because remove hooks and listeners may add or drop
        // entries meanwhile.
        foreach (var key in entries.Keys.ToArray())
        {
            // An earlier hook or listener may have dropped this key.
            if (!entries.TryGetValue(key, out var entry)) continue;
            var old = entry.DataSet;
            if (entry.Owns) Owning.Remove(old, context);
            entry.Put(null, false);
            entry.Tell(context, old, null, true);
        }
        // Harmless if a listener has already dropped the last key, since the event is only
        // unsubscribed when the context was still present.
        Drop(context);
    }
}
