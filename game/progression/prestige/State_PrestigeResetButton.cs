namespace Blastrix;

/// <summary>The prestige button at the base: shows the remaining time, is disabled until then, and introduces the feature once.</summary>
public class State_PrestigeResetButton : MonoStateComponent
{
    const string TutorialID = "PrestigeResetOpened";
    const int FramesBeforePopup = 3;

    [Authored, Resolved] DSVarGetter<Button> _button = new();
    [Authored] DSGetter<DS_MenuPanel> _menuPanel = new();
    [Authored] RectTransform _icon;
    [Authored] Label[] _timers = [];

    static DS_PrestigeGlobalPersistent Record => GlobalDataSets.GetDataSet<DS_PrestigeGlobalPersistent>();
    DS_MenuPanel Menu => _menuPanel.Required;

    // The button is spawned by a slot, whose actor has no user, so find the menu through the hierarchy.
    protected override void OnGetData() => _menuPanel.GetDataSet(GetComponentInParent<MNF_MenuPanel>()!.GetComponent<IActor>());

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!GlobalServices.TryGetService<IPrestigeResetService>(out var prestige)) return;
        var wait = prestige.GetRemainingTimeToPrestige();
        _timers.Write(wait == TimeSpan.Zero ? "Ready" : wait.FormatDuration());
        _button.Value.IsInteractable = prestige.PrestigeResetReady;

        if (!Record.IsPrestigeResetPopupShown.Value && prestige.PrestigeAvailable && FeatureAnnouncement.MayBegin(Menu, TutorialID))
            StartRoutine(Announce());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        OnPopupClosed();
    }

    IEnumerator Announce()
    {
        FeatureAnnouncement.Begin(Menu, TutorialID);
        for (var frame = 0; frame < FramesBeforePopup; frame++) yield return Wait.Frame;
        Record.IsPrestigeResetPopupShown.Value = true;
        Record.SaveData(null);
        if (Menu.PrestigeResetReadyOpenedPopup?.GetComponent<MenuItemUnlockedPopup>() is { } popup) popup.Show(_icon, OnPopupClosed);
        else OnPopupClosed();
    }

    void OnPopupClosed()
    {
        Menu.MenuRunningTutorials.Remove(TutorialID);
        Menu.PrestigeResetReadyOpenedPopup?.SetActive(false);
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
