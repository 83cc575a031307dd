namespace Norvane;

/// <summary>
/// Base class for records inside a data set that are synced separately. The owning data set names, registers, unregisters and saves them.
/// </summary>
public abstract class SimpleCloudDatabaseSyncedImplementation : ICloudDatabaseSynced
{
    readonly SyncRegistration _registration;
    string _dataSetNameIdentifier = "";
    Dictionary<string, ISyncVar>? _cachedSyncVarDictionary;

    protected SimpleCloudDatabaseSyncedImplementation() => _registration = new(this, GetCachedSyncVarDictionary);

    public event Action<Dictionary<string, object?>>? onVariablesFetched;

    public abstract string TableName { get; }
    /// <summary>Distinguishes several records of the same class.</summary>
    public virtual string DataSetNameIdentifier { get => _dataSetNameIdentifier; set => _dataSetNameIdentifier = value; }
    public virtual string DataSetName => GetType().Name + DataSetNameIdentifier;

    public DateTime LocalUpdatedDate
    {
        get => SyncDates.Read(SyncDates.Local, $"Table{TableName}-{DataSetName}");
        set => SyncDates.Local[$"Table{TableName}-{DataSetName}"] = value;
    }

    public DateTime CloudUpdatedDate
    {
        get => SyncDates.Read(SyncDates.Cloud, DataSetName);
        set => SyncDates.Cloud[DataSetName] = value;
    }

    public virtual void RegisterToGlobal()
    {
        _registration.Begin();
        GetCachedSyncVarDictionary().Introduce(this);
    }

    public virtual void UnRegisterFromGlobal() => _registration.End();

    public void DeclareLocalDataIsUpdated() => LocalUpdatedDate = SyncDates.NowOrLater(DataSetName);
    public void DeclareCloudDataIsUpdated() => CloudUpdatedDate = Clock.UtcTime;

    public virtual void OnVariablesFetched(Dictionary<string, object?> dataBody)
    {
        if (!GetCachedSyncVarDictionary().TakeOver(dataBody)) return;
        DeclareLocalDataIsUpdated();
        onVariablesFetched?.Invoke(dataBody);
    }

    public void OnVariablesUploaded(Dictionary<string, object?> uploadedData)
    {
        DeclareCloudDataIsUpdated();
        DeclareLocalDataIsUpdated();
        GetCachedSyncVarDictionary().MarkUploaded(uploadedData);
    }

    public virtual IEnumerable<(string Name, object? Value)> GetPushedData() => GetDirtySyncVariables().ToCloudValues();
    public IEnumerable<(string Name, object? Value)> GetAllDataForInitialPush() => GetCachedSyncVarDictionary().ToCloudValues();
    public IEnumerable<KeyValuePair<string, ISyncVar>> GetDirtySyncVariables() =>
        GetCachedSyncVarDictionary().Where(pair => pair.Value.IsDirty);

    protected virtual IEnumerable<(string Name, ISyncVar Variable)> GetSyncedVariables() => CloudSyncExtension.GetSyncVarFields(this);
    protected virtual Dictionary<string, ISyncVar> GetCachedSyncVarDictionary() =>
        _cachedSyncVarDictionary ??= GetSyncedVariables().ByName();
}
