namespace Blastrix;

/// <summary>Shows a <see cref="PausingHintPanel"/> once, during a run without another tutorial.</summary>
public abstract class PausingHint : Actor
{
    readonly PanelHold _panel;
    bool _panelTriggeredThisSession;

    protected PausingHint() => _panel = new(this);

    protected DS_TutorialPersistent Progress { get; private set; } = null!;
    protected abstract string TutorialName { get; }
    protected abstract GenericKey PanelKey { get; }
    protected abstract bool IsCompleted { get; set; }

    protected bool CanShow => !IsCompleted && !_panelTriggeredThisSession && BrixGameStateProvider.IsPlayerReleased
        && Progress.InitialStage == InitialTutorialStage.Completed && !DS_Tutorial.GlobalSingle.AnyFocusedTutorial(TutorialRunStage.InGame);

    protected override void OnBegin()
    {
        base.OnBegin();
        Progress = GlobalDataSets.GetDataSet<DS_TutorialPersistent>();
        if (IsCompleted)
        {
            StopIfNot();
            return;
        }
        DS_Tutorial.GlobalSingle.AddTutorial(TutorialName, TutorialRunStage.InGame, focusOnScreen: false);
        Listen();
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        StopListening();
        _panel.Release();
        GlobalDataSets.TryGetDataSet<DS_Tutorial>()?.RemoveTutorial(TutorialName);
    }

    protected abstract void Listen();
    protected abstract void StopListening();

    protected void Preload()
    {
        if (!IsCompleted && _panel.Panel is null) _panel.Prepare(PanelKey);
    }

    /// <param name="subject">
    /// The part of the HUD that the hint explains. While a dialogue or the inventory hides it, the hint is postponed.
    /// </param>
    protected IEnumerator MainRoutine(float delay, Func<Transform?> subject, Action<IActor> fill)
    {
        yield return Wait.Seconds(delay);
        if (!CanShow || subject() is not { sceneObject.IsActive: true }) yield break;
        _panelTriggeredThisSession = IsCompleted = true;
        _panel.Show(PanelKey, fill);
    }
}
