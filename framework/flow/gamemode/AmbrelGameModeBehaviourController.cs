/*
 * Passes the events of a level on to the registered behaviours. Behaviours come and go through the
 * static Register and Unregister, while the instance listens to the events from OnInitialize to
 * OnValidDestroy and calls the matching hooks through ForAll. Latecomers get missed hooks with the
 * argument true: OnInitialize replays them to the whole set, CatchUp to one new behaviour. Both
 * rely on the flags of the shared GameModeDataSet.
 */
namespace Norvane;

/// <summary>Calls the hooks of all game-mode behaviours. Every level scene has one controller.</summary>
public class AmbrelGameModeBehaviourController : NonPersistentSingleton<AmbrelGameModeBehaviourController>
{
    // Static: contains the behaviours of all scenes.
    static readonly HashSet<IAmbrelGameModeBehaviour> _ambrelGameModeBehaviourSet = [];

    [Authored] DSGetter<ISOPool> _soPool = DSGetter<ISOPool>.SingleGlobal();
    [Authored] DSGetter<IGOPool> _goPool = DSGetter<IGOPool>.SingleGlobal();
    [Authored] GenericKey? _winOutcome;
    [Authored] EventField _injectedGameModeEvent = new();
    [Authored] EventField _initializeGameModeEvent = new();
    [Authored] EventField _startGameModeEvent = new();
    [Authored] EventField _stopGameModeEvent = new();
    [Authored] EventField _continueGameModeEvent = new();
    [Authored] EventField _greetGameModeEvent = new();
    [Authored] EventField _endingGameModeEvent = new();
    [Authored] EventField _endGameModeEvent = new();
    [Authored] EventField _finalizeGameModeEvent = new();
    [Authored] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();

    /// <summary>
    /// The set outlives a single controller, so it is emptied by the static reset and not when an
    /// instance is destroyed.
    /// </summary>
    static AmbrelGameModeBehaviourController() => Statics.OnReset(_ambrelGameModeBehaviourSet.Clear);

    public static void Register(IAmbrelGameModeBehaviour behaviour)
    {
        // A behaviour that is already in the set does not get its missed hooks again.
        if (_ambrelGameModeBehaviourSet.Contains(behaviour)) return;
        // Do this before adding the behaviour, because a new controller calls the missed hooks of all existing ones.
        if (!IsInstanceReady) Objects.FindFirst<AmbrelGameModeBehaviourController>()?.Initialize();
        // Add before CatchUp: a missed hook may unregister the behaviour, and adding it afterwards
        // would bring it back.
        _ambrelGameModeBehaviourSet.Add(behaviour);
        // Without a controller the behaviour still stays in the set, and a controller that
        // initializes later calls its missed hooks.
        if (Instance is { } controller) controller.CatchUp(behaviour);
        else Log.Error("There is no AmbrelGameModeBehaviourController in the scene!");
    }

    public static void Unregister(IAmbrelGameModeBehaviour behaviour) => _ambrelGameModeBehaviourSet.Remove(behaviour);

    protected override void OnInitialize()
    {
        _injectedGameModeEvent.Register(null, HandleInjected);
        _initializeGameModeEvent.Register(null, HandleInitialize);
        _startGameModeEvent.Register(null, HandleStart);
        _stopGameModeEvent.Register(null, HandleStopped);
        _continueGameModeEvent.Register(null, HandleContinue);
        _greetGameModeEvent.Register(null, HandleGreet);
        _endingGameModeEvent.Register(null, HandleEnding);
        _endGameModeEvent.Register(null, HandleEnd);
        _finalizeGameModeEvent.Register(null, HandleFinalize);

        // Without level data there is no stage to replay, but the handlers above are already
        // registered for coming events.
        if (!_gameModeData.TryGetDataSet(null)) return;
        var level = _gameModeData.Required;
        // Replays the stages whose flags are set. With only IsInjected, IsPrepared and IsRunning
        // set, the behaviours get injected, initialize and start, in this order. Continue and
        // finalize are not replayed.
        if (level.IsInjected) OnGameModeInjected(true);
        if (level.IsPrepared) OnGameModeInitialize(true);
        if (level.IsGreet) OnGameModeGreet(true);
        if (level.IsRunning) OnGameModeStart(true);
        if (level.IsEnding) OnGameModeEnding(true);
        if (level.IsStopped) OnGameModeStopped(true);
        if (level.IsEnded) OnGameModeEnd(true);
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        // Each pair must match one in OnInitialize, or the event would keep calling a destroyed
        // controller.
        _injectedGameModeEvent.Unregister(null, HandleInjected);
        _initializeGameModeEvent.Unregister(null, HandleInitialize);
        _startGameModeEvent.Unregister(null, HandleStart);
        _stopGameModeEvent.Unregister(null, HandleStopped);
        _continueGameModeEvent.Unregister(null, HandleContinue);
        _greetGameModeEvent.Unregister(null, HandleGreet);
        _endingGameModeEvent.Unregister(null, HandleEnding);
        _endGameModeEvent.Unregister(null, HandleEnd);
        _finalizeGameModeEvent.Unregister(null, HandleFinalize);
    }

