namespace Blastrix;

/// <summary>Schedules the reminders at the base. Asks for permission only once, when the player has come back on another day.</summary>
public class State_DailyReminders : State_BlastrixNotification
{
    [Authored, Resolved] DSGetter<DS_MenuPanel> _menu = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);

    bool MayAsk => GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().DaysPassedSinceFirstLaunch > 0
        && GlobalDataSets.GetDataSet<DS_TutorialPersistent>().InitialStage == InitialTutorialStage.Completed
        && _menu.Required is { HasAnnounced: false, MenuRunningTutorials.Count: 0 };

    protected override void OnEnter()
    {
        var saved = GlobalDataSets.GetDataSet<DS_NotificationPersistent>();
        if (!saved.IsPermissionWanted)
        {
            if (saved.IsPermissionPanelShown || !MayAsk) return;
            _menu.Required.HasAnnounced = true;
        }
        base.OnEnter();
    }
}
