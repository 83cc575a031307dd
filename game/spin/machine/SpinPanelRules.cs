/*
 * Decides what the reels can give, whether the machine can be used, how a spin is paid for and
 * what is shown during the wait. SM_SpinPanel asks SpinTimes in its update, while the reels are
 * ready, and enters its able or not-able state. With a spin at hand, the button takes one spin
 * item and raises the spin request; a rewarded clip adds such an item and moves the time of the
 * next clip. The states meet in shared data: DS_Spin for the reels, the player's inventory for the
 * spins and DS_BlastrixSpinPersistent for the waiting time.
 */
namespace Blastrix;

/// <summary>Gives the reels their prizes, each with its current weight.</summary>
[ListedBefore(typeof(State_FillGridOnEnter))]
public class State_SpinPanelSetRepList : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    [Authored, Resolved] DSGetter<DS_BlastrixSpin> _blastrixSpin = DSGetter<DS_BlastrixSpin>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        var settings = _blastrixSpin.Required;
        // Built anew on entry, so the rules are asked again and no weight is left over from an
        // earlier entry.
        Dictionary<ItemKeyProvider, int> weights = [];
        foreach (var list in settings.SpinIncludedRepresentations)
            foreach (var pair in list.Pairs)
                if (pair.KeyProvider != settings.CurrencyItemGiver)
                    Add(pair.KeyProvider!, pair.DataContext!.GetDataSet<DS_ItemBoxGivenItem>());
        foreach (var giver in settings.SpinIncludedItemGivers) Add(giver, giver.GetDataSet<DS_ItemBoxGivenItem>());
        _spin.Required.SpinItemFrequencyMap = weights;
        FinishIfNot();

        // Leaves out an item whose rule refuses the current multiplier. An item that is listed
        // twice has one entry, and the last rule that accepts it sets the weight.
        void Add(ItemKeyProvider item, DS_ItemBoxGivenItem rule)
        {
            if (rule.CanGiveItem(settings.SpinValueMultiplier)) weights[item] = rule.GetBaseFrequency(settings.SpinValueMultiplier);
        }
    }
}

/// <summary>Switches between the looks of a machine that can be used, and of one that cannot. Never during a spin.</summary>
public class SM_SpinPanel : BranchMonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    [Authored] StateField _able = new(), _notAble = new();
    [Authored] SceneObject _ableLook, _notAbleLook;

    protected override IActorState? InitialState => Choose();

    protected override void OnInitialize(ISOPool? pool)
    {
        _able.InitializeIfNeedsInitialize(pool);
        _notAble.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnAfterInitialStateEntered() => RegisterUpdate(UpdateMode.Update, Evaluate);

    void Evaluate()
    {
        // Taking the last spin makes SpinTimes say no at once. Without this check, the able state
        // would be left while the reels are still turning.
        if (_spin.Required.ReadyToSpin) SwitchStateIfNotEntered(Choose());
    }

    /// <summary>
    /// Also switches the two looks, so calling it is more than a question. The look and the
    /// returned state come from the same answer and can't disagree.
    /// </summary>
    IActorState Choose()
    {
        var isAble = SpinTimes.IsAbleToSpin;
        _ableLook.SetActive(isAble);
        _notAbleLook.SetActive(!isAble);
        return (isAble ? _able : _notAble).State;
    }
}

/// <summary>The machine while the player has a spin, or can get one for a clip.</summary>
public class State_BrixAbleToSpin : MonoStateComponent
{
    const float FocusFrom = 0.9f, FocusAlpha = 0.8f, FadeSeconds = 0.5f, FocusSeconds = 2;

    [Authored, Resolved] DSGetter<DS_SpinPanel> _spinPanel = new();
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    [Authored, Resolved] DSGetter<DS_BlastrixSpin> _brixSpin = DSGetter<DS_BlastrixSpin>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_BlastrixSpinPersistent> _brixSpinPersistent = DSGetter<DS_BlastrixSpinPersistent>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _spinKey = new();
    /// <summary>Leaves only the middle row bright.</summary>
    [Authored] CanvasGroup _focusWindow;
    [Authored] EventField _spinRequest = new();

