namespace Blastrix;

/// <summary>Runs one state while the level goes on and another while it is paused.</summary>
public class BRIXGameModeRunningBranch : MoldedStateMachineComponent
{
    [Authored] StateField _running = new();
    [Authored] StateField _notRunning = new();
    [Authored, Resolved] DSGetter<GameModeDataSet> _gameMode = DSGetter<GameModeDataSet>.SingleGlobal();

    GameModeDataSet level;

    protected override bool ForceManualUpdate => true;
    protected override StateField InitialState => GameModeStatusProvider.IsGameModeRunning ? _running : _notRunning;

    protected override void OnRequireAddTransitions()
    {
        AddCallbackTransition(_running, _notRunning, () => level.IsPaused);
        AddCallbackTransition(_notRunning, _running, () => !level.IsPaused);
    }

    protected override void OnGetData()
    {
        base.OnGetData();
        level = _gameMode.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        level.onIsPausedChanged += OnIsPausedChanged;
        UntilExit(() => level.onIsPausedChanged -= OnIsPausedChanged);
    }

    void OnIsPausedChanged(IDataSetContext? context, bool old, bool isPaused) => Evaluate();
}
