/*
 * Brings behaviours and the start of the application together, whichever comes first. A behaviour
 * registers with the controller when it starts; the controller either calls its hooks at once or
 * puts it in queues ordered by priority, which the injected and prepared events later empty. The
 * lists are static and shared by successive controllers, while _isReady belongs to one controller
 * and says whether it has caught up with the flags in the main data set. Configure runs ahead of
 * the hooks, so the pools are handed over first.
 */
namespace Norvane;

public interface IAmbrelApplicationBehaviour
{
    /// <summary>
    /// Called again before each stage, so an implementation must tolerate repeated calls; either
    /// pool can be null.
    /// </summary>
    void Configure(ISOPool? soPool, IGOPool? goPool);
    void OnApplicationFirstTimeRun();
    void OnApplicationInjected(bool wasInjected);
    void OnApplicationPrepare(bool wasPrepared);
    /// <summary>
    /// Orders only the inject and prepare queues. Configure and the first-time hook follow the
    /// order of registration.
    /// </summary>
    int Priority { get; }
}

/// <summary>
/// Base class for features that act during the start of the application. The argument of a hook is true if the moment had already passed
/// when the behaviour was added.
/// </summary>
public abstract class AmbrelApplicationBehaviour : Component, IAmbrelApplicationBehaviour
{
    [Authored] int _priority;

    protected IGOPool? GOPool { get; private set; }
    protected ISOPool? SOPool { get; private set; }
    protected bool IsInjected { get; private set; }

    /// <summary>Higher priorities are called first.</summary>
    public virtual int Priority => _priority;

    public virtual void Configure(ISOPool? soPool, IGOPool? goPool) => (SOPool, GOPool) = (soPool, goPool);
    /// <summary>Called on the very first start of the application.</summary>
    public virtual void OnApplicationFirstTimeRun() { }
    /// <summary>
    /// An override that skips the base call leaves IsInjected false.
    /// </summary>
    public virtual void OnApplicationInjected(bool wasInjected) => IsInjected = true;
    public virtual void OnApplicationPrepare(bool wasPrepared) { }
    protected virtual void OnStart() { }
    /// <summary>Not called when the application quits.</summary>
    protected virtual void OnValidDestroy() { }

    protected override void WhenStarted()
    {
        // Registration comes before OnStart and can run the hooks at once, so a late behaviour may
        // get OnApplicationPrepare before its OnStart.
        AmbrelApplicationBehaviourController.Register(this);
        OnStart();
    }

    protected override void WhenDestroyed()
    {
        AmbrelApplicationBehaviourController.Unregister(this);
        if (!App.IsQuitting) OnValidDestroy();
    }
}

/// <summary>Calls the hooks of all application behaviours. A behaviour that is added later gets the missed calls at once.</summary>
public class AmbrelApplicationBehaviourController : NonPersistentSingleton<AmbrelApplicationBehaviourController>
{
    // Static, because the behaviours can exist longer than a controller.
    static readonly List<IAmbrelApplicationBehaviour> _ambrelApplicationBehaviourSet = [];
    static readonly List<IAmbrelApplicationBehaviour> _orderedInjectQueue = [];
    static readonly List<IAmbrelApplicationBehaviour> _orderedPrepareQueue = [];

    [Authored] DSGetter<ISOPool> _soPool = DSGetter<ISOPool>.SingleGlobal();
    [Authored] DSGetter<IGOPool> _goPool = DSGetter<IGOPool>.SingleGlobal();
    [Authored] DSGetter<MainFlowDataSet> _mainData = DSGetter<MainFlowDataSet>.SingleGlobal();
    [Authored] EventField _applicationInjected = new();
    [Authored] EventField _applicationFirstTimeRun = new();
    [Authored] EventField _applicationPrepared = new();
    bool _isReady;

    static AmbrelApplicationBehaviourController() => Statics.OnReset(() =>
    {
        _ambrelApplicationBehaviourSet.Clear();
        _orderedInjectQueue.Clear();
        _orderedPrepareQueue.Clear();
    });

    public bool IsApplicationInjected => _mainData.Data is { IsApplicationInjected: true };
    public bool IsApplicationPrepared => _mainData.Data is { IsApplicationPrepared: true };

