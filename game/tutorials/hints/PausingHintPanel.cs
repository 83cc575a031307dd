namespace Blastrix;

/// <summary>Pauses the game and highlights several things in sequence. A click or Enter continues.</summary>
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

    // Also called when another panel of the group replaces this one.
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
            // If a reward opens on top of it, the clock must run, or neither panel could be closed.
            var isBehind = Pointers.ButtonOf(_invisibleButton.Key) is { } next && next != _invisibleButton;
            TimeScaleRequests.Set(this, isBehind ? 1 : 0);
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
