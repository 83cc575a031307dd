namespace Norvane;

/// <summary>A named state that registers itself with its machine.</summary>
public class State<T>
{
    public readonly string name;
    /// <summary>For notes. The machine does not use it.</summary>
    public string info = "";

    public State(StateMachine<T> machine, string name)
    {
        Machine = machine;
        this.name = name;
        machine.RegisterState(this);
    }

    public StateMachine<T> Machine { get; }

    public virtual void OnInitializeStateMachine() { }
    public virtual void OnStartStateMachine() { }
    public virtual void OnEnter() { }
    public virtual void OnUpdate() { }
    public virtual void OnExit() { }
}

/// <summary>A transition between two states, allowed while its condition is true or if it has none.</summary>
public class Transition<T>(State<T> fromState, State<T> toState, Predicate<StateMachine<T>>? condition = null)
{
    public State<T> FromState => fromState;
    public State<T> ToState => toState;
    public bool Evaluate(StateMachine<T> machine) => condition is null || condition(machine);
}

/// <summary>A small machine of named states connected by predicates, for an owner of any type.</summary>
public class StateMachine<T>(T owner)
{
    readonly List<State<T>> _stateList = [];
    readonly Dictionary<State<T>, List<Transition<T>>> _transitionDictionary = [];
    bool _isInitialized, _isStarted;

    public T Owner => owner;
    public State<T>? CurrentState { get; private set; }

    public virtual void RegisterState(State<T> state) => _stateList.Add(state);

    public virtual void Initialize()
    {
        foreach (var state in _stateList) state.OnInitializeStateMachine();
        _isInitialized = true;
    }

    public virtual void Start(State<T> startingState)
    {
        CurrentState = startingState;
        foreach (var state in _stateList) state.OnStartStateMachine();
        startingState.OnEnter();
        _isStarted = true;
    }

    public virtual void AddTransition(Transition<T> transition)
    {
        if (!_transitionDictionary.TryGetValue(transition.FromState, out var list)) _transitionDictionary[transition.FromState] = list = [];
        list.Add(transition);
    }

    public virtual void RemoveTransition(Transition<T> transition)
    {
        if (_transitionDictionary.TryGetValue(transition.FromState, out var list)) list.Remove(transition);
    }

    public virtual void EnterState(State<T> state)
    {
        if (!_isStarted || !_isInitialized || !_stateList.Contains(state)) return;
        Switch(state);
    }

    public virtual void Update()
    {
        if (!_isStarted || !_isInitialized) return;
        CurrentState!.OnUpdate();
        if (!_transitionDictionary.TryGetValue(CurrentState, out var list)) return;
        foreach (var transition in list)
            if (transition.Evaluate(this))
            {
                Switch(transition.ToState);
                return;
            }
    }

    void Switch(State<T> state)
    {
        CurrentState!.OnExit();
        CurrentState = state;
        state.OnEnter();
    }
}
