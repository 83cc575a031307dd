/*
 * Sets up the base's prestige button from IPrestigeResetService and asks for a notification point
 * while a prestige is available. The button's state reads the service once on each entry, so the
 * label and the clickable flag keep those values until it enters again. The popup is built in
 * OnGetData, because both OnEnter and OnExit use it.
 */
namespace Blastrix;

/// <summary>The prestige button at the base: shows the remaining time, is disabled until then, and introduces the feature once.</summary>
public class State_PrestigeResetButton : MonoStateComponent
{
    [Authored, Resolved] DSVarGetter<Button> _button = new();
    [Authored] DSGetter<DS_MenuPanel> _menuPanel = new();
    [Authored] RectTransform _icon;
    [Authored] Label[] _timers = [];
    FeaturePopup _popup = null!;

    protected override void OnGetData()
    {
        var menu = _menuPanel.FindAbove(this);
        var record = GlobalDataSets.GetDataSet<DS_PrestigeGlobalPersistent>();
        _popup = new(menu, "PrestigeResetOpened", menu.PrestigeResetReadyOpenedPopup, record.IsPrestigeResetPopupShown, record);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!GlobalServices.TryGetService<IPrestigeResetService>(out var prestige)) return;
        var wait = prestige.GetRemainingTimeToPrestige();
        // Exactly zero reads "Ready"; a wait of 5 hours and 7 minutes reads "05h 07m".
        _timers.Write(wait == TimeSpan.Zero ? "Ready" : wait.FormatHours("{0:D2}h {1:D2}m"));
        _button.Value.IsInteractable = prestige.PrestigeResetReady;

        if (prestige.PrestigeAvailable && _popup.IsDue) StartRoutine(_popup.ShowWithSmallDelay(_icon));
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Stopped before Close, or a popup still waiting for its delay could open after the state
        // has left.
        StopAllRoutines();
        _popup.Close();
    }
}

/// <summary>Requests the prestige button while the reset is available.</summary>
public class State_PrestigeResetPointNotificationRequest() : PointNotificationRequestState("PrestigeReset")
{
    protected override void OnEnter()
    {
        base.OnEnter();
        Request(GlobalServices.GetService<IPrestigeResetService>().PrestigeAvailable);
    }
}
