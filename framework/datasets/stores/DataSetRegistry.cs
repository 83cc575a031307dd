/*
 * Routes calls to four static stores for the type T, chosen by whether there is a context and
 * whether there is a key. It holds no state itself; ownership, hooks and listeners are handled by
 * the stores, and their rules differ in places, such as when data is shared over owned data.
 * Getters either throw or report a missing data set through null or false. GlobalDataSets offers
 * the global half with the type parameter on the method, and can create a data set that is
 * missing.
 */
namespace Norvane;

/// <summary>The entry point for all data sets of a type. A null context means the global store.</summary>
public static class DataSetRegistry<T> where T : class
{
    /// <summary>
    /// Setting null clears the store: owned data gets its OnRemoveData call, and the listeners are
    /// told with null as the new data.
    /// </summary>
    public static void SetData(T? data) => GlobalDataSetRegistry<T>.SetData(data);
    public static void SetData(T? data, string key) => GlobalKeyDataSetRegistry<T>.SetData(data, key);

    public static void SetData(IDataSetContext? context, T? data)
    {
        if (context is null) GlobalDataSetRegistry<T>.SetData(data);
        else ContextDataSetRegistry<T>.SetData(context, data);
    }

    /// <summary>
    /// The key is independent of the unkeyed entry, so a context can hold one data set without a
    /// key and others under "a" and "b" at the same time.
    /// </summary>
    public static void SetData(IDataSetContext? context, T? data, string key)
    {
        if (context is null) GlobalKeyDataSetRegistry<T>.SetData(data, key);
        else ContextKeyDataSetRegistry<T>.SetData(context, data, key);
    }

    /// <summary>
    /// Refused with an error log while the global store owns a data set, which then stays in place.
    /// Clear it with SetData(null) before sharing.
    /// </summary>
    public static void ShareData(T data) => GlobalDataSetRegistry<T>.ShareData(data);
    public static void ShareData(T data, string key) => GlobalKeyDataSetRegistry<T>.ShareData(data, key);

    /// <summary>
    /// The two branches differ when owned data is present: the global store refuses, while a
    /// context removes the owned data through its hook and takes the shared one.
    /// </summary>
    public static void ShareData(IDataSetContext? context, T data)
    {
        if (context is null) GlobalDataSetRegistry<T>.ShareData(data);
        else ContextDataSetRegistry<T>.ShareData(context, data);
    }

    /// <summary>
    /// As without a key, the global store keeps owned data and logs an error, while a context
    /// replaces it. In a context, null data is also refused with an error log.
    /// </summary>
    public static void ShareData(IDataSetContext? context, T data, string key)
    {
        if (context is null) GlobalKeyDataSetRegistry<T>.ShareData(data, key);
        else ContextKeyDataSetRegistry<T>.ShareData(context, data, key);
    }

    /// <summary>
    /// Does nothing if the store holds another instance, so a late call can not clear what someone
    /// else has set since.
    /// </summary>
    public static void UnShareData(T data) => GlobalDataSetRegistry<T>.UnShareData(data);
    public static void UnShareData(T data, string key) => GlobalKeyDataSetRegistry<T>.UnShareData(data, key);

    public static void UnShareData(IDataSetContext? context, T data)
    {
        if (context is null) GlobalDataSetRegistry<T>.UnShareData(data);
        else ContextDataSetRegistry<T>.UnShareData(context, data);
    }

    public static void UnShareData(IDataSetContext? context, T data, string key)
    {
        if (context is null) GlobalKeyDataSetRegistry<T>.UnShareData(data, key);
        else ContextKeyDataSetRegistry<T>.UnShareData(context, data, key);
    }

    /// <summary>
    /// Global listeners are told on every set, including the first, where the old data is null.
    /// </summary>
    public static void RegisterDataChanged(Action<DataChangeArgs<T>> action) => GlobalDataSetRegistry<T>.RegisterDataChanged(action);
    public static void RegisterDataChanged(string key, Action<DataChangeArgs<T>> action) =>
        GlobalKeyDataSetRegistry<T>.RegisterDataChanged(key, action);

