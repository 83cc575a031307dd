namespace Blastrix;

/// <summary>
/// On a panel: a run stands still while it is open. The panel is asked on every frame, so the run goes on however it was closed.
/// </summary>
public class PausesRun : GoesOnInPause
{
    [Authored] bool _pauses = true;
    DS_IToggleable? _panel;
    bool _isPausing;

    protected override void WhenDisabled() => Pause(false);

    protected override void WhenTicked()
    {
        if (_panel is null && GetComponent<IActor>() is { } actor) actor.TryGetDataSet(out _panel);
        Pause(_pauses && _panel is { IsOpeningOrOpened: true } && BrixGameStateProvider.IsPlayerReleased);
    }

    void Pause(bool pauses)
    {
        if (pauses == _isPausing) return;
        _isPausing = pauses;
        if (pauses)
        {
            TimeScaleRequests.Pause(this);
            // What the hand holds now is not meant for the run any more.
            if (GlobalServices.TryGetService<IInGameInputProvider>(out var input)) input.ResetInput();
        }
        else
        {
            TimeScaleRequests.Resume(this);
            KeyFinger.PressAgain();
        }
    }
}
