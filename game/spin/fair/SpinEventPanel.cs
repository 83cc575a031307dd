/*
 * Runs the fair's panel and its machine. The first two states load the panel, open it at the base
 * and close it when a run starts. SM_SpinEventPanel chooses between the states with and without a
 * ticket, but only while the machine is ready. A press or the automatic spins go through
 * SpinEventTickets, which takes the ticket and raises the request; DS_Spin then reports spinning,
 * collecting and readiness, to which the states for buttons, automatic spins and shaking react.
 * The lamps follow the item tier, and the glowing start button follows the tickets and the
 * blocking list.
 */
namespace Blastrix;

/// <summary>Keeps the fair's panel loaded at the base of the fair, and opens it there for the first time.</summary>
public class State_SpinMenuStagePanelsLoadableLoad : State_MenuStateLoadablePanelLoad
{
    const float SecondsToOpen = 0.1f;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(OpenWhenLoaded());
        UntilExit(StopAllRoutines);
    }

    // On the first visit, the introduction comes first.
    IEnumerator OpenWhenLoaded()
    {
        while (!IsLoaded) yield return Wait.Frame;
        if (!DS_SpinEventGlobalPersistent.GlobalSingle.HasSeenSpinEventIntro.Value) yield break;
        yield return Wait.Seconds(SecondsToOpen);
        // Checked after the pause, in which a run may have begun. If level rewards come first, the
        // menu flow opens the panel after them.
        if (BrixGameStateProvider.PlayerInBase && !State_SpinEventPanelOpenControl.AreLevelRewardsFirst)
            ToggleableRequestProvider.OpenToggleable(PanelKey);
    }
}

/// <summary>Opens the fair's panel at each return, and closes it when a run starts.</summary>
public class State_SpinEventPanelOpenControl : MonoStateComponent
{
    [Authored] AsyncEventField _menuFlowEvent = new();
    DS_IToggleable _panelToggleable = null!;

    /// <summary>While it is true, the menu flow shows the rewards of new levels, and opens the panel after them.</summary>
    internal static bool AreLevelRewardsFirst => GlobalServices.GetService<IPlayerExpService>() is var exp
        && (exp.IsAnyLevelUpRewardAvailable() || exp.IsCollectingLevelUpRewards);

    protected override void OnGetData()
    {
        base.OnGetData();
        _panelToggleable = Actor.GetDataSet<DS_IToggleable>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _menuFlowEvent.TryRegisterEvent(Actor, OnMenuFlowEvent, MenuFlowPriorities.OpenMenuPanel, "SpinEventPanelOpen");
        BrixGameStateEventProvider.OnPreRelease += OnPreRelease;
        UntilExit(() =>
        {
            _menuFlowEvent.TryUnregisterEvent(Actor);
            BrixGameStateEventProvider.OnPreRelease -= OnPreRelease;
        });
        // Serves an entry at the base without rewards; with rewards, OnMenuFlowEvent opens the
        // panel later. Both use OpenIfNot, so a panel that is already open does not matter.
        if (BrixGameStateProvider.PlayerInBase && !AreLevelRewardsFirst) _panelToggleable.OpenIfNot(default);
    }

    void OnMenuFlowEvent(IEventContext? context)
    {
        _panelToggleable.OpenIfNot(default);
        _menuFlowEvent.FinishOperation();
    }

    void OnPreRelease() => _panelToggleable.CloseIfNot(default);
}

/// <summary>Switches between the states of the machine with and without a ticket. Never during a spin.</summary>
public class SM_SpinEventPanel : MoldedStateMachineComponent
{
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    [Authored] StateField _ableToSpin = new(), _notAbleToSpin = new();

    /// <summary>
    /// The transitions are tested through Evaluate, which is called here only when the machine is
    /// ready. With the last ticket, the count drops to 0 as the spin starts; a test at that moment
    /// would leave the able state and cut off its SpinRoutine.
    /// </summary>
    protected override bool ForceManualUpdate => true;
    protected override StateField InitialState => _notAbleToSpin;

    internal static bool IsAbleToSpin => DefaultPlayerInventory.GetItemCount(DS_SpinEventGlobal.GlobalSingle.SpinEventTicketItemKey) > 0;

    protected override void OnRequireAddTransitions()
    {
        // The two conditions are opposites, so one of them holds at each Evaluate.
        AddAnyCallbackTransition(_ableToSpin, () => IsAbleToSpin);
        AddAnyCallbackTransition(_notAbleToSpin, () => !IsAbleToSpin);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var spin = _spin.Required;
        spin.onReadyToSpinChanged += ReadyToSpinChanged;
        StartRoutine(Check());
        UntilExit(() =>
        {
            spin.onReadyToSpinChanged -= ReadyToSpinChanged;
            StopAllRoutines();
        });
    }

