using System.Reflection;

namespace Norvane;

/// <summary>Data whose values are synced with fields of one of the player's cloud documents.</summary>
public interface ICloudDatabaseSynced
{
    /// <summary>The name under which its update dates are stored.</summary>
    string DataSetName { get; }
    /// <summary>The table with the document that contains the fields.</summary>
    string TableName { get; }
    /// <summary>When the values were last changed here or last synced.</summary>
    DateTime LocalUpdatedDate { get; set; }
    /// <summary>When the values were last known to be equal to those in the cloud.</summary>
    DateTime CloudUpdatedDate { get; set; }
    event Action<Dictionary<string, object?>>? onVariablesFetched;
    void OnVariablesFetched(Dictionary<string, object?> dataBody);
    void OnVariablesUploaded(Dictionary<string, object?> uploadedData);
    /// <summary>Returns the values that have changed since the last upload.</summary>
    IEnumerable<(string Name, object? Value)> GetPushedData();
    IEnumerable<(string Name, object? Value)> GetAllDataForInitialPush();
    void RegisterToGlobal();
    void UnRegisterFromGlobal();
    void DeclareLocalDataIsUpdated();
    void DeclareCloudDataIsUpdated();
}

/// <summary>Marks a field that is synced, with the given name or the field's own.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class CloudSyncedVariableAttribute(string? variableName = null) : Attribute
{
    public string? VariableName => variableName;
}

public static class CloudSyncExtension
{
    /// <summary>The type codes that document databases use for their values.</summary>
    public static readonly IReadOnlyDictionary<Type, string> AWSTypeConversions =
        new Dictionary<Type, string> { [typeof(int)] = "N", [typeof(string)] = "S", [typeof(bool)] = "BOOL" };

    /// <summary>Returns the marked fields of an object with their cloud names.</summary>
    public static IEnumerable<(string Name, object? Value)> GetSyncedFields(object container)
    {
        foreach (var (field, name) in MarkedFields(container))
            yield return (name ?? BeautifyPropertyName(field.Name), field.GetValue(container));
    }

    public static IEnumerable<(string Name, ISyncVar Variable)> GetSyncVarFields(object container)
    {
        foreach (var (name, value) in GetSyncedFields(container))
            if (value is ISyncVar variable) yield return (name, variable);
    }

    /// <summary>Adds the synced variables under the names of their declared fields. Existing names are not replaced.</summary>
    public static void AddSyncVarFields(object container, Dictionary<string, ISyncVar> dictionary)
    {
        foreach (var (field, name) in MarkedFields(container))
            if (field.GetValue(container) is ISyncVar variable) dictionary.TryAdd(name ?? field.Name, variable);
    }

    static IEnumerable<(FieldInfo Field, string? OwnName)> MarkedFields(object container)
    {
        foreach (var field in container.GetType().GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic))
            if (field.GetCustomAttribute<CloudSyncedVariableAttribute>() is { } mark)
                yield return (field, string.IsNullOrEmpty(mark.VariableName) ? null : mark.VariableName);
    }

    /// <summary>Converts a field's name to its cloud name: "_playerLevel" becomes "PlayerLevel".</summary>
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
/// Base class for data sets that are synced with the player's other devices: the marked variables correspond to fields of one cloud table.
/// A change here updates the date by which the sync decides which side is newer.
/// </summary>
public abstract class DS_CloudDatabaseSynced : DataSet, ICloudDatabaseSynced
{
    readonly SyncRegistration _registration;
    Dictionary<string, ISyncVar>? _syncVarDictionary;

    protected DS_CloudDatabaseSynced() => _registration = new(this, GetCachedSyncVarDictionary);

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
        get => SyncDates.Read(SyncDates.Local, DataSetName);
        set => SyncDates.Local[DataSetName] = value;
    }

    public DateTime CloudUpdatedDate
    {
        get => SyncDates.Read(SyncDates.Cloud, DataSetName);
        set => SyncDates.Cloud[DataSetName] = value;
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _syncVarDictionary = null;
        RegisterToGlobal();
        GetCachedSyncVarDictionary().Introduce(this);
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        UnRegisterFromGlobal();
        _syncVarDictionary = null;
    }

    public void RegisterToGlobal() => _registration.Begin();
    public void UnRegisterFromGlobal() => _registration.End();

    public void DeclareLocalDataIsUpdated() => LocalUpdatedDate = SyncDates.NowOrLater(DataSetName);
    public void DeclareCloudDataIsUpdated() => CloudUpdatedDate = Clock.UtcTime;

    public virtual void OnVariablesFetched(Dictionary<string, object?> dataBody)
    {
        if (!GetCachedSyncVarDictionary().TakeOver(dataBody)) return;
        DeclareLocalDataIsUpdated();
        onVariablesFetched?.Invoke(dataBody);
        SaveIfPersistent();
    }

    public void OnVariablesUploaded(Dictionary<string, object?> uploadedData)
    {
        DeclareCloudDataIsUpdated();
        DeclareLocalDataIsUpdated();
        GetCachedSyncVarDictionary().MarkUploaded(uploadedData);
        SaveIfPersistent();
    }

    public virtual IEnumerable<(string Name, object? Value)> GetPushedData() => GetDirtySyncVariables().ToCloudValues();
    public IEnumerable<(string Name, object? Value)> GetAllDataForInitialPush() => GetCachedSyncVarDictionary().ToCloudValues();
    public IEnumerable<KeyValuePair<string, ISyncVar>> GetDirtySyncVariables() =>
        GetCachedSyncVarDictionary().Where(pair => pair.Value.IsDirty);

    protected virtual IEnumerable<(string Name, ISyncVar Variable)> GetSyncedVariables() => CloudSyncExtension.GetSyncVarFields(this);
    protected virtual Dictionary<string, ISyncVar> GetCachedSyncVarDictionary() => _syncVarDictionary ??= GetSyncedVariables().ByName();
}

/// <summary>Adds typed lookups for data sets of its own class.</summary>
public abstract class DS_CloudDatabaseSynced<TDataSet> : DS_CloudDatabaseSynced where TDataSet : class
{
    public static TDataSet GlobalSingle => DataSetRegistry<TDataSet>.GetGlobalData();
    public static TDataSet GetGlobalKeyed(string key) => DataSetRegistry<TDataSet>.GetGlobalData(key);
    public static TDataSet Get(IActor actor) => DataSetRegistry<TDataSet>.GetData(actor);
    public static TDataSet Get(IActor actor, string key) => DataSetRegistry<TDataSet>.GetData(actor, key);
    public static TDataSet Get(IActor actor, int i) => DataSetArrayRegistry<TDataSet>.Get(actor, i);
}
