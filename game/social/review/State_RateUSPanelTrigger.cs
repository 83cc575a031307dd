namespace Blastrix;

/// <summary>
/// Asks whether the player likes the game when coming home: first after ten minutes of play, and twice more after further runs. Players who
/// have written a review are not asked again.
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
        // Unregistering also lets the next listener continue.
        else if (Asked.RateClicked || Asked is { RateUs1Shown: true, RateUs2Shown: true, RateUs3Shown: true }) _prebase.TryUnregisterEvent(Actor);
        else if (TryCountQuestion()) ShowPanel();
        else _prebase.FinishOperation();
    }

    /// <summary>Returns whether the next question is due. If so, marks it as asked.</summary>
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

    /// <summary>The next listener continues after the player's answer, or immediately if the panel cannot be loaded.</summary>
    public void ShowPanel() => Hold.Show(_rateUsPanelKey, onDone: () =>
    {
        DS_BlastrixAds.GlobalSingle.IsOneTimeInterstitialBlocked = true;
        _prebase.FinishOperation();
    });
}
