namespace Blastrix;

/// <summary>Plans the reminders at the base. Only a player who has come back on another day is asked whether he wants them, and only once.</summary>
public class State_DailyReminders : State_BlastrixNotification
{
    [Authored, Resolved] DSGetter<DS_MenuPanel> _menu = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);

    bool MayAsk => GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().DaysPassedSinceFirstLaunch > 0
        && GlobalDataSets.GetDataSet<DS_TutorialPersistent>().InitialStage == InitialTutorialStage.Completed
        && _menu.Required.MenuRunningTutorials.Count == 0;

    protected override void OnEnter()
    {
        var saved = GlobalDataSets.GetDataSet<DS_NotificationPersistent>();
        if (saved.IsPermissionWanted || !saved.IsPermissionPanelShown && MayAsk) base.OnEnter();
    }
}
