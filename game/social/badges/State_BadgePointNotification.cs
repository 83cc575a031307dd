namespace Blastrix;

/// <summary>Runs on the notification about new badges. A click opens the panel that presents them.</summary>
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
        var badge = Badges.BadgePointNotificationPendings.Select(Badges.GetBadgeItemKpByMinimizedKey)
            .FirstOrDefault(found => found is not null);
        _icon.Sprite = badge?.GetDataSet<DS_Badge>().Icon;
        if (Badges.HasUnannouncedBadge) _sound.Play();
        Badges.AnnouncedCount = Badges.BadgePointNotificationPendings.Count;
        _notificationButton.Clicked += OnNotificationClicked;
        UntilExit(() =>
        {
            _notificationButton.Clicked -= OnNotificationClicked;
            // An open panel keeps itself loaded until it has closed.
            Panels.ReleaseToggleable(_unlockedPanelKey.ID, this, OnPrepared);
        });
    }

    void OnNotificationClicked() => Panels.PrepareToggleable(_unlockedPanelKey.ID, this, OnPrepared);

    void OnPrepared(IActor panel)
    {
        if (!IsRunning) return;
        ToggleableRequestProvider.OpenToggleable(_unlockedPanelKey);
        panel.GetComponent<BadgeUnlockedPanel>()!
            .Configure(Badges.BadgePointNotificationPendings, GetComponentInParent<BadgeNoticePlace>()?.FlyTarget);
        Badges.BadgePointNotificationPendings.Clear();
        Badges.AnnouncedCount = 0;
        GlobalServices.GetService<IBadgesController>().RemoveBadgePointNotifications();
    }
}

/// <summary>Marks where the notification about new badges appears, and what the last badge flies to when their panel closes.</summary>
public class BadgeNoticePlace : Component
{
    [Authored] RectTransform _flyTarget;

    public RectTransform FlyTarget => _flyTarget;
}

/// <summary>Awards the badges of the last run when the player comes home.</summary>
public class State_AwardBadges : MonoStateComponent
{
    protected override void OnEnter()
    {
        base.OnEnter();
        GlobalServices.GetService<IBadgesController>().EvaluateBadges();
    }
}
