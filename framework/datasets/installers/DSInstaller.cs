namespace Norvane;

public interface IDataSetInstaller
{
    string InstallID { get; }
    string EditorID { get; }
    GenericKey? DictionaryKey { get; }
    Type DataSetType { get; }
    /// <summary>Installs the data set into the context, or globally if the context is null.</summary>
    void InstallField(IDataSetContext? main);
    DataSetInstallType InstallType { get; }
    IBindableData? InstalledData { get; }
    void CopyFromInstaller(IDataSetInstaller installer);
    /// <summary>Removes a globally installed data set, unless another one has replaced it.</summary>
    void RemoveIfGlobal();
    /// <summary>Returns the save file and entry key of the data set, or null if it is not persistent.</summary>
    (string Category, string Key)? StoredAs(IDataSetContext? main);
    /// <summary>Whether the data set is installed globally, regardless of the context passed in.</summary>
    bool InstallGlobal { get; }
}

/// <summary>
/// Declares a data set with its authored values, and how it is installed: where, under which key, and whether it is saved.
/// </summary>
public sealed class DSInstaller<TDataSet> : IDataSetInstaller, ILoaded where TDataSet : class, IBindableData
{
    [Authored] string _editorID = "";
    [Authored] DataSetInstallType _installType;
    /// <summary>Whether the data set is saved. It is loaded, too, unless <see cref="_loadAtInitialize"/> says otherwise.</summary>
    [Authored] bool _isPersistent;
    [Authored] bool _installGlobal;
    [Authored] bool _loadAtInitialize = true;
    [Authored] bool _saveAtRemove;
    [Authored] SaveServiceUsageCount _serviceUsageCount;
    [Authored] bool _overrideGlobalCategory;
    [Authored] string _globalDataCategory = "";
    bool _isInstalledGlobal;

    public GenericKey? Key;
    [Inlined] public TDataSet? DataSet = MakeDefault();

    /// <summary>Raised with the final data set (the loaded copy, if there is one) just before it is installed.</summary>
    public event Action<TDataSet>? OnBeforeDataSetInstalled;

    public DataSetInstallType InstallType => _installType;
    public bool IsDirect => _installType == DataSetInstallType.Single;
    public bool IsDictionary => _installType == DataSetInstallType.Key;
    public bool IsIndex => _installType == DataSetInstallType.Index;
    public IBindableData? InstalledData => DataSet;
    public GenericKey? DictionaryKey => Key;
    public Type DataSetType => typeof(TDataSet);
    public bool InstallGlobal => _installGlobal;
    public bool IsInstalledGlobal => _isInstalledGlobal;
    public string EditorID => _editorID;
    public bool OverrideGlobalCategory { get => _overrideGlobalCategory; set => _overrideGlobalCategory = value; }
    public string GlobalDataCategory { get => _globalDataCategory; set => _globalDataCategory = value; }
    public string InstallID => $"{typeof(TDataSet).Name},{(IsDictionary ? "Key=" + (Key.IsAlive() ? Key.ID : "null") : "Single")}";

    /// <summary>
    /// Loads the saved copy of a persistent data set, then hands the data set to the store, which initializes it. The installer's
    /// settings are applied again after loading, because they win over saved ones.
    /// </summary>
    public void InstallField(IDataSetContext? main)
    {
        CopySettings();
        var target = _installGlobal ? null : main;
        if (DataSet is IDataSet dataSet)
        {
            OverrideCategory(target);
            if (dataSet is { IsPersistent: true, LoadAtInitialize: true }) Load(dataSet, target);
            CopySettings();
        }
        OnBeforeDataSetInstalled?.Invoke(DataSet!);

        _isInstalledGlobal = target is null;
        if (target is not null) StoreIn(target);
        else StoreGlobally();
    }