    /// <summary>
    /// Finds tickets that arrive while the machine already stands ready, when no change of
    /// readiness reports them. The switch can come up to a second late.
    /// </summary>
    IEnumerator Check()
    {
        while (true)
        {
            if (_spin.Required.ReadyToSpin) Evaluate();
            yield return Wait.Seconds(1);
        }
    }

    void ReadyToSpinChanged(IActor actor, bool isReady)
    {
        if (isReady) Evaluate();
    }
}

/// <summary>
/// The machine of the fair while the player has tickets. A spin starts when a button is pressed, not when it is released.
/// </summary>
public class State_SpinEventPanelAbleToSpin : MonoStateComponent
{
    const float FocusFrom = 0.9f, FocusAlpha = 0.8f, FadeSeconds = 0.5f, FocusSeconds = 1;

    [Authored, Resolved] DSGetter<DS_SpinPanel> _spinPanel = new();
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    [Authored] EventField _spinRequest = new();
    /// <summary>Leaves only the middle row bright.</summary>
    [Authored] CanvasGroup _focusWindow;
    Routine? _spinRoutine;

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var button in _spinPanel.Required.SpinButtons)
            button.GetComponent<PointerDownUpBehaviour>()!.onPointerDown += OnSpinButton;
        _spin.Required.onIsSpinningChanged += OnIsSpinningChanged;
        EnableButtons(true);
    }

    protected override void OnExit()
    {
        foreach (var button in _spinPanel.Required.SpinButtons)
            button.GetComponent<PointerDownUpBehaviour>()!.onPointerDown -= OnSpinButton;
        _spin.Required.onIsSpinningChanged -= OnIsSpinningChanged;
        // The routine can be cut off at any point, so the window's fade is killed and the window
        // switched off here.
        StopAllRoutines();
        Tweens.Kill(_focusWindow);
        _focusWindow.sceneObject.SetActive(false);
        EnableButtons(false);
        base.OnExit();
    }

    void EnableButtons(bool enable)
    {
        foreach (var button in _spinPanel.Required.SpinButtons) button.IsInteractable = enable;
    }

    void OnSpinButton(PointerEvent pointer)
    {
        // The press comes from PointerDownUpBehaviour and not from the button's click, so
        // readiness is tested here.
        if (_spin.Required.ReadyToSpin) SpinEventTickets.Spin(Actor, _spinRequest);
    }

    void OnIsSpinningChanged(IActor actor, bool isSpinning)
    {
        if (!isSpinning) return;
        // Counts each start that comes while this state is active, manual or automatic.
        // State_SpinIntro waits on this total.
        DS_SpinEventGlobalPersistent.GlobalSingle.SpinEventTotalSpinCount.Value++;
        EnableButtons(false);
        // A spin may start before the last routine has enabled the buttons; left running, that
        // routine could enable them during the new spin.
        StopRoutine(_spinRoutine);
        _spinRoutine = StartRoutine(SpinRoutine());
    }

    /// <summary>
    /// Waits until 90% of the spin time has passed, fades the window in to 0.8 and, one second
    /// after that fade began, out again. The buttons return only when spinning and collecting are
    /// over and the machine is ready.
    /// </summary>
    IEnumerator SpinRoutine()
    {
        var spin = _spin.Required;
        while (spin.SpinTimer!.Percentage < FocusFrom) yield return Wait.Frame;
        _focusWindow.sceneObject.SetActive(true);
        _focusWindow.Alpha = 0;
        _focusWindow.FadeTo(FocusAlpha, FadeSeconds);
        yield return Wait.Seconds(FocusSeconds);
        _focusWindow.FadeTo(0, FadeSeconds);
        while (spin is not { IsSpinning: false, IsCollecting: false, ReadyToSpin: true }) yield return Wait.Frame;
        _focusWindow.sceneObject.SetActive(false);
        yield return Wait.Frame;
        EnableButtons(true);
    }
}

/// <summary>The machine of the fair without a ticket.</summary>
public class State_SpinEventPanelNotAbleToSpin : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_SpinPanel> _spinPanel = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        // The state machine starts in this state, so the buttons cannot depend on the exit of the
        // able state to be disabled.
        foreach (var button in _spinPanel.Required.SpinButtons) button.IsInteractable = false;
    }
}

