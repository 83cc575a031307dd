namespace Blastrix;

/// <summary>
/// Locks the mission tab until its tutorial. Then it shows whether a reward can be claimed, or the next mission is on another map.
/// </summary>
public class State_MenuTabButton_MissionPanel : State_BaseMenuTabButton
{
    [Authored, Resolved] DSGetter<DS_MenuPanel> _menuPanelData = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored, Resolved] DSVarGetter<Button> _button = new();
    [Authored] Transform _lockIcon;
    [Authored] RectTransform _missionsImage;
    [Authored] SceneObject _ready;
    [Authored] EventField<UpgradedArgs> _upgraded = new();
    FeaturePopup _popup = null!;

    static IMissionsController Missions => GlobalServices.GetService<IMissionsController>();

    protected override void OnGetData()
    {
        base.OnGetData();
        var (menu, record) = (_menuPanelData.Required, GlobalDataSets.GetDataSet<DS_TutorialPersistent>());
        _popup = new(menu, "MissionPanelOpened", menu.MissionOpenedPopup, record.IsMissionOpenedShown, record);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var isUnlocked = Missions.IsAnyStoryMissionSectionUnlocked();
        if (isUnlocked && GlobalDataSets.GetDataSet<DS_TutorialPersistent>().IsMissionOpenedShown.Value) WatchForNews();
        else if (isUnlocked && _popup.IsDue)
            _popup.Show(_missionsImage, onClosed: () => ToggleableRequestProvider.OpenToggleable(MenuTabButton.TargetPanelKey));
        else MenuTabButton.RegisterForLock(this);
        _button.Value.IsInteractable = !MenuTabButton.IsLocked;
    }

    protected override void OnExit()
    {
        base.OnExit();
        MenuTabButton.UnRegisterForLock(this);
        MenuTabButton.UnRegisterForNewContent(this);
        _ready.SetActive(false);
        _popup.Close();
        _lockIcon.LocalScale = Vector3.One;
    }

    static IEnumerable<IEnumerable<ItemKeyProvider>> MissionsOfSections() =>
        Missions.GetActiveMissionSections().Select(section => section.GetDataSet<DS_MissionSection>().Missions.KeyDictionary.Values);

    static bool IsCompleted(ItemKeyProvider mission) => mission.GetDataSet<DS_MissionItem>().IsCompleted;

    static bool CanClaim() =>
        MissionsOfSections().Any(missions => missions.Any(mission => IsCompleted(mission) && !Missions.IsMissionClaimed(mission)));

    public static bool ShouldShowNotification() => CanClaim() || MissionsOfSections().Any(missions =>
        missions.FirstOrDefault(mission => !IsCompleted(mission)) is { } next
        && next.GetDataSet<DS_MissionItem>().MissionRequestingMap is { } map && map != DS_MapLoad.GlobalSingle.ActiveMap);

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
        var canClaim = CanClaim();
        _ready.SetActive(canClaim);
        if (!canClaim && ShouldShowNotification()) MenuTabButton.RegisterForNewContent(this);
        else MenuTabButton.UnRegisterForNewContent(this);
    }
}
