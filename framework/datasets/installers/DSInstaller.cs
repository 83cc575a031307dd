namespace Norvane;

public interface IDataSetInstaller
{
    string InstallID { get; }
    string EditorID { get; }
    GenericKey? DictionaryKey { get; }
    Type DataSetType { get; }
    /// <summary>Installs the data set into the context, or globally without one.</summary>
    void InstallField(IDataSetContext? main);
    DataSetInstallType InstallType { get; }
    IBindableData? InstalledData { get; }
    void CopyFromInstaller(IDataSetInstaller installer);
    /// <summary>Takes a globally installed data set back, unless another has taken its place.</summary>
    void RemoveIfGlobal();
    /// <summary>The file and the entry under which the data set is stored; none if it does not last.</summary>
    (string Category, string Key)? StoredAs(IDataSetContext? main);
    /// <summary>Whether it is installed globally, whatever context it is given.</summary>
    bool InstallGlobal { get; }
}

/// <summary>
/// Declares a data set with its authored values and says how it is installed: where, under which key, and whether it lasts.
/// </summary>
public sealed class DSInstaller<TDataSet> : IDataSetInstaller, ILoaded where TDataSet : class, IBindableData
{
    [Authored] string _editorID = "";
    [Authored] DataSetInstallType _installType;
    [Authored] bool _isPersistent;
    [Authored] bool _installGlobal;
    [Authored] bool _loadAtInitialize;
    [Authored] bool _saveAtRemove;
    [Authored] SaveServiceUsageCount _serviceUsageCount;
    [Authored] bool _overrideGlobalCategory;
    [Authored] string _globalDataCategory = "";
    bool _isInstalledGlobal;

    public GenericKey? Key;
    [Inlined] public TDataSet? DataSet = MakeDefault();

    /// <summary>Receives the final data set just before it is stored.</summary>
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
    /// Settings first, then the stored copy where the data set loads itself, then the settings again, since those authored
    /// win over those stored; last the store, which initializes what it takes.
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
            if (ReferenceEquals(DataSetRegistry<TDataSet>.TryGetGlobalData(Key!.ID), DataSet)) DataSetRegistry<TDataSet>.SetData(null, Key.ID);
        }
        else if (ReferenceEquals(DataSetRegistry<TDataSet>.TryGetGlobalData(), DataSet)) DataSetRegistry<TDataSet>.SetData(null);
    }

    /// <summary>Lets the data set fill its derived fields, where it has any.</summary>
    public void ConfigureEditorData(IActor actor) => (DataSet as IEditorConfigurableData)?.ConfigureEditorData(actor);

    /// <summary>Makes the data set reachable under another type it is; manifests call it after the installation.</summary>
    public void BindField<TTo>(IDataSetContext? context) where TTo : class => DataSetRegistry<TTo>.ShareData(context, (TTo)(object)DataSet!);

    public (string Category, string Key)? StoredAs(IDataSetContext? main)
    {
        if (!_isPersistent) return null;
        var target = _installGlobal ? null : main;
        var category = target is null ? _overrideGlobalCategory ? _globalDataCategory : "" : target.CategoryID;
        return (category == "" ? Norvane.DataSet.DefaultCategoryString : category,
            Norvane.DataSet.GetSaveKey(_installType, typeof(TDataSet), target, Key.OrNull()?.ID));
    }

    /// <summary>Takes over how the other one installs, not what.</summary>
    public void CopyFromInstaller(IDataSetInstaller installer)
    {
        if (installer.DataSetType == DataSetType) _installType = installer.InstallType;
        else Log.Error($"Installer's data set types are mismatched!, from = {installer.InstallID} - to {InstallID}");
    }

    // Whoever writes a key means to install under it.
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
        if (target is null && _overrideGlobalCategory && _globalDataCategory != "") ((IDataSet)DataSet!).DefaultCategory = _globalDataCategory;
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

    // An installer that authors nothing still installs a data set with its defaults.
    static TDataSet? MakeDefault() => typeof(TDataSet) is { IsAbstract: false, IsInterface: false } type && type.GetConstructor([]) is not null
        ? Activator.CreateInstance<TDataSet>() : null;
}
