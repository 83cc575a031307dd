/*
 * Follows the global status of a level from prepared through greeting to running, back and forth
 * between running and stopped, and from any state to the end.
 */
namespace Blastrix;

/// <summary>Runs one state for each stage of a level.</summary>
[Toolkit]
public class BRIXGameModeStatusFSM : MoldedStateMachineComponent
{
    [Authored] StateField _prepared = new();
    [Authored] StateField _greet = new();
    [Authored] StateField _running = new();
    [Authored] StateField _stopped = new();
    [Authored] StateField _ended = new();

    protected override StateField InitialState => _prepared;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_prepared, _greet, () => GameModeStatusProvider.IsGameModeGreet);
        AddCallbackTransition(_greet, _running, () => GameModeStatusProvider.IsGameModeRunning);
        // A level that is stopped and ended at once matches only the transition to _ended, so the
        // outcome does not depend on which condition is checked first.
        AddCallbackTransition(_running, _stopped,
            () => GameModeStatusProvider.IsGameModeStopped && !GameModeStatusProvider.IsGameModeEnded);
        AddCallbackTransition(_stopped, _running,
            () => GameModeStatusProvider.IsGameModeRunning && !GameModeStatusProvider.IsGameModeStopped);
        AddAnyCallbackTransition(_ended, () => GameModeStatusProvider.IsGameModeEnded);
    }
}
