/*
 * Lets an actor's states follow the level by polling GameModeStatusProvider, with no subscription
 * to its events. GameModeStatusFSM moves along a fixed table of transitions.
 * GameModeStatusStateMachine, GameModeEndedBranch and GameModeOutcomeBranch run one state at a
 * time and choose it again on each update, while GameModeStatusAdditiveStates lets several run
 * side by side. The last four initialize their states up front and register OnUpdate when they are
 * entered.
 */
namespace Norvane;

/// <summary>Runs an actor's states along the stages of the level: one state for each stage.</summary>
[Toolkit]
public class GameModeStatusFSM : MoldedStateMachineComponent
{
    [Authored] StateField _prepared = new();
    [Authored] StateField _greet = new();
    [Authored] StateField _running = new();
    [Authored] StateField _stopped = new();
    [Authored] StateField _paused = new();
    [Authored] StateField _ended = new();

    public override string Description => "Follows the stages of the level.";
    protected override StateField InitialState => _prepared;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_prepared, _greet, InitializedToGreet);
        AddCallbackTransition(_greet, _running, GreetToRunning);
        AddCallbackTransition(_running, _stopped, RunningToStopped);
        AddCallbackTransition(_running, _paused, RunningToPaused);
        AddCallbackTransition(_paused, _running, PausedToRunning);
        AddCallbackTransition(_paused, _stopped, PausedToStopped);
        AddCallbackTransition(_stopped, _running, StoppedToRunning);
        // The end can come from any state, so it needs no transition from each one. The table has
        // no way out of _ended.
        AddAnyCallbackTransition(_ended, EndedCondition);
    }

    bool InitializedToGreet() => GameModeStatusProvider.IsGameModeGreet;
    /// <summary>
    /// IsRunning is only set when the start steps are done, so _greet also covers the time in which
    /// the level is starting.
    /// </summary>
    bool GreetToRunning() => GameModeStatusProvider.IsGameModeRunning;
    /// <summary>
    /// IsStopped stays set when the level ends, so without the second test a stopped state could be
    /// chosen for a level that is already over.
    /// </summary>
    bool RunningToStopped() => GameModeStatusProvider.IsGameModeStopped && !GameModeStatusProvider.IsGameModeEnded;
    bool RunningToPaused() => GameModeStatusProvider.IsGameModePaused && !GameModeStatusProvider.IsGameModeEnded;
    /// <summary>
    /// A pause leaves IsRunning set: a paused level has both flags, and only the loss of IsPaused
    /// tells that it was resumed.
    /// </summary>
    bool PausedToRunning() => GameModeStatusProvider.IsGameModeRunning && !GameModeStatusProvider.IsGameModePaused;
    bool PausedToStopped() => RunningToStopped();
    /// <summary>
    /// GameMode_ContinueState sets IsRunning before it clears IsStopped. Testing both waits until
    /// the change is complete.
    /// </summary>
    bool StoppedToRunning() => GameModeStatusProvider.IsGameModeRunning && !GameModeStatusProvider.IsGameModeStopped;
    bool EndedCondition() => GameModeStatusProvider.IsGameModeEnded;
}

/// <summary>Runs one state at a time, for the greeting, the run and the end, with a separate one before the greeting.</summary>
[Toolkit]
public class GameModeStatusStateMachine : BranchMonoStateComponent
{
    [Authored] StateField _branchingInitial = new();
    [Authored] StateField _greet = new();
    [Authored] StateField _running = new();
    [Authored] StateField _ended = new();

    /// <summary>
    /// Runs until OnUpdate finds the first flag it knows.
    /// </summary>
    protected override IActorState? InitialState => _branchingInitial.State;

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var state in (StateField[])[_branchingInitial, _greet, _running, _ended]) state.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        // Register first, because the state that is entered may already exit this one.
        RegisterUpdate(UpdateMode.Update, OnUpdate);
        base.OnEnter();
    }

    void OnUpdate()
    {
        // IsGreet stays set after the greeting, so it has to be tested last: a running level has
        // both IsGreet and IsRunning, and must get _running. If no flag is set, as after
        // finalizing, the current state is kept.
        if (GameModeStatusProvider.IsGameModeRunning) SwitchStateIfNotEntered(_running.State);
        else if (GameModeStatusProvider.IsGameModeEnded) SwitchStateIfNotEntered(_ended.State);
        else if (GameModeStatusProvider.IsGameModeGreet) SwitchStateIfNotEntered(_greet.State);
    }
}

