using System.Runtime.InteropServices;

namespace Norvane;

/// <summary>
/// A record inside a data set that is synced on its own. Its owner names it, registers it when it comes to life, takes it
/// back, and saves it.
/// </summary>
public abstract class SimpleCloudDatabaseSyncedImplementation : ICloudDatabaseSynced
{
    string _dataSetNameIdentifier = "";
    Dictionary<string, ISyncVar>? _cachedSyncVarDictionary;

    public event Action<Dictionary<string, object?>>? onVariablesFetched;

    public abstract string TableName { get; }
    /// <summary>Tells several records of one class apart.</summary>
    public virtual string DataSetNameIdentifier { get => _dataSetNameIdentifier; set => _dataSetNameIdentifier = value; }
    public virtual string DataSetName => GetType().Name + DataSetNameIdentifier;

    public DateTime LocalUpdatedDate
    {
        get => DateIn(Dates.LocalDatasetUpdateDates, $"Table{TableName}-{DataSetName}");
        set => DateIn(Dates.LocalDatasetUpdateDates, $"Table{TableName}-{DataSetName}") = value;
    }

    public DateTime CloudUpdatedDate
    {
        get => DateIn(Dates.CloudDatasetUpdateDates, DataSetName);
        set => DateIn(Dates.CloudDatasetUpdateDates, DataSetName) = value;
    }

    static DS_SyncDataSaveDates Dates => GlobalDataSets.GetOrAddDataset<DS_SyncDataSaveDates>();

    public virtual void RegisterToGlobal()
    {
        GlobalDataSets.GetOrAddDataset<ListDataSet<ICloudDatabaseSynced>>().Add(this);
        if (GlobalDataSets.TryGetDataSet<DS_GameCloudSync>(out var sync)) ApplyLastFetched(sync);
        else DataSetRegistry<DS_GameCloudSync>.RegisterDataChanged(OnGameCloudSyncDataChanged);
        foreach (var variable in GetCachedSyncVarDictionary().Values) (variable as IContainerSyncDateUpdater)?.IntroduceDatabaseSynced(this);
    }

    public virtual void UnRegisterFromGlobal()
    {
        if (GlobalDataSets.TryGetDataSet<ListDataSet<ICloudDatabaseSynced>>(out var synced)) synced.Remove(this);
        DataSetRegistry<DS_GameCloudSync>.UnRegisterDataChanged(OnGameCloudSyncDataChanged);
    }

    public void DeclareLocalDataIsUpdated() => LocalUpdatedDate = Clock.UtcTime;
    public void DeclareCloudDataIsUpdated() => CloudUpdatedDate = Clock.UtcTime;

    public virtual void OnVariablesFetched(Dictionary<string, object?> dataBody)
    {
        var isFound = false;
        foreach (var (name, variable) in GetCachedSyncVarDictionary())
        {
            if (!dataBody.TryGetValue(name, out var value)) continue;
            variable.BoxedValue = value;
            variable.IsDirty = false;
            isFound = true;
        }
        if (!isFound) return;
        DeclareLocalDataIsUpdated();
        onVariablesFetched?.Invoke(dataBody);
    }

    public void OnVariablesUploaded(Dictionary<string, object?> uploadedData)
    {
        DeclareLocalDataIsUpdated();
        DeclareCloudDataIsUpdated();
        foreach (var (name, variable) in GetCachedSyncVarDictionary())
            if (uploadedData.ContainsKey(name)) variable.IsDirty = false;
    }

    public virtual IEnumerable<(string Name, object? Value)> GetPushedData() => GetDirtySyncVariables().Select(pair => (pair.Key, pair.Value.BoxedValue));
    public IEnumerable<(string Name, object? Value)> GetAllDataForInitialPush() => GetCachedSyncVarDictionary().Select(pair => (pair.Key, pair.Value.BoxedValue));
    public IEnumerable<KeyValuePair<string, ISyncVar>> GetDirtySyncVariables() => GetCachedSyncVarDictionary().Where(pair => pair.Value.IsDirty);

    protected virtual IEnumerable<(string Name, ISyncVar Variable)> GetSyncedVariables() => CloudSyncExtension.GetSyncVarFields(this);

    protected virtual Dictionary<string, ISyncVar> GetCachedSyncVarDictionary()
    {
        if (_cachedSyncVarDictionary is { } known) return known;
        _cachedSyncVarDictionary = [];
        foreach (var (name, variable) in GetSyncedVariables()) _cachedSyncVarDictionary.TryAdd(name, variable);
        return _cachedSyncVarDictionary;
    }

    void OnGameCloudSyncDataChanged(DataChangeArgs<DS_GameCloudSync> args)
    {
        if (args.NewData is not { } sync) return;
        ApplyLastFetched(sync);
        DataSetRegistry<DS_GameCloudSync>.UnRegisterDataChanged(OnGameCloudSyncDataChanged);
    }

    void ApplyLastFetched(DS_GameCloudSync sync)
    {
        if (sync.LastFetchedDatabaseData.TryGetValue(TableName, out var fields)) OnVariablesFetched(fields);
    }

    // A name that was never dated gets the lowest date.
    static ref DateTime DateIn(Dictionary<string, DateTime> dates, string name) => ref CollectionsMarshal.GetValueRefOrAddDefault(dates, name, out _);
}
