namespace Blastrix;

/// <summary>Starts the menu flow. Its members open the base's panels in the order of <see cref="MenuFlowPriorities"/>.</summary>
public class State_MenuPanelFlowControl : MonoStateComponent
{
    [Authored] AsyncEventField _menuFlowStarted = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(StartFlow());
        UntilExit(StopAllRoutines);
    }

    // The base's states enter before the level has started, when no panel can be shown yet.
    IEnumerator StartFlow()
    {
        while (BrixGameStateProvider.GameState != BlastrixGameState.Base) yield return Wait.Frame;
        _menuFlowStarted.TryStartSequencedEvent(Actor);
    }
}