    /// <summary>
    /// An override that does not call the base method keeps this hook from the behaviours.
    /// </summary>
    protected virtual void OnGameModeInjected(bool wasInjected)
    {
        // A separate pass, so that the behaviours have been given their pools before the first
        // hook runs, even if one hook uses another behaviour.
        ForAll(Configure);
        ForAll(behaviour => behaviour.OnGameModeInjected(wasInjected));
    }

    protected virtual void OnGameModeInitialize(bool wasInitialized)
    {
        ForAll(Configure);
        ForAll(behaviour => behaviour.OnGameModeInitialize(wasInitialized));
    }

    protected virtual void OnGameModeGreet(bool wasGreet) => ForAll(behaviour => behaviour.OnGameModeGreet(wasGreet));

    protected virtual void OnGameModeStart(bool wasRunning)
    {
        HDebug.Log("OnGameModeStart");
        ForAll(behaviour => behaviour.OnGameModeStart(wasRunning));
    }

    protected virtual void OnGameModeStopped(bool wasStopped)
    {
        HDebug.Log("OnGameModeStopped");
        ForAll(behaviour => behaviour.OnGameModeStopped(wasStopped));
    }

    protected virtual void OnGameModeEnding(bool wasEnding) => ForAll(behaviour => behaviour.OnGameModeEnding(wasEnding));

    protected virtual void OnGameModeEnd(bool wasEnded) => ForAll(behaviour => End(behaviour, wasEnded));

    protected virtual void OnGameModeFinalize(bool wasFinalized) => ForAll(behaviour => behaviour.OnGameModeFinalize(wasFinalized));

    /// <summary>
    /// False tells the hook that the moment is happening now, in contrast to the replays.
    /// </summary>
    void HandleInjected(EventArgs args) => OnGameModeInjected(false);
    void HandleInitialize(EventArgs args) => OnGameModeInitialize(false);
    void HandleGreet(EventArgs args) => OnGameModeGreet(false);
    void HandleStart(EventArgs args) => OnGameModeStart(false);
    void HandleStopped(EventArgs args) => OnGameModeStopped(false);
    void HandleEnding(EventArgs args) => OnGameModeEnding(false);
    void HandleEnd(EventArgs args) => OnGameModeEnd(false);
    void HandleFinalize(EventArgs args) => OnGameModeFinalize(false);

    void HandleContinue(EventArgs args)
    {
        HDebug.Log("OnGameModeContinue");
        ForAll(behaviour => behaviour.OnGameModeContinue());
    }

    /// <summary>
    /// Calls only the new behaviour, since the others were served before. The flags are read one
    /// after another, so a flag that one hook changes counts for the checks below it.
    /// </summary>
    void CatchUp(IAmbrelGameModeBehaviour behaviour)
    {
        if (!_gameModeData.TryGetDataSet(null)) return;
        var level = _gameModeData.Required;
        if (level.IsInjected) Serve(() => behaviour.OnGameModeInjected(true));
        if (level.IsPrepared) Serve(() => behaviour.OnGameModeInitialize(true));
        if (level.IsGreet) Serve(() => behaviour.OnGameModeGreet(true));
        if (level.IsRunning) Serve(() => behaviour.OnGameModeStart(true));
        if (level.IsStopped) Serve(() => behaviour.OnGameModeStopped(true));
        if (level.IsEnded) Serve(() => End(behaviour, true));

        void Serve(Action hook)
        {
            // Repeated for each hook, so the pools are passed whichever flag is the first one set.
            Configure(behaviour);
            hook();
        }
    }

    void End(IAmbrelGameModeBehaviour behaviour, bool wasEnded)
    {
        // Set before the hook, which may read it. The level's OutcomeKey must therefore be stored
        // before the end event is raised; a key that does not equal _winOutcome gives false.
        behaviour.IsGameModeWin = _gameModeData.GetDataSet(null)!.OutcomeKey == _winOutcome;
        behaviour.OnGameModeEnd(wasEnded);
    }

    void Configure(IAmbrelGameModeBehaviour behaviour)
    {
        // Looks the pools up. If nothing is found, Configure is still called, and its parameters
        // accept null.
        _soPool.TryGetDataSet(null);
        _goPool.TryGetDataSet(null);
        behaviour.Configure(_soPool.Data, _goPool.Data);
    }

    // Iterate over a copy: a hook may add others, which are called separately, or remove some, which are skipped.
    void ForAll(Action<IAmbrelGameModeBehaviour> hook)
    {
        // If the copy holds A, B and C, and A's hook removes B and adds D, C is still called but B
        // is not; D gets its hooks from CatchUp.
        foreach (var behaviour in _ambrelGameModeBehaviourSet.ToArray())
            if (_ambrelGameModeBehaviourSet.Contains(behaviour)) Guard.Run(hook, behaviour, this);
    }
}
