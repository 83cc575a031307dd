namespace Blastrix;

/// <summary>Loads an additional panel when a run starts, and releases it on the way home.</summary>
[Toolkit]
public class State_GamePlayStateLoadablePanelLoad : MonoStateComponent
{
    [Authored] AsyncEventField _preRelease = new();
    [Authored] AsyncEventField _preBaseRequested = new();
    [Authored] GenericKey _loadedPanel;
    /// <summary>If true, the run starts only when the panel is loaded.</summary>
    [Authored] bool _awaitPlayerReleased;
    /// <summary>In seconds. It varies by a fifth, so that several panels don't load in the same frame.</summary>
    [Authored] float _loadDelay = 1;
    readonly PanelHold _panel;

    public State_GamePlayStateLoadablePanelLoad() => _panel = new(this);

    protected override void OnEnter()
    {
        base.OnEnter();
        _preRelease.TryRegisterEvent(Actor, PreRelease, PreReleasePriorities.LoadInGamePanels, _loadedPanel.ID + "_Load");
        _preBaseRequested.TryRegisterEvent(Actor, PlayerReleasedChanged, PreBaseDelegationPriorities.ClearGameMode,
            _loadedPanel.ID + "_Release");
    }

    protected override void OnExit()
    {
        base.OnExit();
        ReleasePanel();
        _preBaseRequested.TryUnregisterEvent(Actor);
        _preRelease.TryUnregisterEvent(Actor);
    }

    void PreRelease(IEventContext? context)
    {
        if (_loadDelay > 0) StartRoutine(DelayedLoad());
        else Load();
        if (!_awaitPlayerReleased) _preRelease.FinishOperation();
    }

    IEnumerator DelayedLoad()
    {
        yield return Wait.Seconds(_loadDelay * Chance.Range(0.8f, 1.2f));
        Load();
    }

    void Load() => _panel.Prepare(_loadedPanel, _ => FinishIfAwaited(), FinishIfAwaited);

    void FinishIfAwaited()
    {
        if (_awaitPlayerReleased) _preRelease.FinishOperation();
    }

    void PlayerReleasedChanged(IEventContext? context)
    {
        ReleasePanel();
        _preBaseRequested.FinishOperation();
    }

    void ReleasePanel()
    {
        StopAllRoutines();
        _panel.Release();
    }
}
