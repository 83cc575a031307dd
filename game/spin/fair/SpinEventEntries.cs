/*
 * Leads the player to the fair and back. The button at the base and the entry among the worlds
 * both raise a map request with the fair's map key, and the exit button raises one with the key of
 * the last map. Each drops its click handler before the request, so a second press cannot send
 * another; entering, beginning or enabling again restores it. Opening hours and the free charge
 * come from ISpinEventService, read on entering and, for the charge, once a second until it is
 * free.
 */
namespace Blastrix;

/// <summary>The fair's button at the base. It shows how long the fair is open, and announces it once.</summary>
public class State_SpinEventButton : MonoStateComponent
{
    [Authored] DSGetter<DS_MenuPanel> _menuPanel = new();
    [Authored] RectTransform _icon;
    [Authored] Label[] _timers = [];
    [Authored] Button _button;
    [Authored] AsyncEventField<MapRequestArgs> _mapRequestEvent = new();
    FeaturePopup _popup = null!;

    protected override void OnGetData()
    {
        var menu = _menuPanel.FindAbove(this);
        var record = DS_SpinEventGlobalPersistent.GlobalSingle;
        _popup = new(menu, "SpinEventOpened", menu.SpinEventOpenedPopup, record.SpinEventShown, record);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // Written once per entry; the text does not run on while the state lasts. Without the
        // service, the labels keep what they had.
        if (GlobalServices.TryGetService<ISpinEventService>(out var fair)) _timers.Write(fair.GetSpinEventTimeRemaining().GetTimeText());
        _button.Clicked += Travel;
        UntilExit(() => _button.Clicked -= Travel);
        if (_popup.IsDue) StartRoutine(_popup.ShowWithSmallDelay(_icon));
    }

    protected override void OnExit()
    {
        base.OnExit();
        // The popup may still be in its delay or already open, so both its routine and the popup
        // itself are ended.
        StopAllRoutines();
        _popup.Close();
    }

    void Travel()
    {
        _button.Clicked -= Travel;
        _mapRequestEvent.TryStartSequencedEvent(Actor, null, new(DS_SpinEventGlobal.GlobalSingle.SpinMapKey));
    }
}

/// <summary>Asks for that button while the fair is open.</summary>
public class State_SpinEventPointNotificationRequester() : PointNotificationRequestState("SpinEvent")
{
    protected override void OnEnter()
    {
        base.OnEnter();
        // Decided on entering only; while the fair is closed, the request is made with false.
        Request(GlobalServices.GetService<ISpinEventService>().IsSpinEventActive());
    }
}

/// <summary>The fair's entry among the worlds. It also tells when the charge at the fair is free again.</summary>
public class Actor_SpinEventSectionDisplay : CoreActor
{
    const float RefusalSeconds = 3;

    [Authored] AsyncEventField<MapRequestArgs> _mapRequestEvent = new();
    [Authored] Button _availableButton, _unavailableButton;
    [Authored] SceneObject _tntReadyContainer, _tntNotReadyContainer;
    [Authored] Label _tntRemainingTimeText;
    [Authored] SceneObject _unAvailabeAnimation;
    ISpinEventService _spinEventService = null!;

    protected override void OnBegin()
    {
        base.OnBegin();
        _spinEventService = GlobalServices.GetService<ISpinEventService>();
        var isOpen = _spinEventService.IsSpinEventActive();
        _availableButton.sceneObject.SetActive(isOpen);
        _unavailableButton.sceneObject.SetActive(!isOpen);
        // A stop during a refusal leaves this active, and OnUnAvailableButtonClicked would then
        // ignore the presses after the next begin.
        _unAvailabeAnimation.SetActive(false);
        _availableButton.Clicked += OnAvailableButtonClicked;
        _unavailableButton.Clicked += OnUnAvailableButtonClicked;
        StartRoutine(CountDown());
    }

    protected override void OnStop()
    {
        base.OnStop();
        StopAllRoutines();
        _availableButton.Clicked -= OnAvailableButtonClicked;
        _unavailableButton.Clicked -= OnUnAvailableButtonClicked;
    }

    void ShowTNT(bool isFree)
    {
        _tntReadyContainer.SetActive(isFree);
        _tntNotReadyContainer.SetActive(!isFree);
    }

    /// <summary>
    /// Shows the remaining time each second until the charge is free, then switches the containers
    /// and ends. If it is free from the start, the loop is skipped and the ready container shows at
    /// once.
    /// </summary>
    IEnumerator CountDown()
    {
        while (!_spinEventService.IsFreeTNTAvailable())
        {
            ShowTNT(false);
            _tntRemainingTimeText.Text = _spinEventService.GetTNTExplosionCooldownTimeRemaining().FormatClock();
            yield return Wait.Seconds(1);
        }
        ShowTNT(true);
    }

    void OnAvailableButtonClicked()
    {
        _availableButton.Clicked -= OnAvailableButtonClicked;
        _mapRequestEvent.TryStartSequencedEvent(this, null, new(DS_SpinEventGlobal.GlobalSingle.SpinMapKey));
    }

    void OnUnAvailableButtonClicked()
    {
        // The active animation serves as the lock: a press within its 3 seconds starts no second
        // refusal, which the end of the first would cut short.
        if (!_unAvailabeAnimation.ActiveSelf) StartRoutine(Refuse());
    }

    IEnumerator Refuse()
    {
        _unAvailabeAnimation.SetActive(true);
        yield return Wait.Seconds(RefusalSeconds);
        _unAvailabeAnimation.SetActive(false);
    }
}

/// <summary>Leaves the fair for the map from which the player came.</summary>
public class SpinEventExitButton : Component
{
    [Authored] AsyncEventField<MapRequestArgs> _mapRequestEvent = new();
    Button _button = null!;

    protected override void WhenCreated() => _button = GetComponent<Button>()!;
    protected override void WhenEnabled() => _button.Clicked += OnButtonClicked;
    protected override void WhenDisabled() => _button.Clicked -= OnButtonClicked;

    void OnButtonClicked()
    {
        Log.Info("SpinEventExitButton clicked");
        _button.Clicked -= OnButtonClicked;
        StartRoutine(Leave());
    }

    IEnumerator Leave()
    {
        yield return Wait.Seconds(0.25f);
        // The last map may be unset or name no known item; then the player stays here and only the
        // log tells.
        if (!HInventoryExtensions.TryGetItemKeyProviderFromItemKey(GlobalDataSets.GetDataSet<DS_MapLoadPersistent>().LastMapKey.Value ?? "",
            out var map))
        {
            Log.Info("No last map key found, cannot load map.");
            yield break;
        }
        Log.Info("Loading map: " + map.Key);
        _mapRequestEvent.TryStartSequencedEvent(null, null, new(map));
    }
}
