/*
 * Turns win, lose and restart events into the end of a level. Stop stores the outcome and raises a
 * stop request; when the listened stop event arrives, OnGameModeStop raises the end request and,
 * after a restart or an optionally skipped loss, goes on to finalization by itself. The two
 * request flags carry the reason from one event to the next. Separately, HypercasualStatusProvider
 * lets static callers read the status, and a manifest installs start-up flags.
 */
namespace Norvane;

/// <summary>Ends a level when it is won, lost or restarted, and stores the result.</summary>
public class StandardHypercasualGameModeEnder : AmbrelGameModeBehaviour
{
    [Authored] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();
    [Authored] GenericKey? _winKey;
    [Authored] GenericKey? _loseKey;
    [Authored] EventField _listenedGameWin = new();
    [Authored] EventField _listenedGameLose = new();
    [Authored] EventField _listenedGameStop = new();
    [Authored] EventField _listenedGameRestart = new();
    [Authored] EventField _raisedGameModeStopRequest = new();
    [Authored] EventField _raisedGameModeEndRequest = new();
    [Authored] EventField _raisedLoadContinueFinalizeRequest = new();
    /// <summary>If true, the next level follows a lost one without a panel.</summary>
    [Authored] bool _finalizeImmediatelyAfterFail;
    /// <summary>
    /// _isRunning tells that the handlers are registered, not that a level runs: it stays true from
    /// the first start until destruction.
    /// </summary>
    bool _requestedStop, _requestedRestart, _isRunning;
    GameModeDataSet _level = null!;

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        // Fetched on every start, before the guard, while the handlers are registered only once.
        _level = _gameModeData.GetDataSet(null)!;
        if (_isRunning) return;
        _listenedGameWin.Register(null, OnGameWinRaised);
        _listenedGameLose.Register(null, OnGameLoseRaised);
        _listenedGameStop.Register(null, OnGameModeStop);
        _listenedGameRestart.Register(null, OnGameRestartRaised);
        _isRunning = true;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _listenedGameWin.Unregister(null, OnGameWinRaised);
        _listenedGameLose.Unregister(null, OnGameLoseRaised);
        _listenedGameStop.Unregister(null, OnGameModeStop);
        _listenedGameRestart.Unregister(null, OnGameRestartRaised);
        _isRunning = false;
    }

    void OnGameWinRaised(EventArgs args) => Stop("Game Mode Win", _winKey);
    void OnGameLoseRaised(EventArgs args) => Stop("Game Mode Lose", _loseKey);

    void OnGameRestartRaised(EventArgs args)
    {
        if (!GameModeStatusProvider.IsGameModeRunning) return;
        _requestedRestart = true;
        Stop("Game Mode Restart", null);
    }

    void Stop(string why, GenericKey? outcome)
    {
        Log.Info(why);
        // Outcome and flag are written before the event is raised, since OnGameModeStop reads both
        // and may run inside this call.
        _level.OutcomeKey = outcome;
        _requestedStop = true;
        _raisedGameModeStopRequest.Raise(null);
    }

    void OnGameModeStop(EventArgs args)
    {
        // Stops that did not come from a request by Stop are ignored. Clearing the flag makes each
        // request good for one end.
        if (!_requestedStop) return;
        _requestedStop = false;
        _raisedGameModeEndRequest.Raise(null);
        // A win returns here and leaves the next step to others. A loss goes on only with the
        // option set, a restart in either case.
        if (!_requestedRestart && !(_finalizeImmediatelyAfterFail && _level.OutcomeKey == _loseKey)) return;
        _requestedRestart = false;
        _level.AutoStartNextTrigger = true;
        StartRoutine(GoOn());
    }

    IEnumerator GoOn()
    {
        // Puts the request off until the routine resumes, so it is not raised from inside the stop
        // handler.
        yield return null;
        _raisedLoadContinueFinalizeRequest.Raise(null);
    }
}

/// <summary>Provides the status of the current short level. All values are false until the application is injected.</summary>
[Toolkit]
public class HypercasualStatusProvider : InjectionPersistentSingleton<HypercasualStatusProvider>
{
    [Authored] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();
    [Authored] GenericKey? _winOutcome;

    public static bool IsGameModeRunning => Level is { IsRunning: true };
    public static bool IsGameModeStopped => Level is { IsStopped: true };
    /// <summary>
    /// A non-null Level proves that instance is set, so the access to _winOutcome cannot meet a
    /// null instance.
    /// </summary>
    public static bool IsCurrentOutcomeWin => Level is { } level && level.OutcomeKey == instance!._winOutcome;

    static GameModeDataSet? Level => instance is { IsInjected: true } provider ? provider._gameModeData.Data : null;

    protected override void OnInitializeInjected()
    {
        base.OnInitializeInjected();
        _gameModeData.GetDataSet(null);
    }
}

/// <summary>
/// Flags that are set during the start-up: whether the player may be tracked, and whether the game can share with friends.
/// </summary>
public class HypercasualAppInitializeDataSetManifest : SODataSetManifest
{
    [Authored] DSInstaller<BoolVar> _attAuthorized = new();
    [Authored] DSInstaller<BoolVar> _attNotDetermined = new();
    [Authored] DSInstaller<BoolVar> _attRestricted = new();
    [Authored] DSInstaller<BoolVar> _attDenied = new();
    [Authored] DSInstaller<BoolVar> _isFacebookInitialized = new();

    /// <summary>
    /// A new flag must be added to this list as well, as declaring the field alone does not return
    /// its installer.
    /// </summary>
    public override IEnumerable<IDataSetInstaller> GetInstallers() =>
        [_attAuthorized, _attNotDetermined, _attRestricted, _attDenied, _isFacebookInitialized];
}
