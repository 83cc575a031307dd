namespace Blastrix;

/// <summary>
/// Asks the first question early if the player comes home from a long third run before <see cref="State_RateUSPanelTrigger"/> has asked it.
/// </summary>
public class TryAskForReviewState : RateQuestionState
{
    const int Level = 3;
    /// <summary>Three short runs are not enough for an opinion.</summary>
    const double MinPlayedSeconds = 300;

    // The index has already advanced to the next run, so it equals the number of the one that has ended.
    static int EndedRun => Progression.CurrentLevelIndex;

    protected override bool IsOver => Application.IsAskedForReview || Asked.RateUs1Shown || EndedRun > Level;

    protected override bool TryCountQuestion() =>
        Asked.RateUs1Shown = EndedRun == Level && Application.ApplicationPlayDuration >= MinPlayedSeconds;
}