    public static void Register(IAmbrelApplicationBehaviour behaviour)
    {
        if (_ambrelApplicationBehaviourSet.Contains(behaviour)) return;
        _ambrelApplicationBehaviourSet.Add(behaviour);
        // A behaviour may start before the controller, which is then initialized here. If that
        // runs CatchUp, this behaviour is already in the set but not yet in a queue, so its hooks
        // are called once, by the checks below.
        if (!IsInstanceReady) Objects.FindFirst<AmbrelApplicationBehaviourController>()?.Initialize();
        if (Instance is not { } controller)
        {
            Log.Error("There is no AmbrelApplicationBehaviourController in the scene!");
            return;
        }

        // Both conditions are needed: the flag can be set in the data before this controller has
        // run CatchUp, and then the behaviour waits in the queue for it. A behaviour added between
        // injection and preparation gets OnApplicationInjected(true) at once and waits only for
        // the prepare stage.
        if (controller is { _isReady: true, IsApplicationInjected: true })
        {
            controller.Configure(behaviour);
            behaviour.OnApplicationInjected(true);
        }
        else _orderedInjectQueue.AddToOrderedList(behaviour, other => other.Priority);

        if (controller is { _isReady: true, IsApplicationPrepared: true })
        {
            controller.Configure(behaviour);
            behaviour.OnApplicationPrepare(true);
        }
        else _orderedPrepareQueue.AddToOrderedList(behaviour, other => other.Priority);
    }

    public static void Unregister(IAmbrelApplicationBehaviour behaviour)
    {
        _ambrelApplicationBehaviourSet.Remove(behaviour);
        _orderedInjectQueue.Remove(behaviour);
        _orderedPrepareQueue.Remove(behaviour);
    }

    protected override void OnInitialize()
    {
        _applicationInjected.Register(null, HandleInjected);
        _applicationPrepared.Register(null, HandlePrepared);
        _applicationFirstTimeRun.Register(null, HandleFirstTimeRun);
        // The data set must be fetched before its flag is read. If injection has not happened yet,
        // _isReady stays false and HandleInjected does the catching up.
        if (_mainData.TryGetDataSet(null) && IsApplicationInjected) CatchUp();
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _applicationInjected.Unregister(null, HandleInjected);
        _applicationPrepared.Unregister(null, HandlePrepared);
        _applicationFirstTimeRun.Unregister(null, HandleFirstTimeRun);
    }

    protected virtual void OnApplicationInjected(bool wasInjected)
    {
        ConfigureBehaviours();
        Serve(_orderedInjectQueue, behaviour => behaviour.OnApplicationInjected(wasInjected));
    }

    protected virtual void OnApplicationPrepare(bool wasPrepared)
    {
        ConfigureBehaviours();
        Serve(_orderedPrepareQueue, behaviour => behaviour.OnApplicationPrepare(wasPrepared));
    }

    protected virtual void InvokeApplicationFirstTimeRun()
    {
        ConfigureBehaviours();
        // The copy allows hooks to register or unregister behaviours during the loop. This hook is
        // not replayed for a behaviour that registers later.
        foreach (var behaviour in _ambrelApplicationBehaviourSet.ToArray()) Guard.Run(behaviour.OnApplicationFirstTimeRun, this);
    }

    void HandleInjected(EventArgs args)
    {
        _mainData.TryGetDataSet(null);
        if (_isReady) OnApplicationInjected(false);
        else CatchUp();
    }

    /// <summary>
    /// A behaviour already served by CatchUp has left the queue, so this event does not call its
    /// hook a second time.
    /// </summary>
    void HandlePrepared(EventArgs args) => OnApplicationPrepare(false);
    void HandleFirstTimeRun(EventArgs args) => InvokeApplicationFirstTimeRun();

    void CatchUp()
    {
        // Set it first, so that behaviours that a hook adds are called at once.
        _isReady = true;
        if (IsApplicationInjected) OnApplicationInjected(true);
        if (IsApplicationPrepared) OnApplicationPrepare(true);
    }

    void ConfigureBehaviours()
    {
        foreach (var behaviour in _ambrelApplicationBehaviourSet.ToArray()) Guard.Run(Configure, behaviour, this);
    }

    void Configure(IAmbrelApplicationBehaviour behaviour)
    {
        _soPool.TryGetDataSet(null);
        _goPool.TryGetDataSet(null);
        behaviour.Configure(_soPool.Data, _goPool.Data);
    }

    // A hook may add or remove other behaviours.
    void Serve(List<IAmbrelApplicationBehaviour> queue, Action<IAmbrelApplicationBehaviour> hook)
    {
        while (queue.Count > 0)
        {
            var behaviour = queue[0];
            // The entry is taken out before its hook runs, and the count is read again for each
            // round. If the first of three hooks unregisters the second behaviour, only the third
            // is still served.
            queue.RemoveAt(0);
            Guard.Run(hook, behaviour, this);
        }
    }
}