    /// <summary>
    /// In a context, listeners are told when present data is replaced or removed, not when data
    /// arrives in an empty entry. Code that needs the current data should read it after
    /// registering.
    /// </summary>
    public static void RegisterDataChanged(IDataSetContext? context, Action<DataChangeArgs<T>> action)
    {
        if (context is null) GlobalDataSetRegistry<T>.RegisterDataChanged(action);
        else ContextDataSetRegistry<T>.RegisterDataChanged(context, action);
    }

    public static void RegisterDataChanged(IDataSetContext? context, string key, Action<DataChangeArgs<T>> action)
    {
        if (context is null) GlobalKeyDataSetRegistry<T>.RegisterDataChanged(key, action);
        else ContextKeyDataSetRegistry<T>.RegisterDataChanged(context, key, action);
    }

    public static void UnRegisterDataChanged(Action<DataChangeArgs<T>> action) => GlobalDataSetRegistry<T>.UnRegisterDataChanged(action);
    public static void UnRegisterDataChanged(string key, Action<DataChangeArgs<T>> action) =>
        GlobalKeyDataSetRegistry<T>.UnRegisterDataChanged(key, action);

    /// <summary>
    /// Pass the same delegate that was registered. When the last listener leaves an entry without
    /// data, a context store drops the entry and its subscription to the context.
    /// </summary>
    public static void UnRegisterDataChanged(IDataSetContext? context, Action<DataChangeArgs<T>> action)
    {
        if (context is null) GlobalDataSetRegistry<T>.UnRegisterDataChanged(action);
        else ContextDataSetRegistry<T>.UnRegisterDataChanged(context, action);
    }

    public static void UnRegisterDataChanged(IDataSetContext? context, string key, Action<DataChangeArgs<T>> action)
    {
        if (context is null) GlobalKeyDataSetRegistry<T>.UnRegisterDataChanged(key, action);
        else ContextKeyDataSetRegistry<T>.UnRegisterDataChanged(context, key, action);
    }

    /// <summary>
    /// Throws where TryGetGlobalData returns null, so use it only where the data set must have been
    /// installed already.
    /// </summary>
    public static T GetGlobalData() =>
        GlobalDataSetRegistry<T>.Data ?? throw new ArgumentException($"Global data with type of {typeof(T).FullName} not found");

    public static T? TryGetGlobalData() => GlobalDataSetRegistry<T>.Data;
    /// <summary>
    /// The assignment inside the comparison fills the out parameter and decides the result in one
    /// step.
    /// </summary>
    public static bool TryGetGlobalData([NotNullWhen(true)] out T? dataset) => (dataset = GlobalDataSetRegistry<T>.Data) is not null;

    public static T GetGlobalData(string key) =>
        GlobalKeyDataSetRegistry<T>.Find(key)
        ?? throw new ArgumentException($"Global data with type of {typeof(T).FullName} not found with key: {key}");

    public static T? TryGetGlobalData(string key) => GlobalKeyDataSetRegistry<T>.Find(key);
    public static bool TryGetGlobalData(string key, [NotNullWhen(true)] out T? dataset) =>
        (dataset = GlobalKeyDataSetRegistry<T>.Find(key)) is not null;

    /// <summary>Returns the context's data set; throws if the context has no entry for the type.</summary>
    public static T GetData(IDataSetContext context) => ContextDataSetRegistry<T>.EntryOf(context) is { } entry
        ? entry.DataSet!
        : throw new KeyNotFoundException($"{context.name} has no data set of type {typeof(T).FullName}");

    public static bool TryGetData(IDataSetContext context, [NotNullWhen(true)] out T? dataset) =>
        (dataset = ContextDataSetRegistry<T>.Find(context)) is not null;

