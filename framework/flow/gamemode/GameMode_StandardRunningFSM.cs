/*
 * Drives the level's stage states through a table of transitions. Initialize builds the table,
 * OnGetData fetches the level's data, and OnEnter connects what can cause a change: the requests,
 * the ends of the longer stages and the list of pause requesters. Each of these leads to Evaluate,
 * where the Decide methods test the conditions and use up the requests. The flags that other code
 * reads are set by the stage states, not here.
 */
namespace Norvane;

/// <summary>
/// Runs a level from its scene's first frame to its end. It only changes its state when there is a request, when a stage finishes, or when
/// the level is paused or resumed. A request is kept until a stage that can handle it.
/// </summary>
public class GameMode_StandardRunningFSM : StateMachineComponent
{
    [Authored] StateField _waitForInjection = new();
    [Authored] StateField _clear = new();
    [Authored] StateField _prepare = new();
    [Authored] StateField _greet = new();
    [Authored] StateField _start = new();
    [Authored] StateField _running = new();
    [Authored] StateField _paused = new();
    [Authored] StateField _stopped = new();
    [Authored] StateField _continue = new();
    [Authored] StateField _ending = new();
    [Authored] StateField _ended = new();
    [Authored] StateField _finalizing = new();
    [Authored] StateField _finalized = new();
    [Authored, Resolved] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();
    [Authored] TarvosEventTrigger _prepareGameModeRequest = new();
    [Authored] TarvosEventTrigger _startGameModeRequest = new();
    [Authored] TarvosEventTrigger _stopGameModeRequest = new();
    [Authored] TarvosEventTrigger _continueGameModeRequest = new();
    [Authored] TarvosEventTrigger _pauseGameModeRequest = new();
    [Authored] TarvosEventTrigger _unpauseGameModeRequest = new();
    [Authored] TarvosEventTrigger _endGameModeRequest = new();
    [Authored] TarvosEventTrigger _finalizeGameModeRequest = new();

    /// <summary>
    /// Set in OnGetData, which must run before OnEnter and before any condition is tested.
    /// </summary>
    GameModeDataSet _level = null!;

    public override string Description => "Leads a level through its stages.";
    /// <summary>
    /// Nothing is polled, so a new condition also needs something that calls Evaluate when its
    /// value changes.
    /// </summary>
    protected override bool ForceManualUpdate => true;

    TarvosEventTrigger[] Requests =>
    [
        _prepareGameModeRequest, _startGameModeRequest, _stopGameModeRequest, _continueGameModeRequest,
        _pauseGameModeRequest, _unpauseGameModeRequest, _endGameModeRequest, _finalizeGameModeRequest,
    ];

    /// <summary>The stages that take time. The state machine must be evaluated when they finish.</summary>
    StateField[] AwaitedStages => [_finalizing, _prepare, _ending, _waitForInjection, _continue];

    public override void Initialize(ISOPool? dataAssetPool)
    {
        foreach (var stage in (StateField[])[_clear, _prepare, _greet, _start, _running, _paused, _stopped, _ending, _ended, _finalizing,
            _finalized, _waitForInjection, _continue])
            stage.InitializeIfNeedsInitialize(dataAssetPool);

        // A condition resets its request, so the order decides which of two requests is handled.
        Follow(_waitForInjection, _clear);
        // A null source stands for any state. It precedes the requests of the single stages: with
        // a start and a finalize request pending in _greet, the level is finalized and the start
        // request stays unused.
        Machine.AddCallbackTransition(null, _finalizing.State, DecideAnyToFinalizing, null, disallowReenter: true);
        Follow(_finalizing, _finalized);
        Connect(_clear, _prepare, DecideClearToPrepare);
        Follow(_prepare, _greet);
        Connect(_greet, _start, DecideGreetToStart);
        Follow(_start, _running);
        Connect(_running, _stopped, DecideRunningToStopped);
        // Comes before the transition to _ending, so a stopped level with both requests pending
        // continues.
        Connect(_stopped, _continue, DecideStoppedToRunning);
        Follow(_continue, _running);
        Connect(_running, _paused, DecideRunningToPaused);
        Connect(_paused, _running, DecidePausedToRunning);
        Connect(_stopped, _ending, DecideStoppedToEnding);
        Follow(_ending, _ended);
        // Comes after the transition to _start, so with both requests pending the level starts
        // first. The stop request is kept and can then stop it from _running.
        Connect(_greet, _stopped, DecideGreetToStop);
        base.Initialize(dataAssetPool);
    }

