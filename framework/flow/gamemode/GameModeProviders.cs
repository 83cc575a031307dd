/*
 * Gives code without a context three static ways to deal with the level, each backed by a
 * persistent singleton. GameModeEventProvider relays event fields outwards as C# events,
 * GameModeRequestProvider raises event fields that ask for a change, and GameModeStatusProvider
 * reads the flags and the outcome from the global level data. They meet in OnGameModeEnded, which
 * asks the status provider whether to announce a win or a loss. Without an instance, requests do
 * nothing and status values are false.
 */
namespace Norvane;

/// <summary>Provides the events of a level as static C# events, for code that has no context and no event fields.</summary>
public class GameModeEventProvider : PersistentSingleton<GameModeEventProvider>
{
    /// <summary>
    /// A new event needs a field here, a static event, an entry in the reset, a handler, and a
    /// matching pair of Register and Unregister calls. Win and lose have no field, because
    /// OnGameModeEnded derives them from the outcome.
    /// </summary>
    [Authored] EventField _gameModePrepare = new();
    [Authored] EventField _gameModeGreet = new();
    [Authored] EventField _gameModeStarted = new();
    [Authored] EventField _gameModePaused = new();
    [Authored] EventField _gameModeUnPaused = new();
    [Authored] EventField _gameModeStopped = new();
    [Authored] EventField _gameModeContinue = new();
    [Authored] EventField _gameModeEnded = new();
    [Authored] EventField _gameModeFinalizing = new();
    [Authored] EventField _gameModeFinalized = new();

    /// <summary>
    /// Static events outlive the instance and hold on to their subscribers, so the reset sets them
    /// to null. An event left out of this chain would keep its old subscribers through a reset.
    /// </summary>
    static GameModeEventProvider() => Statics.OnReset(() =>
        onGameModePrepare = onGameModeGreet = onGameModeStarted = onGameModePaused = onGameModeUnPaused = onGameModeStopped =
            onGameModeContinue =
                onGameModeEnded = onGameModeWin = onGameModeLose = onGameModeFinalizing = onGameModeFinalized = null);

    public static event Action? onGameModePrepare;
    public static event Action? onGameModeGreet;
    public static event Action? onGameModeStarted;
    public static event Action? onGameModePaused;
    public static event Action? onGameModeUnPaused;
    public static event Action? onGameModeStopped;
    public static event Action? onGameModeContinue;
    public static event Action? onGameModeEnded;
    /// <summary>Raised right after the end, if the level was won.</summary>
    public static event Action? onGameModeWin;
    /// <summary>
    /// Raised after onGameModeEnded, like the win. An outcome that matches neither key raises only
    /// onGameModeEnded.
    /// </summary>
    public static event Action? onGameModeLose;
    public static event Action? onGameModeFinalizing;
    public static event Action? onGameModeFinalized;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _gameModePrepare.Register(null, OnGameModePrepare);
        _gameModeGreet.Register(null, OnGameModeGreet);
        _gameModeStarted.Register(null, OnGameModeStarted);
        _gameModePaused.Register(null, OnGameModePaused);
        _gameModeUnPaused.Register(null, OnGameModeUnPaused);
        _gameModeStopped.Register(null, OnGameModeStopped);
        _gameModeContinue.Register(null, OnGameModeContinue);
        _gameModeEnded.Register(null, OnGameModeEnded);
        _gameModeFinalizing.Register(null, OnGameModeFinalizing);
        _gameModeFinalized.Register(null, OnGameModeFinalized);
    }

    protected override void OnInstanceDestroyed()
    {
        base.OnInstanceDestroyed();
        // Context and handler must match those in OnInitialize, so change both lists together.
        _gameModePrepare.Unregister(null, OnGameModePrepare);
        _gameModeGreet.Unregister(null, OnGameModeGreet);
        _gameModeStarted.Unregister(null, OnGameModeStarted);
        _gameModePaused.Unregister(null, OnGameModePaused);
        _gameModeUnPaused.Unregister(null, OnGameModeUnPaused);
        _gameModeStopped.Unregister(null, OnGameModeStopped);
        _gameModeContinue.Unregister(null, OnGameModeContinue);
        _gameModeEnded.Unregister(null, OnGameModeEnded);
        _gameModeFinalizing.Unregister(null, OnGameModeFinalizing);
        _gameModeFinalized.Unregister(null, OnGameModeFinalized);
    }

    /// <summary>
    /// The relays drop the arguments, and do nothing while there are no subscribers. An exception
    /// in one subscriber keeps the later ones from being called.
    /// </summary>
    void OnGameModePrepare(EventArgs args) => onGameModePrepare?.Invoke();
    void OnGameModeGreet(EventArgs args) => onGameModeGreet?.Invoke();
    void OnGameModeStarted(EventArgs args) => onGameModeStarted?.Invoke();
    void OnGameModePaused(EventArgs args) => onGameModePaused?.Invoke();
    void OnGameModeUnPaused(EventArgs args) => onGameModeUnPaused?.Invoke();
    void OnGameModeStopped(EventArgs args) => onGameModeStopped?.Invoke();
    void OnGameModeContinue(EventArgs args) => onGameModeContinue?.Invoke();
    void OnGameModeFinalizing(EventArgs args) => onGameModeFinalizing?.Invoke();
    void OnGameModeFinalized(EventArgs args) => onGameModeFinalized?.Invoke();

    void OnGameModeEnded(EventArgs args)
    {
        onGameModeEnded?.Invoke();
        // The outcome is read after the subscribers of onGameModeEnded have run, so a key they set
        // there still counts.
        if (GameModeStatusProvider.IsOutcomeWin) onGameModeWin?.Invoke();
        if (GameModeStatusProvider.IsOutcomeLose) onGameModeLose?.Invoke();
    }
}

