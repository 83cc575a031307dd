namespace Blastrix;

/// <summary>Runs one state for each state of the game.</summary>
public class BaseGameStateMachine : MoldedStateMachineComponent
{
    [Authored] StateField _playerPreBaseState = new();
    [Authored] StateField _playerInBaseState = new();
    [Authored] StateField _playerPreReleasedState = new();
    [Authored] StateField _playerReleasedState = new();

    DS_BlastrixGameState game;

    protected override bool ForceManualUpdate => true;

    protected override StateField InitialState =>
        game.PlayerInBase ? _playerInBaseState
        : game.PlayerInPreBase ? _playerPreBaseState
        : game.PlayerInPreRelease ? _playerPreReleasedState
        : game.PlayerReleased ? _playerReleasedState
        : _playerInBaseState;

    protected override void OnRequireAddTransitions()
    {
        AddAnyCallbackTransition(_playerPreReleasedState, () => game.PlayerInPreRelease);
        AddAnyCallbackTransition(_playerReleasedState, () => game.PlayerReleased);
        AddAnyCallbackTransition(_playerPreBaseState, () => game.PlayerInPreBase);
        AddAnyCallbackTransition(_playerInBaseState, () => game.PlayerInBase);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        game = DS_BlastrixGameState.GlobalSingle;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        game.onPlayerInBaseChanged += EvaluateIfTrue;
        UntilExit(() => game.onPlayerInBaseChanged -= EvaluateIfTrue);
        game.onPlayerInPreBaseChanged += EvaluateIfTrue;
        UntilExit(() => game.onPlayerInPreBaseChanged -= EvaluateIfTrue);
        game.onPlayerInPreReleaseChanged += EvaluateIfTrue;
        UntilExit(() => game.onPlayerInPreReleaseChanged -= EvaluateIfTrue);
        game.onPlayerReleasedChanged += EvaluateIfTrue;
        UntilExit(() => game.onPlayerReleasedChanged -= EvaluateIfTrue);
    }

    void EvaluateIfTrue(bool value)
    {
        if (value) Evaluate();
    }
}