    /// <summary>
    /// Throws the same exception whether the context is unknown, the key is missing or the entry
    /// only holds listeners.
    /// </summary>
    public static T GetData(IDataSetContext context, string key) => ContextKeyDataSetRegistry<T>.Find(context, key)
        ?? throw new ArgumentException($"Data with type of {typeof(T).FullName} not found in context: {context.name} with key: {key}");

    public static bool TryGetData(IDataSetContext context, string key, [NotNullWhen(true)] out T? dataset) =>
        (dataset = ContextKeyDataSetRegistry<T>.Find(context, key)) is not null;

    /// <summary>
    /// Looks at the data and not at the entry, so a context that only has listeners for the type
    /// gives false.
    /// </summary>
    public static bool ContainsData(IDataSetContext context) => ContextDataSetRegistry<T>.Find(context) is not null;
    public static bool ContainsData(IDataSetContext context, string key) => ContextKeyDataSetRegistry<T>.Find(context, key) is not null;

    /// <summary>Returns the context's single data set of the type, then its keyed ones. Arrays are not included.</summary>
    public static IEnumerable<T> GetAllDataOfContext(IDataSetContext context)
    {
        // As an iterator, it reads the stores while the caller enumerates, not when the method is
        // called.
        if (TryGetData(context, out var single)) yield return single;
        // The pattern skips entries that only hold listeners. With A as the single data set, B
        // under "x" and only a listener under "y", the result is A, B. An instance stored under
        // two keys is returned twice.
        foreach (var entry in ContextKeyDataSetRegistry<T>.EntriesOf(context))
            if (entry is DataSetWrapper<T> { DataSet: { } keyed }) yield return keyed;
    }

    public static void SaveGlobalPersistentData()
    {
        // Called directly, the unkeyed store saves its data even if it is shared, while the keyed
        // store only saves what it owns.
        GlobalDataSetRegistry<T>.SaveGlobalPersistentData();
        GlobalKeyDataSetRegistry<T>.SaveGlobalPersistentData();
    }
}

/// <summary>Shortcuts for global data sets.</summary>
public static class GlobalDataSets
{
    public static T GetDataSet<T>() where T : class => DataSetRegistry<T>.GetGlobalData();
    public static T GetDataSet<T>(string id) where T : class => DataSetRegistry<T>.GetGlobalData(id);
    public static T? TryGetDataSet<T>() where T : class => DataSetRegistry<T>.TryGetGlobalData();
    public static bool TryGetDataSet<T>([NotNullWhen(true)] out T? value) where T : class => DataSetRegistry<T>.TryGetGlobalData(out value);
    public static bool TryGetDataSet<T>(string id, [NotNullWhen(true)] out T? value) where T : class =>
        DataSetRegistry<T>.TryGetGlobalData(id, out value);
    public static void SetDataSet<T>(T? data) where T : class => DataSetRegistry<T>.SetData(data);
    /// <summary>
    /// The id comes first here, but last in DataSetRegistry.SetData.
    /// </summary>
    public static void SetDataSet<T>(string id, T? data) where T : class => DataSetRegistry<T>.SetData(data, id);

    /// <summary>Returns the global data set of the type, creating and installing one if needed.</summary>
    public static T GetOrAddDataset<T>() where T : class, new()
    {
        // The new instance becomes owned by the global store, so its hooks have run and the
        // listeners have been told before it is returned. A shared data set that is already
        // present is returned as it is.
        if (!TryGetDataSet<T>(out var data)) SetDataSet(data = new T());
        return data;
    }

    public static T GetOrAddDataset<T>(string id) where T : class, new()
    {
        // Each id has its own instance: asking for "a" and then "b" creates two, and neither is
        // the one without an id.
        if (!TryGetDataSet<T>(id, out var data)) SetDataSet(id, data = new T());
        return data;
    }
}
