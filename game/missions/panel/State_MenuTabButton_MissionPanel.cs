namespace Blastrix;

/// <summary>Locks the mission tab until its tutorial, and shows a badge if a reward can be claimed or a mission is on another map.</summary>
public class State_MenuTabButton_MissionPanel : State_BaseMenuTabButton
{
    const string TutorialID = FeatureAnnouncement.Missions;

    [Authored, Resolved] DSGetter<DS_MenuPanel> _menuPanelData = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved] DSVarGetter<Button> _button = new();
    [Authored] Transform _lockIcon;
    [Authored] RectTransform _missionsImage;
    [Authored] EventField<UpgradedArgs> _upgraded = new();

    static IMissionsController Missions => GlobalServices.GetService<IMissionsController>();
    DS_MenuPanel Menu => _menuPanelData.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        var isUnlocked = Missions.IsAnyStoryMissionSectionUnlocked();
        if (isUnlocked && GlobalDataSets.GetDataSet<DS_TutorialPersistent>().IsMissionOpenedShown.Value) WatchForNews();
        else if (isUnlocked && FeatureAnnouncement.TryBegin(Menu, TutorialID, tutorials => tutorials.IsMissionOpenedShown))
            Menu.MissionOpenedPopup.GetComponent<MenuItemUnlockedPopup>()!.Show(_missionsImage, OnPopupClosed);
        else MenuTabButton.RegisterForLock(this);
        _button.Value.IsInteractable = !MenuTabButton.IsLocked;
    }

    protected override void OnExit()
    {
        base.OnExit();
        MenuTabButton.UnRegisterForLock(this);
        MenuTabButton.UnRegisterForNewContent(this);
        Menu.MenuRunningTutorials.Remove(TutorialID);
        Menu.MissionOpenedPopup.SetActive(false);
        _lockIcon.LocalScale = Vector3.One;
    }

    public static bool ShouldShowNotification() => Missions.GetActiveMissionSections().Any(HasNews);

    static bool HasNews(ItemKeyProvider section)
    {
        foreach (var mission in section.GetDataSet<DS_MissionSection>().Missions.KeyDictionary.Values)
        {
            var item = mission.GetDataSet<DS_MissionItem>();
            if (!item.IsCompleted) return item.MissionRequestingMap is { } map && map != DS_MapLoad.GlobalSingle.ActiveMap;
            if (!Missions.IsMissionClaimed(mission)) return true;
        }
        return false;
    }

    void WatchForNews()
    {
        ShowNews();
        RegisterToEventField(_upgraded, (_, _) => ShowNews());
        _button.Value.Clicked += ShowNews;
        UntilExit(() => _button.Value.Clicked -= ShowNews);
        foreach (var claims in Missions.GetActiveMissionSections().Select(section => section.GetDataSet<IMissionsClaimedInfoProvider>()))
        {
            claims.OnMissionClaimed += OnMissionClaimed;
            UntilExit(() => claims.OnMissionClaimed -= OnMissionClaimed);
        }
    }

    void OnMissionClaimed(ItemKeyProvider mission) => ShowNews();

    void ShowNews()
    {
        if (ShouldShowNotification()) MenuTabButton.RegisterForNewContent(this);
        else MenuTabButton.UnRegisterForNewContent(this);
    }

    void OnPopupClosed()
    {
        Menu.MenuRunningTutorials.Remove(TutorialID);
        ToggleableRequestProvider.OpenToggleable(MenuTabButton.TargetPanelKey);
    }
}
