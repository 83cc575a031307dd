namespace Norvane;

/// <summary>
/// The base class of shared data. A data set is looked up by type, and optionally by key, in a context or globally. Subclasses hold the
/// values; this class handles installing, loading and saving.
/// </summary>
public abstract class DataSet : IDataSet
{
    public const string DefaultCategoryString = "Default";

    IDataSetContext? _context;
    string? _defaultCategory;
    /// <summary>The last save key and what it was made of. It is needed for every save, but hardly ever changes.</summary>
    string? _saveKey;
    (DataSetInstallType, string? PersistenceID, string? Key) _saveKeyOf;
    bool _isInitialized, _isInitializing, _isRemoved;
    /// <summary>Undoes every <see cref="BindField"/> call.</summary>
    Action<DataSet, IDataSetContext?>? _unbind;

    public IDataSetContext? Context { get => _context; set => _context = value; }
    public IActor? Actor => _context as IActor;
    public Transform? Transform { get; set; }
    public DataSetInstallType InstallType { get; set; }
    public bool IsPersistent { get; set; }
    public SaveServiceUsageCount SaveServiceUsageCount { get; set; }
    public bool LoadAtInitialize { get; set; }
    public bool SaveAtRemove { get; set; }
    public string? Key { get; set; }

    /// <summary>The save file: the context's category, else the data set's own, else "Default".</summary>
    public string DefaultCategory
    {
        get => _context is { CategoryID: { Length: > 0 } category } ? category
            : string.IsNullOrEmpty(_defaultCategory) ? DefaultCategoryString : _defaultCategory;
        set
        {
            if (_context is not null)
                Log.Error("Dataset has context. Since dataset has context and the context's category will be used, setting default category is not supported");
            else _defaultCategory = value;
        }
    }

    /// <summary>Whether it belongs to a global store, which saves it.</summary>
    internal bool IsOwnedGlobally => _isInitialized && !_isRemoved && _context is null;

    public string SavePath => DefaultCategory;
    public string SaveKey
    {
        get
        {
            var named = (InstallType, _context?.PersistenceID, Key);
            if (_saveKey is null || named != _saveKeyOf)
                (_saveKey, _saveKeyOf) = (GetSaveKey(InstallType, GetType(), _context, Key), named);
            return _saveKey;
        }
    }

    public static string GetSaveKey(DataSetInstallType installType, Type type, IDataSetContext? context, string? installKey) =>
        GetSaveKey(installType, type, context?.PersistenceID, installKey);

    /// <summary>Builds the key of the save entry. It can be used to find a saved data set without installing one.</summary>
    public static string GetSaveKey(DataSetInstallType installType, Type type, string? persistenceID, string? installKey)
    {
        var owner = string.IsNullOrEmpty(persistenceID) ? "Global" : persistenceID;
        return installType == DataSetInstallType.Key ? $"{owner}-{type.Name}-{installKey}" : $"{owner}-{type.Name}";
    }

    /// <summary>Called by the store that takes ownership of the data set. Only the first call has an effect.</summary>
    public void InitializeData(IDataSetContext? context)
    {
        if (_isInitialized || _isInitializing) return;
        _isInitializing = true;
        _context = context;
        OnBindAdditional(context);
        OnInitializeData(context);
        if (IsLive(context))
        {
            OnInitializeInstanceData(context);
            context.onRequestSaveData += OnRequestSaveData;
        }
        _isInitialized = true;
        _isInitializing = false;
    }

    /// <summary>Called by the owning store when it removes the data set.</summary>
    public virtual void OnRemoveData(IDataSetContext? context)
    {
        _isRemoved = true;
        if (IsLive(context)) context.onRequestSaveData -= OnRequestSaveData;
        if (SaveAtRemove) SaveData(null);
        if (IsPersistent) SaveServiceRegistery.RemovePersistentData(this);
        _unbind?.Invoke(this, context);
    }

    /// <summary>Restores the bindings and the save subscription of a data set that is installed again after being removed.</summary>
    internal void Rejoin(IDataSetContext? context)
    {
        if (!_isRemoved) return;
        _isRemoved = false;
        _context = context;
        _unbind = null;
        OnBindAdditional(context);
        if (IsLive(context)) context.onRequestSaveData += OnRequestSaveData;
    }

    /// <summary>Gives a loaded copy the save key and file of the data set that it was loaded for; neither is stored.</summary>
    internal void TakeSaveIdentity(DataSet original) =>
        (_context, _defaultCategory, InstallType, Key) = (original._context, original._defaultCategory, original.InstallType, original.Key);

    public virtual void SaveData(string? category)
    {
        if (!IsPersistent)
        {
            Log.Error("Trying to save something that is not designated as IsPersistent, type : " + GetType().FullName);
            return;
        }
        SaveServiceRegistery.IntroducePersistentData(this, SaveServiceUsageCount);
        if (string.IsNullOrEmpty(category)) category = DefaultCategory;
        var key = SaveKey;
        try
        {
            HDebug.Log("Saving Data, ID: " + key + " | File name: " + category);
            SaveServiceRegistery.Save(key, category, this, SaveServiceUsageCount);
        }
        catch (Exception error)
        {
            Log.Exception(error);
            Log.Error("Failed to save data, ID: " + key + " | File name: " + category);
        }
    }

