namespace Blastrix;

/// <summary>Points at the minimap button when the minimap is unlocked, and once per run while the sonar can be marked.</summary>
public class MiniMapButtonTutorials : Component
{
    const string UnlockLesson = "SonarUnlocked_InGamePanel";
    const string UnlockText = "Map unlocked! Use it to find your way around the map and locate important points of interest.";
    const string SonarText =
        "A mysterious device has been detected on the map! Open and put a marker on the map to investigate the signal.";
    static readonly Wait _sonarDelay = Wait.Seconds(5);
    /// <summary>After this time an ignored hint disappears, because it delays all other tutorials.</summary>
    const float Patience = 12;
    /// <summary>At this distance from ground that is too hard, the explanation of Power replaces the hint.</summary>
    const float HardGroundDistance = 4;

    [Authored] EventField<FocusPanelRequestArgs> _focusPanelRequest = new();
    [Authored] EventField _endFocus = new();
    [Authored] Vector2 _focusSize = new(110, 110);
    DS_LockedItem _lockedItem = null!;
    DS_Tutorial _tutorial = null!;
    bool _isFocusRequested;
    int _remindedInRun = -1;

    static int CurrentRun => GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelCount;
    bool MayFocus => !IsPowerExplainedNext && !_tutorial.AnyFocusedTutorial(TutorialRunStage.InGame);

    static bool IsPowerExplainedNext => !GlobalDataSets.GetDataSet<DS_TutorialPersistent>().PowerUpgradeUnlocked
        && DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth is > 0 and var limit
        && limit - BRIXPlayerHelper_Blastrix.Depth < HardGroundDistance;

    protected override void WhenCreated() =>
        (_lockedItem, _tutorial) = (DS_MiniMapGlobal.GlobalSingle.MiniMapLock, DS_Tutorial.GlobalSingle);

    protected override void WhenEnabled()
    {
        if (!_lockedItem.IsUnlocked)
        {
            _lockedItem.Lock!.OnCompletedFirstTime += OnUnlock;
            return;
        }
        if (!MiniMapStory.HasMissions || MiniMapStory.IsLessonCompleted || MiniMapStory.IsRobotMissing) return;
        if (!MiniMapStory.IsSonarMissing) MiniMapStory.CompleteLesson();
        else if (_remindedInRun != CurrentRun) StartRoutine(DelayedFocus());
    }

    protected override void WhenDisabled()
    {
        _lockedItem.Lock?.OnCompletedFirstTime -= OnUnlock;
        EndFocus();
    }

    void OnUnlock(string itemKey)
    {
        _lockedItem.Lock!.OnCompletedFirstTime -= OnUnlock;
        if (MayFocus) StartRoutine(Focus(UnlockLesson, UnlockText));
    }

    IEnumerator DelayedFocus()
    {
        yield return _sonarDelay;
        if (!MayFocus) yield break;
        _remindedInRun = CurrentRun;
        yield return Focus(MiniMapStory.ButtonLesson, SonarText);
    }

    IEnumerator Focus(string lesson, string text)
    {
        _tutorial.AddTutorial(lesson, TutorialRunStage.InGame, focusOnScreen: true);
        _focusPanelRequest.Raise(null, new(transform, _focusSize, OnFocusEnded, text: text));
        _isFocusRequested = true;
        for (var left = Patience; left > 0 && !IsPowerExplainedNext; left -= Clock.Delta) yield return Wait.Frame;
        EndFocus();
    }

    void EndFocus()
    {
        if (_isFocusRequested) _endFocus.Raise(null);
        OnFocusEnded();
    }

    // Also called when another tutorial takes over the hand.
    void OnFocusEnded()
    {
        _isFocusRequested = false;
        _tutorial.RemoveTutorial(UnlockLesson);
        _tutorial.RemoveTutorial(MiniMapStory.ButtonLesson);
    }
}
