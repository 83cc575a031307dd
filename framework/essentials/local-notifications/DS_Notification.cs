namespace Norvane;

/// <summary>
/// System notifications that remind the player of the game. To ask for the permission, raise <see cref="PermissionRequestEvent"/>. To
/// schedule notifications, raise <see cref="RequestNotificationEvent"/>.
/// </summary>
public class DS_Notification : DataSet
{
    public EventField PermissionRequestEvent = new();
    /// <summary>Raised with the system's answer.</summary>
    public EventField PermissionFromUserGranted = new(), PermissionFromUserDenied = new();
    public EventField<NotificationChannelArgs, NotificationList> RequestNotificationEvent = new();
    public NotificationChannel[] NotificationChannels =
        [new() { Id = "game_channel0", Name = "Default Game Channel", Description = "Generic notifications" }];
    [RunTime] public GameNotificationsManager GameNotificationsManager = new();
    /// <summary>If true, the game's own panel asks before the system does.</summary>
    public bool UsePermissionPanel;
    public SceneObject? PermissionPanel;
    /// <summary>Raised with the player's answer in that panel.</summary>
    public EventField PermissionFromPanelGranted = new(), PermissionFromPanelDenied = new();
    /// <summary>By request: the notifications scheduled in this session, and those that wait for the manager's initialization.</summary>
    [RunTime]
    public Dictionary<NotificationChannelArgs, List<NotificationArgs>> ScheduledNotificationsAtSession = [],
        WaitingNotificationsAtSession = [];
    bool _isInitialized;

    public event Action<bool>? onIsInitializedChanged;

    public bool IsInitialized { get => _isInitialized; set => Change(ref _isInitialized, value, onIsInitializedChanged); }
}

/// <summary>The player's answers, and the scheduled notifications.</summary>
public class DS_NotificationPersistent : DataSet
{
    public bool IsPermissionPanelShown, IsPermissionFromPanelGranted;
    /// <summary>Whether the system has been asked for the permission, and whether it has answered.</summary>
    public bool IsPermissionWanted, IsPermissionReplied;
    public bool IsPermissionGranted;
    public List<NotificationArgs> LastScheduledNotifications = [];
    /// <summary>The channel of each scheduled notification.</summary>
    public List<int> LastScheduledNotificationChannelIndexes = [];
    /// <summary>In local time.</summary>
    public DateTime LastPermissionRequestTime;

    public void ClearScheduled() => RemoveScheduled(_ => true);

    public void RemoveScheduled(Predicate<NotificationArgs> condition)
    {
        for (var i = LastScheduledNotifications.Count - 1; i >= 0; i--)
        {
            if (!condition(LastScheduledNotifications[i])) continue;
            LastScheduledNotifications.RemoveAt(i);
            LastScheduledNotificationChannelIndexes.RemoveAt(i);
        }
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        LastScheduledNotifications ??= [];
        LastScheduledNotificationChannelIndexes ??= [];
    }
}

public class MNF_Notification : MBDataSetManifest
{
    [Authored] DSInstaller<DS_Notification> _notification = new();
    [Authored] DSInstaller<DS_NotificationPersistent> _persistentNotification = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _notification.InstallField(actor);
        _persistentNotification.InstallField(actor);
    }
}

/// <summary>One notification.</summary>
public class NotificationArgs
{
    /// <summary>In local time.</summary>
    public DateTime Date;
    public string Title = "";
    public string Body = "";
    public string LargeIconName = "app_icon_large";
    public string SmallIconName = "app_icon_small";
    /// <summary>Not visible to the player.</summary>
    public string ExtraInfo = "";
    [Authored] int _notificationId;

    public event Action<NotificationArgs, int>? onNotificationIdChanged;

    /// <summary>The ID assigned by the system.</summary>
    public int NotificationId
    {
        get => _notificationId;
        set
        {
            if (_notificationId == value) return;
            _notificationId = value;
            onNotificationIdChanged?.Invoke(this, value);
        }
    }
}

/// <summary>Identifies a request to schedule notifications.</summary>
public class NotificationChannelArgs(int channelIndex, bool clearOldNotifications)
{
    public int ChannelIndex = channelIndex;
    /// <summary>If true, cancels all notifications that were scheduled before.</summary>
    public bool ClearOldNotifications = clearOldNotifications;
}

public readonly record struct NotificationList(List<NotificationArgs> Notifications)
{
    public static implicit operator List<NotificationArgs>(NotificationList list) => list.Notifications;
}
