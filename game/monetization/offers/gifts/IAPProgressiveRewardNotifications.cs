namespace Blastrix;

/// <summary>Asks for the button that leads to the gifts.</summary>
public class State_IAPProgressiveRewardNotificationRequest : MonoStateComponent
{
    public const string ID = "IAPProgressiveReward";

    [Authored, Resolved] DSGetter<DS_PointNotifications> _notifications = new();
    [Authored] SceneObject _notificationBlueprint;
    /// <summary>Whether the button only reminds of gifts that are paid for, and never offers any.</summary>
    [Authored] bool _onlyPurchased;
    IIAPProgressiveRewardGlobalService _service = null!;

    bool IsWanted => (!_onlyPurchased || _service.GetPurchasedIAPProgressiveRewards().Count > 0) && _service.IsOfferAvailable();

    protected override void OnGetData()
    {
        base.OnGetData();
        _service = GlobalServices.GetService<IIAPProgressiveRewardGlobalService>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (IsWanted) _notifications.Required.TryAddNotification(new(ID, _notificationBlueprint));
        UntilExit(() => _notifications.Required.TryRemoveNotification(ID));
    }
}

/// <summary>Shows on that button how long the gifts are on offer, or that one is ready, and presents them once.</summary>
public class State_IAPProgressiveRewardNotification : MonoStateComponent
{
    const string TutorialID = "IAPProgressiveOpened";
    const int FramesBeforePopup = 3;

    [Authored] DSGetter<DS_MenuPanel> _menuPanel = new();
    [Authored] SceneObject _timerSceneObject;
    /// <summary>Shown while a gift can be taken.</summary>
    [Authored] SceneObject _attentionSceneObject;
    [Authored] Label[] _timers = [];
    [Authored] RectTransform _icon;
    IIAPProgressiveRewardGlobalService _service = null!;

    List<string> RunningTutorials => _menuPanel.Required.MenuRunningTutorials;
    static DS_IAPProgressiveRewardGlobalPersistent Saved => GlobalDataSets.GetDataSet<DS_IAPProgressiveRewardGlobalPersistent>();

    // The button is spawned by a slot that has no user, so the menu is found by the hierarchy.
    protected override void OnGetData()
    {
        _service = GlobalServices.GetService<IIAPProgressiveRewardGlobalService>();
        _menuPanel.GetDataSet(GetComponentInParent<MNF_MenuPanel>()!.GetComponent<IActor>());
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(KeepUpToDate());
        if (!Saved.IsProgressiveRewardOpenedShown.Value && RunningTutorials.Count == 0 && !_menuPanel.Required.HasAnnounced
            && GlobalDataSets.GetDataSet<DS_TutorialPersistent>().InitialStage == InitialTutorialStage.Completed)
            StartRoutine(ShowOpenedWithSmallDelay());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        OnPopupClosed();
    }

    IEnumerator KeepUpToDate()
    {
        while (true)
        {
            var isPurchased = _service.GetPurchasedIAPProgressiveRewards().Count > 0;
            _timerSceneObject.SetActive(!isPurchased);
            _attentionSceneObject.SetActive(_service.IAPProgressiveRewards.Any(_service.IsProgressiveRewardCollectable));
            _timers.Write(GetTimeText(_service.GetOfferEndDate() - Clock.LocalTime));
            yield return Wait.Seconds(1);
        }
    }

    public static string GetTimeText(TimeSpan remaining) => remaining switch
    {
        _ when Math.Round(remaining.TotalDays) is >= 2 and var days => $"{days} days",
        _ when Math.Round(remaining.TotalHours) is >= 2 and var hours => $"{hours} hours",
        _ => $"{Math.Max(0, Math.Round(remaining.TotalMinutes))} minutes",
    };

    IEnumerator ShowOpenedWithSmallDelay()
    {
        RunningTutorials.Add(TutorialID);
        for (var frame = 0; frame < FramesBeforePopup; frame++) yield return Wait.Frame;
        Saved.IsProgressiveRewardOpenedShown.Value = true;
        Saved.SaveData(null);
        // Behind the popup, so that the icon then flies to a place that can be seen.
        GetComponentInParent<ScrollRectScrollTo>()?.ScrollTo((RectTransform)Actor.transform, 0);
        _menuPanel.Required.HasAnnounced = true;
        _menuPanel.Required.IAPProgressiveOpenedPopup.GetComponent<MenuItemUnlockedPopup>()!.Show(_icon, OnPopupClosed);
    }

    void OnPopupClosed()
    {
        RunningTutorials.Remove(TutorialID);
        _menuPanel.Required.IAPProgressiveOpenedPopup.SetActive(false);
    }
}
