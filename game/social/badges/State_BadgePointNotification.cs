namespace Blastrix;

/// <summary>Runs on the notice about new badges. A click presents them.</summary>
public class State_BadgePointNotification : MonoStateComponent
{
    [Authored] GenericKey _unlockedPanelKey;
    [Authored] Button _notificationButton;
    [Authored] Image _icon;

    static List<string> Pending => DS_BadgeGlobal.GlobalSingle.BadgePointNotificationPendings;

    protected override void OnEnter()
    {
        base.OnEnter();
        var badge = Pending.Select(DS_BadgeGlobal.GlobalSingle.GetBadgeItemKpByMinimizedKey).FirstOrDefault(found => found is not null);
        _icon.Sprite = badge?.GetDataSet<DS_Badge>().Icon;
        _notificationButton.Clicked += OnNotificationClicked;
        UntilExit(() => _notificationButton.Clicked -= OnNotificationClicked);
    }

    void OnNotificationClicked() =>
        GlobalServices.GetService<IToggleableProvideService>().PrepareToggleable(_unlockedPanelKey.ID, this, OnPrepared);

    void OnPrepared(IActor panel)
    {
        if (!IsRunning) return;
        var place = GetComponentInParent<BadgeNoticePlace>();
        ToggleableRequestProvider.OpenToggleable(_unlockedPanelKey);
        panel.GetComponent<BadgeUnlockedPanel>()!.Configure(Pending, place?.FlyTarget);
        Pending.Clear();
        // The panel holds itself until it has closed, so it outlives this notice.
        GlobalServices.GetService<IToggleableProvideService>().ReleaseToggleable(_unlockedPanelKey.ID, this, OnPrepared);
        GlobalServices.GetService<IBadgesController>().RemoveBadgePointNotifications();
    }
}

/// <summary>Where the notice about new badges stands, and where the badges go from there.</summary>
public class BadgeNoticePlace : Component
{
    [Authored] RectTransform _flyTarget;

    public RectTransform FlyTarget => _flyTarget;
}

/// <summary>
/// Awards what the last run has earned, and finishes once the base's menu has come to rest. If something else is announced meanwhile, the
/// badges wait for the next return home.
/// </summary>
public class State_AwaitBadgeNotice : MonoStateComponent
{
    /// <summary>Until whatever is due has begun.</summary>
    static readonly Wait _menuSettles = Wait.Seconds(1.5f);

    protected override void OnEnter()
    {
        base.OnEnter();
        GlobalServices.GetService<IBadgesController>().EvaluateBadges();
        StartRoutine(AwaitRest(GetComponentInParent<MNF_MenuPanel>()!.GetComponent<IActor>()!.GetDataSet<DS_MenuPanel>()));
        UntilExit(StopAllRoutines);
    }

    IEnumerator AwaitRest(DS_MenuPanel menu)
    {
        yield return _menuSettles;
        while (menu.MenuRunningTutorials.Count > 0) yield return Wait.Frame;
        if (!menu.HasAnnounced) FinishIfNot();
    }
}
