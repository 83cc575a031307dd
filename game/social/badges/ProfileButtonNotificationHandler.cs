namespace Blastrix;

/// <summary>Marks the profile button while there are new badges or titles.</summary>
public class ProfileButtonNotificationHandler : Component
{
    [Authored] SceneObject _notificationIndicator;
    BadgeNews? _news;

    protected override void WhenEnabled() => _news = new(news => _notificationIndicator.SetActive(news.HasBadge || news.HasTitle));

    protected override void WhenDisabled()
    {
        _news?.Stop();
        _notificationIndicator.SetActive(false);
    }
}

/// <summary>Marks the tabs of the profile that contain something new.</summary>
public class State_ProfileTabsNotificationHandler : MonoStateComponent
{
    [Authored] SceneObject[] _badgeTabNotificationIndicators = [];
    [Authored] SceneObject[] _profileTabNotificationIndicators = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        var news = new BadgeNews(news => Show(news.HasBadge, news.HasTitle));
        UntilExit(() =>
        {
            news.Stop();
            Show(false, false);
        });
    }

    void Show(bool hasBadge, bool hasTitle)
    {
        foreach (var mark in _badgeTabNotificationIndicators) mark.SetActive(hasBadge);
        foreach (var mark in _profileTabNotificationIndicators) mark.SetActive(hasTitle);
    }
}

/// <summary>Calls back immediately, and whenever the badges and titles that the player has not seen may have changed.</summary>
public sealed class BadgeNews
{
    readonly DS_BadgeGlobalPersistent _earned = GlobalDataSets.GetDataSet<DS_BadgeGlobalPersistent>();
    readonly DS_PlayerDBPersistent _profile = GlobalDataSets.GetDataSet<DS_PlayerDBPersistent>();
    readonly Action<BadgeNews> _refresh;

    public BadgeNews(Action<BadgeNews> refresh)
    {
        _refresh = refresh;
        GlobalServices.GetService<IBadgesController>().EvaluateTitles();
        _earned.OnNotificationStateChanged += Refresh;
        _profile.CurrentTitleIndex.onValueChanged += OnTitleChanged;
        Refresh();
    }

    public bool HasBadge => BadgeNotificationUtility.HasUnseenBadge(_earned, DS_BadgeGlobal.GlobalSingle);
    public bool HasTitle => BadgeNotificationUtility.HasUnseenTitle(_earned, _profile);

    public void Stop()
    {
        _earned.OnNotificationStateChanged -= Refresh;
        _profile.CurrentTitleIndex.onValueChanged -= OnTitleChanged;
    }

    void Refresh() => _refresh(this);
    void OnTitleChanged(int old, int now) => Refresh();
}
