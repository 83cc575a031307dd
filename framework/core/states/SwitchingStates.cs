/*
 * Provides states that run other states as children and choose them by conditions, events or a
 * value. Children are initialized with the pool when the switch is initialized, entered with the
 * switch's Actor, and exited when the switch exits. The condition switches read their pairs into
 * an ordered dictionary and evaluate it on entering, then on updates unless ManualUpdate is set.
 * The event switch reacts to registered events, and the value switch compares its wanted child
 * with the running one. Those that run one child at a time keep it in _currentState and exit it
 * before entering the next.
 */
namespace Norvane;

/// <summary>One authored case of a switch: a key and the state that it selects.</summary>
public struct DictionarySetupPair<TKey, TValue>
{
    public TKey Key;
    public TValue Value;
}

/// <summary>
/// The base class of states that pick children by conditions, evaluated every frame or manually. It never finishes by itself.
/// </summary>
public abstract class ConditionSwitch : InitializedMonoStateComponent
{
    /// <summary>
    /// The order is that of OnGetStates, and OrderedBooleanFSM uses it as priority. Add throws if
    /// the same state is listed twice.
    /// </summary>
    protected readonly OrderedDictionary<IActorState, Func<bool>> _dictionary = [];
    /// <summary>
    /// Kept after initialization because ReadStates can run again later and must initialize any new
    /// states.
    /// </summary>
    ISOPool? _pool;

    /// <summary>True if the subclass triggers evaluation itself instead of every frame.</summary>
    protected virtual bool ManualUpdate => false;
    protected abstract IEnumerable<TarvosDictionaryPair<StateField, Func<bool>>> OnGetStates();
    protected abstract void Evaluate();

    protected override void OnInitialize(ISOPool? pool)
    {
        _pool = pool;
        ReadStates();
    }

    protected void ReadStates()
    {
        _dictionary.Clear();
        foreach (var (state, condition) in OnGetStates().Select(pair => (pair.Key, pair.Value)))
        {
            state.InitializeIfNeedsInitialize(_pool);
            _dictionary.Add(state.State, condition);
        }
    }

    protected override void OnEnter()
    {
        Evaluate();
        // With ManualUpdate, only the evaluation above happens here; later ones are up to the
        // subclass, which must call Evaluate itself.
        if (!ManualUpdate) RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    protected virtual void OnUpdate() => Evaluate();
}

/// <summary>Runs each of its states while that state's condition is true.</summary>
public abstract class ConditionalMultiState : ConditionSwitch
{
    protected override void Evaluate()
    {
        // Entering or exiting a child may end this switch, so IsRunning is checked before each
        // child; otherwise children could start after OnExit has stopped them. Going by index also
        // tolerates ReadStates refilling the dictionary during the loop, where an enumerator would
        // throw.
        for (var i = 0; i < _dictionary.Count && IsRunning; i++)
        {
            var (state, condition) = _dictionary.GetAt(i);
            state.CheckoutIf(Actor, condition());
        }
    }

    protected override void OnExit()
    {
        foreach (var state in _dictionary.Keys)
            if (state.IsRunning) state.CheckoutExit();
    }
}

/// <summary>Runs the first state whose condition is true. If none is, the current state keeps running.</summary>
public abstract class OrderedBooleanFSM : ConditionSwitch
{
    IActorState? _currentState;

    /// <summary>
    /// Conditions are tested in order up to the first true one. With results false, true, true the
    /// second state runs; if the first condition becomes true later, the second state is exited and
    /// the first entered.
    /// </summary>
    protected override void Evaluate()
    {
        for (var i = 0; i < _dictionary.Count; i++)
        {
            var (state, condition) = _dictionary.GetAt(i);
            if (!condition()) continue;
            if (ReferenceEquals(state, _currentState)) return;
            _currentState?.CheckoutExit();
            // Stored before entering, so that if entering the child evaluates or exits this
            // switch, the new child is already seen as the current one.
            _currentState = state;
            state.CheckoutEnter(Actor);
            return;
        }
    }

    protected override void OnExit()
    {
        _currentState?.CheckoutExit();
        // Without this, the next entry would take the exited state for the running one and not
        // enter it.
        _currentState = null;
    }
}

/// <summary>An <see cref="OrderedBooleanFSM"/> whose conditions are boolean variables.</summary>
[Toolkit]
public class OrderedVariableBooleanFSM : OrderedBooleanFSM
{
    public struct Setup()
    {
        public StateField StateField = new();
        public DSVarGetter<bool> Variable = new();
    }

    [Authored] List<Setup> _setup = [];
    readonly List<TarvosDictionaryPair<StateField, Func<bool>>> _pairs = [];

    protected override IEnumerable<TarvosDictionaryPair<StateField, Func<bool>>> OnGetStates() => _pairs;

