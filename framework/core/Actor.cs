/*
 * Drives an actor through initialization, runs and destruction, and raises the events that other
 * components follow. BeginIfNot opens a run, and End and StopIfNot close it. These two call each
 * other, since finishing can stop the actor and stopping cancels an unfinished run, and the flags
 * IsFinishedOrCancelled and IsRunning, set before any callback, end that recursion. Because
 * listeners may restart the actor in the middle of this, each step compares _run with the value it
 * saved. GOIDDefiner is one source of the ID that ActorID reports.
 */
namespace Norvane;

/// <summary>
/// The base class of every entity. An actor is initialized once, which installs its data sets, and can then be begun and stopped any
/// number of times. Each run finishes or is cancelled at most once. Subclasses decide when these steps happen.
/// </summary>
public abstract partial class Actor : Component, IActor, IGOPoolRegisterListener, IChecked
{
    [Authored] DSGetter<ISOPool> _soPool = DSGetter<ISOPool>.SingleGlobal();
    [Authored] DSGetter<IGOPool> _goPool = DSGetter<IGOPool>.SingleGlobal();
    [Authored] protected SceneObject? _dataSetManifestGO;
    [Authored] bool _useCustomMovementTransform;
    [Authored] bool _autoInitializeInPool;
    [Authored] bool _stopOnFinish = true;
    [Authored] Transform? _customMovementTransform;
    [Authored] GenericKey? _archetypeID;
    [Authored] bool _useUsersLookAndMoveTransform;
    [Authored] bool _canDebug;
    [Authored] StopActions _stopActions;
    [Authored] string _categoryID = "";
    [Authored] protected GOPoolMember? _poolMember;
    [Authored] ConfiguredUpdateHandler? _configuredUpdateHandler;
    [Authored] bool _hasCustomCategoryID;
    [Authored] string _customCategoryID = "";

    IIDDefiner? _idDefiner;
    IConfiguredUpdateBehaviour? _instanceConfiguredUpdateHandler;
    /// <summary>
    /// These record that a lookup was made, even one that found nothing, so a null result is cached
    /// as well.
    /// </summary>
    bool _idDefinerFetched, _isUpdateHandlerReceiveTried;
    bool _isDataPrepared, _isBlueprintPrepared, _isBlueprintPreparing;
    bool _isBeingDestroyed;
    /// <summary>Incremented on every begin, to detect that a listener has restarted the actor while the previous run was ending.</summary>
    int _run;

    public bool IsFinishedOrCancelled { get; private set; }
    public bool IsInitialized { get; private set; }
    public bool IsRunning { get; private set; }
    public bool IsApplicationQuit => App.IsQuitting;
    /// <summary>True from the very start of destruction, so that stop actions are skipped for a dying object.</summary>
    public bool IsBeingDestroyed => _isBeingDestroyed || IsDying;
    public bool CanDebug => _canDebug;
    public bool StopOnFinish { get => _stopOnFinish; set => _stopOnFinish = value; }
    public ISOPool? SOPool => _soPool.Data;
    public IGOPool? GOPool => _goPool.Data;
    public string ArchetypeID => _archetypeID.IsAlive() ? _archetypeID.ID : "";
    public virtual Vector3 MoveDirection { get; set; }
    public virtual Vector3 FacingDirection { get; set; }
    public virtual HashSet<string> Tags => null!;
    /// <summary>
    /// Turns true at the end of BeginIfNot, so a subclass can recognize the first run from within
    /// OnBegin.
    /// </summary>
    protected bool HasRunBefore { get; private set; }

    public event Action<IActor>? onBeforeOnBegin;
    public event Action<IActor>? onActorBegin;
    public event Action<IActor>? onActorStop;
    public event Action<IActor>? onDestroyActor;
    public event Action<UsableActorEventArgs>? onActorFinished;
    public event Action<UsableActorEventArgs>? onActorCancelled;
    public event Action<UsableActorEventArgs>? onActorCancelOrFinish;
    public event Action<UsableActorRequestArgs>? requestCancel;
    public event Action<IActor>? onFinishStateChanged;

    public virtual string ActorID
    {
        // Falls back to the object's name when there is no definer or the definer's ID is null.
        get => FetchIDDefiner()?.ID ?? name;
        set
        {
            if (FetchIDDefiner() is { } definer) definer.ID = value;
            else Log.Info("No ID definer detected, can't change ActorID", this);
        }
    }

    public virtual Transform MovementTransform
    {
        // A custom transform that has been destroyed is ignored in favour of the actor's own.
        get => _useCustomMovementTransform && _customMovementTransform.IsAlive() ? _customMovementTransform : transform;
        set
        {
            _useCustomMovementTransform = true;
            _customMovementTransform = value;
        }
    }

