namespace Blastrix;

/// <summary>Schedules the reminders at the base. Asks for permission only once, when the player has come back on another day.</summary>
public class State_DailyReminders : State_BlastrixNotification
{
    const string AnnouncementID = "Reminders";

    [Authored, Resolved] DSGetter<DS_MenuPanel> _menu = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);

    bool MayAsk => GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().DaysPassedSinceFirstLaunch > 0
        && FeatureAnnouncement.MayBegin(_menu.Required, AnnouncementID);

    protected override void OnEnter()
    {
        var saved = GlobalDataSets.GetDataSet<DS_NotificationPersistent>();
        if (!saved.IsPermissionWanted)
        {
            if (saved.IsPermissionPanelShown || !MayAsk) return;
            FeatureAnnouncement.Take(AnnouncementID);
        }
        base.OnEnter();
    }
}
