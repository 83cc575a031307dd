using System.Reflection;

namespace Norvane;

/// <summary>Something whose values mirror fields of one of the player's cloud documents.</summary>
public interface ICloudDatabaseSynced
{
    /// <summary>The name under which update dates are kept.</summary>
    string DataSetName { get; }
    /// <summary>The table whose document holds the fields.</summary>
    string TableName { get; }
    /// <summary>When the values last changed here, or were last synced.</summary>
    DateTime LocalUpdatedDate { get; set; }
    /// <summary>When the values were last known to be in the cloud.</summary>
    DateTime CloudUpdatedDate { get; set; }
    event Action<Dictionary<string, object?>>? onVariablesFetched;
    void OnVariablesFetched(Dictionary<string, object?> dataBody);
    void OnVariablesUploaded(Dictionary<string, object?> uploadedData);
    /// <summary>The values that have changed since the last upload.</summary>
    IEnumerable<(string Name, object? Value)> GetPushedData();
    IEnumerable<(string Name, object? Value)> GetAllDataForInitialPush();
    void RegisterToGlobal();
    void UnRegisterFromGlobal();
    void DeclareLocalDataIsUpdated();
    void DeclareCloudDataIsUpdated();
}

/// <summary>Marks a field that is synced, under a name of its own or under the field's.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class CloudSyncedVariableAttribute(string? variableName = null) : Attribute
{
    public string? VariableName => variableName;
}

public static class CloudSyncExtension
{
    /// <summary>The marked fields of an object with their cloud names.</summary>
    public static IEnumerable<(string Name, object? Value)> GetSyncedFields(object container)
    {
        foreach (var field in container.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
            if (field.GetCustomAttribute<CloudSyncedVariableAttribute>() is { } mark)
                yield return (string.IsNullOrEmpty(mark.VariableName) ? BeautifyPropertyName(field.Name) : mark.VariableName, field.GetValue(container));
    }

    public static IEnumerable<(string Name, ISyncVar Variable)> GetSyncVarFields(object container)
    {
        foreach (var (name, value) in GetSyncedFields(container))
            if (value is ISyncVar variable) yield return (name, variable);
    }

    /// <summary>A field's name as the cloud knows it: "_playerLevel" becomes "PlayerLevel".</summary>
    public static string BeautifyPropertyName(string propertyName)
    {
        if (string.IsNullOrEmpty(propertyName))
        {
            Log.Error("#CLOUD SYNC | Property name is null or empty");
            return propertyName;
        }
        var name = propertyName[0] == '_' ? propertyName[1..] : propertyName;
        return name.Length == 0 ? name : char.ToUpperInvariant(name[0]) + name[1..];
    }
}

/// <summary>
/// A data set that follows the player to other devices: its marked variables mirror fields of one cloud table. What changes
/// here moves its update date, by which the sync decides who is newer.
/// </summary>
public abstract class DS_CloudDatabaseSynced : DataSet, ICloudDatabaseSynced
{
    Dictionary<string, ISyncVar>? _syncVarDictionary;

    public event Action<Dictionary<string, object?>>? onVariablesFetched;

    public abstract string TableName { get; }

    public virtual string DataSetName
    {
        get
        {
            var owner = string.IsNullOrEmpty(Context?.PersistenceID) ? "Global" : Context.PersistenceID;
            return InstallType == DataSetInstallType.Key ? $"{owner}_{GetType().Name}-{Key}" : $"{owner}_{GetType().Name}";
        }
    }

    public DateTime LocalUpdatedDate
    {
        get => DateIn(Dates.LocalDatasetUpdateDates);
        set => Dates.LocalDatasetUpdateDates[DataSetName] = value;
    }

    public DateTime CloudUpdatedDate
    {
        get => DateIn(Dates.CloudDatasetUpdateDates);
        set => Dates.CloudDatasetUpdateDates[DataSetName] = value;
    }

    static DS_SyncDataSaveDates Dates => GlobalDataSets.GetOrAddDataset<DS_SyncDataSaveDates>();

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _syncVarDictionary = null;
        RegisterToGlobal();
        IntroduceToIContainerSyncDateUpdater();
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        UnRegisterFromGlobal();
        _syncVarDictionary = null;
    }

