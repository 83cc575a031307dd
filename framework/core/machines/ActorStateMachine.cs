/*
 * Drives an actor through a graph of states, where assets run as pooled clones and other states
 * run in place. Initialize sorts the declared bindings, Start makes the any-state transitions live
 * and enters the first state, and Finish exits and gives the clones back. In between,
 * EvaluateTransitions asks FindNext for a target and lets Switch carry it out until nothing
 * applies. Tables and comparisons use a state's RealReference, while entering and exiting use the
 * running instance. RunnableASM pairs a machine with its authored graph and forwards calls to it.
 */
namespace Norvane;

/// <summary>
/// Runs one state at a time. There are two kinds of transitions: callbacks, which code adds, and declared ones, which content lists as
/// assets. Both can begin at one state or at any. They are checked in this order: callbacks from any state, callbacks from the current one,
/// declared ones from any state that supersede the others, declared ones from the current state, and the remaining ones from any state.
/// </summary>
public class ActorStateMachine
{
    /// <summary>The limit on consecutive immediate transitions, which breaks endless loops.</summary>
    const int LongestChain = 100;

    /// <summary>
    /// Keyed by object identity and looked up with RealReference, so a key must be the declared
    /// state, not a running clone.
    /// </summary>
    readonly Dictionary<IActorState, List<ActorStateBinding>> _directStateBindings = new(ReferenceEqualityComparer.Instance);
    readonly List<ActorStateBinding> _anyStateBindings = [];
    /// <summary>
    /// Maps a trigger asset, which callers hold, to its live clone, which is what gets evaluated.
    /// An entry exists only while that clone is in one of the two live lists below.
    /// </summary>
    readonly Dictionary<TriggerActorStateTransition, TriggerActorStateTransition> _triggerTransitionDictionary = [];
    /// <summary>
    /// Live from Start to Finish, whereas _currentStateTransitions is emptied and rebuilt on each
    /// switch.
    /// </summary>
    readonly List<TransitionInfo> _anyStateTransitions = [];
    readonly List<TransitionInfo> _currentStateTransitions = [];
    readonly Dictionary<IActorState, List<CallbackTransitionInfo>> _callbackDirectTransitions = new(ReferenceEqualityComparer.Instance);
    readonly List<CallbackTransitionInfo> _anyCallbackTransitions = [];
    IActor _actor = null!;
    ISOPool? _dataAssetPool;
    IActorState? _currentState;
    /// <summary>
    /// True while Finish exits the last state. It blocks a nested Finish and any transition that
    /// the exit would cause.
    /// </summary>
    bool _isFinishing;

    /// <summary>Raised with the previous state, the new state, and the transition that was taken, if any.</summary>
    public event Action<IActorState?, IActorState, IActorStateTransition?>? onStateTransition;

    public bool IsInitialized { get; private set; }
    public bool IsRunning { get; private set; }
    public IActorState? CurrentState => _currentState;

    /// <summary>
    /// Bindings are appended in list order, which later decides which transition is checked first.
    /// One without a target is logged and skipped; one without an origin applies to any state.
    /// </summary>
    public void Initialize(List<ActorStateBinding> assetStateBindings, ISOPool? dataAssetPool)
    {
        _dataAssetPool = dataAssetPool;
        foreach (var binding in assetStateBindings)
            if (binding.ToState is null) Log.Error("ToState cannot be null!");
            else if (binding.FromState is null) _anyStateBindings.Add(binding);
            else ListOf(_directStateBindings, binding.FromState).Add(binding);
        IsInitialized = true;
    }

