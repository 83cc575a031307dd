namespace Blastrix;

/// <summary>Shows a dialog in place of a black window when an error keeps the first level from starting.</summary>
public class StartWatch : Component
{
    /// <summary>Real seconds. Most errors do not stop the start, so it gets time to finish in spite of them.</summary>
    [Authored] float _patience = 15;

    string? _firstError;

    static bool HasStarted => BrixGameStateProvider.GameState != BlastrixGameState.None;

    protected override void WhenCreated()
    {
        Scenes.Keep(sceneObject);
        Log.Written += OnLogged;
    }

    protected override void WhenStarted() => StartRoutine(Watch());

    protected override void WhenDestroyed() => Log.Written -= OnLogged;

    void OnLogged(LogEntry entry)
    {
        if (entry.Kind is LogKind.Error or LogKind.Exception) _firstError ??= entry.Message;
    }

    IEnumerator Watch()
    {
        yield return Wait.Until(() => HasStarted || _firstError is not null);
        var deadline = Clock.RealNow + _patience;
        yield return Wait.Until(() => HasStarted || Clock.RealNow > deadline);
        if (!HasStarted)
        {
            var dialog = FatalDialog.ShowStartFailed(_firstError!);
            yield return Wait.Until(() => HasStarted);
            Objects.Destroy(dialog);
        }
        Objects.Destroy(sceneObject);
    }
}
