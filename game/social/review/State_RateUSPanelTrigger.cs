namespace Blastrix;

/// <summary>
/// Asks on the way home whether the player likes the game: for the first time after ten minutes of play, and twice more after further runs.
/// The way home waits for the answer.
/// </summary>
public class State_RateUSPanelTrigger : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_RateUSGlobalPersistent> _brixPersistent = DSGetter<DS_RateUSGlobalPersistent>.SingleGlobal();
    [Authored] AsyncEventField _prebase = new();
    [Authored] GenericKey _rateUsPanelKey;

    PanelHold Hold => field ??= new(this);
    DS_RateUSGlobalPersistent Asked => _brixPersistent.Required;
    static IProgressionDataSet Progression => GlobalDataSets.GetDataSet<IProgressionDataSet>();

    protected override void OnEnter()
    {
        base.OnEnter();
        _prebase.TryRegisterEvent(Actor, OnPrebase, PreBaseDelegationPriorities.RateUS, "Rate us");
    }

    protected override void OnExit()
    {
        base.OnExit();
        Hold.Release();
        _prebase.TryUnregisterEvent(Actor);
    }

    void OnPrebase(IEventContext? context)
    {
        if (Asked is { RateClicked: true } or { RateUs1Shown: true, RateUs2Shown: true, RateUs3Shown: true })
            _prebase.TryUnregisterEvent(Actor); // this also lets the next listener continue
        else if (TryCountQuestion()) Ask();
        else _prebase.FinishOperation();
    }

    /// <summary>Returns whether a question is due. If so, marks it as asked.</summary>
    bool TryCountQuestion()
    {
        var played = GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().ApplicationPlayDuration;
        if (played < BrixStaticContent.ForcedInterstitialPlayTime) return false;
        if (!Asked.RateUs1Shown) return Asked.RateUs1Shown = true;
        var runs = Progression.CurrentLevelIndex - Asked.LastRateUsShownAttempt;
        if (!Asked.RateUs2Shown) return Asked.RateUs2Shown = runs > BrixStaticContent.RateUs2AttemptSkip;
        return Asked.RateUs3Shown = runs > BrixStaticContent.RateUs3AttemptSkip;
    }

    void Ask()
    {
        Asked.LastRateUsShownAttempt = Progression.CurrentLevelIndex;
        // Do not also show a clip on the same way home.
        DS_BlastrixAds.GlobalSingle.IsOneTimeInterstitialBlocked = true;
        Hold.Show(_rateUsPanelKey, onDone: _prebase.FinishOperation);
    }
}
