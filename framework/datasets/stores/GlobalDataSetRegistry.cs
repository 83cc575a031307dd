/*
 * Holds the global data sets of a type, one without a key and any number by key, and ties both
 * stores to the application's life cycle. Each store owns a GlobalStoreHooks, which subscribes on
 * first use and calls back to save on pause, on request and on quit. The remove hooks and final
 * notifications wait until App.Ended. Owned data gets the initialize, remove and rejoin hooks,
 * while shared data is only referenced.
 */
namespace Norvane;

/// <summary>Saves a global store on pause, on quit and on request, and clears it once the application has ended.</summary>
sealed class GlobalStoreHooks(Action save, Action quit)
{
    /// <summary>
    /// Guard against subscribing twice, as Ensure runs on every set.
    /// </summary>
    bool _isHooked, _isSaved;

    public void Ensure()
    {
        if (_isHooked) return;
        _isHooked = true;
        StaticUpdater.onApplicationQuit += OnQuit;
    }

    /// <summary>Only stores that have held persistent data are saved, because there are hundreds of others.</summary>
    public void Ensure(object? data)
    {
        Ensure();
        // Stays subscribed once persistent data has been seen, even if it is replaced later; Save
        // checks the current data again.
        if (_isSaved || data is not IDataSet { IsPersistent: true }) return;
        _isSaved = true;
        StaticUpdater.onApplicationPause += save;
        GlobalEvents.onSaveGlobalPersistentDatas += save;
    }

    /// <summary>
    /// Only resets the flags. OnQuit removes the subscriptions itself.
    /// </summary>
    public void Forget() => _isHooked = _isSaved = false;

    void OnQuit()
    {
        // Comes before save, so a store that is set during the last save can subscribe again.
        Forget();
        StaticUpdater.onApplicationQuit -= OnQuit;
        // Has no effect for a store that never held persistent data.
        StaticUpdater.onApplicationPause -= save;
        GlobalEvents.onSaveGlobalPersistentDatas -= save;
        save();
        App.Ended += quit; // scenes still read them while they are destroyed
    }

    public static void Save(object? data)
    {
        if (data is not IDataSet { IsPersistent: true } dataSet) return;
        // A failure is logged and not passed on, so the other data sets of a keyed store are still
        // saved.
        try { dataSet.SaveData(null); }
        catch (Exception error) { Log.Exception(error); }
    }

    public static void Remove(object? data)
    {
        try { (data as IInitializedDataSet)?.OnRemoveData(null); }
        catch (Exception error) { Log.Exception(error); }
    }
}

/// <summary>Stores the single global data set of a type.</summary>
public static class GlobalDataSetRegistry<T> where T : class
{
    static readonly GlobalStoreHooks _hooks = new(SaveWithAll, OnQuit);
    /// <summary>
    /// Tells whether the current Data belongs to someone else, in which case its hooks are not
    /// called here.
    /// </summary>
    static bool _isSharedData;

    static GlobalDataSetRegistry() => Statics.OnReset(() =>
    {
        Data = null;
        _isSharedData = false;
        onGlobalDataChanged = null;
        _hooks.Forget();
    });

    public static T? Data { get; private set; }
    public static event Action<DataChangeArgs<T>>? onGlobalDataChanged;

    public static void SetData(T? data) => SetDataInternal(data, isShared: false);

    public static void ShareData(T data)
    {
        // After SetData(a), sharing b logs an error and a stays. After SetData(null) it succeeds,
        // and a shared data set may be replaced by another one.
        if (Data is not null && !_isSharedData) Log.Error("Not Allowed to override a written data! Unshare and re-share.");
        else SetDataInternal(data, isShared: true);
    }

    public static void UnShareData(T data)
    {
        if (ReferenceEquals(Data, data)) SetDataInternal(null, isShared: false);
    }

    public static void RegisterDataChanged(Action<DataChangeArgs<T>> action) => onGlobalDataChanged += action;
    public static void UnRegisterDataChanged(Action<DataChangeArgs<T>> action) => onGlobalDataChanged -= action;

    public static void SaveGlobalPersistentData() => GlobalStoreHooks.Save(Data);

    /// <summary>A data set that is installed under several types is only saved once, by the store that owns it.</summary>
    static void SaveWithAll()
    {
        // Shared data that no global store owns is still saved here, since no owning store would
        // do it.
        if (!_isSharedData || Data is not DataSet { IsOwnedGlobally: true }) SaveGlobalPersistentData();
    }

