namespace Blastrix;

/// <summary>Schedules a reminder for each of the next days, with one text per day. Each time, it starts with the next text.</summary>
public class State_BlastrixNotification : MonoStateComponent
{
    const string LastIndex = "LastNotificationIndex";
    const int Hour = 16;

    /// <summary>Their dates are set when they are scheduled.</summary>
    [Authored] NotificationArgs[] _notificationTextList = [];
    DS_Notification _notification = null!;

    protected override void OnEnter()
    {
        base.OnEnter();
        _notification = GlobalDataSets.GetDataSet<DS_Notification>();
        if (GlobalDataSets.GetDataSet<DS_NotificationPersistent>().IsPermissionWanted)
        {
            Plan();
            return;
        }
        // The panel's answer comes too early: the permission is only granted by the system's answer.
        RegisterToEventField(_notification.PermissionFromUserGranted, _ => Plan());
        _notification.PermissionRequestEvent.Raise(null);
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
