namespace Blastrix;

/// <summary>Runs on the notice about new badges, and shows them when it is clicked.</summary>
public class State_BadgePointNotification : MonoStateComponent
{
    [Authored] GenericKey _unlockedPanelKey;
    [Authored] Button _notificationButton;
    [Authored] Image _icon;
    [Authored] AudioSource _sound;

    static DS_BadgeGlobal Badges => DS_BadgeGlobal.GlobalSingle;
    static IToggleableProvideService Panels => GlobalServices.GetService<IToggleableProvideService>();

    protected override void OnEnter()
    {
        base.OnEnter();
        var badge = Badges.BadgePointNotificationPendings.Select(Badges.GetBadgeItemKpByMinimizedKey).FirstOrDefault(found => found is not null);
        _icon.Sprite = badge?.GetDataSet<DS_Badge>().Icon;
        if (Badges.HasUnannouncedBadge) _sound.Play();
        Badges.AnnouncedCount = Badges.BadgePointNotificationPendings.Count;
        _notificationButton.Clicked += OnNotificationClicked;
        UntilExit(() =>
        {
            _notificationButton.Clicked -= OnNotificationClicked;
            // An open panel stays loaded until it has closed.
            Panels.ReleaseToggleable(_unlockedPanelKey.ID, this, OnPrepared);
        });
    }

    void OnNotificationClicked() => Panels.PrepareToggleable(_unlockedPanelKey.ID, this, OnPrepared);

    void OnPrepared(IActor panel)
    {
        if (!IsRunning) return;
        ToggleableRequestProvider.OpenToggleable(_unlockedPanelKey);
        panel.GetComponent<BadgeUnlockedPanel>()!.Configure(Badges.BadgePointNotificationPendings, GetComponentInParent<BadgeNoticePlace>()?.FlyTarget);
        Badges.BadgePointNotificationPendings.Clear();
        Badges.AnnouncedCount = 0;
        GlobalServices.GetService<IBadgesController>().RemoveBadgePointNotifications();
    }
}

/// <summary>The position for the notice about new badges, and the target of their flight.</summary>
public class BadgeNoticePlace : Component
{
    [Authored] RectTransform _flyTarget;

    public RectTransform FlyTarget => _flyTarget;
}

/// <summary>
/// Awards the badges that were earned in the last run, and finishes when nothing else has been shown in the base's menu for a while. If
/// another announcement comes first, new badges are shown the next time the player comes home.
/// </summary>
public class State_AwaitBadgeNotice : MonoStateComponent
{
    /// <summary>The time in which other announcements start.</summary>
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
        if (DS_BadgeGlobal.GlobalSingle.HasUnannouncedBadge)
        {
            if (menu.HasAnnounced) yield break;
            menu.HasAnnounced = true;
        }
        FinishIfNot();
    }
}
