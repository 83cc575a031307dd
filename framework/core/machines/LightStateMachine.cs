namespace Norvane;

/// <summary>A state that picks its successor by ID.</summary>
public abstract class LightState<TUID>(TUID uniqueID)
{
    public TUID UniqueID => uniqueID;

    public virtual void OnMachineStart() { }
    public virtual void OnMachineStop() { }
    public virtual void OnEnter() { }
    public virtual void OnUpdate() { }
    public virtual void OnExit() { }
    /// <summary>Returns the ID of the next state, or the machine's "stay" ID.</summary>
    public abstract TUID EvaluateTransition();
}

public abstract class LightState<TUID, TOwner>(TUID uniqueID, TOwner owner) : LightState<TUID>(uniqueID)
{
    public TOwner Owner => owner;
}

/// <summary>An any-state transition, which overrides the current state's choice.</summary>
public abstract class LightAnyStateSwitch<TUID>
{
    public virtual void OnMachineStart() { }
    public virtual void OnMachineStop() { }
    public abstract TUID EvaluateTransition();
}

public abstract class LightAnyStateSwitch<TUID, TOwner>(TOwner owner) : LightAnyStateSwitch<TUID>
{
    public TOwner Owner => owner;
}

/// <summary>A small state machine without actors. Its owner calls Update.</summary>
public class LightStateMachine<TUID> where TUID : notnull
{
    readonly OrderedDictionary<TUID, LightState<TUID>> _lightStates = [];
    readonly LightAnyStateSwitch<TUID>[] _anySwitches;
    readonly TUID _stayID;
    readonly LightState<TUID> _startingState;
    LightState<TUID>? _currentState;

    public LightStateMachine(TUID stayID, LightState<TUID> startingState, LightAnyStateSwitch<TUID>[] anyStateSwitches,
        LightState<TUID>[] states)
    {
        foreach (var state in states) _lightStates.Add(state.UniqueID, state);
        _lightStates.TryAdd(startingState.UniqueID, startingState);
        _anySwitches = anyStateSwitches;
        _stayID = stayID;
        _startingState = startingState;
    }

    public event Action<TUID, TUID>? onStateChanged;

    public bool IsRunning { get; private set; }
    public TUID CurrentStateID => _currentState!.UniqueID;

    public void Start()
    {
        if (IsRunning) Stop();
        foreach (var state in _lightStates.Values) state.OnMachineStart();
        foreach (var one in _anySwitches) one.OnMachineStart();
        _currentState = _startingState;
        _currentState.OnEnter();
        IsRunning = true;
    }

    public void Stop()
    {
        if (!IsRunning) return;
        foreach (var state in _lightStates.Values) state.OnMachineStop();
        foreach (var one in _anySwitches) one.OnMachineStop();
        IsRunning = false;
    }

    /// <summary>Updates the current state, then takes the first any-state switch that applies, or else the state's own choice.</summary>
    public void Update()
    {
        if (!IsRunning) Start();
        _currentState!.OnUpdate();
        var next = _currentState.EvaluateTransition();
        foreach (var one in _anySwitches)
            if (one.EvaluateTransition() is var wish && !Same(wish, _stayID))
            {
                next = wish;
                break;
            }
        if (Same(next, _stayID)) return;
        if (!_lightStates.TryGetValue(next, out var state))
        {
            Log.Info("Unrecognized id = " + next + " by " + _currentState.GetType().FullName);
            return;
        }
        var previous = _currentState.UniqueID;
        _currentState.OnExit();
        _currentState = state;
        state.OnEnter();
        onStateChanged?.Invoke(previous, next);
    }

    static bool Same(TUID a, TUID b) => EqualityComparer<TUID>.Default.Equals(a, b);
}
