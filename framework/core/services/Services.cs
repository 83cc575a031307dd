namespace Norvane;

/// <summary>The registry of application-wide services, looked up by interface.</summary>
public static class GlobalServices
{
    public static T GetService<T>() where T : class => DataSetRegistry<T>.TryGetGlobalData()
        ?? throw new ArgumentException("Service Not Found", new InvalidOperationException($"No {typeof(T).Name} is registered."));

    public static bool TryGetService<T>([NotNullWhen(true)] out T? service) where T : class =>
        DataSetRegistry<T>.TryGetGlobalData(out service);
    public static void RegisterService<T>(T service) where T : class => DataSetRegistry<T>.ShareData(service);
    public static void RegisterService<T>(T service, string key) where T : class => DataSetRegistry<T>.ShareData(service, key);
    /// <summary>Removes the service only if this instance is the registered one.</summary>
    public static void UnRegisterService<T>(T service) where T : class => DataSetRegistry<T>.UnShareData(service);
    public static void UnRegisterService<T>(T service, string key) where T : class => DataSetRegistry<T>.UnShareData(service, key);
    public static void RegisterServiceChange<T>(Action<DataChangeArgs<T>> callback) where T : class =>
        DataSetRegistry<T>.RegisterDataChanged(callback);
    public static void UnRegisterServiceChange<T>(Action<DataChangeArgs<T>> callback) where T : class =>
        DataSetRegistry<T>.UnRegisterDataChanged(callback);
}

public interface INorvaneService
{
    void OnServiceBegin();
    void OnServiceStop();
    void RegisterUpdate(UpdateMode mode, Action onUpdate);
    void UnRegisterUpdate(UpdateMode mode, Action onUpdate);
    void RegisterService();
    void RemoveService();
    bool IsRegistered { get; set; }
}

/// <summary>How a service component registers: under its type, or under a key as well.</summary>
public struct ServiceInstallType<TDataSet> where TDataSet : class
{
    [Authored("install")] DataSetInstallType _installType;
    public GenericKey? Key;
    public TDataSet? DataSet;

    public readonly DataSetInstallType InstallType => _installType;
    public readonly bool IsDirect => _installType == DataSetInstallType.Single;
    public readonly bool IsDictionary => _installType == DataSetInstallType.Key;
    public readonly bool IsIndex => _installType == DataSetInstallType.Index;
    public readonly TDataSet? InstalledData => DataSet;
    public readonly GenericKey? DictionaryKey => Key;
    public readonly Type DataSetType => typeof(TDataSet);

    public readonly void BindField(IDataSetContext? context) => DataSetRegistry<TDataSet>.ShareData(context, DataSet!);

    internal readonly void Register(IDataSetContext? context, TDataSet service)
    {
        if (IsDirect) DataSetRegistry<TDataSet>.ShareData(context, service);
        else if (IsDictionary) DataSetRegistry<TDataSet>.ShareData(context, service, Key!.ID);
        else Log.Error("Please install the service " + typeof(TDataSet).FullName + " either direct or key");
    }

    internal readonly void Unregister(IDataSetContext? context, TDataSet service)
    {
        if (IsDirect) DataSetRegistry<TDataSet>.UnShareData(context, service);
        else if (IsDictionary) DataSetRegistry<TDataSet>.UnShareData(context, service, Key!.ID);
    }
}

/// <summary>Lets a service register updates with the shared updater.</summary>
public abstract class TickingService : Component
{
    public void RegisterUpdate(UpdateMode mode, Action onUpdate)
    {
        if (mode == UpdateMode.Update) StaticUpdater.onUpdate += onUpdate;
        else if (mode == UpdateMode.FixedUpdate) StaticUpdater.onFixedUpdate += onUpdate;
        else if (mode == UpdateMode.LateUpdate) StaticUpdater.onLateUpdate += onUpdate;
    }

    public void UnRegisterUpdate(UpdateMode mode, Action onUpdate)
    {
        if (mode == UpdateMode.Update) StaticUpdater.onUpdate -= onUpdate;
        else if (mode == UpdateMode.FixedUpdate) StaticUpdater.onFixedUpdate -= onUpdate;
        else if (mode == UpdateMode.LateUpdate) StaticUpdater.onLateUpdate -= onUpdate;
    }
}

/// <summary>Defers a callback until a data set of the given type exists.</summary>
sealed class RequiredData<T>(Action<T> whenFound) where T : class
{
    IDataSetContext? _context;
    bool _isWaiting;

    public void Await(IDataSetContext? where)
    {
        if (_isWaiting) return;
        _context = where;
        if (Find() is { } data) whenFound(data);
        else
        {
            _isWaiting = true;
            DataSetRegistry<T>.RegisterDataChanged(_context, OnRequiredType1DataReceived);
            // A context only reports replaced data sets, not the first one. That may come from a component that is initialized later.
            if (_context is not null) _context.onDataReady += OnContextReady;
        }
    }

    public void Stop()
    {
        if (!_isWaiting) return;
        _isWaiting = false;
        DataSetRegistry<T>.UnRegisterDataChanged(_context, OnRequiredType1DataReceived);
        if (_context is not null) _context.onDataReady -= OnContextReady;
    }

    T? Find() => _context is null ? DataSetRegistry<T>.TryGetGlobalData() : _context.TryGetDataSet<T>();

    void OnRequiredType1DataReceived(DataChangeArgs<T> args) => Take(args.NewData);
    void OnContextReady(IDataSetContext context) => Take(Find());

    void Take(T? data)
    {
        if (data is null) return;
        Stop();
        whenFound(data);
    }
}
