/*
 * Guides the player to the map that the next story mission asks for. The menu state points at the
 * map tab when at least two regular maps are unlocked. The map panel state picks the map, requests
 * its card, scrolls the list to it and points at its teleport button. The two share the flag
 * MapSelectTutorialCompleted: the map panel sets it, and the menu reads it on entry.
 */
namespace Blastrix;

/// <summary>Points at the map tab when there is a second map.</summary>
public class State_MenuPanel_MapSelectTutorial : MonoStateComponent
{
    const string MenuEntry = "MapSelect";

    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistent = DSGetter<DS_TutorialPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_MenuPanel> _menuPanel = new();
    [Authored, Resolved] DSGetter<ToggleableGroupDataSet> _menuLayer = new();
    [Authored] GenericKey _missionPanelKey;
    readonly LessonHand _hand = new();

    /// <summary>
    /// True from the moment the page starts to open, since Shows prefers the opening page to the
    /// opened one.
    /// </summary>
    bool IsPageOpen => _menuLayer.Required.Shows(_missionPanelKey);

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Lessons.AreSkipped || _tutorialPersistent.Required.MapSelectTutorialCompleted || IsPageOpen) return;
        if (DS_MapLogic.GlobalSingle.RegularMaps.OwnItems().Count(map => map.GetDataSet<DS_LockedItem>().IsUnlocked) >= 2)
            StartRoutine(Lead());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        End();
    }

    /// <summary>
    /// If the tab is inactive, Point shows nothing, so the waiting loop is skipped and End takes
    /// the menu entry out again at once.
    /// </summary>
    IEnumerator Lead()
    {
        yield return LessonStep.LetPopupsBegin();
        if (!_menuPanel.Required.MayIntroduce) yield break;
        _menuPanel.Required.MenuRunningTutorials.Add(MenuEntry);
        _hand.Point(_menuPanel.Required.TabOf(_missionPanelKey), MenuTabs.FocusSize);
        while (_hand.IsShown && !IsPageOpen) yield return Wait.Frame;
        End();
    }

    void End()
    {
        _hand.Hide();
        _menuPanel.Required.MenuRunningTutorials.Remove(MenuEntry);
    }
}

/// <summary>Expands the card of the map with the next mission, and points at its travel button.</summary>
[ListedBefore(typeof(ToggleableGroupControlState))] // which opens the list
public class State_MapPanel_MapSelectTutorial : MonoStateComponent
{
    /// <summary>Below this share of the window's height, the hand does not point at a button.</summary>
    const float LowestButton = 0.2f;
    const int LayoutFrames = 3;
    static readonly Vector2 _focusSize = new(300, 200);
    static readonly Wait _scrollDelay = Wait.Seconds(1);

    [Authored, Resolved] DSGetter<DS_TutorialPersistent> _tutorialPersistent = DSGetter<DS_TutorialPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_MapPanel> _mapPanel = new();
    /// <summary>Excludes side missions, which could hide the map that the story leads to.</summary>
    [Authored] ItemRepresentationList _storySections;
    readonly LessonHand _hand = new();
    ItemKeyProvider? _requestedMapKey;

    DS_TutorialPersistent Progress => _tutorialPersistent.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        var missions = GlobalServices.GetService<IMissionsController>();
        if (Lessons.AreSkipped || Progress is not { InitialStage: InitialTutorialStage.Completed, MapSelectTutorialCompleted: false })
            return;
        if (!missions.IsAnyStoryMissionSectionUnlocked()) return;

        FindRequestedMap(missions);
        Log.Info("requested map key: " + _requestedMapKey?.Key);
        // Either no open mission names a map, or the player is already on it. Setting the flag
        // here also stops the hint in the menu.
        if (_requestedMapKey is null || _requestedMapKey == DS_MapLoad.GlobalSingle.ActiveMap)
        {
            Progress.MapSelectTutorialCompleted = true;
            return;
        }
        _mapPanel.Required.FocusRequestedMap = _requestedMapKey;
        StartRoutine(Focus());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _hand.Hide();
    }

    // The last section with an open mission decides.
    void FindRequestedMap(IMissionsController missions)
    {
        foreach (var section in missions.GetActiveMissionSections().Intersect(_storySections.OwnItems()))
        {
            var next = section.GetDataSet<DS_MissionSection>().Missions.OwnItems()
                .FirstOrDefault(mission => !mission.GetDataSet<DS_MissionItem>().IsCompleted);
            // A section without open missions leaves the earlier choice in place. If A asks for
            // map 1, B for map 2 and C is completed, the result is map 2.
            if (next is not null) _requestedMapKey = next.GetDataSet<DS_MissionItem>().MissionRequestingMap;
        }
    }

    /// <summary>
    /// If the player leaves before the last line, or the map has no card, the flag stays false and
    /// the lesson is back at the next entry.
    /// </summary>
    IEnumerator Focus()
    {
        var panel = _mapPanel.Required;
        while (panel.RegularMapDisplays.Count == 0) yield return Wait.Frame;
        if (panel.RegularMapDisplays.Find(display => display.GetVariable<ItemKeyProvider>().Value == _requestedMapKey) is not { } card)
            yield break;

        yield return _scrollDelay;
        var list = panel.MapDisplayTransform_Regular;
        // The list must not scroll past its end. With a list of 2000 and a viewport of 800, the
        // limit is 1200: a card at -500 scrolls to 500, one at -1500 to 1200. A list shorter than
        // the viewport gets 0.
        var longestScroll = Math.Max(list.Size.Y - panel.MapDisplayViewPort_Regular.Size.Y, 0);
        list.AnchoredPosition =
            list.AnchoredPosition with { Y = Math.Min(-((RectTransform)card.transform).AnchoredPosition.Y, longestScroll) };
        for (var i = 0; i < LayoutFrames; i++) yield return Wait.Frame;

        var button = card.GetDataSet<DS_MapDisplay>().Button_Teleport.transform;
        // In a window 1080 high, the button must be above 216. The lesson counts as completed even
        // if it is lower and no hand appears.
        if (button.Position.Y / Screen.Size.Y > LowestButton) _hand.Point(button, _focusSize);
        Progress.MapSelectTutorialCompleted = true;
    }
}