/// <summary>Lets any code control the level. Each call raises a request, which the level's state machine handles when it can.</summary>
[Toolkit]
public class GameModeRequestProvider : PersistentSingleton<GameModeRequestProvider>
{
    [Authored] EventField _gameModePrepare = new();
    [Authored] EventField _gameModeStart = new();
    [Authored] EventField _gameModeStop = new();
    [Authored] EventField _gameModeContinue = new();
    [Authored] EventField _gameModeEnd = new();
    [Authored] EventField _gameModeFinalize = new();

    /// <summary>
    /// Without an instance the request is lost, not queued. Callers get no answer either way, so
    /// watch the status or the events to learn whether the level moved on.
    /// </summary>
    public static void RequestGameModePrepare() => instance?._gameModePrepare.Raise(null);
    public static void RequestGameModeStart() => instance?._gameModeStart.Raise(null);
    public static void RequestGameModeStop() => instance?._gameModeStop.Raise(null);
    public static void RequestGameModeContinue() => instance?._gameModeContinue.Raise(null);
    /// <summary>Only a stopped level can end, so request the stop first, and then the end.</summary>
    public static void RequestGameModeEnd() => instance?._gameModeEnd.Raise(null);
    /// <summary>
    /// Unlike the other requests, this one is not tied to a stage: GameMode_StandardRunningFSM
    /// accepts it in any state, unless the level is already finalizing or finalized.
    /// </summary>
    public static void RequestGameModeFinalize() => instance?._gameModeFinalize.Raise(null);
}

/// <summary>Provides the level's status to any code. All values are false until the application is injected.</summary>
public class GameModeStatusProvider : InjectionPersistentSingleton<GameModeStatusProvider>
{
    [Authored] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();
    [Authored] GenericKey? _outcomeWin;
    [Authored] GenericKey? _outcomeLose;

    /// <summary>
    /// False can also mean that the level is not available, so a negated value proves nothing on
    /// its own. Several flags can be true at once: IsGreet stays set during the run, and IsRunning
    /// during a pause.
    /// </summary>
    public static bool IsGameModeInjected => Level is { IsInjected: true };
    public static bool IsGameModePrepared => Level is { IsPrepared: true };
    public static bool IsGameModeGreet => Level is { IsGreet: true };
    public static bool IsGameModeRunning => Level is { IsRunning: true };
    public static bool IsGameModePaused => Level is { IsPaused: true };
    public static bool IsGameModeStopped => Level is { IsStopped: true };
    public static bool IsGameModeEnded => Level is { IsEnded: true };
    public static bool IsGameModeFinalized => Level is { IsFinalized: true };
    /// <summary>
    /// A level that is not null proves that the instance exists, which is why it is tested first.
    /// GameMode_FinalizedState leaves the outcome alone, and GameMode_InitializeState sets it to
    /// null for the next level.
    /// </summary>
    public static bool IsOutcomeWin => Level is { } level && level.OutcomeKey == instance!._outcomeWin;
    public static bool IsOutcomeLose => Level is { } level && level.OutcomeKey == instance!._outcomeLose;

    protected override void OnInitializeInjected()
    {
        base.OnInitializeInjected();
        // Level only reads Data and does no lookup of its own, so the data set has to be fetched
        // here first.
        _gameModeData.TryGetDataSet(null);
    }

    static GameModeDataSet? Level
    {
        get
        {
            // IsInjected is the provider's own state here, not the level's flag of the same name.
            // If the instance, its injection or the data is missing, the read logs an error and
            // the callers turn the null into false.
            if (instance is { IsInjected: true, _gameModeData.Data: { } level }) return level;
            Log.Error("Invalid info may be sent!");
            return null;
        }
    }
}