/// <summary>Adds a state at each stage that the level reaches. Only the state for the running stage exits with its stage.</summary>
[Toolkit]
public class GameModeStatusAdditiveStates : InitializedMonoStateComponent
{
    [Authored] StateField _prepared = new();
    [Authored] StateField _greet = new();
    [Authored] StateField _running = new();
    [Authored] StateField _stopped = new();
    [Authored] StateField _ended = new();

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var state in (StateField[])[_prepared, _greet, _running, _stopped, _ended]) state.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, OnUpdate);
        // Adds the stages already reached without waiting for an update. If the level is running
        // at this point, _prepared, _greet and _running are entered in that order.
        OnUpdate();
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Leaves the states in the reverse of the order in which OnUpdate adds them.
        foreach (var state in (StateField[])[_ended, _stopped, _running, _greet, _prepared]) state.State.CheckoutIf(Actor, false);
    }

    void OnUpdate()
    {
        Add(_prepared, GameModeStatusProvider.IsGameModePrepared);
        Add(_greet, GameModeStatusProvider.IsGameModeGreet);
        Add(_running, GameModeStatusProvider.IsGameModeRunning);
        // Stopping the level clears IsRunning, so the state exits here, and Add enters it again
        // when the level continues. The other states stay until this one exits: _stopped is still
        // there after a continue.
        if (_running.State.IsRunning && !GameModeStatusProvider.IsGameModeRunning) _running.State.CheckoutExit();
        Add(_stopped, GameModeStatusProvider.IsGameModeStopped);
        Add(_ended, GameModeStatusProvider.IsGameModeEnded);
    }

    // Any of the states may exit this one.
    void Add(StateField state, bool isReached)
    {
        // OnUpdate goes on with its remaining calls even if a state has just exited this one.
        // Without the IsRunning test, those calls would add states after OnExit had already
        // cleaned up.
        if (isReached && IsRunning) state.State.CheckoutIf(Actor, true);
    }
}

/// <summary>Runs one state until the level has ended, and another one afterwards.</summary>
[Toolkit]
public class GameModeEndedBranch : BranchMonoStateComponent
{
    [Authored] StateField _notEnded = new();
    [Authored] StateField _ended = new();

    /// <summary>
    /// Worked out anew at each read, so it serves both as the state to begin with and as the target
    /// of each update.
    /// </summary>
    protected override IActorState? InitialState => (GameModeStatusProvider.IsGameModeEnded ? _ended : _notEnded).State;

    protected override void OnInitialize(ISOPool? pool)
    {
        _notEnded.InitializeIfNeedsInitialize(pool);
        _ended.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        RegisterUpdate(UpdateMode.Update, OnUpdate);
        base.OnEnter();
    }

    void OnUpdate() => SwitchStateIfNotEntered(InitialState);
}

/// <summary>Runs one state for a won level, one for a lost level, and one while the result is open.</summary>
[Toolkit]
public class GameModeOutcomeBranch : BranchMonoStateComponent
{
    [Authored] StateField _inconclusive = new();
    [Authored] StateField _win = new();
    [Authored] StateField _lose = new();

    /// <summary>
    /// No state is entered with the branch itself. The first update chooses one, so the three cases
    /// are decided in one place.
    /// </summary>
    protected override IActorState? InitialState => null;

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var state in (StateField[])[_inconclusive, _win, _lose]) state.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        RegisterUpdate(UpdateMode.Update, OnUpdate);
        base.OnEnter();
    }

    /// <summary>
    /// Does not wait for the end: the state switches as soon as the outcome key is set, even during
    /// the run. When the key is cleared for the next level, _inconclusive returns.
    /// </summary>
    void OnUpdate() =>
        SwitchStateIfNotEntered(
            (GameModeStatusProvider.IsOutcomeWin ? _win : GameModeStatusProvider.IsOutcomeLose ? _lose : _inconclusive).State);
}
