namespace Blastrix;

/// <summary>Starts the in-game flow. Its members open the run's panels in the order of <see cref="InGameFlowPriorities"/>.</summary>
public class State_InGamePanelFlowControl : MonoStateComponent
{
    [Authored] AsyncEventField _inGameFlowStarted = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _inGameFlowStarted.TryStartSequencedEvent(Actor);
    }
}

/// <summary>Opens its actor's panel as the last step of the in-game flow.</summary>
public class State_InGamePanelTrigger : MonoStateComponent
{
    /// <summary>The in-game flow.</summary>
    [Authored] AsyncEventField _menuFlowStarted = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _menuFlowStarted.TryRegisterEvent(Actor, OnFlowStarted, InGameFlowPriorities.OpenInGamePanel, null);
        UntilExit(() => _menuFlowStarted.TryUnregisterEvent(Actor));
    }

    void OnFlowStarted(IEventContext? context)
    {
        ToggleableRequestProvider.OpenToggleable(Actor.ActorID);
        _menuFlowStarted.FinishOperation();
    }
}
