/*
 * Follows the cycle of leaving home and coming back, in two independent ways. The first state
 * times each phase from the end of the other and reports it in a routine. The second turns the
 * same cycle into stage events, where a return counts as a win. They share no state and do not
 * call each other.
 */
namespace Blastrix;

/// <summary>Reports each run: when it starts, and when the player is back home. Sends one event per frame.</summary>
public class State_RebaseAndReleaseAnalytic : HandleAnalyticEventsBaseState
{
    [Authored] AsyncEventField _prebaseEvent = new();
    [Authored] EventField _releaseEvent = new();
    double _releaseTime, _rebaseTime;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Both start at the time of entry, so the first interval is measured from there and not
        // from 0.
        _releaseTime = _rebaseTime = Clock.NowExact;
        _prebaseEvent.TryRegisterEvent(Actor, OnRebase, PreBaseDelegationPriorities.Analytics, "Analytics");
        UntilExit(() => _prebaseEvent.TryUnregisterEvent(Actor));
        RegisterToEventField(_releaseEvent, OnRelease);
    }

    void OnRebase(IEventContext? context)
    {
        _rebaseTime = Clock.NowExact;
        // Finished before the report starts, because that takes several frames and should not keep
        // the async operation open.
        _prebaseEvent.FinishOperation();
        StartRoutine(ReportRebase());
    }

    void OnRelease(EventArgs args)
    {
        _releaseTime = Clock.NowExact;
        StartRoutine(ReportRelease());
    }

    IEnumerator ReportRebase()
    {
        // Measures the run, from release to return. With a release at 100 s and a return at 160 s,
        // 60 s are classified. It is taken before the first yield, so the frames spent on sending
        // do not add to it.
        var parsedTime = ClassifyPlayTime(Clock.NowExact - _releaseTime);
        yield return null;
        var depth = ClassifyCount((int)MathF.Round(DS_PlayerLogic.GlobalSingle.MaxDepthInLastRun));
        Send("Rebase", GetAttemptCountText(), "AchievedMaxDepth", depth.ToString("D3"));
        yield return null;
        Send("Rebase", GetAttemptCountText(), "PlayTime", GetPlayTimeTextRaw());
        yield return null;
        Send("Rebase", GetAttemptCountText(), "ParsedTime", parsedTime.ToString());
        yield return null;
        Send("Rebase", GetAttemptCountText(), "Map", GetMapText());
        yield return null;
        // Sent last, after the details of the run.
        GAEventSender.SendLevelCompleteEvent(_persistentAttemptCount);
    }

    IEnumerator ReportRelease()
    {
        // Measures the time at home, from the last return to this release: a return at 160 s and a
        // release at 175 s give 15 s.
        var parsedTime = ClassifyPlayTime(Clock.NowExact - _rebaseTime);
        yield return null;
        Send("Release", GetAttemptCountText(), "Map", GetMapText());
        yield return null;
        Send("Release", GetAttemptCountText(), "ParsedTime", parsedTime.ToString("D5"));
        yield return null;
        GAEventSender.SendLevelStartEvent(_persistentAttemptCount);
    }
}

/// <summary>Presents a run as a level that was won, for senders that report levels.</summary>
public class State_ConvertReleaseAndRebaseToProgressionEvent : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_BlastrixGameState> _baseGameDataset = DSGetter<DS_BlastrixGameState>.SingleGlobal();
    [Authored, Resolved] DSGetter<GameModeDataSet> _gameModeData = DSGetter<GameModeDataSet>.SingleGlobal();
    [Authored] GenericKey _winOutCome;
    [Authored] EventField _playingStageEnded = new();
    [Authored] EventField _playingStageStarted = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var game = _baseGameDataset.Required;
        game.onPlayerInPreBaseChanged += OnPreBased;
        UntilExit(() => game.onPlayerInPreBaseChanged -= OnPreBased);
        game.onPlayerReleasedChanged += OnPlayerReleased;
        UntilExit(() => game.onPlayerReleasedChanged -= OnPlayerReleased);
    }

    void OnPreBased(bool isPreBase)
    {
        // The event also fires when the flag goes back to false, which must not end a stage.
        if (!isPreBase) return;
        // Set before the event is raised, so that its listeners already find the win as the
        // outcome.
        _gameModeData.Required.OutcomeKey = _winOutCome;
        _playingStageEnded.Raise(Actor);
    }

    void OnPlayerReleased(bool isReleased)
    {
        if (isReleased) _playingStageStarted.Raise(Actor);
    }
}
