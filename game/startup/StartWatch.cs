namespace Blastrix;

/// <summary>Shows a dialog instead of a black window if an error prevents the first level from starting.</summary>
public class StartWatch : Component
{
    /// <summary>In real seconds. Most errors do not prevent the start, so it gets time to finish anyway.</summary>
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
        for (var waited = 0f; !HasStarted && waited < _patience;)
        {
            yield return null;
            // The player may take any time to agree to an older save.
            if (SaveStore.Local.Return is null) waited += Clock.RealDelta;
        }
        if (!HasStarted)
        {
            var dialog = FatalDialog.ShowStartFailed(_firstError!);
            yield return Wait.Until(() => HasStarted);
            Objects.Destroy(dialog);
        }
        Objects.Destroy(sceneObject);
    }
}
