/*
 * Takes local notifications from the player's permission to the scheduled message, in three states
 * that work together only through the two shared data sets. State_NotificationPermission gets the
 * answer, saves it and raises PermissionFromUserGranted. State_NotificationInitialize reacts to
 * that event, or to a permission saved earlier, and initializes the manager. Setting IsInitialized
 * then tells State_NotificationControl to schedule the requests that arrived too early; later ones
 * are scheduled directly.
 */
namespace Norvane;

/// <summary>Base class for the three states that handle notifications on one actor.</summary>
public abstract class NotificationState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Notification> _notification = DSGetter<DS_Notification>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_NotificationPersistent> _persistentNotification = DSGetter<DS_NotificationPersistent>.SingleGlobal();

    protected DS_Notification Notifications => _notification.Required;
    protected DS_NotificationPersistent Saved => _persistentNotification.Required;
}

/// <summary>Asks for the permission to show notifications, first in the game's own panel if there is one.</summary>
public class State_NotificationPermission : NotificationState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(Notifications.PermissionRequestEvent, OnPermissionRequested);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Also ends a permission request that is still pending. Its answer is then not recorded,
        // and IsPermissionReplied stays false.
        StopAllRoutines();
        StopListeningToPanel();
    }

    void OnPermissionRequested(EventArgs args)
    {
        if (Saved.IsPermissionGranted)
        {
            Log.Info("Notification permission from user has already been granted");
            Notifications.PermissionFromUserGranted.Raise(Actor);
        }
        else if (!Notifications.UsePermissionPanel) AskSystem();
        else
        {
            // Drops handlers left from an earlier request whose panel was not answered, so that
            // one answer is not handled twice.
            StopListeningToPanel();
            Objects.Clone(Notifications.PermissionPanel!);
            Saved.IsPermissionPanelShown = true;
            Saved.SaveData(null);
            Notifications.PermissionFromPanelGranted.Register(Actor, OnPanelGranted);
            Notifications.PermissionFromPanelDenied.Register(Actor, OnPanelDenied);
        }
    }

    void StopListeningToPanel()
    {
        Notifications.PermissionFromPanelGranted.Unregister(Actor, OnPanelGranted);
        Notifications.PermissionFromPanelDenied.Unregister(Actor, OnPanelDenied);
    }

    void OnPanelGranted(EventArgs args)
    {
        // Not saved here: RequestPermission saves it together with the system's answer.
        Saved.IsPermissionFromPanelGranted = true;
        StopListeningToPanel();
        Log.Info("Notification permission from panel granted");
        AskSystem();
    }

    void OnPanelDenied(EventArgs args)
    {
        // The system is not asked after a refusal in the panel, so this answer has to be saved
        // here.
        Saved.IsPermissionFromPanelGranted = false;
        Saved.SaveData(null);
        StopListeningToPanel();
        Log.Info("Notification permission from panel denied");
    }

    void AskSystem()
    {
        Saved.IsPermissionWanted = true;
        Saved.LastPermissionRequestTime = Clock.LocalTime;
        StartRoutine(RequestPermission());
    }

    IEnumerator RequestPermission()
    {
        Saved.IsPermissionReplied = false;
        // The status is checked once per frame until the system has answered.
        var request = new NotificationPermission();
        while (request.Status == PermissionStatus.Pending) yield return null;

        Saved.IsPermissionReplied = true;
        // Any final status other than Allowed counts as a refusal.
        Saved.IsPermissionGranted = request.Status == PermissionStatus.Allowed;
        // Saved before the event below is raised, so listeners already find the answer stored.
        Saved.SaveData(null);
        Log.Info("Notification permission from user " + (Saved.IsPermissionGranted ? "granted" : "denied"));
        (Saved.IsPermissionGranted ? Notifications.PermissionFromUserGranted : Notifications.PermissionFromUserDenied).Raise(Actor);
        Log.Info("Request result : " + request.Status);
    }
}

/// <summary>Initializes the notification manager when the player has allowed notifications, and keeps it running.</summary>
public class State_NotificationInitialize : NotificationState
{
    protected override void OnEnter()
    {
        base.OnEnter();
        // Registered before the early return, because the manager needs its tick on each entry,
        // also if an earlier entry has initialized it.
        RegisterUpdate(UpdateMode.Update, Notifications.GameNotificationsManager.Tick);
        if (Notifications.IsInitialized) return;
        if (Saved.IsPermissionGranted) Initialize();
        else RegisterToEventField(Notifications.PermissionFromUserGranted, _ => Initialize());
    }

    void Initialize()
    {
        // The granted event can come more than once, since a request with an existing permission
        // raises it again.
        if (Notifications.IsInitialized) return;
        Notifications.GameNotificationsManager.Initialize(Notifications.NotificationChannels);
        // Must follow the manager's initialization: the change makes State_NotificationControl
        // schedule its waiting requests, which needs a ready manager.
        Notifications.IsInitialized = true;
    }
}