    /// <summary>The handler of the actor's update slots. A handler on a blueprint is shared by all actors that reference it.</summary>
    public virtual IConfiguredUpdateBehaviour? ConfiguredUpdateHandler
    {
        get
        {
            if (_isUpdateHandlerReceiveTried) return _instanceConfiguredUpdateHandler;
            _isUpdateHandlerReceiveTried = true;
            if (!_configuredUpdateHandler.IsAlive()) return null;
            // If the lookup gives back the same object, the authored handler is used directly.
            // Otherwise the handler component is taken from the object that was returned.
            var home = GlobalBlueprints.CheckAndGetIfStaticBlueprintInstance(_configuredUpdateHandler.sceneObject);
            return _instanceConfiguredUpdateHandler = home == _configuredUpdateHandler.sceneObject
                ? _configuredUpdateHandler
                : home.GetComponent<ConfiguredUpdateHandler>();
        }
        set
        {
            // Counts as the lookup, so the getter keeps the assigned handler and does not resolve
            // the authored one.
            _isUpdateHandlerReceiveTried = true;
            _instanceConfiguredUpdateHandler = value as ConfiguredUpdateHandler;
        }
    }

    protected override void WhenCreated()
    {
        // Creation just caches the ID definer, joins groups and calls OnAwake. Data sets wait for
        // InitializeIfNot.
        FetchIDDefiner();
        TryAddToExistingGroup();
        OnAwake();
    }

    public void InitializeIfNot()
    {
        if (IsInitialized) return;
        _soPool.TryGetDataSet(this);
        _goPool.TryGetDataSet(this);
        // Data must be installed before OnInitialize so that subclasses can read it there.
        // IsInitialized is still false during these steps.
        PrepareDataIfNot();
        OnInitialize();
        ConfiguredUpdateHandler?.InitializeIfNot();
        IsInitialized = true;
    }

    public virtual void BeginIfNot()
    {
        if (IsRunning) return;
        // Set before any listener runs, so a nested BeginIfNot returns at once, and components
        // enabled by the SetActive call below already see a running actor.
        IsRunning = true;
        var begun = ++_run;
        // Undoes the deactivation that this stop action left behind after the previous run.
        if (_stopActions == StopActions.SetActiveFalse && !sceneObject.ActiveSelf) sceneObject.SetActive(true);
        onBeforeOnBegin?.Invoke(this);
        IsFinishedOrCancelled = false;
        onFinishStateChanged?.Invoke(this);
        OnBegin();
        // OnBegin may end the run or restart it. If it stops run 1 and begins run 2, the nested
        // call raises the event for run 2, and this outer call, with begun at 1, stays quiet.
        if (IsRunning && _run == begun) onActorBegin?.Invoke(this);
        HasRunBefore = true;
    }

    public void CheckoutFinished(string eventID) => End(eventID, isFinish: true);
    public void CheckoutCancelled(string eventID) => End(eventID, isFinish: false);

    public void ForceCancel(string requestID)
    {
        // Listeners hear the request first. If one of them ends the run itself, the
        // CheckoutCancelled call below does nothing.
        requestCancel?.Invoke(new(requestID));
        CheckoutCancelled(requestID);
    }

    public virtual void StopIfNot()
    {
        if (!IsRunning) return;
        // Cleared first, so the StopIfNot call that End makes during the cancel below returns
        // immediately.
        IsRunning = false;
        var stopped = _run;
        OnStop();
        // Has no effect if the run has already finished or been cancelled. Otherwise the cancel
        // events come after OnStop and before onActorStop.
        CheckoutCancelled("Stop Cancel");
        onActorStop?.Invoke(this);
        // A listener may have begun a new run, which the stop action would otherwise deactivate,
        // destroy or return to the pool.
        if (!IsBeingDestroyed && _run == stopped) ApplyStopAction();
    }

    public virtual void OnRegisteredToSceneObjectPool(bool startsActive)
    {
        if (_canDebug) Log.Info("Main Behaviour -" + name + "- registered to a pool,  calling InitializeIfNot() ...", this);
        if (_autoInitializeInPool) InitializeIfNot();
    }

    /// <summary>
    /// Requires a non-null ConfiguredUpdateHandler; without one the call throws.
    /// </summary>
    public void RegisterConfiguredUpdate(string tag, UpdateArgs args, Action callback) =>
        ConfiguredUpdateHandler!.RegisterConfiguredUpdate(tag, args, callback);
    public void UnregisterConfiguredUpdate(string tag, Action callback) =>
        ConfiguredUpdateHandler!.UnregisterConfiguredUpdate(tag, callback);

    // Each step is guarded: the actor's data sets and event handlers must be removed even if a listener throws.
    protected override void WhenDestroyed()
    {
        // Set before the stop below, so that StopIfNot skips its stop action on an object that is
        // already going away.
        _isBeingDestroyed = true;
        Guard.Run(OnBeingDestroyed, this);
        Guard.Run(IsRunning ? OnDestroyWhileRunning : OnDestroyWhileNotRunning, this);
        // By default a running actor has been stopped by now, so listeners get onActorStop before
        // onDestroyActor. Data is removed afterwards, which leaves it readable for both.
        onDestroyActor.InvokeSafe(this);
        requestRemoveData.InvokeSafe(this);
        requestRemoveEvents.InvokeSafe(this);
        Guard.Run(TryRemoveFromExistingGroup, this);
    }