    public void Start(IActor actor, IActorState initialActorState)
    {
        if (!IsInitialized || IsRunning)
        {
            Log.Error(IsInitialized
                ? "State machine is already running. You have to Finish it in order to start it again."
                : "You have to initialize this state machine first!");
            return;
        }
        _actor = actor;
        if (_dataAssetPool is null && initialActorState.IsPoolableDataAsset)
        {
            Log.Error(actor.transform + " failed to provide DataAssetPool!");
            return;
        }
        _currentState = InstanceOf(initialActorState);
        foreach (var binding in _anyStateBindings)
            if (binding.Transition.Transition.IsAlive()) _anyStateTransitions.Add(MakeLive(binding, binding.FromState));
        // Reads _currentState, so it must follow the assignment above. It also precedes
        // CheckoutEnter, so the state's triggers are already live when it is entered.
        BuildCurrentTransitions();
        if (actor.CanDebug) Log.Info(actor.name + " Will be starting with initial state " + _currentState);

        // Set before entering, because the first state may stop the machine from its OnEnter.
        IsRunning = true;
        // Entering may already switch to another state, so the first one is kept for the event.
        var entered = _currentState;
        _currentState.CheckoutEnter(actor);
        // The state finished the machine while being entered: there is nothing left to report or
        // evaluate.
        if (!IsRunning) return;
        onStateTransition?.Invoke(null, entered, null);
        EvaluateTransitions();
        if (actor.CanDebug) Log.Info(actor.name + " state machine started...");
    }

    public void Finish()
    {
        if (!IsInitialized || !IsRunning)
        {
            Log.Error(IsInitialized
                ? "State machine is already NOT running. You have to Start it in order to finish it."
                : "You have to initialize this state machine first!");
            return;
        }
        // IsRunning is still true while the last state exits, so this is what stops a Finish
        // called from that exit.
        if (_isFinishing) return;
        _isFinishing = true;
        if (_actor.CanDebug) Log.Info(_actor.name + " ending state machine with state " + _currentState);
        var last = _currentState!;
        // The cleanup sits in a finally block so that an exception from the exit still returns the
        // clones and leaves the machine ready for another Start.
        try { if (last.IsRunning) last.CheckoutExit(); }
        finally
        {
            ReturnTransitions(_currentStateTransitions);
            ReturnTransitions(_anyStateTransitions);
            ReturnInstance(last);
            _currentState = null;
            IsRunning = _isFinishing = false;
        }
        if (_actor.CanDebug) Log.Info(_actor.name + " state machine finished...");
    }

    /// <summary>Takes transitions until none applies, so a state can be exited in the same call that entered it.</summary>
    public void EvaluateTransitions()
    {
        for (var step = 0; FindNext() is var (next, transition); step++)
        {
            // Steps 0 to 99 may each switch. If a transition still applies after those 100
            // switches, it is logged and not taken, and the machine stays in the state it has
            // reached.
            if (step == LongestChain)
            {
                Log.Error($"{_actor.name} has an endless loop of states: {_currentState!.name} and those after it all exit immediately.",
                    _actor as EngineObject);
                return;
            }
            Switch(next, transition);
        }
    }

    /// <summary>Switches to the state without a transition.</summary>
    public void SetState(IActorState state) => SwitchAndEvaluate(state, null);

    /// <summary>Switches to the trigger's target state immediately.</summary>
    public void SetImmediateTransition(TriggerActorStateTransition transition)
    {
        // Skips the evaluation and the re-entry check. Nothing happens if the trigger is not live,
        // that is, if it belongs neither to the current state nor to any state.
        if (_triggerTransitionDictionary.TryGetValue(transition, out var live)) SwitchAndEvaluate(live.ToState, live);
    }

    public bool ContainsTrigger(TriggerActorStateTransition triggerAsset) => _triggerTransitionDictionary.ContainsKey(triggerAsset);

    public void PrimeTrigger(TriggerActorStateTransition triggerAsset)
    {
        // Callers pass the asset, but the clone is what gets evaluated, so it must be primed. A
        // trigger that is not live is ignored, not remembered for later.
        if (_triggerTransitionDictionary.TryGetValue(triggerAsset, out var live)) live.PrimeTrigger();
    }

