namespace Blastrix;

/// <summary>
/// Defines at which stages of a level an actor is initialized, begun and stopped. If a stage has already passed, this happens at once.
/// </summary>
public class ExtendedGameModeBeginner : Component
{
    [Authored] GameModeEventType _initializeMode = GameModeEventType.GameModeGreet;
    [Authored] GameModeEventType _beginMode = GameModeEventType.GameModeStart;
    [Authored] GameModeEventType _stopMode = GameModeEventType.GameModeEnded;
    [Authored] Actor _actor;
    [Authored] int _priority;
    bool _isRegisteredOnStart;

    public GameModeEventType InitializeMode => _initializeMode;
    public GameModeEventType BeginMode => _beginMode;
    public GameModeEventType StopMode => _stopMode;
    /// <summary>Higher priorities come first.</summary>
    public int Priority => _priority;
    public Actor Actor => _actor;

    public void InitializeIfNot() => _actor.InitializeIfNot();
    public void BeginIfNot() => _actor.BeginIfNot();
    public void StopIfNot() => _actor.StopIfNot();

    protected override void WhenStarted()
    {
        GameModeBeginnerController.Assign(this);
        _isRegisteredOnStart = true;
    }

    protected override void WhenEnabled()
    {
        if (_isRegisteredOnStart) GameModeBeginnerController.Assign(this);
    }

    protected override void WhenDisabled()
    {
        if (!_isRegisteredOnStart) return;
        GameModeBeginnerController.Remove(this);
        StopIfNot();
    }

    protected override void WhenDestroyed() => GameModeBeginnerController.Remove(this);
}

/// <summary>
/// Processes the components above at each stage of the level: first all initializations, then all begins, then all stops.
/// </summary>
public class GameModeBeginnerController : PersistentSingleton<GameModeBeginnerController>
{
    /// <summary>The components that wait for a stage, sorted by priority.</summary>
    public class OperationPack
    {
        public readonly List<ExtendedGameModeBeginner> InitializeOperations = [], BeginOperations = [], StopOperations = [];
    }

    const GameModeEventType LastStage = GameModeEventType.GameModeFinalize;

    // Static, because components may register between two controllers.
    public static readonly Dictionary<GameModeEventType, OperationPack> OperationPacks = [];

    [Authored] EventField _injected = new();
    [Authored] EventField _prepareGameModeEvent = new();
    [Authored] EventField _greetGameModeEvent = new();
    [Authored] EventField _startGameModeEvent = new();
    [Authored] EventField _endingGameModeEvent = new();
    [Authored] EventField _endGameModeEvent = new();
    [Authored] EventField _finalizeGameModeEvent = new();
    [Authored] bool _debugEvents;
    [Authored] bool _debugActors;

    static GameModeBeginnerController() => Statics.OnReset(OperationPacks.Clear);

    /// <summary>The last stage that the level has reached; None between two levels.</summary>
    public GameModeEventType GameModeEvent { get; private set; } = GameModeEventType.None;

    public static void Assign(ExtendedGameModeBeginner gameModeRunner)
    {
        if (instance is not { } controller) return;
        var reached = controller.GameModeEvent == GameModeEventType.None ? (GameModeEventType)(-1) : controller.GameModeEvent;
        if (reached < gameModeRunner.InitializeMode) Wait(gameModeRunner.InitializeMode, pack => pack.InitializeOperations, gameModeRunner);
        else gameModeRunner.InitializeIfNot();
        if (reached < gameModeRunner.BeginMode) Wait(gameModeRunner.BeginMode, pack => pack.BeginOperations, gameModeRunner);
        else gameModeRunner.BeginIfNot();
        if (reached < gameModeRunner.StopMode) Wait(gameModeRunner.StopMode, pack => pack.StopOperations, gameModeRunner);
        else gameModeRunner.StopIfNot();
    }

    public static void Remove(ExtendedGameModeBeginner gameModeRunner)
    {
        if (isQuiting) return;
        OperationPacks.GetValueOrDefault(gameModeRunner.InitializeMode)?.InitializeOperations.Remove(gameModeRunner);
        OperationPacks.GetValueOrDefault(gameModeRunner.BeginMode)?.BeginOperations.Remove(gameModeRunner);
        OperationPacks.GetValueOrDefault(gameModeRunner.StopMode)?.StopOperations.Remove(gameModeRunner);
    }

