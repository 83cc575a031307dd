/*
 * Mirrors the global game state by giving each of four flags in DS_BlastrixGameState its own
 * authored state. The flags pick the first state on entering; afterwards their change events
 * trigger the evaluation. The transitions start from any state, so the machine follows the data
 * even if a stage is skipped.
 */
namespace Blastrix;

/// <summary>Runs one state for each state of the game.</summary>
public class BaseGameStateMachine : MoldedStateMachineComponent
{
    [Authored] StateField _playerPreBaseState = new();
    [Authored] StateField _playerInBaseState = new();
    [Authored] StateField _playerPreReleasedState = new();
    [Authored] StateField _playerReleasedState = new();

    DS_BlastrixGameState _game = null!;

    protected override bool ForceManualUpdate => true;

    /// <summary>
    /// The order decides if several flags are true, with the base first. If none is set yet, the
    /// machine also starts at the base.
    /// </summary>
    protected override StateField InitialState =>
        _game.PlayerInBase ? _playerInBaseState
        : _game.PlayerInPreBase ? _playerPreBaseState
        : _game.PlayerInPreRelease ? _playerPreReleasedState
        : _game.PlayerReleased ? _playerReleasedState
        : _playerInBaseState;

    protected override void OnRequireAddTransitions()
    {
        AddAnyCallbackTransition(_playerPreReleasedState, () => _game.PlayerInPreRelease);
        AddAnyCallbackTransition(_playerReleasedState, () => _game.PlayerReleased);
        AddAnyCallbackTransition(_playerPreBaseState, () => _game.PlayerInPreBase);
        AddAnyCallbackTransition(_playerInBaseState, () => _game.PlayerInBase);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        _game = DS_BlastrixGameState.GlobalSingle;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _game.onPlayerInBaseChanged += EvaluateIfTrue;
        UntilExit(() => _game.onPlayerInBaseChanged -= EvaluateIfTrue);
        _game.onPlayerInPreBaseChanged += EvaluateIfTrue;
        UntilExit(() => _game.onPlayerInPreBaseChanged -= EvaluateIfTrue);
        _game.onPlayerInPreReleaseChanged += EvaluateIfTrue;
        UntilExit(() => _game.onPlayerInPreReleaseChanged -= EvaluateIfTrue);
        _game.onPlayerReleasedChanged += EvaluateIfTrue;
        UntilExit(() => _game.onPlayerReleasedChanged -= EvaluateIfTrue);
    }

    /// <summary>
    /// Only a flag that has become true can select a state. Going from the base to the pre-release
    /// is therefore evaluated when PlayerInPreRelease turns true, not when PlayerInBase turns
    /// false.
    /// </summary>
    void EvaluateIfTrue(bool value)
    {
        if (value) Evaluate();
    }
}
