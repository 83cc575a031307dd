namespace Blastrix;

/// <summary>
/// Makes the minimap scroll to the robot and, after its rescue, to the sonar, where the player learns to set a marker.
/// </summary>
[ListedBefore(typeof(State_MiniMapPanelFocusControl))]
public class State_MiniMapPanelInitialPhaseFocus : MonoStateComponent
{
    public const string SonarUnlockContentName = "SonarUnlock";
    const string MarkerHint = "Click on \"?\" to place a marker and track it.";
    /// <summary>The view stops this far above the sonar, to leave room for the hint.</summary>
    const float SonarViewLift = 5;
    /// <summary>The distance between the hint and the hand.</summary>
    const float HintOffset = 120;

    [Authored, Resolved] DSGetter<DS_MiniMapPanel> _miniMapPanel = new();
    [Authored] EventField<FocusPanelRequestArgs> _focusPanelRequest = new();
    [Authored] EventField _endFocus = new();
    [Authored] Vector2 _focusSize = new(110, 110);
    bool _isFocusRequested;

    static DS_MiniMapGlobal Registry => DS_MiniMapGlobal.GlobalSingle;
    static DS_MiniMapGlobalPersistent Markers => DS_MiniMapGlobalPersistent.GlobalSingle;
    static DS_Tutorial Tutorial => DS_Tutorial.GlobalSingle;
    static ItemKeyProvider? StoryMap => DS_StoryFlowGlobal.GlobalSingle.Map_RobotRescued;
    static bool CanShowFocus => !Tutorial.AnyFocusedTutorial(TutorialRunStage.InGame, MiniMapStory.ButtonLesson);

    static Vector2Int SonarFocusPosition =>
        new((int)MathF.Floor(DS_StoryFlowGlobal.SonarFoundPosition.X),
            (int)MathF.Floor(DS_StoryFlowGlobal.SonarFoundPosition.Y + SonarViewLift));

    protected override void OnEnter()
    {
        base.OnEnter();
        if (DS_MapLoad.GlobalSingle.ActiveMap != StoryMap) return;
        var (registry, markers, tutorial) = (Registry, Markers, Tutorial);
        UntilExit(() =>
        {
            tutorial.RemoveTutorial(MiniMapStory.PanelLesson);
            registry.OnMinimapFocusRequestedPointRemoved -= OnMinimapFocusRequestedPointRemoved;
            markers.OnNavigationContentSelected -= OnMiniMapContentSelected;
        });

        // The request of an interrupted scroll is still there, and its goal may have been reached since.
        Request(DS_StoryFlowGlobal.RobotRescuedPosition, MiniMapStory.IsRobotMissing);
        var wantsSonar = !MiniMapStory.IsRobotMissing && MiniMapStory.IsSonarMissing;
        Request(SonarFocusPosition, wantsSonar);
        if (wantsSonar && CanShowFocus && !MiniMapStory.IsLessonCompleted)
            registry.OnMinimapFocusRequestedPointRemoved += OnMinimapFocusRequestedPointRemoved;
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_isFocusRequested) _endFocus.Raise(Actor);
        _isFocusRequested = false;
        _miniMapPanel.Required.SuggestedContent = null;
    }

    static void Request(Vector2 point, bool isWanted)
    {
        if (isWanted) Registry.AddFocusRequestedPoint(StoryMap, point);
        else Registry.RemoveFocusRequestedPoint(StoryMap, point);
    }

    void OnMinimapFocusRequestedPointRemoved(ItemKeyProvider map, Vector2Int point)
    {
        Registry.OnMinimapFocusRequestedPointRemoved -= OnMinimapFocusRequestedPointRemoved;
        if (map != StoryMap || point != SonarFocusPosition || !CanShowFocus) return;
        if (GetSonarUnlockedMiniMapContent() is not { } sonar
            || !_miniMapPanel.Required.MiniMapContentList.TryGetValue(sonar, out var icon)) return;

        Markers.ClearSelectedNavigationContents(); // the player starts without any marker
        _isFocusRequested = true;
        Tutorial.AddTutorial(MiniMapStory.PanelLesson, TutorialRunStage.InGame, focusOnScreen: true);
        var panel = _miniMapPanel.Required;
        panel.SuggestedContent = sonar;
        _focusPanelRequest.Raise(Actor,
            new(icon.transform, _focusSize, text: MarkerHint, textOffset: HintOffset) { EquivalentButton = panel.MarkButton });
        Markers.OnNavigationContentSelected += OnMiniMapContentSelected;
    }

    static MiniMapContent? GetSonarUnlockedMiniMapContent() => Registry.FindContentById(SonarUnlockContentName);

    void OnMiniMapContentSelected(string map, string contentName)
    {
        if (contentName != SonarUnlockContentName) return;
        Markers.OnNavigationContentSelected -= OnMiniMapContentSelected;
        _miniMapPanel.Required.SuggestedContent = null;
        _focusPanelRequest.Raise(Actor, new(_miniMapPanel.Required.CloseButton.transform, _focusSize));
        MiniMapStory.CompleteLesson();
    }
}
