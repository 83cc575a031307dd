namespace Blastrix;

/// <summary>Stops the game and frames one thing after another, each until a click or Enter.</summary>
public abstract class PausingHintPanel : QAToggleableActor
{
    [Authored] Button _invisibleButton;
    [Authored] protected RectTransform _focusRect;
    Routine? _tutorialRoutine;
    bool _isButtonClicked;

    protected abstract string TutorialName { get; }

    protected override void OnOpened()
    {
        base.OnOpened();
        _invisibleButton.Clicked += OnButton;
        DS_Tutorial.GlobalSingle.AddTutorial(TutorialName, TutorialRunStage.InGame, focusOnScreen: true);
        TimeScaleRequests.Set(this, 0);
        _tutorialRoutine = StartRoutine(Run());
    }

    // Also when another panel of the group closes this one.
    protected override void OnClosing()
    {
        base.OnClosing();
        Resume();
    }

    protected override void OnStop()
    {
        base.OnStop();
        Resume();
    }

    protected abstract IEnumerator Tutorial();

    protected virtual void Resume()
    {
        StopRoutine(_tutorialRoutine);
        _invisibleButton.Clicked -= OnButton;
        TimeScaleRequests.Release(this);
        GlobalDataSets.TryGetDataSet<DS_Tutorial>()?.RemoveTutorial(TutorialName);
    }

    protected IEnumerator WaitForButtonClick(Action? eachFrame = null)
    {
        for (_isButtonClicked = false; !_isButtonClicked;)
        {
            // A reward that opens on top needs the clock to reach its button. Without it, neither panel could ever be closed.
            var isCovered = OnScreen.ObstacleToPressing(_invisibleButton.transform) is not null;
            TimeScaleRequests.Set(this, isCovered ? 1 : 0);
            eachFrame?.Invoke();
            yield return Wait.Frame;
        }
    }

    protected static Vector3 CenterOf(RectTransform rect) => rect.TransformPoint(rect.Rect.Center.XYZ());

    IEnumerator Run()
    {
        yield return Tutorial();
        ToggleableRequestProvider.CloseToggleable(ActorID);
    }

    void OnButton() => _isButtonClicked = true;
}
