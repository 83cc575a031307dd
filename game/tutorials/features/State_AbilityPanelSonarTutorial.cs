namespace Blastrix;

/// <summary>
/// Points at the ability panel and then at the sonar, while it has never been used, and when a place on the map requests it.
/// </summary>
public class State_AbilityPanelSonarTutorial() : LessonStepState(new("AbilityPanel_SonarUsage", TutorialRunStage.InGame))
{
    const string PanelText = "Press to open your ability panel and use your new sonar ability!";
    const string SonarText = "Select the sonar ability and use it to ping nearby resources and hidden secrets!";
    static readonly Vector2 _focusSize = new(110, 200), _panelHandOffset = new(0, 100);

    [Authored] Actor _sonarActor;
    /// <summary>Places the caption above the hand, which comes from above at the bottom of the window.</summary>
    [Authored] float _textOffset;

    public static ItemKeyProvider SonarAbility => DS_PlayerAbilityLogic.GlobalSingle.SonarAbility!;
    public static bool EverUsedSonar => SonarUses > 0;

    protected override bool IsDue => !EverUsedSonar && SonarAbility.GetDataSet<DS_LockedItem>().IsUnlocked && Step.MayFocus;

    static int SonarUses =>
        GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>().UsedAbilityDictionary?.GetValueOrDefault(SonarAbility.MinimizedKey) ?? 0;

    /// <summary>Whether the sonar's button is visible. It replaces the closed panel if the sonar is the only ability.</summary>
    bool IsSonarInReach => Panel.IsOpeningOrOpened || Panel.IsClosed && _sonarActor.sceneObject.IsActive;

    DS_IToggleable Panel => Actor.GetDataSet<DS_IToggleable>();

    protected override void OnEnter()
    {
        base.OnEnter();
        var tutorial = Tutorial;
        tutorial.SonarUsageTutorialRequested += OnSonarUsageTutorialRequested;
        UntilExit(() => tutorial.SonarUsageTutorialRequested -= OnSonarUsageTutorialRequested);
    }

    protected override IEnumerator MainRoutine()
    {
        var usesBefore = SonarUses;
        Step.Begin(isFocused: true);
        // A player who has used the sonar before only needs a reminder of the panel.
        while (SonarUses == usesBefore && !(EverUsedSonar && Panel.IsOpeningOrOpened))
        {
            if (IsSonarInReach) Step.Point(_sonarActor.transform, _focusSize, SonarText, _textOffset);
            else Step.Point(Actor.transform, _focusSize, PanelText, _textOffset, _panelHandOffset);
            yield return Wait.Frame;
        }
        Progress.SonarUsageShowCount++;
        Progress.SaveData(null);
    }

    void OnSonarUsageTutorialRequested()
    {
        if (!Step.HasBegun && Step.MayFocus) Teach();
    }
}
