/*
 * Ties the base's season pass button to whether the pass is enabled and has rewards waiting. The
 * request state passes the enabled flag on when it is entered and whenever it changes, while the
 * button state reads the flag only on entry. Until its exit, the button state keeps the
 * notification icon in step with the control service's collectable rewards.
 */
namespace Blastrix;

/// <summary>Requests the button of the season pass at the base while the pass is open.</summary>
public class State_BattlePassPointNotificationRequest() : PointNotificationRequestState("BattlePass")
{
    protected override void OnEnter()
    {
        base.OnEnter();
        var pass = DS_BattlePassGlobal.GlobalSingle;
        // The event reports only later changes, so the current value has to be passed on first.
        Request(pass.IsBattlePassEnabled);
        pass.onIsBattlePassEnableChanged += Request;
        UntilExit(() => pass.onIsBattlePassEnableChanged -= Request);
    }
}

/// <summary>The button of the season pass at the base. Marks it if there are rewards to collect, and announces the pass once.</summary>
public class State_BattlePassPanelButton : MonoStateComponent
{
    [Authored] DSGetter<DS_MenuPanel> _menuPanel = new();
    [Authored] RectTransform _container;
    [Authored] SceneObject _notificationIcon;
    IBattlePassControlService _battlePassControlService = null!;
    DS_BattlePassGlobal _battlePassGlobal = null!;
    FeaturePopup _popup = null!;

    protected override void OnGetData()
    {
        base.OnGetData();
        var menu = _menuPanel.FindAbove(this);
        _battlePassControlService = GlobalServices.GetService<IBattlePassControlService>();
        _battlePassGlobal = DS_BattlePassGlobal.GlobalSingle;
        var record = DS_BattlePassGlobalPersistent.GlobalSingle;
        _popup = new(menu, "BattlePassOpened", menu.BattlePassOpenedPopup, record.IsBattlePassOpenedShown, record);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _container.sceneObject.SetActive(_battlePassGlobal.IsBattlePassEnabled);
        // With the pass closed, nothing is subscribed and no popup starts; the flag is read again
        // at the next entry.
        if (!_battlePassGlobal.IsBattlePassEnabled) return;
        UpdateNotification();
        _battlePassControlService.OnRewardsChanged += UpdateNotification;
        UntilExit(() => _battlePassControlService.OnRewardsChanged -= UpdateNotification);
        if (_popup.IsDue) DoBattlePassOpenedAnimation();
    }

    /// <summary>
    /// Stops the routine before closing the popup, so that a popup still waiting for its delay
    /// cannot appear after the exit.
    /// </summary>
    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _notificationIcon.SetActive(false);
        _popup.Close();
    }

    void UpdateNotification() => _notificationIcon.SetActive(_battlePassControlService.GetCollectableRewards().Count > 0);

    public void DoBattlePassOpenedAnimation() => StartRoutine(_popup.ShowWithSmallDelay(_container));
}
