namespace Blastrix;

/// <summary>Requests the button of the season pass at the base while the pass is open.</summary>
public class State_BattlePassPointNotificationRequest() : PointNotificationRequestState("BattlePass")
{
    protected override void OnEnter()
    {
        base.OnEnter();
        var pass = DS_BattlePassGlobal.GlobalSingle;
        Request(pass.IsBattlePassEnabled);
        pass.onIsBattlePassEnableChanged += Request;
        UntilExit(() => pass.onIsBattlePassEnableChanged -= Request);
    }
}

/// <summary>The button of the season pass at the base. Marks it if there are rewards to collect, and announces the pass once.</summary>
public class State_BattlePassPanelButton : MonoStateComponent
{
    const string TutorialID = "BattlePassOpened";
    const int FramesBeforePopup = 3;

    [Authored] DSGetter<DS_MenuPanel> _menuPanel = new();
    [Authored] RectTransform _container;
    [Authored] SceneObject _notificationIcon;
    IBattlePassControlService _battlePassControlService = null!;
    DS_BattlePassGlobalPersistent _battlePassGlobalPersistent = null!;
    DS_BattlePassGlobal _battlePassGlobal = null!;

    public List<string> RunningTutorials => Menu.MenuRunningTutorials;
    DS_MenuPanel Menu => _menuPanel.Required;

    protected override void OnGetData()
    {
        base.OnGetData();
        // The button is spawned by a slot without a user, so find the menu through the parent objects.
        _menuPanel.GetDataSet(GetComponentInParent<MNF_MenuPanel>()?.GetComponent<IActor>() ?? Actor);
        _battlePassControlService = GlobalServices.GetService<IBattlePassControlService>();
        _battlePassGlobalPersistent = DS_BattlePassGlobalPersistent.GlobalSingle;
        _battlePassGlobal = DS_BattlePassGlobal.GlobalSingle;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _container.sceneObject.SetActive(_battlePassGlobal.IsBattlePassEnabled);
        if (!_battlePassGlobal.IsBattlePassEnabled) return;
        UpdateNotification();
        _battlePassControlService.OnRewardsChanged += UpdateNotification;
        UntilExit(() => _battlePassControlService.OnRewardsChanged -= UpdateNotification);
        if (!_battlePassGlobalPersistent.IsBattlePassOpenedShown.Value && FeatureAnnouncement.MayBegin(Menu, TutorialID))
            DoBattlePassOpenedAnimation();
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _notificationIcon.SetActive(false);
        OnPopupClosed();
    }

    void UpdateNotification() => _notificationIcon.SetActive(_battlePassControlService.GetCollectableRewards().Count > 0);

    public void DoBattlePassOpenedAnimation() => StartRoutine(ShowOpenedWithSmallDelay());

    IEnumerator ShowOpenedWithSmallDelay()
    {
        FeatureAnnouncement.Begin(Menu, TutorialID);
        for (var frame = 0; frame < FramesBeforePopup; frame++) yield return Wait.Frame;
        _battlePassGlobalPersistent.IsBattlePassOpenedShown.Value = true;
        _battlePassGlobalPersistent.SaveData(null);
        Menu.BattlePassOpenedPopup.GetComponent<MenuItemUnlockedPopup>()!.Show(_container, OnPopupClosed);
    }

    void OnPopupClosed()
    {
        RunningTutorials.Remove(TutorialID);
        Menu.BattlePassOpenedPopup.SetActive(false);
    }
}