    protected override void OnInitializeWithData(ActorStateMachineData data)
    {
        base.OnInitializeWithData(data);
        data.Bindings = [];
        data.InitialState = _waitForInjection.State;
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        _level = _gameModeData.Required;
    }

    protected override void OnEnter()
    {
        foreach (var request in Requests)
        {
            // Ignore requests that are left over from the last level.
            request.GetAndUseTrigger();
            request.onInvoked = Evaluate;
            request.Register(Actor);
        }
        // Replaces the Evaluate that the loop assigned, so it has to come after the loop. Pause
        // requests only change the list of requesters, and that change leads to Evaluate.
        _pauseGameModeRequest.onInvoked = PauseRequested;
        _unpauseGameModeRequest.onInvoked = UnPauseRequested;
        // A stage that finishes later than its own OnEnter must be in AwaitedStages, or nothing
        // evaluates the transition that follows it.
        foreach (var stage in AwaitedStages) stage.State.onStateFinish += OnStateFinish;
        _level.GameModePauseRequesters.onChange += GameModePauseRequesterChanged;
        // The callback reads _level when it runs, so the field must still hold the same data set
        // at exit.
        UntilExit(() => _level.GameModePauseRequesters.onChange -= GameModePauseRequesterChanged);
        base.OnEnter();
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var request in Requests) request.Unregister(Actor);
        foreach (var stage in AwaitedStages) stage.State.onStateFinish -= OnStateFinish;
        // A level that has been unloaded can no longer be resumed.
        _level.GameModePauseRequesters.Remove(this);
    }

    void Follow(StateField from, StateField to) => Machine.AddFinishTransition(from.State, to.State);
    void Connect(StateField from, StateField to, Func<bool> decision) =>
        Machine.AddCallbackTransition(from.State, to.State, decision, null, disallowReenter: true);

    void Evaluate(EventArgs args) => Evaluate();
    void OnStateFinish(IActorState state) => Evaluate();
    /// <summary>
    /// The machine is just one entry among possible others. An unpause request withdraws only this
    /// entry, and the level stays paused while another requester remains.
    /// </summary>
    void PauseRequested(EventArgs args) => _level.GameModePauseRequesters.Add(this);
    void UnPauseRequested(EventArgs args) => _level.GameModePauseRequesters.Remove(this);

    void GameModePauseRequesterChanged(SignalingList<INorvaneObject, INorvaneObject> requesters)
    {
        // Only the steps between zero and one requester matter. The first requester makes the
        // count 1 and pauses the level, and a second makes it 2 and is skipped. Going back to 1
        // evaluates without effect, and 0 resumes the level.
        if (requesters.Count <= 1) Evaluate();
    }

    /// <summary>
    /// Reading a request uses it up, so call these methods only as conditions of transitions. An
    /// extra call, such as for a log, would swallow the request.
    /// </summary>
    bool DecideClearToPrepare() => _prepareGameModeRequest.GetAndUseTrigger();
    bool DecideGreetToStart() => _startGameModeRequest.GetAndUseTrigger();
    bool DecideGreetToStop() => _stopGameModeRequest.GetAndUseTrigger();
    bool DecideRunningToStopped() => _stopGameModeRequest.GetAndUseTrigger();
    bool DecideStoppedToRunning() => _continueGameModeRequest.GetAndUseTrigger();
    bool DecideStoppedToEnding() => _endGameModeRequest.GetAndUseTrigger();
    /// <summary>
    /// Tests the current count instead of a request, so a requester added before the run can still
    /// pause the level once it is running.
    /// </summary>
    bool DecideRunningToPaused() => _level.GameModePauseRequesters.Count > 0;
    bool DecidePausedToRunning() => _level.GameModePauseRequesters.Count == 0;
    /// <summary>
    /// The flags are tested first so that a refused request is not used up. IsFinalized stays set
    /// until GameMode_InitializeState clears it, so a request raised while the next scene is set up
    /// waits until then.
    /// </summary>
    bool DecideAnyToFinalizing() => !_level.IsFinalizing && !_level.IsFinalized && _finalizeGameModeRequest.GetAndUseTrigger();
}