    protected override void OnGetData()
    {
        _pairs.Clear();
        foreach (var setup in _setup)
        {
            // The variable is looked up once here, but its Value is read at each evaluation, so a
            // changed value counts without rebuilding the pairs.
            var variable = setup.Variable.Get(Actor)!;
            _pairs.Add(new() { Key = setup.StateField, Value = () => variable.Value });
        }
        // Before initialization, OnInitialize will read the pairs; afterwards the dictionary holds
        // the old conditions and must be refilled.
        if (IsInitialized) ReadStates();
    }
}

/// <summary>Runs the state mapped to the most recent event. Receiving the same event again does nothing.</summary>
public abstract class CustomEventBasedStateSwitch : InitializedMonoStateComponent
{
    [Authored] bool _hasInitialState;
    [Authored] StateField _initialState = StateField.Optional();
    List<DictionarySetupPair<EventField, StateField>> _stateList = [];
    readonly Dictionary<string, StateField> _stateDictionary = [];
    string _currentStateEventName = "";
    IActorState? _currentState;

    protected abstract List<DictionarySetupPair<EventField, StateField>> OnGetPairsAtInitialize();

    protected override void OnInitialize(ISOPool? pool)
    {
        _stateList = OnGetPairsAtInitialize();
        foreach (var pair in _stateList)
        {
            pair.Value.InitializeIfNeedsInitialize(pool);
            // Add throws if two pairs have an event with the same ID, so each event can select
            // only one state.
            _stateDictionary.Add(pair.Key.EventKey!.ID, pair.Value);
        }
        if (_hasInitialState) _initialState.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        // Forgets the event of the previous run, so that the same event can start its state again
        // after re-entry.
        _currentStateEventName = "";
        // Registered before the initial state is entered, so that an event raised by that entry
        // can already switch away from it.
        foreach (var pair in _stateList) RegisterToEventField(pair.Key, OnEvent);
        if (!_hasInitialState) return;
        _currentState = _initialState.State;
        _currentState.CheckoutEnter(Actor);
    }

    protected override void OnExit()
    {
        _currentState?.CheckoutExit();
        _currentState = null;
    }

    /// <summary>
    /// For the events A, A, B: the first A enters its state, the second is ignored, and B exits
    /// that state and enters its own.
    /// </summary>
    void OnEvent(EventArgs args)
    {
        if (args.EventName == _currentStateEventName) return;
        _currentState?.CheckoutExit();
        _currentStateEventName = args.EventName;
        // The event's name must equal the ID under which OnInitialize stored the state; the
        // indexer throws for an unknown name.
        _currentState = _stateDictionary[args.EventName].State;
        _currentState.CheckoutEnter(Actor);
    }
}

[Toolkit]
public class MultiEventBasedStateSwitch : CustomEventBasedStateSwitch
{
    [Authored] List<DictionarySetupPair<EventField, StateField>> _setup = [];

    protected override List<DictionarySetupPair<EventField, StateField>> OnGetPairsAtInitialize() => _setup;
}

/// <summary>Runs the state mapped to the current value.</summary>
public abstract class SwitchMonoStateComponent<T> : InitializedMonoStateComponent where T : notnull
{
    [Authored] List<DictionarySetupPair<T, StateField>> _setupPairs = [];
    readonly Dictionary<T, StateField> _states = [];
    IActorState? _currentState;

    protected abstract T SwitchValue { get; }
    protected abstract bool EvaluateOnUpdate { get; }
    protected virtual void OnAfterInitialStateOperation() { }

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var pair in _setupPairs)
        {
            pair.Value.InitializeIfNeedsInitialize(pool);
            _states.Add(pair.Key, pair.Value);
        }
    }

    protected override void OnEnter()
    {
        Evaluate();
        // The child entered by Evaluate may have ended this switch, and then no update may be
        // registered.
        if (!IsRunning) return;
        if (EvaluateOnUpdate) RegisterUpdate(UpdateMode.Update, OnUpdateEvaluate);
        OnAfterInitialStateOperation();
    }

    protected override void OnExit()
    {
        _currentState?.CheckoutExit();
        _currentState = null;
    }

    protected void Evaluate()
    {
        // A null or unmapped value gives no wanted state, so the running child is exited and
        // nothing replaces it. With 1 mapped to A and 2 to B, going from 1 to 2 exits A and enters
        // B, and going on to 3 only exits B.
        var wanted = SwitchValue is { } value && _states.TryGetValue(value, out var field) ? field.State : null;
        // Compares states, not values: two values mapped to the same state don't restart it.
        if (ReferenceEquals(wanted, _currentState)) return;
        _currentState?.CheckoutExit();
        _currentState = wanted;
        wanted?.CheckoutEnter(Actor);
    }

    void OnUpdateEvaluate() => Evaluate();
}