    public void CancelTrigger(TriggerActorStateTransition triggerAsset)
    {
        if (_triggerTransitionDictionary.TryGetValue(triggerAsset, out var live)) live.CancelTrigger();
    }

    /// <summary>Adds a transition that is taken when the state finishes. It takes effect from the state's next entry.</summary>
    public void AddFinishTransition(IActorState fromState, IActorState toState) => ListOf(_directStateBindings, fromState).Add(new()
    {
        FromState = fromState,
        ToState = toState,
        DisallowReenter = true,
        Transition = new() { TransitionOnFinish = true, NextStateOnFinish = toState },
    });

    /// <summary>
    /// A null fromState means any state. Otherwise it must be the declared state, because
    /// FindCallback looks it up by RealReference.
    /// </summary>
    public void AddCallbackTransition(CallbackTransitionInfo transitionInfo) =>
        (transitionInfo.fromState is { } from ? ListOf(_callbackDirectTransitions, from) : _anyCallbackTransitions).Add(transitionInfo);

    public void RemoveCallbackTransition(CallbackTransitionInfo transitionInfo)
    {
        // An emptied list is dropped with its key, so the table does not hold on to states without
        // callbacks.
        if (transitionInfo.fromState is not { } from) _anyCallbackTransitions.Remove(transitionInfo);
        else if (_callbackDirectTransitions.TryGetValue(from, out var list) && list.Remove(transitionInfo) && list.Count == 0)
            _callbackDirectTransitions.Remove(from);
    }

    void SwitchAndEvaluate(IActorState state, IActorStateTransition? transition)
    {
        if (_isFinishing) return;
        Switch(state, transition);
        // The new state may already meet a condition to leave, so transitions are followed at
        // once.
        EvaluateTransitions();
    }

    /// <summary>Returns the next state and the transition to it, or null if the current state goes on.</summary>
    (IActorState State, IActorStateTransition? Transition)? FindNext()
    {
        if (_currentState is null || _isFinishing) return null;
        // Targets are declared states, so the running clone must be traced back to its asset
        // before comparing.
        var current = _currentState.RealReference;
        if (FindCallback(current) is { } callback) return (callback.toState, callback);

        var fromAny = FindDeclared(_anyStateTransitions, current);
        // Only the first any-state match is looked at. If it does not supersede, it waits as a
        // fallback, even if a later one in the list would. A match by finishing has no transition
        // and so cannot supersede.
        if (fromAny is { Transition.SupersedeDirectEvaluation: true }) return fromAny;
        return FindDeclared(_currentStateTransitions, current) ?? fromAny;
    }

    CallbackTransitionInfo? FindCallback(IActorState current)
    {
        // Only the first true any-state condition counts, even if it leads to the current state.
        for (var i = 0; i < _anyCallbackTransitions.Count; i++)
        {
            var any = _anyCallbackTransitions[i];
            if (!any.Callback()) continue;
            if (Leads(any.toState, current, any.disallowReenter)) return any;
            break;
        }
        if (!_callbackDirectTransitions.TryGetValue(current, out var direct)) return null;
        // Here a true condition that may not re-enter the current state is passed over and the
        // next one is tried. Looping by index lets a condition add or remove transitions, which
        // would make a foreach throw.
        for (var i = 0; i < direct.Count; i++)
            if (direct[i] is var own && own.Callback() && Leads(own.toState, current, own.disallowReenter)) return own;
        return null;
    }

