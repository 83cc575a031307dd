/*
 * Runs the change of level as a state machine. The starting state raises an event and waits a
 * frame; then the machine goes through the unload state if a level is loaded, or straight to the
 * load state if not. The states share MainLoadDataSet: the unload state clears IsSceneLoaded, and
 * the load state sets it again, together with the scene name and the progress. When the load state
 * finishes, the machine finishes too.
 */
namespace Norvane;

/// <summary>Replaces the loaded level with the next one.</summary>
public class Main_GameModeLoadFSM : MoldedStateMachineComponent
{
    [Authored, Resolved] DSGetter<MainLoadDataSet> _loadData = DSGetter<MainLoadDataSet>.SingleGlobal();
    [Authored] StateField _startingState = new();
    [Authored] StateField _unloadState = new();
    [Authored] StateField _loadState = new();

    public override string Description => "Loads the next level.";
    protected override StateField InitialState => _startingState;

    protected override void OnRequireAddTransitions()
    {
        // This condition and the next one test opposite values of IsSceneLoaded, so one of them
        // applies once the starting state has finished.
        AddCallbackTransition(_startingState, _unloadState, () => _startingState.State.IsFinished && _loadData.Required.IsSceneLoaded);
        AddCallbackTransition(_startingState, _loadState, () => _startingState.State.IsFinished && !_loadData.Required.IsSceneLoaded);
        AddCallbackTransition(_unloadState, _loadState, () => _unloadState.State.IsFinished);
    }

    protected override void OnEnter()
    {
        // Subscribed before the base call, so that a finish during that call is heard too.
        // UntilExit takes the handler off again, or each new entry would add another.
        _loadState.State.onStateFinish += OnLoaded;
        UntilExit(() => _loadState.State.onStateFinish -= OnLoaded);
        base.OnEnter();
    }

    void OnLoaded(IActorState state) => FinishIfNot();
}

/// <summary>Opens the loading screen before loading starts.</summary>
public class Main_StartLoadGameModeState : MonoStateComponent
{
    [Authored] EventField _beforeLoadSceneEvent = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Begin());
    }

    IEnumerator Begin()
    {
        _beforeLoadSceneEvent.Raise(Actor);
        HDebug.Log("Norvane Main : Starting Load Operations...");
        // The frame gives the listeners of the event time to show something before the load, which
        // may block.
        yield return null;
        FinishIfNot();
    }
}

/// <summary>Marks the old level as over. Its scene is unloaded when the new one replaces it.</summary>
public class Main_UnloadGameModeState : MonoStateComponent
{
    [Authored] DSGetter<MainLoadDataSet> _loadData = DSGetter<MainLoadDataSet>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Unload(_loadData.GetDataSet(Actor)!));
    }

    IEnumerator Unload(MainLoadDataSet load)
    {
        yield return null;
        load.UnloadProgress = 1;
        load.IsSceneLoaded = false;
        FinishIfNot();
    }
}

/// <summary>Loads the player's current level, and reports the progress.</summary>
[Toolkit]
public class Main_LoadGameModeState : MonoStateComponent
{
    [Authored] EventField _whileLoading = new();
    [Authored] DSGetter<IProgressionDataSet> _progressionData = DSGetter<IProgressionDataSet>.SingleGlobal();
    [Authored] DSGetter<MainLoadDataSet> _loadData = DSGetter<MainLoadDataSet>.SingleGlobal();
    /// <summary>If false, the scene is there at once, and the game stands still until then.</summary>
    [Authored] bool _loadSceneAsync = true;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Load(_loadData.GetDataSet(Actor)!, _progressionData.GetDataSet(Actor)!.LoadedLevelIndex));
    }

    IEnumerator Load(MainLoadDataSet data, int level)
    {
        var levels = data.LevelListConfig;
        // The index may lie outside the list: with 3 levels, 7 becomes 2 and -1 becomes 0. The
        // list needs at least one level, because Math.Clamp throws if its maximum is -1.
        var scene = levels.GetLevel(Math.Clamp(level, 0, levels.TotalLevelCount - 1));
        HDebug.Log("Game Mode Level Load Started.");
        var start = Clock.RealNow;
        // A load that is done at the first check skips the loop, and then _whileLoading is not
        // raised.
        for (var load = _loadSceneAsync ? Scenes.Load(scene) : Scenes.LoadNow(scene); !load.IsDone;)
        {
            data.LoadProgress = load.Progress;
            if (_whileLoading.HasEventKey) _whileLoading.Raise(Actor);
            yield return null;
        }
        data.LoadProgress = 1;
        // The name is set before the flag, so code that reacts to IsSceneLoaded can already read
        // the new scene.
        data.LoadedScene = scene;
        data.IsSceneLoaded = true;
        HDebug.Log("Game Mode Level Loaded in " + (Clock.RealNow - start) + " seconds.");
        yield return null;
        yield return null;
        FinishIfNot();
    }
}
