namespace Norvane;

/// <summary>A state that runs a state machine, evaluated every frame, at intervals or manually.</summary>
public class StateMachineComponent : MonoStateComponent, IInitializedSubState
{
    [Authored("machine")] RunnableASM _actorStateMachine = new();
    [Authored] bool _isManualUpdate;
    [Authored] float _evaluateWaitTime;
    float _elapsedWaitTime;
    bool _isInitialized;

    public ActorStateMachine StateMachine => _actorStateMachine.StateMachine;
    public virtual bool IsInitialized => _isInitialized;
    public override StateFlags Flags => base.Flags | (_isInitialized ? StateFlags.Initialized : 0);

    /// <summary>True if the subclass triggers evaluation itself.</summary>
    protected virtual bool ForceManualUpdate => false;

    public virtual void Initialize(ISOPool? dataAssetPool)
    {
        if (_actorStateMachine.IsInitialized)
        {
            Log.Error("This " + name + " is already initialized something is wrong!", this);
            return;
        }
        _actorStateMachine.onInitializeWithData += OnInitializeWithData;
        _actorStateMachine.Initialize(dataAssetPool);
        _isInitialized = true;
    }

    public void SetState(IActorState actorState) => _actorStateMachine.SetState(actorState);

    protected virtual void OnInitializeWithData(ActorStateMachineData data) { }
    protected virtual void OnBeforeBeginFSM() { }
    protected virtual void OnVariableBlackboardReceivedAtEnter() { }
    protected virtual void OnBeforeEvaluate() { }
    protected virtual void OnAfterEvaluate() { }

    protected override void OnGetData() => OnVariableBlackboardReceivedAtEnter();

    protected override void OnEnter()
    {
        OnBeforeBeginFSM();
        _actorStateMachine.Begin(Actor);
        if (!IsManual) RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    protected override void OnExit()
    {
        if (_actorStateMachine.IsRunning) _actorStateMachine.Finish();
    }

    protected void Evaluate()
    {
        OnBeforeEvaluate();
        if (CanDebug) Log.Info(Actor.name + " Evaluates state machine " + this, this);
        _actorStateMachine.EvaluateTransitions();
        OnAfterEvaluate();
    }

    protected RunnableASM Machine => _actorStateMachine;

    bool IsManual => _isManualUpdate || ForceManualUpdate;

    protected void OnUpdate()
    {
        if (!_actorStateMachine.IsRunning) return;
        _elapsedWaitTime -= Clock.Delta;
        if (_elapsedWaitTime >= 0) return;
        Evaluate();
        _elapsedWaitTime = _evaluateWaitTime;
    }
}

/// <summary>The base class of state machines that declare their states as fields and add their transitions in code.</summary>
public abstract class MoldedStateMachineComponent : StateMachineComponent
{
    [Authored] bool _addsTagWhileRunning;
    [Authored] GenericKey? _runningTag;
    ISOPool? _initialSOPool;
    ActorStateMachineData _data = null!;

    public IActorState? CurrentState => StateMachine.CurrentState;

    protected abstract StateField InitialState { get; }
    /// <summary>Add the transitions here.</summary>
    protected abstract void OnRequireAddTransitions();

    public override void Initialize(ISOPool? dataAssetPool)
    {
        _initialSOPool = dataAssetPool;
        OnRequireAddTransitions();
        base.Initialize(dataAssetPool);
    }

    protected void AddCallbackTransition(StateField from, StateField to, Func<bool> condition)
    {
        from.InitializeIfNeedsInitialize(_initialSOPool);
        to.InitializeIfNeedsInitialize(_initialSOPool);
        Machine.AddCallbackTransition(from.State, to.State, condition, null, disallowReenter: true);
    }

    protected void AddAnyCallbackTransition(StateField to, Func<bool> condition)
    {
        to.InitializeIfNeedsInitialize(_initialSOPool);
        Machine.AddCallbackTransition(null, to.State, condition, null, disallowReenter: true);
    }

    protected override void OnInitializeWithData(ActorStateMachineData data)
    {
        base.OnInitializeWithData(data);
        _data = data;
        data.Bindings = [];
    }

    protected override void OnBeforeBeginFSM()
    {
        base.OnBeforeBeginFSM();
        _data.InitialState = InitialState.State;
        InitialState.InitializeIfNeedsInitialize(_initialSOPool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_addsTagWhileRunning && IsRunning) Actor.AddTag(_runningTag!.ID);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_addsTagWhileRunning) Actor.RemoveTag(_runningTag!.ID);
    }
}
