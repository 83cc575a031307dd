namespace Norvane;

/// <summary>An object with an ID for overviews of states.</summary>
public interface IGraphDisplayable
{
    string DisplayID { get; }
}

/// <summary>
/// The base class of states that are components. Mark getters <see cref="ResolvedAttribute"/> (or resolve them in
/// <see cref="OnGetData"/>), start work in <see cref="OnEnter"/>, and undo it with <see cref="UntilExit"/> or in <see cref="OnExit"/>.
/// Updates and events registered through the state are removed on exit; routines are not.
/// </summary>
public partial class MonoStateComponent : Component, IActorState, IGraphDisplayable, IComponentInterface, IConfiguredUpdateObject
{
    [Authored] bool _dontEnterBeforeInitialized;
    [Authored] bool _dontEnterOnBeingDestroyed;
    [Authored] string _stateKey = "";
    [Authored] bool _insertMainManually;
    [Authored] bool _insertOnce;
    bool _insertedOnce, _isCurrentlyPluggableRetrieval, _enableRunOnce;
    IActor? _actor;
    List<(UpdateMode Mode, Action Callback)>? _updates;
    List<Action>? _exitActions;
    ResolvedGetters? _resolvedGetters;

    public virtual IActor Actor => _actor!;
    public bool HasMain { get; private set; }
    public virtual bool IsRunning => _isRunning;
    public virtual bool IsFinished => _isFinished;
    public virtual bool IsPoolableDataAsset => false;
    public virtual IActorState RealReference => this;
    public string StateKey => _stateKey;
    public virtual string DisplayID => _stateKey;
    public IActor? UserOfMain => _actor?.UserActor;
    public bool CanDebug => _actor is { CanDebug: true };
    public virtual StateFlags Flags => (_isRunning ? StateFlags.Running : 0) | (_isFinished ? StateFlags.Finished : 0);
    public virtual string Description => "No Description";
    public IGOPool? GOPool => HasMain ? _actor!.GOPool : DefaultPoolProvider.GetGOPool();

    bool _isRunning;
    bool _isFinished;

    /// <summary>
    /// Incremented on every entry and exit. Compare it before and after an await or a callback to detect that the state was exited, or
    /// exited and entered again, in between.
    /// </summary>
    protected int Entry { get; private set; }

    public virtual event Action<IActorState>? onStateFinish;
    public virtual event Action<IActorState>? onStateExit;

    protected override void WhenEnabled()
    {
        if (_enableRunOnce) return;
        OnFirstEnable();
        _enableRunOnce = true;
    }

    public virtual void CheckoutEnter(IActor main)
    {
        if (!_insertMainManually) InsertMain(main);
        if (_isRunning)
        {
            Log.Error("You cannot enter a state that you have already entered." + sceneObject.name + "-" + main?.sceneObject.name + "-"
                + GetType().FullName, this);
            return;
        }
        if (CanDebug) Log.Info("Entered " + sceneObject.name + "-" + GetType().FullName, this);
        _isRunning = true;
        _isFinished = false;
        Entry++;
        if (HasMain && (_dontEnterOnBeingDestroyed && _actor!.IsBeingDestroyed || _dontEnterBeforeInitialized && !_actor!.IsInitialized))
            return;
        OnEnter();
    }

    public virtual void CheckoutExit()
    {
        if (!_isRunning)
        {
            Log.Error("You cannot exit a state that you haven't entered." + name, this);
            return;
        }
        _isRunning = false;
        Entry++;
        // Taken now: a listener may enter the state again, and that entry keeps its own actions.
        var actions = _exitActions;
        _exitActions = null;
        try
        {
            try { onStateExit?.Invoke(this); }
            finally { RunExitActions(actions); }
            OnExit();
        }
        finally { ClearAllUpdates(); }
    }

    public virtual void CheckoutInstant(IActor main)
    {
        CheckoutEnter(main);
        CheckoutExit();
    }

    /// <summary>Assigns the actor and resolves the state's data. Called on entry unless <c>insertMainManually</c> is set.</summary>
    public void InsertMain(IActor? main)
    {
        if (_insertOnce && _insertedOnce) return;
        _insertedOnce = true;
        ExecuteInsertMain(main);
    }

    public virtual IActorState GetPluggableInstance(ISOPool? soPool, IGOPool? goPool)
    {
        if (!sceneObject.IsBlueprint || goPool?.Retrieve(sceneObject)?.GetComponent<MonoStateComponent>() is not { } instance) return this;
        instance._isCurrentlyPluggableRetrieval = true;
        return instance;
    }