    /// <summary>
    /// The first condition that is met wins, even over the end of the state. A transition at the end of the state hides those listed after
    /// it until then.
    /// </summary>
    (IActorState State, IActorStateTransition? Transition)? FindDeclared(List<TransitionInfo> transitions, IActorState current)
    {
        IActorState? afterwards = null;
        for (var i = 0; i < transitions.Count; i++)
        {
            var info = transitions[i];
            if (info.TransitionOnFinish)
            {
                // Say the list is "on finish go to A", then "if x go to B". While the state runs,
                // the search ends here and x is not evaluated. Once it has finished, A is noted
                // and x is checked: if true, B wins, otherwise A. Of several finish entries, the
                // last one reached counts.
                if (!_currentState!.IsFinished) return null;
                afterwards = info.NextStateOnFinish;
            }
            else if (info.Transition!.Evaluate(_actor) && Leads(info.Transition.ToState, current, info.Transition.DisallowReenter))
                return (info.Transition.ToState, info.Transition);
        }
        // Finishing yields a target without a transition, so Switch calls no OnTransition and
        // listeners receive null.
        return afterwards is null ? null : (afterwards, null);
    }

    static bool Leads(IActorState to, IActorState current, bool disallowReenter) => !disallowReenter || !ReferenceEquals(to, current);

    void Switch(IActorState target, IActorStateTransition? transition)
    {
        if (_actor.CanDebug)
        {
            Log.Info(_actor.name + " Will be starting a new state with name = " + target.name + " - " + target);
            Log.Info(_actor.name + " exiting it's current state " + _currentState);
        }
        var old = _currentState;
        // Exiting comes first and may run code that finishes the machine. Finish has then already
        // returned the clones, so the check below must end the switch.
        old?.CheckoutExit();
        if (!IsRunning) return;

        // The new instance is taken before the old one is returned, so OnTransition and the
        // listeners can use both.
        var instance = InstanceOf(target);
        transition?.OnTransition(_actor, old, instance);
        onStateTransition?.Invoke(old, instance, transition);
        ReturnInstance(old);
        // The transition just taken may be one of these clones, so they go back only after
        // OnTransition and the event have used it.
        ReturnTransitions(_currentStateTransitions);
        _currentState = instance;
        BuildCurrentTransitions();
        // Entering comes last because it may start another switch, which needs the current state
        // and its transitions to be in place.
        instance.CheckoutEnter(_actor);
    }

    /// <summary>Returns the state ready to be entered; for an asset, a clone of it.</summary>
    IActorState InstanceOf(IActorState state)
    {
        if (state.IsPoolableDataAsset) return (IActorState)_dataAssetPool!.Retrieve((IPoolableDataAsset)state)!;
        // A state that is not an asset is used as it is, so it keeps its own fields between
        // entries.
        state.TryInitializeIfInitializedSubState(_dataAssetPool);
        return state;
    }

    void ReturnInstance(IActorState? state)
    {
        // Counterpart of InstanceOf: only clones go back to the pool; null and states used in
        // place are left alone.
        if (state is { IsPoolableDataAsset: true }) _dataAssetPool!.Return((IPoolableDataAsset)state);
    }

    void BuildCurrentTransitions()
    {
        // Expects an empty list, as ReturnTransitions leaves it. A state without bindings adds
        // nothing and can then be left only by callbacks, any-state transitions or a direct call.
        if (!_directStateBindings.TryGetValue(_currentState!.RealReference, out var bindings)) return;
        // Binding order is kept because FindDeclared depends on it. A finish entry needs no clone,
        // and falls back to the binding's ToState if it names no next state.
        foreach (var binding in bindings)
            _currentStateTransitions.Add(binding.Transition.TransitionOnFinish
                ? new() { TransitionOnFinish = true, NextStateOnFinish = binding.Transition.NextStateOnFinish ?? binding.ToState }
                : MakeLive(binding, _currentState));
    }

    TransitionInfo MakeLive(ActorStateBinding binding, IActorState? from)
    {
        var asset = binding.Transition.Transition!;
        var clone = (ActorStateTransition)_dataAssetPool!.Retrieve(asset)!;
        // Registered under the asset, so callers can reach this clone without knowing it.
        if (clone is TriggerActorStateTransition trigger) _triggerTransitionDictionary[(TriggerActorStateTransition)asset] = trigger;
        clone.CheckoutStartEvaluate(_actor, from, binding.ToState!, binding.DisallowReenter, binding.SupersedeDirectEvaluation);
        // The copy carries the clone, while the authored binding keeps pointing to the asset for
        // the next time.
        return binding.Transition with { Transition = clone };
    }

