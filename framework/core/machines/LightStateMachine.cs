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
    readonly OrderedDictionary<TUID, LightState<TUID>> lightStates = [];
    readonly LightAnyStateSwitch<TUID>[] anySwitches;
    readonly TUID stayID;
    readonly LightState<TUID> startingState;
    LightState<TUID>? currentState;

    public LightStateMachine(TUID stayID, LightState<TUID> startingState, LightAnyStateSwitch<TUID>[] anyStateSwitches, LightState<TUID>[] states)
    {
        foreach (var state in states) lightStates.Add(state.UniqueID, state);
        lightStates.TryAdd(startingState.UniqueID, startingState);
        anySwitches = anyStateSwitches;
        this.stayID = stayID;
        this.startingState = startingState;
    }

    public event Action<TUID, TUID>? onStateChanged;

    public bool IsRunning { get; private set; }
    public TUID CurrentStateID => currentState!.UniqueID;

    public void Start()
    {
        if (IsRunning) Stop();
        foreach (var state in lightStates.Values) state.OnMachineStart();
        foreach (var one in anySwitches) one.OnMachineStart();
        currentState = startingState;
        currentState.OnEnter();
        IsRunning = true;
    }

    public void Stop()
    {
        if (!IsRunning) return;
        foreach (var state in lightStates.Values) state.OnMachineStop();
        foreach (var one in anySwitches) one.OnMachineStop();
        IsRunning = false;
    }

    /// <summary>Updates the current state, then takes the first any-state switch that applies, or else the state's own choice.</summary>
    public void Update()
    {
        if (!IsRunning) Start();
        currentState!.OnUpdate();
        var next = currentState.EvaluateTransition();
        foreach (var one in anySwitches)
            if (one.EvaluateTransition() is var wish && !Same(wish, stayID))
            {
                next = wish;
                break;
            }
        if (Same(next, stayID)) return;
        if (!lightStates.TryGetValue(next, out var state))
        {
            Log.Info("Unrecognized id = " + next + " by " + currentState.GetType().FullName);
            return;
        }
        var previous = currentState.UniqueID;
        currentState.OnExit();
        currentState = state;
        state.OnEnter();
        onStateChanged?.Invoke(previous, next);
    }

    static bool Same(TUID a, TUID b) => EqualityComparer<TUID>.Default.Equals(a, b);
}