/// <summary>Changes a ticket into a spin.</summary>
static class SpinEventTickets
{
    /// <summary>
    /// Tests neither readiness nor the ticket count; that is up to the callers. The ticket goes
    /// before the request, so whoever handles the request sees the lower count: 0 with the last
    /// ticket.
    /// </summary>
    public static void Spin(IActor machine, EventField spinRequest)
    {
        DefaultPlayerInventory.RemoveItem(DS_SpinEventGlobal.GlobalSingle.SpinEventTicketItemKey, 1, false);
        spinRequest.Raise(machine);
    }
}

/// <summary>Holding the spin button starts spin after spin, until the next press or the last ticket.</summary>
public class State_SpinEventPanelAutoSpin : MonoStateComponent
{
    const float SecondsToHold = 0.5f, Pause = 0.1f;

    [Authored] EventField _spinRequest = new();
    [Authored] PointerDownUpBehaviour _spinButtonPointer;
    [Authored] AudioSource _autoSpinActivatedSound;
    [Authored] List<SceneObject> _autoTexts = [], _spinTexts = [];
    DS_Spin _spin = null!;
    Routine? _watch;
    bool _isAutoSpinActive;

    public bool IsAutoSpinActive
    {
        get => _isAutoSpinActive;
        private set
        {
            // There is no test for an equal value, because OnEnter assigns false to bring the
            // texts in line with the flag.
            _isAutoSpinActive = value;
            foreach (var text in _autoTexts) text.SetActive(value);
            foreach (var text in _spinTexts) text.SetActive(!value);
        }
    }

    /// <summary>
    /// Looks beyond the button, because the finger may slide off it before it is lifted, and a
    /// later press anywhere ends the automatic spins.
    /// </summary>
    bool IsAnythingPressed => Touches.Count > 0 || Mouse.IsHeld() || _spinButtonPointer.IsPointerDown;

    protected override void OnEnter()
    {
        base.OnEnter();
        _spin = GlobalDataSets.GetDataSet<DS_Spin>();
        _spinButtonPointer.onPointerDown += OnSpinButtonPointerDown;
        _spinButtonPointer.onPointerUp += OnSpinButtonPointerUp;
        _spin.onReadyToSpinChanged += OnReadyToSpinChanged;
        IsAutoSpinActive = false;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _spinButtonPointer.onPointerDown -= OnSpinButtonPointerDown;
        _spinButtonPointer.onPointerUp -= OnSpinButtonPointerUp;
        _spin.onReadyToSpinChanged -= OnReadyToSpinChanged;
        StopAllRoutines();
        _autoSpinActivatedSound.Stop();
        IsAutoSpinActive = false;
    }

    void OnSpinButtonPointerDown(PointerEvent pointer)
    {
        // Running automatic spins end with this press, and a new hold is timed; holding for 0.5
        // seconds starts them anew.
        StopRoutine(_watch);
        IsAutoSpinActive = false;
        _watch = StartRoutine(AutoSpinTrigger());
    }

    void OnSpinButtonPointerUp(PointerEvent? pointer)
    {
        // Once automatic spins are on, the watch must outlive the release, as it still waits for
        // the next press.
        if (IsAutoSpinActive) return;
        StopRoutine(_watch);
        _autoSpinActivatedSound.Stop();
    }

    /// <summary>
    /// Goes through three waits: the hold, the release of everything, and the next press. The
    /// second is needed because the finger is still down after the hold and would otherwise count
    /// as the press that ends the automatic spins.
    /// </summary>
    IEnumerator AutoSpinTrigger()
    {
        for (var held = 0f; held < SecondsToHold; held += Clock.Delta)
        {
            yield return Wait.Frame;
            if (!_spinButtonPointer.IsPointerDown) yield break;
        }
        IsAutoSpinActive = true;
        _autoSpinActivatedSound.Play();
        while (IsAnythingPressed) yield return Wait.Frame;
        Log.Info("Finger is lifted");
        yield return Wait.Frame;
        while (!IsAnythingPressed) yield return Wait.Frame;
        Log.Info("Finger is lifted again, stopping auto spin");
        IsAutoSpinActive = false;
    }

    void OnReadyToSpinChanged(IActor actor, bool isReady)
    {
        // An automatic spin starts when the machine becomes ready again after the spin before;
        // switching the mode on starts none by itself.
        if (!isReady || !IsAutoSpinActive) return;
        if (SM_SpinEventPanel.IsAbleToSpin) StartRoutine(SpinSoon());
        else
        {
            // Without a ticket no further spin comes, so the watch for the next press has to end
            // too.
            StopRoutine(_watch);
            IsAutoSpinActive = false;
        }
    }

