namespace Blastrix;

/// <summary>
/// Asks on the way home whether the player likes the game: first after ten minutes of play, and twice more after further runs. Nobody is
/// asked who has written a review.
/// </summary>
public class State_RateUSPanelTrigger : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_RateUSGlobalPersistent> _brixPersistent = DSGetter<DS_RateUSGlobalPersistent>.SingleGlobal();
    [Authored] AsyncEventField _prebase = new();
    [Authored] GenericKey _rateUsPanelKey;

    PanelHold Hold => field ??= new(this);
    DS_RateUSGlobalPersistent Asked => _brixPersistent.Required;
    static int PersistentAttempt => GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelIndex;

    protected override void OnEnter()
    {
        base.OnEnter();
        _prebase.TryRegisterEvent(Actor, OnPrebase, PreBaseDelegationPriorities.RateUS, "Rate us");
    }

    protected override void OnExit()
    {
        base.OnExit();
        _prebase.TryUnregisterEvent(Actor);
        Hold.Release();
    }

    void OnPrebase(IEventContext? context)
    {
        if (GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().ApplicationPlayDuration < BrixStaticContent.ForcedInterstitialPlayTime)
            _prebase.FinishOperation();
        // This also passes the turn on.
        else if (Asked.RateClicked || Asked is { RateUs1Shown: true, RateUs2Shown: true, RateUs3Shown: true }) _prebase.TryUnregisterEvent(Actor);
        else if (TryCountQuestion()) ShowPanel();
        else _prebase.FinishOperation();
    }

    /// <summary>Returns whether the next question is due, and notes it as asked.</summary>
    bool TryCountQuestion()
    {
        var runs = PersistentAttempt - Asked.LastRateUsShownAttempt;
        if (!Asked.RateUs1Shown) Asked.RateUs1Shown = true;
        else if (!Asked.RateUs2Shown)
        {
            if (runs <= BrixStaticContent.RateUs2AttemptSkip) return false;
            Asked.RateUs2Shown = true;
        }
        else
        {
            if (runs <= BrixStaticContent.RateUs3AttemptSkip) return false;
            Asked.RateUs3Shown = true;
        }
        Asked.LastRateUsShownAttempt = PersistentAttempt;
        return true;
    }

    /// <summary>Passes the turn on once the player has answered, or at once if the panel does not load.</summary>
    public void ShowPanel() => Hold.Show(_rateUsPanelKey, onDone: () =>
    {
        DS_BlastrixAds.GlobalSingle.IsOneTimeInterstitialBlocked = true;
        _prebase.FinishOperation();
    });
}
