namespace Blastrix;

/// <summary>
/// The one who moves the game through its cycle: base, on the way out, digging, on the way home. A request that comes in the
/// wrong state is dropped.
/// </summary>
public class SM_ControlPlayerBasingLogic : BranchMonoStateComponent
{
    [Authored] StateField _prebaseState = new();
    [Authored] StateField _baseState = new();
    [Authored] StateField _preReleaseState = new();
    [Authored] StateField _releaseState = new();
    [Authored] EventField _rebaseRequestedEvent = new();
    [Authored] EventField _releaseRequestedEvent = new();
    [Authored] DSGetter<DS_BlastrixGameState> _baseGameDataset = DSGetter<DS_BlastrixGameState>.SingleGlobal();

    readonly AmbrelEmptyState _emptyState = new();

    // Nobody is anywhere before the level starts.
    protected override IActorState InitialState => _emptyState;

    protected override void OnInitialize(ISOPool? pool)
    {
        foreach (var state in new[] { _prebaseState, _baseState, _preReleaseState, _releaseState }) state.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        RegisterToEventField(_rebaseRequestedEvent, OnRebaseRequested);
        RegisterToEventField(_releaseRequestedEvent, OnReleaseRequested);
        _prebaseState.State.onStateFinish += OnPrebaseFinished;
        _preReleaseState.State.onStateFinish += OnPreReleaseFinished;
        GameModeEventProvider.onGameModeStarted += OnGameModeStarted;
        base.OnEnter();
    }

    protected override void OnExit()
    {
        base.OnExit();
        GameModeEventProvider.onGameModeStarted -= OnGameModeStarted;
        _prebaseState.State.onStateFinish -= OnPrebaseFinished;
        _preReleaseState.State.onStateFinish -= OnPreReleaseFinished;
    }

    void OnGameModeStarted()
    {
        GameModeEventProvider.onGameModeStarted -= OnGameModeStarted;
        SwitchStateIfNotEntered(_baseState.State);
    }

    void OnReleaseRequested(EventArgs args)
    {
        if (_baseGameDataset.GetDataSet(Actor)!.PlayerInBase) SwitchStateIfNotEntered(_preReleaseState.State);
    }

    void OnRebaseRequested(EventArgs args)
    {
        if (_baseGameDataset.GetDataSet(Actor)!.PlayerReleased) SwitchStateIfNotEntered(_prebaseState.State);
    }

    void OnPreReleaseFinished(IActorState state) => SwitchStateIfNotEntered(_releaseState.State);
    void OnPrebaseFinished(IActorState state) => SwitchStateIfNotEntered(_baseState.State);
}

/// <summary>Sets a state of the way out or home, lets every feature do its part in turn, and finishes after the last one.</summary>
public class State_BrixDelegatedGameStateChange : MonoStateComponent
{
    [Authored] DSGetter<DS_BlastrixGameState> _baseGameState = DSGetter<DS_BlastrixGameState>.SingleGlobal();
    [Authored] AsyncEventField _prebasePlayer = new();
    [Authored] BlastrixGameState _switchedGameState;

    protected override void OnEnter()
    {
        base.OnEnter();
        _baseGameState.GetDataSet(Actor)!.GameState = _switchedGameState;
        _prebasePlayer.TryStartSequencedEvent(Actor, _ => FinishIfNot());
    }
}

/// <summary>The run begins; it counts as an attempt.</summary>
public class State_BrixRelease : MonoStateComponent
{
    [Authored] DSGetter<DS_BlastrixGameState> _baseGameState = DSGetter<DS_BlastrixGameState>.SingleGlobal();
    [Authored] DSGetter<IProgressionDataSet> _progression = DSGetter<IProgressionDataSet>.SingleGlobal();
    [Authored] DSVarGetter<int> _attemptCount = new();
    [Authored] EventField _playerReleasedEvent = new();
    [Authored] bool _increaseAttemptCount;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_increaseAttemptCount) CountAttempt();
        _baseGameState.GetDataSet(Actor)!.GameState = BlastrixGameState.Release;
        _playerReleasedEvent.Raise(Actor);
        FinishIfNot();
    }

    void CountAttempt()
    {
        _attemptCount.Get(Actor)!.Value++;
        var progression = _progression.GetDataSet(Actor)!;
        progression.CurrentLevelIndex++;
        progression.CurrentLevelCount = progression.CurrentLevelIndex + 1;
        (progression as DataSet)?.SaveData(null);
    }
}

/// <summary>The player is home.</summary>
public class State_BrixRebase : MonoStateComponent
{
    [Authored] DSGetter<DS_BlastrixGameState> _baseGameState = DSGetter<DS_BlastrixGameState>.SingleGlobal();
    [Authored] EventField<int> _playerRebasedForEventTrackingEvent = new();
    [Authored] EventField _playerRebasedEvent = new();