    IEnumerable<string> IChecked.Faults()
    {
        if (_stopActions == StopActions.ReturnPool && !_poolMember.IsAlive() && !sceneObject.HasComponent<GOPoolMember>())
            yield return "The actor returns to its pool when it stops, but it has no GOPoolMember. Add one.";
        if (!_configuredUpdateHandler.IsAlive()) yield break;

        // At run time a callback for an unknown slot is dropped silently, so report it here.
        var fields = new List<(string Place, ConfiguredUpdateField Field)>();
        // The nearest parent actor must be this one, so components under a nested actor are left
        // to that actor's own check.
        foreach (var component in GetComponentsInChildren<Component>(includeInactive: true))
            if (component.GetComponentInParent<Actor>() == this) Hooks.FindAll(component, component.GetType().Name, fields);
        foreach (var (place, field) in fields)
            if (field.UpdateKey.IsAlive() && !_configuredUpdateHandler.Slots.Any(slot => slot.ID == field.UpdateKey.ID))
                yield return $"{place} ticks in slot \"{field.UpdateKey.ID}\", which the actor's update handler lacks. Add the slot.";
    }

    /// <summary>Joins the global groups the actor belongs to.</summary>
    protected virtual void TryAddToExistingGroup() { }
    protected virtual void TryRemoveFromExistingGroup() { }
    protected virtual void OnAwake() { }
    protected virtual HashSet<string> OnCreateTagSet() => [];
    /// <summary>
    /// Runs before the manifests install their data.
    /// </summary>
    protected virtual void OnBeforePrepareDataSets() { }
    protected virtual void OnInitialize() { }
    protected virtual void OnBegin() { }
    /// <summary>
    /// Runs with IsRunning already false, but before the run is reported as cancelled.
    /// </summary>
    protected virtual void OnStop() { }
    protected virtual void OnBeingDestroyed() { }
    /// <summary>
    /// An override that does not call StopIfNot leaves the run without its cancel and stop events
    /// on destruction.
    /// </summary>
    protected virtual void OnDestroyWhileRunning() => StopIfNot();
    protected virtual void OnDestroyWhileNotRunning() { }

    void End(string eventID, bool isFinish)
    {
        if (IsFinishedOrCancelled) return;
        // Set before the events, so the first ending wins: a listener that calls CheckoutCancelled
        // during onActorFinished is ignored.
        IsFinishedOrCancelled = true;
        var ended = _run;
        var args = new UsableActorEventArgs(eventID, this, ActorID);
        (isFinish ? onActorFinished : onActorCancelled)?.Invoke(args);
        onActorCancelOrFinish?.Invoke(args);
        // A listener has begun a new run, and going on would stop that one instead of the run that
        // ended.
        if (_run != ended) return;
        // Without _stopOnFinish the actor keeps running after it finishes, and a later StopIfNot
        // raises no cancel events.
        if (_stopOnFinish) StopIfNot();
        onFinishStateChanged?.Invoke(this);
    }

    void ApplyStopAction()
    {
        switch (_stopActions)
        {
            case StopActions.Destroy: Objects.Destroy(sceneObject); break;
            case StopActions.SetActiveFalse: sceneObject.SetActive(false); break;
            case StopActions.ReturnPool when _poolMember.IsAlive(): _poolMember.ReturnToPool(); break;
            case StopActions.ReturnPool: Log.Error("Pool member not found for " + name + " - " + sceneObject.name, this); break;
        }
    }

    IIDDefiner? FetchIDDefiner()
    {
        if (_idDefinerFetched) return _idDefiner;
        _idDefinerFetched = true;
        // A live pool member takes precedence over an ID definer on the actor's own object.
        return _idDefiner = _poolMember.IsAlive() ? _poolMember : GetComponent<IIDDefiner>();
    }
}

/// <summary>Gives a scene object an ID, either as text or from a key.</summary>
public class GOIDDefiner : Component, IIDDefiner, IConfigured
{
    [Authored] string _id = "";
    [Authored("key")] GenericKey? _idDefinerGenericKey;

    public string ID
    {
        // A live key overrides the text, which is also why the setter refuses changes while there
        // is one.
        get => _idDefinerGenericKey.IsAlive() ? _idDefinerGenericKey.ID : _id;
        set
        {
            if (_idDefinerGenericKey.IsAlive()) Log.Error("ID defined with generic key, can not be changed", this);
            else _id = value;
        }
    }

    void IConfigured.WhenConfigured()
    {
        // Copies the name once, so renaming the object later does not change the ID.
        if (_id == "") _id = name;
    }
}
