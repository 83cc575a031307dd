/*
 * Switches between two authored states by the level's IsPaused flag, and evaluates the transitions
 * from that flag's change event, which stays subscribed from entering until exit.
 */
namespace Blastrix;

/// <summary>Runs one state while the level is running and another one while it is paused.</summary>
[Toolkit]
public class BRIXGameModeRunningBranch : MoldedStateMachineComponent
{
    [Authored] StateField _running = new();
    [Authored] StateField _notRunning = new();
    [Authored, Resolved] DSGetter<GameModeDataSet> _gameMode = DSGetter<GameModeDataSet>.SingleGlobal();

    GameModeDataSet _level = null!;

    protected override bool ForceManualUpdate => true;
    /// <summary>
    /// The start comes from the global status provider, while the transitions read IsPaused, so the
    /// two sources have to agree when this state is entered.
    /// </summary>
    protected override StateField InitialState => GameModeStatusProvider.IsGameModeRunning ? _running : _notRunning;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_running, _notRunning, () => _level.IsPaused);
        AddCallbackTransition(_notRunning, _running, () => !_level.IsPaused);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        // Cached once, because both the transition conditions and the subscription in OnEnter read
        // it.
        _level = _gameMode.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _level.onIsPausedChanged += OnIsPausedChanged;
        UntilExit(() => _level.onIsPausedChanged -= OnIsPausedChanged);
    }

    void OnIsPausedChanged(IDataSetContext? context, bool old, bool isPaused) => Evaluate();
}
