/*
 * Takes a level from its own state machine to its end and adds up the time played. Entering the
 * main state starts a routine that waits for the level to be clear and then raises the prepare
 * request; the finalized event later finishes the state. The mock variant also raises the start
 * request itself, and a separate state does the counting.
 */
namespace Norvane;

/// <summary>Runs the level's own state machine, requests the level's preparation, and finishes when the level is finalized.</summary>
public class Main_DefaultGameModeState : InitializedMonoStateComponent
{
    [Authored, Resolved] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();
    [Authored] EventField _requestPrepareGameMode = new();
    [Authored] EventField _gameModeFinalizedEvent = new();
    [Authored] StateField _parallelState = new();

    /// <summary>
    /// The inner state is set up here because OnEnter enters it straight away.
    /// </summary>
    protected override void OnInitialize(ISOPool? pool) => _parallelState.InitializeIfNeedsInitialize(pool);

    protected override void OnEnter()
    {
        base.OnEnter();
        var level = _gameModeData.Required;
        _parallelState.State.CheckoutEnter(Actor);
        StartRoutine(Begin(level));
        RegisterToEventField(_gameModeFinalizedEvent, OnGameModeFinalized);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _parallelState.State.CheckoutExit();
    }

    protected virtual IEnumerator Begin(GameModeDataSet level)
    {
        while (!level.IsClear) yield return null;
        HDebug.Log("Game Mode Clear");
        _requestPrepareGameMode.Raise(Actor);
    }

    void OnGameModeFinalized(EventArgs args) => StartRoutine(Finish());

    IEnumerator Finish()
    {
        // Waits one step, so the state does not finish inside the call that raised the finalized
        // event.
        yield return null;
        FinishIfNot();
    }
}

/// <summary>Starts the level without waiting for anything, for testing a scene on its own.</summary>
[Toolkit]
public class Main_MockGameModeState : Main_DefaultGameModeState
{
    [Authored] EventField _requestStartGameMode = new();

    protected override IEnumerator Begin(GameModeDataSet level)
    {
        // The base routine runs to its end first, so the level must still become clear, and the
        // prepare request goes out before the start request.
        yield return base.Begin(level);
        yield return null;
        _requestStartGameMode.Raise(Actor);
    }
}

/// <summary>Counts the time during which levels are running.</summary>
public class Main_SetGameModePlayDuration : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IProgressionDataSet> _progressionDataset = DSGetter<IProgressionDataSet>.SingleGlobal();
    [Authored, Resolved] DSGetter<GameModeDataSet> _gameModeDataset = DSGetter<GameModeDataSet>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, Count);
    }

    void Count()
    {
        // Time is added only while the level runs: of four updates of 0.25, one of them not
        // running, 0.75 is counted.
        if (_gameModeDataset.Required.IsRunning) _progressionDataset.Required.TotalGameplayRunDuration += Clock.Delta;
    }
}
