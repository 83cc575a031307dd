/*
 * Drives the loop between base and run. SM_ControlPlayerBasingLogic switches between four authored
 * states: events request the start and the return, and the states in between lead on when they
 * finish. The other classes are states for these steps, and each writes the shared GameState on
 * entering. The request handlers check that shared data and not the machine's own current state,
 * so the data must be written before the next request can pass.
 */
namespace Blastrix;

/// <summary>Controls the game cycle: at the base, starting a run, digging, coming home. Requests in the wrong state are ignored.</summary>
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

    // Before the level starts, the player is neither at the base nor in a run.
    protected override IActorState InitialState => _emptyState;

    protected override void OnInitialize(ISOPool? pool)
    {
        // All four are set up in advance, because OnEnter already subscribes to the finish of two
        // of them, long before they are first switched to.
        foreach (var state in new[] { _prebaseState, _baseState, _preReleaseState, _releaseState }) state.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        RegisterToEventField(_rebaseRequestedEvent, OnRebaseRequested);
        RegisterToEventField(_releaseRequestedEvent, OnReleaseRequested);
        _prebaseState.State.onStateFinish += OnPrebaseFinished;
        UntilExit(() => _prebaseState.State.onStateFinish -= OnPrebaseFinished);
        _preReleaseState.State.onStateFinish += OnPreReleaseFinished;
        UntilExit(() => _preReleaseState.State.onStateFinish -= OnPreReleaseFinished);
        GameModeEventProvider.onGameModeStarted += OnGameModeStarted;
        UntilExit(() => GameModeEventProvider.onGameModeStarted -= OnGameModeStarted);
        // Comes after the subscriptions, so that anything raised while the base class enters
        // already reaches the handlers.
        base.OnEnter();
    }

    void OnGameModeStarted()
    {
        // Only the first start after entering counts; a later one would pull the player out of a
        // run. The removal registered for the exit then does nothing, as C# ignores removing a
        // handler that is not subscribed.
        GameModeEventProvider.onGameModeStarted -= OnGameModeStarted;
        SwitchStateIfNotEntered(_baseState.State);
    }

    void OnReleaseRequested(EventArgs args)
    {
        // A request that fails the check is dropped and not remembered, so it has to be raised
        // again once the player is at the base.
        if (_baseGameDataset.GetDataSet(Actor)!.PlayerInBase) SwitchStateIfNotEntered(_preReleaseState.State);
    }

    void OnRebaseRequested(EventArgs args)
    {
        if (_baseGameDataset.GetDataSet(Actor)!.PlayerReleased) SwitchStateIfNotEntered(_prebaseState.State);
    }

    void OnPreReleaseFinished(IActorState state) => SwitchStateIfNotEntered(_releaseState.State);
    void OnPrebaseFinished(IActorState state) => SwitchStateIfNotEntered(_baseState.State);
}

/// <summary>
/// Sets the game state for starting a run or coming home, runs the sequenced event to which features are subscribed, and finishes after it.
/// </summary>
public class State_BrixDelegatedGameStateChange : MonoStateComponent
{
    [Authored] DSGetter<DS_BlastrixGameState> _baseGameState = DSGetter<DS_BlastrixGameState>.SingleGlobal();
    [Authored] AsyncEventField _prebasePlayer = new();
    [Authored] BlastrixGameState _switchedGameState;

    protected override void OnEnter()
    {
        base.OnEnter();
        _baseGameState.GetDataSet(Actor)!.GameState = _switchedGameState;
        // The game state is set before this, so subscribers of the event already see the new one.
        // Finishing happens only in the callback, and it is the finish that moves the cycle on.
        _prebasePlayer.TryStartSequencedEvent(Actor, _ => FinishIfNot());
    }
}

/// <summary>Starts the run, which counts as an attempt.</summary>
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
        // Counting comes before the state change and the event, so that listeners of both already
        // see the new attempt and level index.
        if (_increaseAttemptCount) CountAttempt();
        _baseGameState.GetDataSet(Actor)!.GameState = BlastrixGameState.Release;
        _playerReleasedEvent.Raise(Actor);
        FinishIfNot();
    }

    void CountAttempt()
    {
        var attempts = _attemptCount.Get(Actor)!;
        attempts.Value++;
        (attempts as DataSet)?.SaveData(null);
        var progression = _progression.GetDataSet(Actor)!;
        progression.CurrentLevelIndex++;
        // Derived from the index instead of being increased itself, so the two cannot drift apart:
        // an index of 4 becomes 5, and the count becomes 6.
        progression.CurrentLevelCount = progression.CurrentLevelIndex + 1;
        (progression as DataSet)?.SaveData(null);
    }
}

/// <summary>Ends the run: the player is at the base.</summary>
public class State_BrixRebase : MonoStateComponent
{
    [Authored] DSGetter<DS_BlastrixGameState> _baseGameState = DSGetter<DS_BlastrixGameState>.SingleGlobal();
    [Authored] DSGetter<IProgressionDataSet> _progression = DSGetter<IProgressionDataSet>.SingleGlobal();
    [Authored] EventField<int> _playerRebasedForEventTrackingEvent = new();
    [Authored] EventField _playerRebasedEvent = new();

    /// <summary>
    /// The cycle first enters the base when the level starts, with no run behind it. Only later
    /// entries are reported to the tracking event. The flag is not reset on exit.
    /// </summary>
    bool _firstRebase = true;

    protected override void OnEnter()
    {
        base.OnEnter();
        _baseGameState.GetDataSet(Actor)!.GameState = BlastrixGameState.Base;
        _playerRebasedEvent.Raise(Actor);
        if (!_firstRebase) _playerRebasedForEventTrackingEvent.Raise(Actor, _progression.GetDataSet(Actor)!.CurrentLevelIndex);
        _firstRebase = false;
        FinishIfNot();
    }
}
