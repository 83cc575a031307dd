/*
 * Defines three state machines over states that are held in fields. Main_MainFSM goes through its
 * three states once, Main_SwitchableSceneFSM goes back and forth between two, and both move on
 * when the current state reports IsFinished. Main_StandardRunningFSM connects its states in
 * Initialize and either loops or finishes together with its game-mode state.
 */
namespace Norvane;

/// <summary>The main phases of the application: injection, preparation, and running.</summary>
public class Main_MainFSM : MoldedStateMachineComponent
{
    [Authored] StateField _initialize = new();
    [Authored] StateField _beginning = new();
    [Authored] StateField _running = new();

    public override string Description => "Runs the application.";
    protected override StateField InitialState => _initialize;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_initialize, _beginning, () => _initialize.State.IsFinished);
        AddCallbackTransition(_beginning, _running, () => _beginning.State.IsFinished);
    }
}

/// <summary>Selects a scene, runs it, and repeats.</summary>
[Toolkit]
public class Main_SwitchableSceneFSM : MoldedStateMachineComponent
{
    [Authored] StateField _evaluateState = new();
    [Authored] StateField _executeState = new();

    protected override StateField InitialState => _evaluateState;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_evaluateState, _executeState, () => _evaluateState.State.IsFinished);
        AddCallbackTransition(_executeState, _evaluateState, () => _executeState.State.IsFinished);
    }
}

/// <summary>Loads a level, runs it, and loads the next one.</summary>
public class Main_StandardRunningFSM : StateMachineComponent
{
    [Authored] StateField _loadGameModeState = new();
    [Authored] StateField _gameModeState = new();
    [Authored] bool _finishWhenGameModeStateFinishes;

    public override string Description => "Loads and runs one level after another.";

    public override void Initialize(ISOPool? dataAssetPool)
    {
        // The states are initialized first, because the transitions below take their State
        // objects.
        _loadGameModeState.InitializeIfNeedsInitialize(dataAssetPool);
        _gameModeState.InitializeIfNeedsInitialize(dataAssetPool);
        Machine.AddFinishTransition(_loadGameModeState.State, _gameModeState.State);
        // With the flag off, the order is load, game mode, load, game mode and so on. With it on,
        // this way back is left out, and OnGameModeFinished ends the machine.
        if (!_finishWhenGameModeStateFinishes) Machine.AddFinishTransition(_gameModeState.State, _loadGameModeState.State);
        base.Initialize(dataAssetPool);
    }

    protected override void OnInitializeWithData(ActorStateMachineData data)
    {
        base.OnInitializeWithData(data);
        data.Bindings = [];
        data.InitialState = _loadGameModeState.State;
    }

    protected override void OnEnter()
    {
        // Subscribe before base.OnEnter, so that a finish raised during the entry is not missed.
        if (_finishWhenGameModeStateFinishes) _gameModeState.State.onStateFinish += OnGameModeFinished;
        base.OnEnter();
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Removing a handler that was not added does nothing, so the flag needs no check. Without
        // the removal, a second entry would subscribe twice.
        _gameModeState.State.onStateFinish -= OnGameModeFinished;
    }

    void OnGameModeFinished(IActorState state) => FinishIfNot();
}