    bool firstRebase = true;

    protected override void OnEnter()
    {
        base.OnEnter();
        _baseGameState.GetDataSet(Actor)!.GameState = BlastrixGameState.Base;
        _playerRebasedEvent.Raise(Actor);
        if (!firstRebase) _playerRebasedForEventTrackingEvent.Raise(Actor, GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelIndex);
        firstRebase = false;
        FinishIfNot();
    }
}

/// <summary>Runs one state for each state of the game.</summary>
public class BaseGameStateMachine : MoldedStateMachineComponent
{
    [Authored] StateField _playerPreBaseState = new();
    [Authored] StateField _playerInBaseState = new();
    [Authored] StateField _playerPreReleasedState = new();
    [Authored] StateField _playerReleasedState = new();

    DS_BlastrixGameState game;

    protected override bool ForceManualUpdate => true;

    protected override StateField InitialState =>
        game.PlayerInBase ? _playerInBaseState
        : game.PlayerInPreBase ? _playerPreBaseState
        : game.PlayerInPreRelease ? _playerPreReleasedState
        : game.PlayerReleased ? _playerReleasedState
        : _playerInBaseState;

    protected override void OnRequireAddTransitions()
    {
        AddAnyCallbackTransition(_playerPreReleasedState, () => game.PlayerInPreRelease);
        AddAnyCallbackTransition(_playerReleasedState, () => game.PlayerReleased);
        AddAnyCallbackTransition(_playerPreBaseState, () => game.PlayerInPreBase);
        AddAnyCallbackTransition(_playerInBaseState, () => game.PlayerInBase);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        game = DS_BlastrixGameState.GlobalSingle;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        game.onPlayerInBaseChanged += EvaluateIfTrue;
        game.onPlayerInPreBaseChanged += EvaluateIfTrue;
        game.onPlayerInPreReleaseChanged += EvaluateIfTrue;
        game.onPlayerReleasedChanged += EvaluateIfTrue;
    }

    protected override void OnExit()
    {
        game.onPlayerInBaseChanged -= EvaluateIfTrue;
        game.onPlayerInPreBaseChanged -= EvaluateIfTrue;
        game.onPlayerInPreReleaseChanged -= EvaluateIfTrue;
        game.onPlayerReleasedChanged -= EvaluateIfTrue;
        base.OnExit();
    }

    void EvaluateIfTrue(bool value)
    {
        if (value) Evaluate();
    }
}

/// <summary>Runs one state while the level goes on and another while it is paused.</summary>
public class BRIXGameModeRunningBranch : MoldedStateMachineComponent
{
    [Authored] StateField _running = new();
    [Authored] StateField _notRunning = new();
    [Authored] DSGetter<GameModeDataSet> _gameMode = DSGetter<GameModeDataSet>.SingleGlobal();

    GameModeDataSet level;

    protected override bool ForceManualUpdate => true;
    protected override StateField InitialState => GameModeStatusProvider.IsGameModeRunning ? _running : _notRunning;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_running, _notRunning, () => level.IsPaused);
        AddCallbackTransition(_notRunning, _running, () => !level.IsPaused);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        level = _gameMode.GetDataSet(Actor)!;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        level.onIsPausedChanged += OnIsPausedChanged;
    }

    protected override void OnExit()
    {
        level.onIsPausedChanged -= OnIsPausedChanged;
        base.OnExit();
    }

    void OnIsPausedChanged(IDataSetContext? context, bool old, bool isPaused) => Evaluate();
}

/// <summary>Runs one state for each stage of a level.</summary>
public class BRIXGameModeStatusFSM : MoldedStateMachineComponent
{
    [Authored] StateField _prepared = new();
    [Authored] StateField _greet = new();
    [Authored] StateField _running = new();
    [Authored] StateField _stopped = new();
    [Authored] StateField _ended = new();

    protected override StateField InitialState => _prepared;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_prepared, _greet, () => GameModeStatusProvider.IsGameModeGreet);
        AddCallbackTransition(_greet, _running, () => GameModeStatusProvider.IsGameModeRunning);
        AddCallbackTransition(_running, _stopped, () => GameModeStatusProvider.IsGameModeStopped && !GameModeStatusProvider.IsGameModeEnded);
        AddCallbackTransition(_stopped, _running, () => GameModeStatusProvider.IsGameModeRunning && !GameModeStatusProvider.IsGameModeStopped);
        AddAnyCallbackTransition(_ended, () => GameModeStatusProvider.IsGameModeEnded);
    }
}
