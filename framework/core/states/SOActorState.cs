/*
 * Lets states be authored as assets while all runtime data lives in pooled clones. A clone is
 * obtained either through GetPluggableInstance, and given back by HandleIfPluggableInstance, or
 * directly by a composite state, which retrieves its children from the actor's SOPool on entry and
 * returns them on exit. CheckoutEnter and CheckoutExit drive the cycle, and subclasses can veto
 * either step through EvaluateCanEnter and EvaluateCanExit. The composites here differ in how they
 * end: one counts the finishes of its children, the other ticks a state machine until it is
 * exited.
 */
namespace Norvane;

/// <summary>A state authored as a data asset. The asset itself never runs: each use takes a clone from the pool and returns it.</summary>
public abstract class SOActorState : PoolableDataAsset, IActorState, INorvaneObject
{
    ISOPool? _pluggableSOPool;
    /// <summary>
    /// Set only on clones handed out by GetPluggableInstance. Clones that a composite retrieves
    /// itself leave it false, so HandleIfPluggableInstance does not return them a second time.
    /// </summary>
    bool _isCurrentlyPluggableRetrieval;

    public virtual IActor Actor { get; private set; } = null!;
    public bool HasMain => Actor is not null;
    public virtual bool IsRunning { get; private set; }
    public virtual bool IsFinished { get; private set; }
    public virtual bool IsPoolableDataAsset => true;
    /// <summary>The asset that this clone was made from.</summary>
    public SOActorState? Asset => Original as SOActorState;
    /// <summary>
    /// Maps a clone back to its asset, so that different clones of one asset give the same
    /// reference.
    /// </summary>
    public virtual IActorState RealReference => Asset ?? this;
    public bool CanBeEntered => !IsRunning && EvaluateCanEnter();
    public bool CanBeExited => IsRunning && EvaluateCanExit();

    public virtual event Action<IActorState>? onStateFinish;
    public virtual event Action<IActorState>? onStateExit;

    public virtual void CheckoutEnter(IActor actor)
    {
        if (IsRunning)
        {
            Log.Error("You cannot enter a state that you have already entered.", this);
            return;
        }
        // Assigned before the check so that an override of EvaluateCanEnter can read Actor. A
        // refusal is silent: IsRunning stays false and OnEnter is not called, so callers must
        // check IsRunning if it matters.
        Actor = actor;
        if (!EvaluateCanEnter()) return;
        IsRunning = true;
        IsFinished = false;
        OnEnter();
    }

    public virtual void CheckoutExit()
    {
        if (!IsRunning)
        {
            Log.Error("You cannot exit a state that you haven't entered." + name, this);
            return;
        }
        // A veto leaves the state running, with no event raised and no error logged.
        if (!EvaluateCanExit()) return;
        onStateExit?.Invoke(this);
        OnExit();
        // Cleared last, unlike in the other state base classes, so IsRunning is still true for
        // exit listeners and in OnExit, and a listener that tries to enter the state again is
        // refused.
        IsRunning = false;
    }

    public virtual void CheckoutInstant(IActor main)
    {
        CheckoutEnter(main);
        CheckoutExit();
    }

    /// <summary>
    /// The pool must not be null. It is remembered on the clone because HandleIfPluggableInstance
    /// receives no pool.
    /// </summary>
    public virtual IActorState GetPluggableInstance(ISOPool? pool, IGOPool? goPool)
    {
        var clone = (SOActorState)pool!.Retrieve(this)!;
        clone._isCurrentlyPluggableRetrieval = true;
        clone._pluggableSOPool = pool;
        return clone;
    }

    public virtual void HandleIfPluggableInstance()
    {
        if (!_isCurrentlyPluggableRetrieval) return;
        // Cleared before the return, so a second call does nothing.
        _isCurrentlyPluggableRetrieval = false;
        _pluggableSOPool!.Return(this);
    }

    protected virtual bool EvaluateCanEnter() => true;
    protected virtual bool EvaluateCanExit() => true;
    protected virtual void OnEnter() { }
    protected virtual void OnExit() { }

    protected override void OnCheckoutReturn()
    {
        base.OnCheckoutReturn();
        // Keeps a reused clone from still reporting the finish of its previous use.
        IsFinished = false;
    }

    protected void Finish()
    {
        if (IsFinished) return;
        IsFinished = true;
        onStateFinish?.Invoke(this);
    }
}

[Toolkit]
public class EmptySOActorState : SOActorState
{
    [Authored] bool _immediateFinish;

