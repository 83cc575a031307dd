namespace Blastrix;

/// <summary>The HUD's minimap button: hidden until the minimap is unlocked, and with a badge while there is a notification.</summary>
public class MiniMapButton : Component
{
    [Authored] SceneObject _container;
    [Authored] SceneObject _notificationSceneObject;
    [Authored] SceneObject _importantNotificationSceneObject;
    [Authored] Button _button;
    DS_MiniMapGlobal _miniMapGlobal = null!;
    DS_LockedItem _lockedItem = null!;

    SignalingDictionary<object, MinimapNotificationType> Requesters => _miniMapGlobal.MinimapNotificationRequesters;

    protected override void WhenCreated()
    {
        _miniMapGlobal = DS_MiniMapGlobal.GlobalSingle;
        _lockedItem = _miniMapGlobal.MiniMapLock;
    }

    protected override void WhenEnabled()
    {
        _container.SetActive(_lockedItem.IsUnlocked);
        _lockedItem.Lock?.OnCompletedFirstTime += OnUnlock;
        Requesters.onChange += OnNotificationRequestersChanged;
        OnNotificationRequestersChanged(Requesters);
        _button.Clicked += OnButtonClicked;
    }

    protected override void WhenDisabled()
    {
        _lockedItem.Lock?.OnCompletedFirstTime -= OnUnlock;
        Requesters.onChange -= OnNotificationRequestersChanged;
        _button.Clicked -= OnButtonClicked;
    }

    void OnUnlock(string itemKey) => _container.SetActive(true);
    void OnButtonClicked() => Requesters.Clear();

    void OnNotificationRequestersChanged(object requesters)
    {
        _notificationSceneObject.SetActive(Requesters.Count > 0);
        _importantNotificationSceneObject.SetActive(Requesters.Values.Contains(MinimapNotificationType.Important));
    }
}

/// <summary>Shows a badge on the minimap button once a run while it shows the position of the robot or the sonar.</summary>
public class MiniMapInitialMissionsNotification : Component
{
    static int _lastNotificationLevelCount = -1;
    DS_MiniMapGlobal? _miniMapGlobal;

    static MiniMapInitialMissionsNotification() => Statics.OnReset(() => _lastNotificationLevelCount = -1);

    protected override void WhenStarted()
    {
        var count = GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelCount;
        if (count == _lastNotificationLevelCount) return;
        _lastNotificationLevelCount = count;
        if (!MiniMapStory.IsRobotMissing && !MiniMapStory.IsSonarMissing) return;
        _miniMapGlobal = DS_MiniMapGlobal.GlobalSingle;
        _miniMapGlobal.MinimapNotificationRequesters[this] = MinimapNotificationType.Regular;
    }

    protected override void WhenDestroyed() => _miniMapGlobal?.MinimapNotificationRequesters.Remove(this);
}