    /// <summary>
    /// Counts spin items only. SpinTimes.IsAbleToSpin is also true when a clip could give one.
    /// </summary>
    bool HasSpin => DefaultPlayerInventory.GetItemCount(_spinKey.Value) > 0;

    protected override void OnEnter()
    {
        base.OnEnter();
        var panel = _spinPanel.Required;
        foreach (var button in panel.SpinButtons) button.Clicked += OnSpinButton;
        foreach (var button in panel.SpecialSpinButtons) button.Clicked += OnRVSpinButton;
        ShowButtons();
        // The player may also win a spin, or get one in a letter.
        DefaultPlayerInventory.RegisterItemChange(_spinKey.Value, OnSpinsChanged);
    }

    /// <summary>
    /// Undoes the subscriptions of OnEnter. The focus window is hidden by hand because the routine
    /// that would hide it is stopped here, perhaps halfway.
    /// </summary>
    protected override void OnExit()
    {
        base.OnExit();
        DefaultPlayerInventory.UnregisterItemChange(_spinKey.Value, OnSpinsChanged);
        foreach (var button in _spinPanel.Required.SpinButtons) button.Clicked -= OnSpinButton;
        foreach (var button in _spinPanel.Required.SpecialSpinButtons) button.Clicked -= OnRVSpinButton;
        StopAllRoutines();
        Tweens.Kill(_focusWindow);
        _focusWindow.sceneObject.SetActive(false);
    }

    public void OnSpinButton()
    {
        // Checked before anything is taken, so a click during a spin or without a spin item costs
        // nothing.
        if (!HasSpin || !_spin.Required.ReadyToSpin) return;
        _brixSpinPersistent.Required.TotalSpinCount++;
        DefaultPlayerInventory.RemoveItem(_spinKey.Value, 1, false);
        _spinRequest.Raise(Actor);
        ShowButtons();
        StartRoutine(FocusRoutine());
    }

    public void OnRVSpinButton() => EnRewardedVideoProvider.TryShowRewarded("Spin", OnAfterRewarded);

    /// <summary>
    /// Runs when the clip is over, which may be after this state was left. The spin and the new
    /// waiting time are therefore booked in any case, and only the buttons depend on IsRunning.
    /// With 24 hours, a clip that ends at 15:00 puts the next one at 15:00 on the following day.
    /// The spin item itself can be used at once.
    /// </summary>
    public void OnAfterRewarded(bool rewarded)
    {
        if (!rewarded) return;
        _brixSpinPersistent.Required.NextSpinDrop = Clock.LocalTime.AddHours(_brixSpin.Required.SpinDropTimeInHours);
        DefaultPlayerInventory.AddItem(_spinKey.Value, 1, false);
        if (IsRunning) ShowButtons();
    }

    void OnSpinsChanged(string key, int oldCount, int newCount) => ShowButtons();

    /// <summary>
    /// The two kinds of buttons are shown in turn. With one spin item, the spin buttons appear.
    /// With none and the waiting time over, the clip buttons do. With none and time still left, the
    /// spin buttons stay visible, but OnSpinButton ignores the click.
    /// </summary>
    void ShowButtons()
    {
        // During the last spin, there may be neither another one nor a clip for it.
        var offersClip = !HasSpin && SpinTimes.IsAbleToSpin;
        foreach (var button in _spinPanel.Required.SpinButtons) button.sceneObject.SetActive(!offersClip);
        foreach (var button in _spinPanel.Required.SpecialSpinButtons) button.sceneObject.SetActive(offersClip);
    }

