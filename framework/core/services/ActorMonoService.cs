namespace Norvane;

/// <summary>
/// A service of one actor. It can be looked up as soon as the actor's data is prepared, and runs from the actor's begin to its stop.
/// </summary>
public abstract class ActorMonoService<T> : TickingService, INorvaneService where T : class
{
    [Authored] ServiceInstallType<T> _installType;
    [Authored] Actor? _actor;
    bool _isServiceBeginCalled;

    public IActor Actor { get; set; } = null!;
    public bool IsRegistered { get; set; }

    /// <summary>Whether the service begins as soon as it is registered, instead of when the actor begins.</summary>
    protected virtual bool BeginOnActorInitialize => false;
    /// <summary>Whether the service begins just before the actor does.</summary>
    protected virtual bool BeginOnActorPreBegin => false;
    protected abstract T Service { get; }

    protected virtual void OnAfterInitialize() { }
    public abstract void OnServiceBegin();
    public abstract void OnServiceStop();

    protected override void WhenCreated()
    {
        _actor = GetComponent<Actor>() ?? _actor ?? transform.Parent?.GetComponent<Actor>();
        if (_actor is null) return;
        Actor = _actor;
        if (BeginOnActorPreBegin) Actor.onBeforeOnBegin += OnActorBegin;
        else Actor.onActorBegin += OnActorBegin;
        Actor.onActorStop += OnActorStop;
        if (Actor.IsDataPrepared) RegisterService();
        else Actor.onAllowAdditionalDataOnInitialize += OnAllowed;
    }

    protected override void WhenDestroyed()
    {
        if (Actor is null) return;
        Actor.onAllowAdditionalDataOnInitialize -= OnAllowed;
        Actor.onBeforeOnBegin -= OnActorBegin;
        Actor.onActorBegin -= OnActorBegin;
        Actor.onActorStop -= OnActorStop;
        RemoveService();
    }

    public virtual void RegisterService()
    {
        if (IsRegistered) return;
        _installType.Register(Actor, Service);
        // A keyed service can also be looked up by type alone. If it is already shared by type, this tells the actor's listeners of it.
        DataSetRegistry<T>.ShareData(Actor, Service);
        IsRegistered = true;
        OnAfterInitialize();
        if (BeginOnActorInitialize) BeginService();
    }

    public virtual void RemoveService()
    {
        if (!IsRegistered) return;
        _installType.Unregister(Actor, Service);
        IsRegistered = false;
        StopService();
    }

    protected virtual void OnActorBegin(IActor actor)
    {
        if (!BeginOnActorInitialize) BeginService();
    }

    protected virtual void OnActorStop(IActor actor)
    {
        if (!BeginOnActorInitialize) StopService();
    }

    void BeginService()
    {
        _isServiceBeginCalled = true;
        OnServiceBegin();
    }

    void StopService()
    {
        if (!_isServiceBeginCalled) return;
        _isServiceBeginCalled = false;
        OnServiceStop();
    }

    void OnAllowed(IDataSetContext context)
    {
        Actor.onAllowAdditionalDataOnInitialize -= OnAllowed;
        RegisterService();
    }
}

/// <summary>An actor service that waits for a required data set of its actor.</summary>
public abstract class ActorMonoService<T, RequiredDataType_1> : ActorMonoService<T> where T : class where RequiredDataType_1 : class
{
    RequiredData<RequiredDataType_1>? _required;

    protected RequiredDataType_1 RequiredData_1 { get; private set; } = null!;

    public override void RegisterService() => (_required ??= new(found =>
    {
        RequiredData_1 = found;
        base.RegisterService();
    })).Await(Actor);

    public override void RemoveService()
    {
        _required?.Stop();
        base.RemoveService();
    }
}

/// <summary>A state that is registered as a service of its actor while it runs.</summary>
public abstract class MonoStateActorService<T> : MonoStateComponent where T : class
{
    protected abstract T Service { get; }

    protected override void OnEnter()
    {
        base.OnEnter();
        Actor.ShareDataSet(Service);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Actor.UnShareDataSet(Service);
    }
}