    public void RemoveIfGlobal()
    {
        if (!_isInstalledGlobal) return;
        if (IsIndex) Log.Error("Not Supported");
        else if (IsDictionary)
        {
            if (ReferenceEquals(DataSetRegistry<TDataSet>.TryGetGlobalData(Key!.ID), DataSet))
                DataSetRegistry<TDataSet>.SetData(null, Key.ID);
        }
        else if (ReferenceEquals(DataSetRegistry<TDataSet>.TryGetGlobalData(), DataSet)) DataSetRegistry<TDataSet>.SetData(null);
    }

    /// <summary>Lets the data set fill its derived fields, if it has any.</summary>
    public void ConfigureEditorData(IActor actor) => (DataSet as IEditorConfigurableData)?.ConfigureEditorData(actor);

    /// <summary>Makes the data set available under a base type or interface. Manifests call this after installing.</summary>
    public void BindField<TTo>(IDataSetContext? context) where TTo : class =>
        DataSetRegistry<TTo>.ShareData(context, (TTo)(object)DataSet!);

    public (string Category, string Key)? StoredAs(IDataSetContext? main)
    {
        if (!_isPersistent) return null;
        var target = _installGlobal ? null : main;
        var category = target is null ? _overrideGlobalCategory ? _globalDataCategory : "" : target.CategoryID;
        return (category == "" ? Norvane.DataSet.DefaultCategoryString : category,
            Norvane.DataSet.GetSaveKey(_installType, typeof(TDataSet), target, Key.OrNull()?.ID));
    }

    /// <summary>Copies the other installer's install type, but not its data.</summary>
    public void CopyFromInstaller(IDataSetInstaller installer)
    {
        if (installer.DataSetType == DataSetType) _installType = installer.InstallType;
        else Log.Error($"Installer's data set types are mismatched!, from = {installer.InstallID} - to {InstallID}");
    }

    // A key in the content file implies the Key install type.
    void ILoaded.WhenLoaded()
    {
        if (IsDirect && Key.IsAlive()) _installType = DataSetInstallType.Key;
    }

    void CopySettings()
    {
        if (DataSet is not IInstallAwareData aware) return;
        if (Key.IsAlive()) aware.Key = Key.ID;
        aware.InstallType = _installType;
        aware.IsPersistent = _isPersistent;
        aware.SaveServiceUsageCount = _serviceUsageCount;
        aware.LoadAtInitialize = _loadAtInitialize;
        aware.SaveAtRemove = _saveAtRemove;
    }

    void OverrideCategory(IDataSetContext? target)
    {
        if (target is null && _overrideGlobalCategory && _globalDataCategory != "")
            ((IDataSet)DataSet!).DefaultCategory = _globalDataCategory;
    }

    void Load(IDataSet dataSet, IDataSetContext? target)
    {
        dataSet.Context = target;
        var loaded = dataSet.LoadData(target?.CategoryID);
        if (loaded.GetType() != typeof(TDataSet))
            Log.Error($"Loaded data type is not matching with the expected type, expected: {typeof(TDataSet).Name} - loaded: {loaded.GetType().Name}");
        DataSet = (TDataSet)loaded;
        OverrideCategory(target);
    }

    void StoreIn(IDataSetContext target)
    {
        if (IsDirect) DataSetRegistry<TDataSet>.SetData(target, DataSet);
        else if (IsDictionary) DataSetRegistry<TDataSet>.SetData(target, DataSet, Key!.ID);
        else if (DataSetArrayRegistry<TDataSet>.ContainsData(target)) DataSetArrayRegistry<TDataSet>.AddDataElement(target, DataSet!);
        else DataSetArrayRegistry<TDataSet>.AddData(target, [DataSet!]);
    }

    void StoreGlobally()
    {
        if (IsDirect) GlobalDataSets.SetDataSet(DataSet);
        else if (IsDictionary) GlobalDataSets.SetDataSet(Key!.ID, DataSet);
        else Log.Error("Not Supported");
    }

    // An installer that content leaves empty still installs a data set with default values.
    static TDataSet? MakeDefault() =>
        typeof(TDataSet) is { IsAbstract: false, IsInterface: false } type && type.GetConstructor([]) is not null
            ? Activator.CreateInstance<TDataSet>() : null;
}
