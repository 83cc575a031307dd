namespace Blastrix;

/// <summary>Announces a new base. The panel is loaded while the platform is being built, and skipped if it is not ready in time.</summary>
public class State_EstablishPanelControl : MonoStateComponent
{
    const float SecondsShown = 1.5f, SecondsToClose = 0.5f;

    [Authored] EventField<PlatformEstablishRequestArgs> _establishRequested = new();
    [Authored] GenericKey _establishPanelKey;
    PanelHold _hold = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _hold = new(this);
        RegisterToEventField(_establishRequested, OnEstablishRequested);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _hold.Release();
    }

    void OnEstablishRequested(EventArgs args, PlatformEstablishRequestArgs request)
    {
        Log.Info("Establish Panel Control received establish request", this);
        request.OnEstablishEnded += OnEstablishEnded;
        _hold.Prepare(_establishPanelKey);
    }

    void OnEstablishEnded(PlatformEstablishRequestArgs request)
    {
        if (!IsRunning) return;
        StopAllRoutines();
        if (_hold.Panel is { } panel) StartRoutine(Show(panel.GetDataSet<DS_IToggleable>()));
        else _hold.Release();
    }

    IEnumerator Show(DS_IToggleable panel)
    {
        ToggleableRequestProvider.OpenToggleable(_establishPanelKey);
        yield return Wait.Seconds(SecondsShown);
        // If a dialogue has replaced the panel, the dialogue restores the HUD.
        if (panel.IsOpeningOrOpened) ToggleableRequestProvider.OpenPreviousOfGivenToggleable(_establishPanelKey);
        yield return Wait.Seconds(SecondsToClose);
        _hold.Release();
    }
}
