namespace Blastrix;

/// <summary>Asks the first question early if the player comes home from the second run before <see cref="State_RateUSPanelTrigger"/> has asked it.</summary>
public class TryAskForReviewState : RateQuestionState
{
    /// <summary>The number of the next run.</summary>
    const int Level = 3;

    protected override bool IsOver => Application.IsAskedForReview || Asked.RateUs1Shown || Progression.CurrentLevelCount > Level;

    protected override bool TryCountQuestion() => Asked.RateUs1Shown = Progression.CurrentLevelCount == Level;
}