/// <summary>Schedules the requested notifications. Requests wait until the manager is initialized.</summary>
public class State_NotificationControl : NotificationState
{
    bool _registeredToInitialize;

    protected override void OnEnter()
    {
        base.OnEnter();
        _registeredToInitialize = false;
        // Forgets notifications whose time has passed. This changes only the saved lists and
        // cancels nothing in the manager.
        Saved.RemoveScheduled(notification => notification.Date < Clock.LocalTime);
        RegisterToEventField(Notifications.RequestNotificationEvent, OnNotificationRequested);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Notifications.onIsInitializedChanged -= OnInitialized;
    }

    void OnNotificationRequested(EventArgs args, NotificationChannelArgs channelArgs, NotificationList list)
    {
        Log.Info("Notification requested, channel " + channelArgs.ChannelIndex);
        if (!Notifications.IsInitialized)
        {
            Wait(channelArgs, list);
            return;
        }
        if (channelArgs.ClearOldNotifications)
        {
            CancelAll();
            Notifications.ScheduledNotificationsAtSession.Clear();
            Notifications.WaitingNotificationsAtSession.Clear();
        }
        HandleNotifications(channelArgs, list);
        Saved.SaveData(null);
    }

    void Wait(NotificationChannelArgs channelArgs, List<NotificationArgs> list)
    {
        // Subscribes once, however many requests wait. OnInitialized removes only one
        // subscription, so a second would remain.
        if (!_registeredToInitialize) Notifications.onIsInitializedChanged += OnInitialized;
        _registeredToInitialize = true;
        // Copies the entries, so the caller may reuse its list afterwards.
        ListOf(Notifications.WaitingNotificationsAtSession, channelArgs).AddRange(list);
    }

    /// <summary>
    /// Schedules the waiting requests, newest first. A request that cancels the old notifications also discards all requests before it.
    /// </summary>
    void OnInitialized(bool isInitialized)
    {
        Notifications.onIsInitializedChanged -= OnInitialized;
        _registeredToInitialize = false;
        // Copied before the dictionary is cleared. Reversing gives newest first as long as the
        // dictionary enumerates in insertion order.
        var waiting = Notifications.WaitingNotificationsAtSession.Reverse().ToList();
        Notifications.WaitingNotificationsAtSession.Clear();
        var lastCleared = waiting.FindIndex(request => request.Key.ClearOldNotifications);
        if (lastCleared >= 0)
        {
            CancelAll();
            // Example: A, B and C wait in this order and B clears. Reversed they are C, B, A, so
            // lastCleared is 1 and RemoveRange(2, 1) drops A. C and B are still scheduled.
            waiting.RemoveRange(lastCleared + 1, waiting.Count - lastCleared - 1);
        }
        foreach (var (channelArgs, list) in waiting) HandleNotifications(channelArgs, list);
        Saved.SaveData(null);
    }

    void CancelAll()
    {
        Notifications.GameNotificationsManager.CancelAll();
        // Only empties the lists in memory. Both callers save after they have scheduled the new
        // notifications.
        Saved.ClearScheduled();
    }

    void HandleNotifications(NotificationChannelArgs channelArgs, List<NotificationArgs> notifications)
    {
        foreach (var notification in notifications)
        {
            Log.Info($"Notification with title of {notification.Title} scheduled to {notification.Date}");
            // ChannelIndex must be a valid index into NotificationChannels, otherwise the lookup
            // throws before this notification is scheduled.
            notification.NotificationId = Notifications.GameNotificationsManager.Schedule(new()
            {
                Title = notification.Title,
                Body = notification.Body,
                Group = Notifications.NotificationChannels[channelArgs.ChannelIndex].Id,
                LargeIcon = notification.LargeIconName,
                SmallIcon = notification.SmallIconName,
                DeliveryTime = notification.Date,
            });
            // The two saved lists run in parallel: the same index must mean the same notification,
            // because RemoveScheduled deletes from both by index.
            Saved.LastScheduledNotifications.Add(notification);
            Saved.LastScheduledNotificationChannelIndexes.Add(channelArgs.ChannelIndex);
            ListOf(Notifications.ScheduledNotificationsAtSession, channelArgs).Add(notification);
        }
    }

    /// <summary>
    /// Returns the list stored in the dictionary, adding an empty one first if needed, so callers
    /// can append directly. Keys compare by reference: two requests with equal values get separate
    /// lists.
    /// </summary>
    static List<NotificationArgs> ListOf(Dictionary<NotificationChannelArgs, List<NotificationArgs>> requests,
        NotificationChannelArgs key) =>
            requests.TryGetValue(key, out var list) ? list : requests[key] = [];
}