    public virtual void HandleIfPluggableInstance()
    {
        if (!_isCurrentlyPluggableRetrieval) return;
        GetComponent<IGOPoolMember>()?.ReturnToPool();
        _isCurrentlyPluggableRetrieval = false;
    }

    /// <summary>Called the first time the component is enabled.</summary>
    protected virtual void OnFirstEnable() { }
    /// <summary>Called whenever the actor is assigned, after the <see cref="ResolvedAttribute"/> getters have been resolved.</summary>
    protected virtual void OnGetData() { }
    protected virtual void OnEnter() { }
    protected virtual void OnExit() { }
    /// <summary>Collects the child states, in classes that have any.</summary>
    protected virtual void ValidateOrGetStates() { }

    /// <summary>Reports that the state has finished, at most once per entry. It keeps running until its owner exits it.</summary>
    protected void FinishIfNot()
    {
        if (_isFinished) return;
        _isFinished = true;
        onStateFinish?.Invoke(this);
        if (CanDebug) Log.Info(sceneObject.name + " Finished", this);
    }

    /// <summary>
    /// Runs the action once when the state exits: last added first, and before <see cref="OnExit"/>. If the state has already
    /// exited, the action runs at once.
    /// </summary>
    protected void UntilExit(Action undo)
    {
        if (_isRunning) (_exitActions ??= []).Add(undo);
        else undo();
    }

    protected IUpdateBehaviour UpdateBehaviour => _actor as IUpdateBehaviour ?? StaticUpdater.Instance;
    protected IFixedUpdateBehaviour FixedUpdateBehaviour => _actor as IFixedUpdateBehaviour ?? StaticUpdater.Instance;
    protected ILateUpdateBehaviour LateUpdateBehaviour => _actor as ILateUpdateBehaviour ?? StaticUpdater.Instance;

    /// <summary>Ticks the callback until the state exits. Does nothing if it already has.</summary>
    protected void RegisterUpdate(UpdateMode mode, Action callback)
    {
        if (!_isRunning) return;
        (_updates ??= []).Add((mode, callback));
        AddTick(mode, callback);
    }

    protected void UnregisterUpdate(UpdateMode mode, Action callback)
    {
        if (_updates is not null && _updates.LastIndexOf((mode, callback)) is >= 0 and var place) _updates.RemoveAt(place);
        RemoveTick(mode, callback);
    }

    public virtual void RegisterConfiguredUpdate(string key, UpdateArgs args, Action callback) =>
        _actor!.RegisterConfiguredUpdate(key, args, callback);
    public virtual void UnregisterConfiguredUpdate(string key, Action callback) => _actor!.UnregisterConfiguredUpdate(key, callback);

    void ExecuteInsertMain(IActor? main)
    {
        _actor = main;
        HasMain = main is not null;
        _resolvedGetters ??= new(this);
        _resolvedGetters.Value.Resolve(Actor);
        OnGetData();
    }

    void RunExitActions(List<Action>? actions)
    {
        if (actions is null) return;
        for (var i = actions.Count - 1; i >= 0; i--) Guard.Run(actions[i], this);
        actions.Clear();
        _exitActions ??= actions;
    }

    void AddTick(UpdateMode mode, Action callback)
    {
        switch (mode, _actor)
        {
            case (UpdateMode.Update, IUpdateBehaviour own): own.onUpdate += callback; break;
            case (UpdateMode.Update, _): StaticUpdater.onUpdate += callback; break;
            case (UpdateMode.FixedUpdate, IFixedUpdateBehaviour own): own.onFixedUpdate += callback; break;
            case (UpdateMode.FixedUpdate, _): StaticUpdater.onFixedUpdate += callback; break;
            case (_, ILateUpdateBehaviour own): own.onLateUpdate += callback; break;
            default: StaticUpdater.onLateUpdate += callback; break;
        }
    }

    void RemoveTick(UpdateMode mode, Action callback)
    {
        switch (mode, _actor)
        {
            case (UpdateMode.Update, IUpdateBehaviour own): own.onUpdate -= callback; break;
            case (UpdateMode.Update, _): StaticUpdater.onUpdate -= callback; break;
            case (UpdateMode.FixedUpdate, IFixedUpdateBehaviour own): own.onFixedUpdate -= callback; break;
            case (UpdateMode.FixedUpdate, _): StaticUpdater.onFixedUpdate -= callback; break;
            case (_, ILateUpdateBehaviour own): own.onLateUpdate -= callback; break;
            default: StaticUpdater.onLateUpdate -= callback; break;
        }
    }

    void ClearAllUpdates()
    {
        if (_updates is null) return;
        foreach (var (mode, callback) in _updates) RemoveTick(mode, callback);
        _updates.Clear();
    }
}