    void ReturnTransitions(List<TransitionInfo> transitions)
    {
        foreach (var info in transitions)
        {
            // Finish entries built for the current state hold no clone, so there is nothing to
            // stop or return.
            if (info.Transition is not { } clone) continue;
            // Evaluation is stopped and the trigger entry removed before the clone goes back, so
            // no caller can reach a pooled trigger through the table.
            clone.CheckoutStopEvaluate();
            if (clone is TriggerActorStateTransition) _triggerTransitionDictionary.Remove((TriggerActorStateTransition)clone.Asset!);
            _dataAssetPool!.Return(clone);
        }
        transitions.Clear();
    }

    /// <summary>
    /// Stores a new list if the state has none. Use it for adding only; lookups use TryGetValue so
    /// that they leave no empty lists behind.
    /// </summary>
    static List<T> ListOf<T>(Dictionary<IActorState, List<T>> table, IActorState state) =>
        table.TryGetValue(state, out var list) ? list : table[state] = [];
}

/// <summary>A state machine together with its declared graph; this is what components and assets hold.</summary>
public class RunnableASM
{
    [Authored("graph")] ActorStateMachineData _stateMachineData = new();
    readonly ActorStateMachine _stateMachine = new();

    public event Action<ActorStateMachineData>? onInitializeWithData;

    public ActorStateMachine StateMachine => _stateMachine;
    public bool IsRunning => _stateMachine.IsRunning;
    public bool IsInitialized => _stateMachine.IsInitialized;

    public void Initialize(ISOPool? pool)
    {
        // Raised before the bindings are read, so handlers see the graph before the machine sorts
        // it.
        onInitializeWithData?.Invoke(_stateMachineData);
        _stateMachine.Initialize(_stateMachineData.Bindings, pool);
    }

    /// <summary>
    /// Call Initialize first; otherwise Start logs an error and the machine stays stopped.
    /// </summary>
    public void Begin(IActor main) => _stateMachine.Start(main, _stateMachineData.InitialState!);
    public void Finish() => _stateMachine.Finish();
    public void EvaluateTransitions() => _stateMachine.EvaluateTransitions();
    public void SetState(IActorState state) => _stateMachine.SetState(state);
    public void SetImmediateTransition(TriggerActorStateTransition transition) => _stateMachine.SetImmediateTransition(transition);
    public bool ContainsTrigger(TriggerActorStateTransition transition) => _stateMachine.ContainsTrigger(transition);
    public void PrimeTrigger(TriggerActorStateTransition transition) => _stateMachine.PrimeTrigger(transition);
    public void CancelTrigger(TriggerActorStateTransition transition) => _stateMachine.CancelTrigger(transition);
    public void AddFinishTransition(IActorState from, IActorState to) => _stateMachine.AddFinishTransition(from, to);
    public void AddCallbackTransition(CallbackTransitionInfo transition) => _stateMachine.AddCallbackTransition(transition);
    public void RemoveCallbackTransition(CallbackTransitionInfo transition) => _stateMachine.RemoveCallbackTransition(transition);

    /// <summary>
    /// A null origin means any state. The predicate runs on each evaluation that reaches it. The
    /// created info is not handed back, so use the other overload and keep the info if you need to
    /// remove the transition later.
    /// </summary>
    public void AddCallbackTransition(IActorState? from, IActorState to, Func<bool> decisionPredicate,
        Action<IActor, IActorState?, IActorState>? transitionAction, bool disallowReenter) =>
        AddCallbackTransition(new(false, decisionPredicate, transitionAction, from, to, disallowReenter, false));
}
