namespace Blastrix;

/// <summary>
/// Points at the ability panel and then at the sonar, while it has never been used, and when a place on the map requests it.
/// </summary>
public class State_AbilityPanelSonarTutorial() : LessonStepState(new("AbilityPanel_SonarUsage", TutorialRunStage.InGame))
{
    const string PanelText = "Press to open your ability panel and use your new sonar ability!";
    const string SonarText = "Select the sonar ability and use it to ping nearby resources and hidden secrets!";
    static readonly Wait _announcement = Wait.Seconds(1.5f), _secondPress = Wait.Seconds(2);
    static readonly Vector2 _focusSize = new(110, 200), _panelHandOffset = new(0, 100);

    [Authored] Actor _sonarActor;
    /// <summary>Places the caption above the hand, which comes from above at the bottom of the window.</summary>
    [Authored] float _textOffset;

    public static ItemKeyProvider SonarAbility => DS_PlayerAbilityLogic.GlobalSingle.SonarAbility!;
    public static bool EverUsedSonar => SonarUses > 0;

    protected override bool IsDue => !EverUsedSonar && SonarAbility.GetDataSet<DS_LockedItem>().IsUnlocked && Step.MayFocus;

    static SignalingList<IActor, Actor>? FireBlockers => BRIXPlayerHelper_Blastrix.PlayerBlastrixDataset?.ExplosionBlockers;

    static int SonarUses =>
        GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>().UsedAbilityDictionary?.GetValueOrDefault(SonarAbility.MinimizedKey) ?? 0;

    /// <summary>Whether the sonar's button is visible. It replaces the closed panel if the sonar is the only ability.</summary>
    bool IsSonarInReach => Actor.GetDataSet<DS_IToggleable>() is var panel
        && (panel.IsOpeningOrOpened || panel.IsClosed && _sonarActor.sceneObject.IsActive);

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
        // Wait until the panel about a new ability has closed. It pauses the run, and with it this wait.
        yield return _announcement;
        while (!Step.MayFocus) yield return Wait.Frame;
        Step.Begin(isFocused: true);
        // A player who has used the sonar before only needs a reminder of the panel.
        while (SonarUses == usesBefore && !(EverUsedSonar && IsSonarInReach))
        {
            if (IsSonarInReach) Step.Point(_sonarActor.transform, _focusSize, SonarText, _textOffset);
            else Step.Point(Actor.transform, _focusSize, PanelText, _textOffset, _panelHandOffset);
            yield return Wait.Frame;
        }
        Progress.SonarUsageShowCount++;
        Progress.SaveData(null);
        if (SonarUses == usesBefore) yield break;
        Step.Hide();
        // Who reads "select" and "use" as two steps presses the fire key now. That must not cost a bomb.
        FireBlockers?.Add(Actor);
        yield return _secondPress;
    }

    protected override void Restore() => FireBlockers?.Remove(Actor);

    void OnSonarUsageTutorialRequested()
    {
        if (!Step.HasBegun && Step.MayFocus) Teach();
    }
}
