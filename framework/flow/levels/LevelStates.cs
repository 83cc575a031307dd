/*
 * Follows a level through independent states: they open panels, turn the player's choice into
 * events, show the level number and report starts and results. They do not call each other, but
 * meet through game mode events and shared data sets. Repeating a level works through
 * IsDesireRestart, which is set here and read by Main_DefaultLevelIncrementState when the decision
 * event reaches it.
 */
namespace Norvane;

/// <summary>Opens the panel of the run when a level starts, and that for a win or a loss when it has ended.</summary>
[Toolkit]
public class MainCanvasUIOperations : MonoStateComponent
{
    [Authored] EventField<ToggleableRequestArgs> _requestOpen = new();
    [Authored] string _levelCompletePanelName = "LevelComplete";
    [Authored] string _levelFailPanelName = "LevelFail";
    [Authored] string _gameplayPanelName = "Gameplay";

    protected override void OnEnter()
    {
        base.OnEnter();
        GameModeEventProvider.onGameModeStarted += OnGameModeStarted;
        // The provider's event outlives this state, so without the removal a second entry would
        // open each panel twice.
        UntilExit(() => GameModeEventProvider.onGameModeStarted -= OnGameModeStarted);
        GameModeEventProvider.onGameModeEnded += OnGameModeEnded;
        UntilExit(() => GameModeEventProvider.onGameModeEnded -= OnGameModeEnded);
    }

    void OnGameModeStarted() => Open(_gameplayPanelName);
    /// <summary>
    /// The outcome is read when the end event arrives, so it must be stored by then. Whatever is
    /// not a win gets the fail panel.
    /// </summary>
    void OnGameModeEnded() => Open(GameModeStatusProvider.IsOutcomeWin ? _levelCompletePanelName : _levelFailPanelName);
    void Open(string panel) => _requestOpen.Raise(Actor, new(panel, null, OtherToggleableGroupHandling.WaitForOtherDisappear));
}

/// <summary>Lets the player choose after a level: the next one, or the same again.</summary>
[Toolkit]
public class LevelCompletedContinueNextFlowHandlerState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();
    [Authored] EventField _restartRequest = new();
    [Authored] EventField _continueNextRequest = new();
    [Authored] EventField _completeLevelDecision = new();
    [Authored] EventField _continueToFinalizeFlow = new();
    [Authored] EventField _closePanelRequest = new();
    /// <summary>If true, the next level starts automatically.</summary>
    [Authored] bool _autoStartNextTrigger = true;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_restartRequest, Restart);
        RegisterToEventField(_continueNextRequest, ContinueNext);
    }

    void ContinueNext(EventArgs args) => ContinueEndingProcess();

    void Restart(EventArgs args)
    {
        // Must be set before the decision is raised: Main_DefaultLevelIncrementState checks the
        // flag in its handler, clears it and leaves the level indexes alone, so the same level
        // comes again.
        _gameModeData.Required.IsDesireRestart = true;
        ContinueEndingProcess();
    }

    void ContinueEndingProcess()
    {
        // The order matters. The auto-start flag and the decision, which may advance the level,
        // come before finalization, so that the flow goes on with the final values. The panel is
        // closed last.
        _gameModeData.Required.AutoStartNextTrigger = _autoStartNextTrigger;
        _completeLevelDecision.Raise(Actor);
        _continueToFinalizeFlow.Raise(Actor);
        _closePanelRequest.Raise(Actor);
    }
}

/// <summary>Shows the number of the current level.</summary>
[Toolkit]
public class LevelTextDisplayer : MonoStateComponent
{
    [Authored] DSGetter<IProgressionDataSet> _progressionData = DSGetter<IProgressionDataSet>.SingleGlobal();
    /// <summary>Added to the level, which starts at 0.</summary>
    [Authored] int _addition;
    [Authored] string _prefixText = "";
    [Authored] string _suffixText = "";
    [Authored] TarvosText _text;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Fetching with the actor comes first, as Write and OnExit use Required. The event reports
        // only later changes, hence the direct call of Write.
        _progressionData.GetDataSet(Actor)!.onCurrentLevelIndexChanged += OnLevelIndexChanged;
        Write();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _progressionData.Required.onCurrentLevelIndexChanged -= OnLevelIndexChanged;
    }

    void OnLevelIndexChanged(IDataSetContext? context, int oldIndex, int newIndex) => Write();
    /// <summary>
    /// The brackets force a sum of numbers: index 4 with addition 1 gives 5, whereas plain
    /// concatenation would give 41.
    /// </summary>
    void Write() => _text.Text = _prefixText + (_progressionData.Required.CurrentLevelIndex + _addition) + _suffixText;
}

/// <summary>Base class for states that report the player's progress to the analytics.</summary>
public abstract class ProgressionAnalyticsEventHandlerState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IProgressionDataSet> _progression = DSGetter<IProgressionDataSet>.SingleGlobal();
    [Authored, Resolved] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();
    [Authored] GenericKey? _levelWinKey;
    [Authored] GenericKey? _levelLoseKey;
    /// <summary>If true, the two events below define the start and end of a level.</summary>
    [Authored] bool _customGameModeEvents;
    [Authored] EventField _gameModeStartedEvent = new();
    [Authored] EventField _gameModeStoppedEvent = new();
    /// <summary>
    /// Remembered from the start, so that the result is reported for the same level even if
    /// CurrentLevelIndex has moved on by the end.
    /// </summary>
    int _startedLevelIndex;

    protected abstract void OnSendLevelStart(int startedLevelIndex);
    protected abstract void OnSendLevelComplete(int finishedLevelIndex);
    protected abstract void OnSendLevelFail(int failedLevelIndex);

    protected override void OnEnter()
    {
        base.OnEnter();
        // Only one source is used, otherwise a level could be reported twice.
        if (_customGameModeEvents)
        {
            _gameModeStartedEvent.Register(Actor, OnGameModeStarted);
            _gameModeStoppedEvent.Register(Actor, OnGameModeEnd);
            return;
        }
        GameModeEventProvider.onGameModeStarted += OnGameModeStarted;
        UntilExit(() => GameModeEventProvider.onGameModeStarted -= OnGameModeStarted);
        GameModeEventProvider.onGameModeEnded += OnGameModeEnd;
        UntilExit(() => GameModeEventProvider.onGameModeEnded -= OnGameModeEnd);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Handlers on the provider's events are removed through UntilExit, so only the custom
        // events are left to do here.
        if (_customGameModeEvents)
        {
            _gameModeStartedEvent.Unregister(Actor, OnGameModeStarted);
            _gameModeStoppedEvent.Unregister(Actor, OnGameModeEnd);
            return;
        }
    }

    void OnGameModeStarted(EventArgs args) => OnGameModeStarted();
    void OnGameModeEnd(EventArgs args) => OnGameModeEnd();

    void OnGameModeStarted()
    {
        _startedLevelIndex = _progression.Required.CurrentLevelIndex;
        OnSendLevelStart(_startedLevelIndex);
    }

    void OnGameModeEnd()
    {
        var outcome = _gameModeData.Required.OutcomeKey;
        // An outcome that matches neither key sends nothing. A restart, for example, stores null,
        // so with both keys set its start has no matching result.
        if (outcome == _levelWinKey) OnSendLevelComplete(_startedLevelIndex);
        if (outcome == _levelLoseKey) OnSendLevelFail(_startedLevelIndex);
    }
}