    public void RegisterToGlobal()
    {
        GlobalDataSets.GetOrAddDataset<ListDataSet<ICloudDatabaseSynced>>().Add(this);
        if (GlobalDataSets.TryGetDataSet<DS_GameCloudSync>(out var sync)) ApplyLastFetched(sync);
        else DataSetRegistry<DS_GameCloudSync>.RegisterDataChanged(OnGameCloudSyncDataChanged);
    }

    public void UnRegisterFromGlobal()
    {
        if (GlobalDataSets.TryGetDataSet<ListDataSet<ICloudDatabaseSynced>>(out var synced)) synced.Remove(this);
        DataSetRegistry<DS_GameCloudSync>.UnRegisterDataChanged(OnGameCloudSyncDataChanged);
    }

    public void DeclareLocalDataIsUpdated() => LocalUpdatedDate = Clock.UtcTime;
    public void DeclareCloudDataIsUpdated() => CloudUpdatedDate = Clock.UtcTime;

    public virtual void OnVariablesFetched(Dictionary<string, object?> dataBody)
    {
        var variables = GetCachedSyncVarDictionary();
        var isFound = false;
        foreach (var (name, value) in dataBody)
        {
            if (!variables.TryGetValue(name, out var variable)) continue;
            variable.BoxedValue = value;
            variable.IsDirty = false;
            isFound = true;
        }
        if (!isFound) return;

        DeclareLocalDataIsUpdated();
        onVariablesFetched?.Invoke(dataBody);
        if (IsPersistent) SaveData(null);
    }

    public void OnVariablesUploaded(Dictionary<string, object?> uploadedData)
    {
        DeclareLocalDataIsUpdated();
        DeclareCloudDataIsUpdated();
        foreach (var (name, variable) in GetCachedSyncVarDictionary())
            if (uploadedData.ContainsKey(name)) variable.IsDirty = false;
        if (IsPersistent) SaveData(null);
    }

    public virtual IEnumerable<(string Name, object? Value)> GetPushedData() => GetDirtySyncVariables().Select(pair => (pair.Key, pair.Value.BoxedValue));
    public IEnumerable<(string Name, object? Value)> GetAllDataForInitialPush() => GetCachedSyncVarDictionary().Select(pair => (pair.Key, pair.Value.BoxedValue));
    public IEnumerable<KeyValuePair<string, ISyncVar>> GetDirtySyncVariables() => GetCachedSyncVarDictionary().Where(pair => pair.Value.IsDirty);

    protected virtual IEnumerable<(string Name, ISyncVar Variable)> GetSyncedVariables() => CloudSyncExtension.GetSyncVarFields(this);

    protected virtual Dictionary<string, ISyncVar> GetCachedSyncVarDictionary()
    {
        if (_syncVarDictionary is { } known) return known;
        _syncVarDictionary = [];
        foreach (var (name, variable) in GetSyncedVariables()) _syncVarDictionary.TryAdd(name, variable);
        return _syncVarDictionary;
    }

    void IntroduceToIContainerSyncDateUpdater()
    {
        foreach (var variable in GetCachedSyncVarDictionary().Values) (variable as IContainerSyncDateUpdater)?.IntroduceDatabaseSynced(this);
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

    DateTime DateIn(Dictionary<string, DateTime> dates)
    {
        var name = DataSetName;
        if (!dates.TryGetValue(name, out var date)) dates.Add(name, date);
        return date;
    }
}

/// <summary>The same with typed ways to find data sets of its own class.</summary>
public abstract class DS_CloudDatabaseSynced<TDataSet> : DS_CloudDatabaseSynced where TDataSet : class
{
    public static TDataSet GlobalSingle => DataSetRegistry<TDataSet>.GetGlobalData();
    public static TDataSet GetGlobalKeyed(string key) => DataSetRegistry<TDataSet>.GetGlobalData(key);
    public static TDataSet Get(IActor actor) => DataSetRegistry<TDataSet>.GetData(actor);
    public static TDataSet Get(IActor actor, string key) => DataSetRegistry<TDataSet>.GetData(actor, key);
    public static TDataSet Get(IActor actor, int i) => DataSetArrayRegistry<TDataSet>.Get(actor, i);
}
