namespace Blastrix;

/// <summary>Base class for states that ask on the way home whether the player likes the game. The way home waits for the answer.</summary>
public abstract class RateQuestionState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_RateUSGlobalPersistent> _brixPersistent = DSGetter<DS_RateUSGlobalPersistent>.SingleGlobal();
    [Authored] AsyncEventField _prebase = new();
    [Authored] GenericKey _rateUsPanelKey;

    PanelHold Hold => field ??= new(this);
    protected DS_RateUSGlobalPersistent Asked => _brixPersistent.Required;
    protected static ICoreApplicationPersistentDataSet Application => GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>();
    protected static IProgressionDataSet Progression => GlobalDataSets.GetDataSet<IProgressionDataSet>();

    /// <summary>If true, the state never asks again, and no longer joins the way home.</summary>
    protected abstract bool IsOver { get; }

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
        if (Asked.RateClicked || IsOver)
        {
            _prebase.TryUnregisterEvent(Actor); // this also lets the next listener continue
            return;
        }
        if (TryCountQuestion()) Ask();
        else _prebase.FinishOperation();
    }

    void Ask()
    {
        Asked.LastRateUsShownAttempt = Progression.CurrentLevelIndex;
        // Do not also show a clip on the same way home.
        DS_BlastrixAds.GlobalSingle.IsOneTimeInterstitialBlocked = true;
        Hold.Show(_rateUsPanelKey, onDone: () =>
        {
            Application.IsAskedForReview = true;
            _prebase.FinishOperation();
        });
    }

    /// <summary>Returns whether a question is due. If so, marks it as asked.</summary>
    protected abstract bool TryCountQuestion();
}

/// <summary>
/// Asks for the first time after ten minutes of play, unless <see cref="TryAskForReviewState"/> has already asked, and twice more after
/// further runs.
/// </summary>
public class State_RateUSPanelTrigger : RateQuestionState
{
    protected override bool IsOver => Asked is { RateUs1Shown: true, RateUs2Shown: true, RateUs3Shown: true };

    protected override bool TryCountQuestion()
    {
        if (Application.ApplicationPlayDuration < BrixStaticContent.ForcedInterstitialPlayTime) return false;
        if (!Asked.RateUs1Shown) return Asked.RateUs1Shown = true;
        var runs = Progression.CurrentLevelIndex - Asked.LastRateUsShownAttempt;
        if (!Asked.RateUs2Shown) return Asked.RateUs2Shown = runs > BrixStaticContent.RateUs2AttemptSkip;
        return Asked.RateUs3Shown = runs > BrixStaticContent.RateUs3AttemptSkip;
    }
}