    protected override void OnEnter()
    {
        if (_immediateFinish) Finish();
    }
}

/// <summary>Runs a clone of each listed state in parallel.</summary>
[Toolkit]
public class MultiSOActorState : SOActorState
{
    [Authored] List<SOActorState> _actorStates = [];
    [Authored] bool _finishIfAnyFinish;
    /// <summary>
    /// The clones of the current entry, in the order of the authored list; empty while the state is
    /// not entered.
    /// </summary>
    readonly List<SOActorState> _instanceStates = [];
    int _finishCount;

    public List<SOActorState> ActorStates => _actorStates;
    public List<SOActorState> InstanceStates => _instanceStates;

    protected override void OnEnter()
    {
        _finishCount = 0;
        foreach (var asset in _actorStates)
        {
            var clone = (SOActorState)Actor.SOPool!.Retrieve(asset)!;
            _instanceStates.Add(clone);
            clone.CheckoutEnter(Actor);
            // Subscribed after entering, so a child that finishes during entry is counted through
            // IsFinished on the next line and not by the event as well. With three children of
            // which one finishes at once, the count starts at 1 and two later events bring it to
            // 3.
            clone.onStateFinish += OnStateFinish;
            if (clone.IsFinished) _finishCount++;
        }
        // The test for more than zero keeps an empty list from finishing, since 0 == 0 would
        // otherwise match. ParallelState, by contrast, finishes at once without children.
        if (_finishCount > 0 && (_finishIfAnyFinish || _finishCount == _instanceStates.Count)) Finish();
    }

    protected override void OnExit()
    {
        foreach (var clone in _instanceStates)
        {
            // Unsubscribed first, so that a finish raised while the clone exits is not counted.
            clone.onStateFinish -= OnStateFinish;
            clone.CheckoutExit();
            Actor.SOPool!.Return(clone);
        }
        _instanceStates.Clear();
    }

    void OnStateFinish(IActorState state)
    {
        _finishCount++;
        if (_finishIfAnyFinish || _finishCount == _instanceStates.Count) Finish();
    }
}

/// <summary>Runs a state machine along with parallel states. It never finishes by itself.</summary>
[Toolkit]
public class SubStateMachineSOActorState : SOActorState
{
    [Authored] RunnableASM _actorStateMachine = new();
    [Authored] float _evaluateWaitTime;
    [Authored] List<SOActorState> _parallelStates = [];
    readonly List<SOActorState> _instanceStates = [];
    /// <summary>
    /// Counts down, despite its name. With a wait of 0.1 and ticks of 0.04 it goes 0.06, 0.02,
    /// -0.02, so transitions are evaluated on the third tick. A wait of 0 evaluates them on every
    /// tick with a positive delta.
    /// </summary>
    float _elapsedWaitTime;

    public List<SOActorState> ParallelStates => _parallelStates;
    public List<SOActorState> InstanceStates => _instanceStates;

    public void AddCallbackTransition(CallbackTransitionInfo transition) => _actorStateMachine.AddCallbackTransition(transition);
    public void RemoveCallbackTransition(CallbackTransitionInfo transition) => _actorStateMachine.RemoveCallbackTransition(transition);

    protected override void OnEnter()
    {
        var pool = Actor.SOPool;
        // The machine belongs to this clone and stays initialized between entries, so only the
        // first entry pays for it.
        if (!_actorStateMachine.IsInitialized) _actorStateMachine.Initialize(pool);
        foreach (var asset in _parallelStates)
        {
            var clone = (SOActorState)pool!.Retrieve(asset)!;
            _instanceStates.Add(clone);
            clone.CheckoutEnter(Actor);
        }
        _actorStateMachine.Begin(Actor);
        // Beginning the machine can lead to this state being exited. OnExit has then already run,
        // and a tick added now would stay registered.
        if (IsRunning) StaticUpdater.onUpdate += Update;
    }

    protected override void OnExit()
    {
        foreach (var clone in _instanceStates)
        {
            clone.CheckoutExit();
            Actor.SOPool!.Return(clone);
        }
        _instanceStates.Clear();
        StaticUpdater.onUpdate -= Update;
        _actorStateMachine.Finish();
    }

    void Update()
    {
        if (!_actorStateMachine.IsRunning) return;
        _elapsedWaitTime -= Clock.Delta;
        if (_elapsedWaitTime >= 0) return;
        _actorStateMachine.EvaluateTransitions();
        // Restarts the full wait; the time by which the countdown overshot zero is dropped.
        _elapsedWaitTime = _evaluateWaitTime;
    }
}