    static void SetDataInternal(T? data, bool isShared)
    {
        _hooks.Ensure(data);
        var old = Data;
        // The flag still describes the old data here, so this has to come before the next line
        // overwrites it.
        if (!_isSharedData) Owning.Remove(old, null);
        _isSharedData = isShared;
        Data = data;
        if (!isShared)
        {
            // Data is already assigned, so the hook can find the new data set through this store.
            // The keyed store initializes first and stores afterwards.
            Owning.Initialize(data, null);
            Owning.Rejoin(data, null);
        }
        // Also called when the old data is null, so the first set is reported as IsNewAdded and a
        // later null as IsRemoved.
        onGlobalDataChanged?.Invoke(new(null, old, data, false));
    }

    static void OnQuit()
    {
        if (Data is null) return;
        if (!_isSharedData) GlobalStoreHooks.Remove(Data);
        onGlobalDataChanged.InvokeSafe(new(null, Data, null, true));
    }
}

/// <summary>Stores the global data sets of a type by key.</summary>
public static class GlobalKeyDataSetRegistry<T> where T : class
{
    static readonly LeanDictionary<string, DataSetWrapper<T>> _data = new();
    static readonly GlobalStoreHooks _hooks = new(SaveGlobalPersistentData, OnQuit);

    static GlobalKeyDataSetRegistry() => Statics.OnReset(() =>
    {
        _data.Clear();
        _hooks.Forget();
    });

    public static IReadOnlyDictionary<string, DataSetWrapper<T>> Data => _data.ToDictionary();

    public static void SetData(T? data, string key) => SetDataInternal(data, key, isShared: false);

    public static void ShareData(T? data, string key)
    {
        // An entry that only has listeners or holds shared data does not count as owned and may be
        // filled.
        if (_data.TryGetValue(key, out var entry) && entry.Owns)
            Log.Error("Not Allowed to override a written data! Unshare and re-share. Type is " + typeof(T).FullName);
        else SetDataInternal(data, key, isShared: true);
    }

    public static void UnShareData(T data, string key)
    {
        // Passing true for a null value skips the owned-data steps; the entry stays and its
        // listeners are told.
        if (_data.TryGetValue(key, out var entry) && ReferenceEquals(entry.DataSet, data)) SetDataInternal(null, key, isShared: true);
    }

    public static void RegisterDataChanged(string key, Action<DataChangeArgs<T>> action)
    {
        // Needed even without data, so that listeners are told when the application ends.
        _hooks.Ensure();
        GetOrAdd(key).onDataSetChange += action;
    }

    public static void UnRegisterDataChanged(string key, Action<DataChangeArgs<T>> action)
    {
        if (!_data.TryGetValue(key, out var entry)) return;
        entry.onDataSetChange -= action;
        if (entry.IsVoid) _data.Remove(key);
    }

    public static void SaveGlobalPersistentData()
    {
        // Saving may add entries. Without LINQ, since the runtime would instantiate it for every type during the first autosave.
        var owned = new List<object?>();
        // Shared entries are left to their owners.
        foreach (var entry in _data.Values)
            if (entry is DataSetWrapper<T> { Owns: true } own) owned.Add(own.DataSet);
        foreach (var data in owned) GlobalStoreHooks.Save(data);
    }

    internal static T? Find(string key) => _data.Find(key)?.DataSet;

    static DataSetWrapper<T> GetOrAdd(string key) => _data.TryGetValue(key, out var entry) ? entry : _data[key] = new();

    static void SetDataInternal(T? data, string key, bool isShared)
    {
        _hooks.Ensure(data);
        // Runs before the entry is changed, so an exception from InitializeData leaves the old
        // data in place.
        if (!isShared) Owning.Initialize(data, null);
        // Assigned before Rejoin and the listeners run, so both can rely on the key.
        if (data is IInstallAwareData aware) aware.Key = key;

        var entry = GetOrAdd(key);
        var old = entry.DataSet;
        if (entry.Owns) Owning.Remove(old, null);
        entry.Put(data, isShared);
        if (!isShared) Owning.Rejoin(data, null);
        entry.Tell(null, old, data, false);
    }

    static void OnQuit()
    {
        // Works on a copy of the keys, as hooks and listeners may change the store; the lookup
        // below skips keys that have gone.
        foreach (var key in _data.Keys.ToArray())
        {
            if (!_data.TryGetValue(key, out var entry)) continue;
            if (entry.Owns) GlobalStoreHooks.Remove(entry.DataSet);
            // Entries without data are reported too, with null as both old and new data.
            entry.onDataSetChange.InvokeSafe(new(null, entry.DataSet, null, true));
        }
    }
}
