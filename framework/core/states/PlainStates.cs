/*
 * Gives states that are built in code the same enter, finish and exit cycle that component states
 * have. An owner calls CheckoutEnter, which sets the flags and the actor and then runs OnEnter; a
 * subclass calls Finish to report that it is done, and the state still runs until the owner calls
 * CheckoutExit. The concrete states here plug into OnEnter and OnExit: one relays them as events,
 * one stands in where no state is given, and one drives a state machine. The last needs its
 * Initialize called and its InitialState set before it is entered.
 */
namespace Norvane;

/// <summary>A state created in code, neither a component nor an asset.</summary>
public abstract class AmbrelActorState : IActorState
{
    public virtual string name => GetType().Name;
    public virtual IActor Actor { get; private set; } = null!;
    public virtual bool IsRunning { get; private set; }
    public virtual bool IsFinished { get; private set; }
    public virtual bool IsPoolableDataAsset => false;
    public virtual IActorState RealReference => this;

    public virtual event Action<IActorState>? onStateFinish;
    public virtual event Action<IActorState>? onStateExit;

    public virtual void CheckoutEnter(IActor actor)
    {
        if (IsRunning)
        {
            Log.Error("You cannot enter a state that you have already entered.(AmbrelActorState)");
            return;
        }
        // The flags and the actor are set before OnEnter, so a subclass can read Actor there, and
        // a Finish made during entry is not wiped afterwards.
        IsRunning = true;
        IsFinished = false;
        Actor = actor;
        OnEnter();
    }

    public virtual void CheckoutExit()
    {
        // Exiting a state that is not running is silently ignored, whereas MonoStateComponent and
        // SOActorState log an error.
        if (!IsRunning) return;
        IsRunning = false;
        onStateExit?.Invoke(this);
        OnExit();
    }

    public virtual void CheckoutInstant(IActor main)
    {
        CheckoutEnter(main);
        CheckoutExit();
    }

    public virtual IActorState GetPluggableInstance(ISOPool? pool, IGOPool? goPool) => this;
    public virtual void HandleIfPluggableInstance() { }

    protected virtual void OnEnter() { }
    protected virtual void OnExit() { }

    /// <summary>
    /// Raises the event at most once per entry, because only CheckoutEnter resets IsFinished. It
    /// does not exit the state.
    /// </summary>
    protected void Finish()
    {
        if (IsFinished) return;
        IsFinished = true;
        onStateFinish?.Invoke(this);
    }
}

/// <summary>Raises an event when it is entered and when it is exited.</summary>
[Toolkit]
public class AmbrelCallbackState : AmbrelActorState
{
    public event Action? onEnter;
    public event Action? onExit;

    protected override void OnEnter() => onEnter?.Invoke();
    protected override void OnExit() => onExit?.Invoke();
}

/// <summary>A placeholder for a missing state. It either finishes on entry or stays until it is exited.</summary>
public class AmbrelEmptyState(bool finishSelfOnEnter, string? emptyName) : AmbrelActorState
{
    public AmbrelEmptyState() : this(false, "Empty") { }

    public string EmptyName = emptyName ?? "Empty";

    public override string name => EmptyName;

    protected override void OnEnter()
    {
        // This finish happens inside CheckoutEnter, so an owner that subscribes after entering
        // misses the event and has to check IsFinished, as ParallelState does.
        if (finishSelfOnEnter) Finish();
    }
}

/// <summary>Runs a state machine built in code, along with parallel states.</summary>
[Toolkit]
public class AmbrelSubStateMachineState : AmbrelActorState
{
    readonly ActorStateMachine _stateMachine = new();
    List<IActorState> _parallelStates = [];

    public IActorState InitialState;

    /// <summary>
    /// Copies the array, so later changes to it have no effect here. Passing null leaves the
    /// current list of parallel states as it is.
    /// </summary>
    public void Initialize(ISOPool? soPool, List<ActorStateBinding> bindings, IActorState[]? parallelStates)
    {
        if (parallelStates is not null)
        {
            _parallelStates = [.. parallelStates];
            foreach (var state in _parallelStates) state.TryInitializeIfInitializedSubState(soPool);
        }
        _stateMachine.Initialize(bindings, soPool);
    }

    protected override void OnEnter()
    {
        foreach (var state in _parallelStates) state.CheckoutEnter(Actor);
        _stateMachine.Start(Actor, InitialState);
        // Starting the machine can cause this state to be exited. OnExit has then already removed
        // the tick, and adding it now would leave the machine evaluated with no exit left to stop
        // it.
        if (IsRunning) StaticUpdater.onUpdate += _stateMachine.EvaluateTransitions;
    }

    protected override void OnExit()
    {
        foreach (var state in _parallelStates) state.CheckoutExit();
        // Removing a handler that was not added does nothing, so this also holds when the exit
        // came before the subscription in OnEnter.
        StaticUpdater.onUpdate -= _stateMachine.EvaluateTransitions;
        _stateMachine.Finish();
    }
}
