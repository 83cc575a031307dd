namespace Blastrix;

/// <summary>Shows a button that opens the gift panel while a pack is available.</summary>
public class State_IAPProgressiveRewardNotificationRequest() : PointNotificationRequestState(ID)
{
    public const string ID = "IAPProgressiveReward";

    protected override void OnEnter()
    {
        base.OnEnter();
        Request(GlobalServices.GetService<IIAPProgressiveRewardGlobalService>().IsOfferAvailable());
    }
}

/// <summary>
/// Runs that button: displays how long the pack can be bought or that a gift can be collected, and announces the feature once.
/// </summary>
public class State_IAPProgressiveRewardNotification : MonoStateComponent
{
    [Authored] DSGetter<DS_MenuPanel> _menuPanel = new();
    /// <summary>Visible before the purchase; visible after it.</summary>
    [Authored] SceneObject? _timerSceneObject, _purchasedSceneObject;
    /// <summary>Visible while a gift can be collected.</summary>
    [Authored] SceneObject _attentionSceneObject;
    [Authored] Label[] _timers = [];
    /// <summary>Flies out of the popup that announces the feature. Null if another button announces it.</summary>
    [Authored] RectTransform? _icon;
    IIAPProgressiveRewardGlobalService _service = null!;
    FeaturePopup _popup = null!;

    protected override void OnGetData()
    {
        _service = GlobalServices.GetService<IIAPProgressiveRewardGlobalService>();
        var menu = _menuPanel.FindAbove(this);
        var record = GlobalDataSets.GetDataSet<DS_IAPProgressiveRewardGlobalPersistent>();
        _popup = new(menu, "IAPProgressiveOpened", menu.IAPProgressiveOpenedPopup, record.IsProgressiveRewardOpenedShown, record);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(KeepUpToDate());
        if (_icon is not null && _popup.IsDue) StartRoutine(_popup.ShowWithSmallDelay(_icon));
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        _popup.Close();
    }

    IEnumerator KeepUpToDate()
    {
        while (true)
        {
            var isPurchased = _service.GetPurchasedIAPProgressiveRewards().Count > 0;
            _timerSceneObject?.SetActive(!isPurchased);
            _purchasedSceneObject?.SetActive(isPurchased);
            _attentionSceneObject.SetActive(_service.IAPProgressiveRewards.Any(_service.IsProgressiveRewardCollectable));
            _timers.Write((_service.GetOfferEndDate() - Clock.LocalTime).GetTimeText());
            yield return Wait.Seconds(1);
        }
    }
}