    protected override void OnInitialize()
    {
        base.OnInitialize();
        for (var stage = GameModeEventType.GameModePrepare; stage <= LastStage; stage++) OperationPacks.TryAdd(stage, new());
        _injected.Register(null, OnInjected);
        _prepareGameModeEvent.Register(null, OnPrepare);
        _greetGameModeEvent.Register(null, OnGreet);
        _startGameModeEvent.Register(null, OnStarted);
        _endingGameModeEvent.Register(null, OnEnding);
        _endGameModeEvent.Register(null, OnEnd);
        _finalizeGameModeEvent.Register(null, OnFinalize);
    }

    protected override void OnInstanceDestroyed()
    {
        base.OnInstanceDestroyed();
        _injected.Unregister(null, OnInjected);
        _prepareGameModeEvent.Unregister(null, OnPrepare);
        _greetGameModeEvent.Unregister(null, OnGreet);
        _startGameModeEvent.Unregister(null, OnStarted);
        _endingGameModeEvent.Unregister(null, OnEnding);
        _endGameModeEvent.Unregister(null, OnEnd);
        _finalizeGameModeEvent.Unregister(null, OnFinalize);
    }

    void OnInjected(EventArgs args) => Reach(GameModeEventType.None);
    void OnPrepare(EventArgs args) => Reach(GameModeEventType.GameModePrepare);
    void OnGreet(EventArgs args) => Reach(GameModeEventType.GameModeGreet);
    void OnStarted(EventArgs args) => Reach(GameModeEventType.GameModeStart);
    void OnEnding(EventArgs args) => Reach(GameModeEventType.GameModeEnding);
    void OnEnd(EventArgs args) => Reach(GameModeEventType.GameModeEnded);

    void OnFinalize(EventArgs args)
    {
        Reach(GameModeEventType.GameModeFinalize);
        GameModeEvent = GameModeEventType.None;
    }

    void Reach(GameModeEventType stage)
    {
        GameModeEvent = stage;
        if (_debugEvents) Tell(stage.ToString());
        if (stage <= LastStage) RunOperations(stage);
    }

    // Components that were added between two levels may still wait for an earlier stage.
    void RunOperations(GameModeEventType gameMode)
    {
        for (var stage = GameModeEventType.GameModePrepare; stage <= gameMode; stage++)
        {
            var pack = OperationPacks[stage];
            Serve(pack.InitializeOperations, runner => runner.InitializeIfNot(), " initialized.");
            Serve(pack.BeginOperations, runner => runner.BeginIfNot(), " beginned.");
            Serve(pack.StopOperations, runner => runner.StopIfNot(), " stopped.");
        }
    }

    // One at a time, because an operation may add or remove others.
    void Serve(List<ExtendedGameModeBeginner> waiting, Action<ExtendedGameModeBeginner> operation, string done)
    {
        while (waiting.Count > 0)
        {
            var runner = waiting[0];
            waiting.RemoveAt(0);
            Guard.Run(operation, runner, runner);
            if (_debugActors) Tell("actor : " + runner.name + done);
        }
    }

    static void Wait(GameModeEventType stage, Func<OperationPack, List<ExtendedGameModeBeginner>> listOf,
        ExtendedGameModeBeginner gameModeRunner)
    {
        // Without a pack, the actor is stopped when its object is destroyed.
        if (OperationPacks.TryGetValue(stage, out var pack)) InsertTo(listOf(pack), gameModeRunner);
    }

    static void InsertTo(List<ExtendedGameModeBeginner> prioritizedGameModeRunners, ExtendedGameModeBeginner gameModeRunner)
    {
        var place = prioritizedGameModeRunners.FindIndex(other => other.Priority <= gameModeRunner.Priority);
        prioritizedGameModeRunners.Insert(place < 0 ? prioritizedGameModeRunners.Count : place, gameModeRunner);
    }

    static void Tell(string message) => Log.Info("GameModeBeginnerController | " + message);
}
