namespace Blastrix;

/// <summary>A loading screen with a progress bar.</summary>
public abstract class BlastrixLoadingScreen : Component
{
    [Authored] protected Progressor _progressor;

    /// <summary>The level may start now.</summary>
    public bool IsDone { get; private set; }

    /// <summary>Ends when loading may continue, which is long before the screen is hidden.</summary>
    public abstract IEnumerator StartAndWaitUntilDone();

    protected static IEnumerator WaitGameModeInject()
    {
        var gameMode = GlobalDataSets.GetDataSet<GameModeDataSet>();
        do yield return null;
        while (!gameMode.IsInjected);
    }

    /// <summary>Loading leaves tens of megabytes of garbage, and the level may last long.</summary>
    protected IEnumerator ClearUpAndFinish()
    {
        yield return Assets.FreeUnused(compacts: true);
        IsDone = true;
    }

    protected static IEnumerator WaitFrames(int count)
    {
        for (var i = 0; i < count; i++) yield return null;
    }

    /// <summary>Moves the bar linearly to the target, unless the condition ends the phase early.</summary>
    protected IEnumerator Fill(float target, float seconds, Func<bool>? endsEarly = null)
    {
        var start = _progressor.TargetValue;
        for (var timer = new Timer(seconds); timer.IsRunning;)
        {
            timer.Tick();
            _progressor.SetValue(float.Lerp(start, target, timer.Percentage), true);
            if (endsEarly?.Invoke() == true) yield break;
            yield return null;
        }
    }
}

/// <summary>The title screen, visible until the first level is ready.</summary>
public class LoadingScreen_Initial : BlastrixLoadingScreen
{
    const float InitialLoadingDuration = 2.5f, InitialLoadingTarget = 0.35f;
    const float GameModeStartLoadingDuration = 1, GameModeStartLoadingTarget = 0.75f;
    // Far beyond the end of the bar, so that it looks full after a short wait.
    const float LoadableWaitDuration = 2, LoadableLoadingTarget = 5;

    /// <summary>Active until the level has its own camera.</summary>
    [Authored] Camera _tempCamera;

    static GameModeDataSet? GameMode => GlobalDataSets.TryGetDataSet<GameModeDataSet>(out var gameMode) ? gameMode : null;
    static bool HasFewLoads => LoadableRegistryCommon.LoadingCount < 2;

    public override IEnumerator StartAndWaitUntilDone()
    {
        yield return WaitFrames(2);
        yield return Fill(InitialLoadingTarget, InitialLoadingDuration, () => GameMode is { IsInjected: true });
        while (GameMode is null) yield return null;
        StartRoutine(WaitForLevel(GameMode));
    }

    IEnumerator WaitForLevel(GameModeDataSet gameMode)
    {
        yield return null;
        _tempCamera.sceneObject.SetActive(false);
        yield return WaitFrames(3);
        yield return Fill(GameModeStartLoadingTarget, GameModeStartLoadingDuration);
        while (!gameMode.IsGreet) yield return null;
        yield return WaitFrames(5);

        yield return Fill(LoadableLoadingTarget, LoadableWaitDuration, () => HasFewLoads);
        if (HasFewLoads)
        {
            _progressor.SetValue(1, true);
            yield return WaitFrames(5);
        }
        yield return ClearUpAndFinish();
    }
}

/// <summary>Shows the world that the player travels to, and changes the level behind it.</summary>
public class LoadingScreen_Map : BlastrixLoadingScreen
{
    const float _initialLoadingDuration = 2.5f, _initialLoadingTarget = 0.5f, _gameModeStartLoadingDuration = 1;

    [Authored] EventField _continueFinalizeRequest = new();
    [Authored] MapPostcard? _destination;

    public void ShowDestination(ItemKeyProvider map) => _destination?.Show(map);

    public override IEnumerator StartAndWaitUntilDone()
    {
        yield return null;
        StartRoutine(Travel());
    }

    IEnumerator Travel()
    {
        yield return Fill(_initialLoadingTarget, _initialLoadingDuration);
        yield return WaitFrames(3);
        _continueFinalizeRequest.Raise(null);
        yield return WaitGameModeInject();
        yield return Fill(1, _gameModeStartLoadingDuration);
        yield return ClearUpAndFinish();
    }
}
