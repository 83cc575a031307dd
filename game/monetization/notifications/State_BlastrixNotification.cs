namespace Blastrix;

/// <summary>Schedules a reminder for each of the next days, with one text per day. Each time, it starts with the next text.</summary>
public class State_BlastrixNotification : MonoStateComponent
{
    const string LastIndex = "LastNotificationIndex";
    const int Hour = 16;

    /// <summary>Their dates are set when they are scheduled.</summary>
    [Authored] NotificationArgs[] _notificationTextList = [];
    DS_Notification _notification = null!;
    DS_NotificationPersistent _persistentNotification = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _notification = GlobalDataSets.GetDataSet<DS_Notification>();
        _persistentNotification = GlobalDataSets.GetDataSet<DS_NotificationPersistent>();
        if (_persistentNotification.IsPermissionWanted)
        {
            Plan();
            return;
        }
        RegisterToEventField(_notification.PermissionFromPanelGranted, OnReply);
        RegisterToEventField(_notification.PermissionFromPanelDenied, OnReply);
        _notification.PermissionRequestEvent.Raise(null);
    }

    void OnReply(EventArgs args)
    {
        if (_persistentNotification.IsPermissionGranted) Plan();
    }

    void Plan()
    {
        var start = Preferences.GetNumber(LastIndex);
        var texts = _notificationTextList;
        List<NotificationArgs> plan = [];
        for (var i = 0; i < texts.Length; i++)
        {
            var text = texts[(start + i) % texts.Length];
            text.Date = Clock.LocalTime.Date.AddDays(1 + i).AddHours(Hour);
            plan.Add(text);
        }
        _notification.RequestNotificationEvent.Raise(null, new(0, clearOldNotifications: true), new(plan));
        Preferences.Set(LastIndex, start + 1);
    }
}
