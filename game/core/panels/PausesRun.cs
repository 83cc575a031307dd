namespace Blastrix;

/// <summary>
/// Put on a panel, it pauses the run while the panel is open. It checks each frame, so the run resumes however the panel was closed.
/// </summary>
public class PausesRun : GoesOnInPause
{
    [Authored] bool _pauses = true;
    DS_IToggleable? _panel;
    bool _isPausing;

    protected virtual bool IsOpen
    {
        get
        {
            if (_panel is null && GetComponent<IActor>() is { } actor) actor.TryGetDataSet(out _panel);
            return _panel is { IsOpeningOrOpened: true };
        }
    }

    protected override void WhenDisabled() => Pause(false);

    // A loading screen also has to wait for the game's clock. The panel closes with its level.
    protected override void WhenTicked() =>
        Pause(_pauses && IsOpen && BrixGameStateProvider.IsPlayerReleased && GlobalDataSets.TryGetDataSet<DS_MapLogic>() is not { MapLoadingActive: true });

    void Pause(bool pauses)
    {
        if (pauses == _isPausing) return;
        _isPausing = pauses;
        if (pauses)
        {
            TimeScaleRequests.Pause(this);
            // A finger that is down at this moment belongs to the panel, not to the run.
            if (GlobalServices.TryGetService<IInGameInputProvider>(out var input)) input.ResetInput();
        }
        else
        {
            TimeScaleRequests.Resume(this);
            KeyFinger.PressAgain();
        }
    }
}

/// <summary>For popups that only activate and deactivate their object.</summary>
public class PausesRunWhileShown : PausesRun
{
    [Authored] SceneObject _shown;

    protected override bool IsOpen => _shown.ActiveSelf;
}