    /// <summary>
    /// Waits until 90 percent of the spin's time has passed, then fades the window in. FocusSeconds
    /// includes the fade: 0.5 seconds in, 1.5 seconds at full strength, then 0.5 seconds out, 2.5
    /// in all.
    /// </summary>
    IEnumerator FocusRoutine()
    {
        while (_spin.Required.SpinTimer!.Percentage < FocusFrom) yield return Wait.Frame;
        _focusWindow.sceneObject.SetActive(true);
        _focusWindow.Alpha = 0;
        _focusWindow.FadeTo(FocusAlpha, FadeSeconds);
        yield return Wait.Seconds(FocusSeconds);
        _focusWindow.FadeTo(0, FadeSeconds);
        yield return Wait.Seconds(FadeSeconds);
        _focusWindow.sceneObject.SetActive(false);
    }
}

/// <summary>The machine while the player has to wait: shows for how long.</summary>
public class State_NotBrixAbleToSpin : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_SpinPanel> _spinPanel = new();
    [Authored] SpinMachineTextDisplay _timeTextDisplay;
    /// <summary>
    /// The display that was active before the time was shown, or null if there was none. OnExit
    /// puts it back.
    /// </summary>
    ISpinMachineDisplay? _replaced;

    protected override void OnEnter()
    {
        base.OnEnter();
        foreach (var button in _spinPanel.Required.CloseButtons) button.IsInteractable = true;
        StartRoutine(WaitRoutine());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
        var panel = _spinPanel.Required;
        // If other code has put its own display in place, that one stays and nothing is restored.
        if (!ReferenceEquals(panel.ActiveDisplay, _timeTextDisplay)) return;
        _timeTextDisplay.IsActive = false;
        panel.ActiveDisplay = _replaced;
        _replaced?.IsActive = true;
    }

    /// <summary>
    /// Calls Show on every round, so the time comes back within about a second if another display
    /// has taken its place. It waits in real time, so the countdown goes on while game time stands
    /// still.
    /// </summary>
    IEnumerator WaitRoutine()
    {
        while (true)
        {
            Show();
            var left = SpinTimes.Remaining;
            _timeTextDisplay.SetText(left.FormatHours("{0:D2}:{1:D2}"));
            yield return Wait.RealSeconds(1);
        }
    }

    void Show()
    {
        var panel = _spinPanel.Required;
        // Without this check, the second round would store the time display as the replaced one,
        // and OnExit would bring it back instead of the former display.
        if (ReferenceEquals(panel.ActiveDisplay, _timeTextDisplay)) return;
        _replaced = panel.ActiveDisplay;
        _replaced?.IsActive = false;
        panel.ActiveDisplay = _timeTextDisplay;
        _timeTextDisplay.IsActive = true;
    }
}

/// <summary>Vibrates when the reels start and stop.</summary>
public class State_SpinVibrate : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    [Authored] float _cooldown = 0.1f;
    float _lastPlayed;

    protected override void OnEnter()
    {
        base.OnEnter();
        BlastrixHaptic.PlayPreset(BlastrixHapticType.Light);
        var spin = _spin.Required;
        // Lets the first column through whatever the clock says, since the difference is then
        // infinite.
        _lastPlayed = float.NegativeInfinity;
        spin.onIsSpinningChanged += OnIsSpinningChanged;
        spin.onColumnSpinningEnded += OnColumnSpinningEnded;
        UntilExit(() =>
        {
            spin.onIsSpinningChanged -= OnIsSpinningChanged;
            spin.onColumnSpinningEnded -= OnColumnSpinningEnded;
        });
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        BlastrixHaptic.PlayPreset(BlastrixHapticType.Heavy);
    }

    void OnIsSpinningChanged(IActor actor, bool isSpinning) =>
        BlastrixHaptic.PlayPreset(isSpinning ? BlastrixHapticType.Heavy : BlastrixHapticType.Light);

    /// <summary>
    /// Merges stops that come close together. With a cooldown of 0.1, stops at 1.00, 1.05 and 1.12
    /// seconds give two pulses: the second is dropped and doesn't restart the cooldown, so the
    /// third is measured from 1.00.
    /// </summary>
    void OnColumnSpinningEnded()
    {
        // Game time stands still behind a panel.
        if (Clock.RealNow - _lastPlayed < _cooldown) return;
        _lastPlayed = Clock.RealNow;
        BlastrixHaptic.PlayPreset(BlastrixHapticType.Light);
    }
}
