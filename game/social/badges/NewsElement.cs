namespace Blastrix;

/// <summary>
/// Base class for badges and titles in a list. They are marked as new until the player has clicked them or they have been visible for a
/// while. They count as seen when the list closes.
/// </summary>
public abstract class NewsElement : Component
{
    static readonly Wait _betweenChecks = Wait.Seconds(0.1f);

    [Authored] SceneObject? _notificationIndicator;
    /// <summary>If null, the parent scroll list is used, if there is one.</summary>
    [Authored] RectTransform? _visibilityViewport;
    [Authored] float _visibleDurationToMarkSeen = 1;
    DS_BadgeGlobalPersistent? _badgeGlobalPersistent;
    Routine? _visibilityRoutine;
    bool _shouldBeMarkedAsSeen;

    protected DS_BadgeGlobalPersistent Earned => _badgeGlobalPersistent ??= GlobalDataSets.GetDataSet<DS_BadgeGlobalPersistent>();
    protected abstract bool IsNews { get; }

    protected override void WhenEnabled()
    {
        _shouldBeMarkedAsSeen = false;
        Earned.OnNotificationStateChanged += RefreshNotificationIndicator;
        RefreshNotificationIndicator();
    }

    protected override void WhenDisabled()
    {
        Earned.OnNotificationStateChanged -= RefreshNotificationIndicator;
        StopWatching();
        if (_shouldBeMarkedAsSeen) MarkSeen();
    }

    protected abstract void MarkSeen();

    protected void RefreshNotificationIndicator()
    {
        var isNews = IsNews;
        _notificationIndicator?.SetActive(isNews);
        if (!isNews) StopWatching();
        else if (!_shouldBeMarkedAsSeen && sceneObject.IsActive) _visibilityRoutine ??= StartRoutine(AwaitSeen());
    }

    IEnumerator AwaitSeen()
    {
        var hiddenUntil = Clock.RealNow;
        while (Clock.RealNow - hiddenUntil < _visibleDurationToMarkSeen)
        {
            yield return _betweenChecks;
            if (!IsInView()) hiddenUntil = Clock.RealNow;
        }
        _shouldBeMarkedAsSeen = true;
    }

    bool IsInView()
    {
        _visibilityViewport ??= GetComponentInParent<ScrollList>()?.transform as RectTransform;
        return _visibilityViewport is null
            || BadgeNotificationUtility.IsRectVisibleInViewport((RectTransform)transform, _visibilityViewport);
    }

    void StopWatching()
    {
        StopRoutine(_visibilityRoutine);
        _visibilityRoutine = null;
    }
}
