namespace Norvane;

/// <summary>An application-wide service. It begins before it is registered and stops after it is unregistered.</summary>
public abstract class GlobalMonoService<T> : TickingService, INorvaneService where T : class
{
    [Authored] ServiceInstallType<T> _installType;

    public bool IsRegistered { get; set; }
    protected abstract T Service { get; }

    public abstract void OnServiceBegin();
    public abstract void OnServiceStop();

    public virtual void RegisterService()
    {
        if (IsRegistered) return;
        OnServiceBegin();
        _installType.Register(null, Service);
        IsRegistered = true;
    }

    public virtual void RemoveService()
    {
        if (!IsRegistered) return;
        _installType.Unregister(null, Service);
        IsRegistered = false;
        OnServiceStop();
    }

    protected override void WhenDestroyed() => RemoveService();
}

/// <summary>Registers when it is created.</summary>
public abstract class AwakeMonoService<T> : GlobalMonoService<T> where T : class
{
    protected override void WhenCreated() => RegisterService();
}

/// <summary>Registers once the application is prepared.</summary>
public abstract class ApplicationMonoService<T> : GlobalMonoService<T> where T : class
{
    protected override void WhenCreated()
    {
        if (DataSetRegistry<IApplicationFlowDataSet>.TryGetGlobalData(out var flow)) Follow(flow);
        else DataSetRegistry<IApplicationFlowDataSet>.RegisterDataChanged(OnGlobalDataChanged);
    }

    protected override void WhenDestroyed()
    {
        DataSetRegistry<IApplicationFlowDataSet>.UnRegisterDataChanged(OnGlobalDataChanged);
        if (DataSetRegistry<IApplicationFlowDataSet>.TryGetGlobalData(out var flow)) flow.OnApplicationPrepared -= OnApplicationPrepared;
        base.WhenDestroyed();
    }

    void OnGlobalDataChanged(DataChangeArgs<IApplicationFlowDataSet> args)
    {
        if (args.NewData is { } flow) Follow(flow);
    }

    void Follow(IApplicationFlowDataSet flow)
    {
        if (flow.IsApplicationPrepared) RegisterService();
        else flow.OnApplicationPrepared += OnApplicationPrepared;
    }

    void OnApplicationPrepared()
    {
        if (DataSetRegistry<IApplicationFlowDataSet>.TryGetGlobalData(out var flow)) flow.OnApplicationPrepared -= OnApplicationPrepared;
        RegisterService();
    }
}

/// <summary>Registers when it is created, or later, once the required global data set exists.</summary>
public abstract class AwakeMonoService<T, RequiredDataType_1> : AwakeMonoService<T> where T : class where RequiredDataType_1 : class
{
    RequiredData<RequiredDataType_1>? _required;

    protected RequiredDataType_1 RequiredData_1 { get; private set; } = null!;

    public override void RegisterService() => (_required ??= new(found =>
    {
        RequiredData_1 = found;
        base.RegisterService();
    })).Await(null);

    public override void RemoveService()
    {
        _required?.Stop();
        base.RemoveService();
    }
}

/// <summary>Registers once the application is prepared and the required global data set exists.</summary>
public abstract class ApplicationMonoService<T, RequiredDataType_1> : ApplicationMonoService<T> where T : class
    where RequiredDataType_1 : class
{
    RequiredData<RequiredDataType_1>? _required;

    protected RequiredDataType_1 RequiredData_1 { get; private set; } = null!;

    public override void RegisterService() => (_required ??= new(found =>
    {
        RequiredData_1 = found;
        base.RegisterService();
    })).Await(null);

    public override void RemoveService()
    {
        _required?.Stop();
        base.RemoveService();
    }
}
