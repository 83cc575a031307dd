namespace Blastrix;

/// <summary>Shows a button that opens the gift panel while a pack is available.</summary>
public class State_IAPProgressiveRewardNotificationRequest() : PointNotificationRequestState(ID)
{
    public const string ID = "IAPProgressiveReward";

    /// <summary>Shows the button only for a pack that has been bought.</summary>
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
        Request(IsWanted);
    }
}

/// <summary>
/// Runs that button: displays how long the pack can be bought or that a gift can be collected, and announces the feature once.
/// </summary>
public class State_IAPProgressiveRewardNotification : MonoStateComponent
{
    const string TutorialID = "IAPProgressiveOpened";
    const int FramesBeforePopup = 3;

    [Authored] DSGetter<DS_MenuPanel> _menuPanel = new();
    /// <summary>Visible before the purchase; visible after it.</summary>
    [Authored] SceneObject? _timerSceneObject, _purchasedSceneObject;
    /// <summary>Visible while a gift can be collected.</summary>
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
        if (!Saved.IsProgressiveRewardOpenedShown.Value && FeatureAnnouncement.MayBegin(_menuPanel.Required, TutorialID))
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
            _timerSceneObject?.SetActive(!isPurchased);
            _purchasedSceneObject?.SetActive(isPurchased);
            _attentionSceneObject.SetActive(_service.IAPProgressiveRewards.Any(_service.IsProgressiveRewardCollectable));
            _timers.Write((_service.GetOfferEndDate() - Clock.LocalTime).FormatDuration());
            yield return Wait.Seconds(1);
        }
    }

    IEnumerator ShowOpenedWithSmallDelay()
    {
        FeatureAnnouncement.Begin(_menuPanel.Required, TutorialID);
        for (var frame = 0; frame < FramesBeforePopup; frame++) yield return Wait.Frame;
        Saved.IsProgressiveRewardOpenedShown.Value = true;
        Saved.SaveData(null);
        // Scroll to the button behind the popup, because the popup's icon flies there when it closes.
        GetComponentInParent<ScrollRectScrollTo>()?.ScrollTo((RectTransform)Actor.transform, 0);
        _menuPanel.Required.IAPProgressiveOpenedPopup.GetComponent<MenuItemUnlockedPopup>()!.Show(_icon, OnPopupClosed);
    }

    void OnPopupClosed()
    {
        RunningTutorials.Remove(TutorialID);
        _menuPanel.Required.IAPProgressiveOpenedPopup.SetActive(false);
    }
}
