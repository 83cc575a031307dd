namespace Blastrix;

/// <summary>Starts the menu flow, whose members bring up the base's panels one after another by <see cref="MenuFlowPriorities"/>.</summary>
public class State_MenuPanelFlowControl : MonoStateComponent
{
    [Authored] AsyncEventField _menuFlowStarted = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(StartFlow());
        UntilExit(StopAllRoutines);
    }

    // The base's states are entered before the level has started, when no panel can be shown yet.
    IEnumerator StartFlow()
    {
        while (BrixGameStateProvider.GameState != BlastrixGameState.Base) yield return Wait.Frame;
        _menuFlowStarted.TryStartSequencedEvent(Actor);
    }
}
