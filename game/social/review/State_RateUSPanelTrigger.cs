namespace Blastrix;

/// <summary>
/// Base class for states that decide on the way home whether to ask if the player likes the game. <see cref="State_RateQuestionAtBase"/> asks.
/// </summary>
public abstract class RateQuestionState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_RateUSGlobalPersistent> _brixPersistent = DSGetter<DS_RateUSGlobalPersistent>.SingleGlobal();
    [Authored] AsyncEventField _prebase = new();

    protected DS_RateUSGlobalPersistent Asked => _brixPersistent.Required;
    protected static ICoreApplicationPersistentDataSet Application => GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>();
    protected static IProgressionDataSet Progression => GlobalDataSets.GetDataSet<IProgressionDataSet>();

    /// <summary>A restart during the first tutorials counts as a run, so the number of runs does not show this.</summary>
    static bool HasLearnt => GlobalDataSets.GetDataSet<DS_TutorialPersistent>().InitialStage == InitialTutorialStage.Completed;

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
        _prebase.TryUnregisterEvent(Actor);
    }

    void OnPrebase(IEventContext? context)
    {
        if (Asked.RateClicked || IsOver)
        {
            _prebase.TryUnregisterEvent(Actor); // this also lets the next listener continue
            return;
        }
        if (HasLearnt && TryCountQuestion()) (Asked.LastRateUsShownAttempt, Asked.IsQuestionDue) = (Progression.CurrentLevelIndex, true);
        // A question and a clip would be too much for one way home.
        if (Asked.IsQuestionDue) DS_BlastrixAds.GlobalSingle.IsOneTimeInterstitialBlocked = true;
        _prebase.FinishOperation();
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
