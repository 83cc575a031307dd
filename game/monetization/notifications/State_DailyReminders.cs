namespace Blastrix;

/// <summary>Schedules the reminders at the base. Asks for permission only once, when the player has come back on another day.</summary>
public class State_DailyReminders : State_BlastrixNotification
{
    /// <summary>Popups and tutorials begin within this time.</summary>
    static readonly Wait _menuSettles = Wait.Seconds(0.5f);

    [Authored, Resolved] DSGetter<DS_MenuPanel> _menu = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);

    protected override void OnEnter()
    {
        var saved = GlobalDataSets.GetDataSet<DS_NotificationPersistent>();
        if (saved.IsPermissionWanted) base.OnEnter();
        else if (!saved.IsPermissionPanelShown
            && GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().DaysPassedSinceFirstLaunch > 0)
        {
            StartRoutine(AskIfNothingElseIsNew());
            UntilExit(StopAllRoutines);
        }
    }

    IEnumerator AskIfNothingElseIsNew()
    {
        yield return _menuSettles;
        if (_menu.Required.MayIntroduce) base.OnEnter();
    }
}