    // During the pause, the player may have ended the automatic spins or pressed the button.
    IEnumerator SpinSoon()
    {
        yield return Wait.Seconds(Pause);
        if (IsAutoSpinActive && _spin.ReadyToSpin && SM_SpinEventPanel.IsAbleToSpin) SpinEventTickets.Spin(Actor, _spinRequest);
    }
}

/// <summary>Shakes the view when the reels start and when they pay.</summary>
public class State_SpinEventPanelEffects : MonoStateComponent
{
    const float SecondsToPay = 1.25f;
    static readonly Vector3 _start = new(0, 0.02f, 0), _pay = new(0.075f, 0.075f, 0);

    [Authored] ImpulseSource _spinScreenShake;

    protected override void OnEnter()
    {
        base.OnEnter();
        var spin = GlobalDataSets.GetDataSet<DS_Spin>();
        spin.onIsSpinningChanged += OnSpinStateChanged;
        spin.onIsCollectingChanged += OnCollectStateChanged;
        UntilExit(() =>
        {
            spin.onIsSpinningChanged -= OnSpinStateChanged;
            spin.onIsCollectingChanged -= OnCollectStateChanged;
            StopAllRoutines();
        });
    }

    void OnSpinStateChanged(IActor actor, bool isSpinning)
    {
        if (isSpinning) StartRoutine(DelayedImpulse(0, _start));
    }

    void OnCollectStateChanged(IActor actor, bool isCollecting)
    {
        if (isCollecting) StartRoutine(DelayedImpulse(SecondsToPay, _pay));
    }

    IEnumerator DelayedImpulse(float delay, Vector3 velocity)
    {
        yield return Wait.Seconds(delay);
        // The camera's place is read after the delay, so the shake starts from where the camera is
        // then.
        _spinScreenShake.RaiseAt(Camera.Main!.transform.Position, velocity);
    }
}

/// <summary>Lights the lamp of the prizes that come most often now.</summary>
public class State_SpinEventTierLamps : MonoStateComponent
{
    [Authored] SceneObject _low, _middle, _high, _bombs;

    protected override void OnEnter()
    {
        base.OnEnter();
        var settings = DS_SpinEventGlobal.GlobalSingle;
        settings.onSelectedItemTierChanged += Show;
        UntilExit(() => settings.onSelectedItemTierChanged -= Show);
        // The event reports later changes, so the current tier is shown here. A tier that equals
        // none of the four leaves the lamps dark.
        Show(settings.SelectedItemTier, settings.SelectedItemTier);
    }

    void Show(SpinEventItemTier old, SpinEventItemTier tier)
    {
        var settings = DS_SpinEventGlobal.GlobalSingle;
        _low.SetActive(tier == settings.LowTierItems);
        _middle.SetActive(tier == settings.MidTierItems);
        _high.SetActive(tier == settings.HighTierItems);
        _bombs.SetActive(tier == settings.BombHighPossibilityItems);
    }
}

/// <summary>Lights up the button that starts a run while the player has no ticket.</summary>
public class State_SpinEventDigHint : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ReleaseLogic> _releaseLogic = DSGetter<DS_ReleaseLogic>.SingleGlobal();
    [Authored] SceneObject _glowingReleaseButtonImage;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Kept in locals, so that the exit unregisters from the same key and list that were
        // registered.
        var (ticket, blocking) = (DS_SpinEventGlobal.GlobalSingle.SpinEventTicketItemKey, _releaseLogic.Required.Blocking);
        DefaultPlayerInventory.RegisterItemChange(ticket, OnSpinEventTicketChanged);
        blocking.onChange += OnBlockingChanged;
        UntilExit(() =>
        {
            DefaultPlayerInventory.UnregisterItemChange(ticket, OnSpinEventTicketChanged);
            blocking.onChange -= OnBlockingChanged;
        });
        Show();
    }

    void OnSpinEventTicketChanged(string itemKey, int oldCount, int newCount) => Show();
    /// <summary>
    /// Either side can change alone. When the introduction's last free ticket is spent, the count
    /// is 0 but the block keeps the light off; when the block goes, this call turns it on.
    /// </summary>
    void OnBlockingChanged(SignalingList<INorvaneObject, INorvaneObject> blocking) => Show();

    // While something blocks the start, there is no button to light up.
    void Show() => _glowingReleaseButtonImage.SetActive(!SM_SpinEventPanel.IsAbleToSpin && _releaseLogic.Required.Blocking.Count == 0);
}
