namespace Blastrix;

/// <summary>Asks the player once, after the third run, whether they would review the game.</summary>
public class TryAskForReviewState : MonoStateComponent
{
    const int Level = 3;

    [Authored] EventField _tryAskForReviewEvent = new();
    [Authored] SceneObject _askForReviewCanvas;
    [Authored] Button _yesButton, _noButton;

    static ICoreApplicationPersistentDataSet Application => GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_tryAskForReviewEvent, TryAskForReview);
        _yesButton.Clicked += End;
        _noButton.Clicked += End;
        UntilExit(() =>
        {
            _yesButton.Clicked -= End;
            _noButton.Clicked -= End;
            _askForReviewCanvas.OrNull()?.SetActive(false);
        });
    }

    void TryAskForReview(EventArgs args)
    {
        if (Application.IsAskedForReview || GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelIndex != Level) return;
        Log.Info("App review requested");
        _askForReviewCanvas.SetActive(true);
    }

    // There is no store to review it in.
    void End()
    {
        _askForReviewCanvas.SetActive(false);
        Application.IsAskedForReview = true;
    }
}
