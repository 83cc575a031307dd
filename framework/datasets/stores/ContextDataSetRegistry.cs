/*
 * Holds, for a given T, an entry per context with its data set and its change listeners. Sets and
 * shares both pass through SetDataInternal, which runs the initialize, remove and rejoin hooks for
 * owned data and leaves shared data alone. Creating an entry subscribes to the context's
 * requestRemoveData event, and Drop ends that subscription when it takes the entry out. An entry
 * without data stays while it has listeners, unless the context itself asks for removal.
 */
namespace Norvane;

/// <summary>Stores at most one data set of a type per context. The entry is removed with its context.</summary>
public static class ContextDataSetRegistry<T> where T : class
{
    /// <summary>
    /// Compared by reference, so two contexts that are equal by value still have separate entries.
    /// </summary>
    static readonly LeanDictionary<IDataSetContext, DataSetWrapper<T>> _data = new(ReferenceEqualityComparer.Instance);

    static ContextDataSetRegistry() => Statics.OnReset(_data.Clear);

    public static IReadOnlyDictionary<IDataSetContext, DataSetWrapper<T>> Data => _data.ToDictionary();

    public static void SetData(IDataSetContext context, T? data) => SetDataInternal(context, data, isShared: false);
    public static void ShareData(IDataSetContext context, T data) => SetDataInternal(context, data, isShared: true);

    public static void UnShareData(IDataSetContext context, T sharedData)
    {
        // An entry that has since received another instance is left alone.
        if (!_data.TryGetValue(context, out var entry) || !ReferenceEquals(entry.DataSet, sharedData)) return;
        entry.Put(null, false);
        if (entry.onDataSetChange is null) Drop(context);
        else entry.Tell(context, sharedData, null, false);
    }

    public static void RegisterDataChanged(IDataSetContext context, Action<DataChangeArgs<T>> action) =>
        GetOrAdd(context).onDataSetChange += action;

    public static void UnRegisterDataChanged(IDataSetContext context, Action<DataChangeArgs<T>> action)
    {
        if (!_data.TryGetValue(context, out var entry)) return;
        entry.onDataSetChange -= action;
        if (entry.IsVoid) Drop(context);
    }

    internal static DataSetWrapper<T>? EntryOf(IDataSetContext context) => _data.Find(context);
    internal static T? Find(IDataSetContext context) => EntryOf(context)?.DataSet;

    static void SetDataInternal(IDataSetContext context, T? data, bool isShared)
    {
        if (data is null)
        {
            if (isShared)
            {
                Log.Error("Can not set shared data to null. Unshare it first.");
                return;
            }
            RemoveData(context, forceRemove: false);
        }
        else if (!isShared) Owning.Initialize(data, context);

        // Fetched after the initialize hook has run, so whatever that hook stored for this context
        // counts as the old data.
        var entry = GetOrAdd(context);
        var old = entry.DataSet;
        if (entry.Owns) Owning.Remove(old, context);
        entry.Put(data, isShared);
        if (!isShared) Owning.Rejoin(data, context);
        // After a null set, RemoveData has already emptied the entry and told the listeners, so
        // old is null here and they are not told twice.
        if (old is not null) entry.Tell(context, old, data, false);
    }

    static void RemoveData(IDataSetContext context, bool forceRemove)
    {
        if (!_data.TryGetValue(context, out var entry)) return;
        var old = entry.DataSet;
        if (entry.Owns) Owning.Remove(old, context);
        entry.Put(null, false);
        if (forceRemove || entry.onDataSetChange is null) Drop(context);
        // The local entry still holds the listeners after Drop, so they hear of a forced removal
        // too.
        entry.Tell(context, old, null, forceRemove);
    }

    static DataSetWrapper<T> GetOrAdd(IDataSetContext context)
    {
        if (_data.TryGetValue(context, out var entry)) return entry;
        // Done along with the new entry and not on every call, which avoids a second subscription
        // while the entry exists.
        context.requestRemoveData += OnRequestRemoveData;
        return _data[context] = new();
    }

    static void Drop(IDataSetContext context)
    {
        if (_data.Remove(context)) context.requestRemoveData -= OnRequestRemoveData;
    }

    static void OnRequestRemoveData(IDataSetContext context) => RemoveData(context, forceRemove: true);
}