    protected void SaveIfPersistent()
    {
        if (IsPersistent) SaveData(null);
    }

    /// <summary>Returns the saved copy, which should replace this data set, or this data set if nothing could be loaded.</summary>
    public virtual object LoadData(string? category)
    {
        if (!IsPersistent)
        {
            Log.Error("Trying to load something that is not designated as IsPersistent");
            return this;
        }
        if (string.IsNullOrEmpty(category)) category = DefaultCategory;
        var key = SaveKey;
        try
        {
            HDebug.Log("Loading Data, ID: " + key + " | File name: " + category);
            var loaded = SaveServiceRegistery.GetSave(key, category, this, SaveServiceUsageCount);
            if (loaded is not null && loaded.GetType() == GetType())
            {
                HDebug.Log("Data Loaded Successfully, ID: " + key + " | File name: " + category);
                return loaded;
            }
            Log.Warning("No save data found or data type mismatch, ID: " + key + " | File name: " + category);
        }
        catch (Exception error)
        {
            Log.Exception(error);
            Log.Error("Failed to load data, ID: " + key + " | File name: " + category);
        }
        return this;
    }

    public void OnCorruptedSaveFileDetected(string key, string path, ISaveService saveService)
    {
        Log.Info("Corrupted Save File Detected, Saving back to fix it, ID: " + SaveKey + " | File name: " + path);
        saveService.Save(SaveKey, path, this);
    }

    public void ConfigureEditorData(IActor actor) => OnConfigureEditorData(actor);

    protected virtual void OnConfigureEditorData(IActor actor) { }
    protected virtual void OnInitializeData(IDataSetContext? context) { }
    /// <summary>Called for live contexts only, not for blueprints or their default instances.</summary>
    protected virtual void OnInitializeInstanceData(IDataSetContext context) { }
    /// <summary>Call <see cref="BindField"/> here to share the data set under more types. The bindings end when it is removed.</summary>
    protected virtual void OnBindAdditional(IDataSetContext? context) { }

    protected void ModifyMainTag(string tag, bool value) => ((ITagOwner)Actor!).ModifyFlagTag(tag, value);

    /// <summary>Sets the field and raises the event if the value changed.</summary>
    protected void Change<T>(ref T field, T value, Action<IDataSetContext?, T, T>? changed)
    {
        var old = field;
        field = value;
        if (!EqualityComparer<T>.Default.Equals(old, value)) changed?.Invoke(Context, old, value);
    }

    /// <summary>Overloads for events that pass the actor, or only the new value.</summary>
    protected void Change<T>(ref T field, T value, Action<IActor, T, T>? changed)
    {
        var old = field;
        field = value;
        if (!EqualityComparer<T>.Default.Equals(old, value)) changed?.Invoke(Actor!, old, value);
    }

    protected void Change<T>(ref T field, T value, Action<IActor, T>? changed)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        changed?.Invoke(Actor!, value);
    }

    protected static void Change<T>(ref T field, T value, Action<T>? changed)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        changed?.Invoke(value);
    }

    /// <summary>Makes the data set available under one of its base types or interfaces.</summary>
    protected void BindField<TTo>(IDataSetContext? context) where TTo : class
    {
        _unbind += static (data, removed) => data.UnBindField<TTo>(removed);
        if (InstallType == DataSetInstallType.Index) Log.Error("Not supported.");
        else if (InstallType == DataSetInstallType.Key) DataSetRegistry<TTo>.ShareData(context, (TTo)(object)this, Key!);
        else DataSetRegistry<TTo>.ShareData(context, (TTo)(object)this);
    }

    void UnBindField<TTo>(IDataSetContext? context) where TTo : class
    {
        if (InstallType == DataSetInstallType.Index) Log.Error("Not supported.");
        else if (InstallType == DataSetInstallType.Key) DataSetRegistry<TTo>.UnShareData(context, (TTo)(object)this, Key!);
        else DataSetRegistry<TTo>.UnShareData(context, (TTo)(object)this);
    }

    void OnRequestSaveData(IDataSetContext context)
    {
        if (IsPersistent) SaveData(context.CategoryID);
    }

    static bool IsLive([NotNullWhen(true)] IDataSetContext? context) => context is { IsInstance: true, IsDefaultBlueprintInstance: false };
}

/// <summary>A data set with static lookups for its own type.</summary>
public abstract class DataSet<TDataSet> : DataSet where TDataSet : class
{
    public static TDataSet GlobalSingle => DataSetRegistry<TDataSet>.GetGlobalData();
    public static TDataSet GetGlobalKeyed(string key) => DataSetRegistry<TDataSet>.GetGlobalData(key);
    public static TDataSet Get(IActor actor) => DataSetRegistry<TDataSet>.GetData(actor);
    public static TDataSet Get(IActor actor, string key) => DataSetRegistry<TDataSet>.GetData(actor, key);
    public static TDataSet Get(IActor actor, int i) => DataSetArrayRegistry<TDataSet>.Get(actor, i);
}
