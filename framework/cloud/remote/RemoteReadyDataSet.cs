using System.Collections.Concurrent;
using System.Reflection;
using System.Text.Json.Nodes;

namespace Norvane;

/// <summary>Marks a field that a remote value with this name can set.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class RemoteConfigVariableAttribute(string remoteConfigName) : Attribute
{
    public string RemoteConfigName => remoteConfigName;
}

/// <summary>The marked fields of each type.</summary>
static class RemoteConfigFields
{
    static readonly ConcurrentDictionary<Type, (FieldInfo Field, string Name)[]> _tables = new();

    public static (FieldInfo Field, string Name)[] Of(Type type) => _tables.GetOrAdd(type, static type =>
        [.. type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)
            .Select(field => (field, field.GetCustomAttribute<RemoteConfigVariableAttribute>()?.RemoteConfigName!))
            .Where(pair => pair.Item2 is not null)]);
}

/// <summary>Gets the remote values: the current ones when it registers, and all later ones.</summary>
public interface IRemoteConfigTarget
{
    void NotifyRemoteFetchCompleted(JsonNode remoteData);

    internal static void Register(IRemoteConfigTarget target)
    {
        GlobalDataSets.GetOrAddDataset<ListDataSet<IRemoteConfigTarget>>().Add(target);
        // In the next frame, when everything else has been installed too. Newer values may have arrived by then.
        if (GlobalDataSets.TryGetDataSet<DS_Firebase>() is { RemoteData: not null } received)
            MainThread.Run(() => target.NotifyRemoteFetchCompleted(received.RemoteData));
    }

    internal static void Unregister(IRemoteConfigTarget target)
    {
        if (GlobalDataSets.TryGetDataSet<ListDataSet<IRemoteConfigTarget>>(out var targets)) targets.Remove(target);
    }
}

/// <summary>Finds the new value for a field.</summary>
public interface IRemoteDataFetchOperator
{
    /// <returns>The value to store, or the default value if the document has none.</returns>
    object? FetchFieldData(Type type, string attributeName, object? defaultValue, JsonNode remoteData);
}

/// <summary>
/// Base class for data sets whose marked fields are set by remote values. Without remote values, they keep those from the content.
/// </summary>
public abstract class RemoteReadyDataSet : DataSet, IRemoteConfigTarget
{
    IRemoteDataFetchOperator? _fetchOperator;

    protected override void OnBindAdditional(IDataSetContext? context)
    {
        base.OnBindAdditional(context);
        _fetchOperator = GetFetchOperator();
        IRemoteConfigTarget.Register(this);
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        IRemoteConfigTarget.Unregister(this);
    }

    public void InitializeForRemoteFetch(IRemoteDataFetchOperator fetchOperator) => _fetchOperator = fetchOperator;

    public virtual void NotifyRemoteFetchCompleted(JsonNode remoteData)
    {
        if (_fetchOperator is null)
        {
            Log.Error("Remote fetch operator is not initialized on " + GetType().Name);
            return;
        }
        OnBeforeRemoteFetchCompleted(remoteData);
        foreach (var (field, name) in RemoteConfigFields.Of(GetType()))
            field.SetValue(this, _fetchOperator.FetchFieldData(field.FieldType, name, field.GetValue(this), remoteData));
    }

    /// <summary>Override it to read values that marked fields cannot hold, such as lists of different classes.</summary>
    protected virtual void OnBeforeRemoteFetchCompleted(JsonNode remoteData) { }
    protected abstract IRemoteDataFetchOperator? GetFetchOperator();
}

/// <summary>Base class for components that use remote values.</summary>
public abstract class MonoRemoteDataTarget : Component, IRemoteConfigTarget
{
    /// <summary>When the component registers.</summary>
    public enum RegisterType { Start, Awake, Manual }

    [Authored] RegisterType _registerType;

    public bool IsRegistered { get; private set; }

    protected override void WhenCreated()
    {
        if (_registerType == RegisterType.Awake) Register();
    }

    protected override void WhenStarted()
    {
        if (_registerType == RegisterType.Start) Register();
    }

    protected override void WhenDestroyed() => IRemoteConfigTarget.Unregister(this);

    public void Register()
    {
        if (IsRegistered) return;
        IRemoteConfigTarget.Register(this);
        IsRegistered = true;
    }

    public abstract void NotifyRemoteFetchCompleted(JsonNode remoteData);
}
