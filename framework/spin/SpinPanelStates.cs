/*
 * Keeps a spin machine's panel in step with the spin and with the player's stock of spins. The
 * states only react: they subscribe to DS_Spin, the first also to the inventory, and undo this on
 * exit. As the events report changes alone, the label and the buttons are also set once on entry.
 * The sounds need SpinTimer to be set before spinning is announced, because they read its duration
 * in the handler.
 */
namespace Norvane;

/// <summary>Shows the number of free spins, or the label for when there are none.</summary>
public class State_SpinMachineDisplaysControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_SpinPanel> _panel = new();
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    [Authored, Resolved] DSVarGetter<ItemKeyProvider> _spinItemKey = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        // Read once, so that the exit unregisters the same key even if the variable has changed by
        // then.
        var (key, spin) = (_spinItemKey.Value, _spin.Required);
        DefaultPlayerInventory.RegisterItemChange(key, OnCountChange);
        spin.onReadyToSpinChanged += ReadyToSpawnChanged;
        UntilExit(() =>
        {
            DefaultPlayerInventory.UnregisterItemChange(key, OnCountChange);
            spin.onReadyToSpinChanged -= ReadyToSpawnChanged;
        });
        SetButtonDisplay();
    }

    protected override void OnExit()
    {
        base.OnExit();
        var panel = _panel.Required;
        panel.ActiveDisplay?.IsActive = false;
        // Cleared so that the next entry can pick any label again.
        panel.ActiveDisplay = null;
    }

    public void SetButtonDisplay()
    {
        var count = DefaultPlayerInventory.GetItemCount(_spinItemKey.Value);
        var panel = _panel.Required;
        // Skips the active label, so that a new count slides in on a second one. With free labels
        // A and B and A showing 5, a drop to 4 puts 4 on B, and the next change returns to A. With
        // no other label in the list, what is shown stays.
        var next =
            (count < 1 ? panel.PaidSpinDisplays : panel.FreeSpinDisplays).Find(label => !ReferenceEquals(label, panel.ActiveDisplay));
        if (next is null) return;
        panel.ActiveDisplay?.IsActive = false;
        panel.ActiveDisplay = next;
        next.IsActive = true;
        // A paid label keeps its own text.
        if (count > 0) next.SetText(count.ToString());
    }

    void OnCountChange(string key, int oldCount, int newCount) => SetButtonDisplay();

    void ReadyToSpawnChanged(IActor actor, bool ready)
    {
        var panel = _panel.Required;
        // Only a missing display or one from outside both lists is replaced. A label already in
        // place stays, since SetButtonDisplay would swap it for another without a new count.
        if (ready && !(panel.ActiveDisplay is SpinMachineTextDisplay label
            && (panel.FreeSpinDisplays.Contains(label) || panel.PaidSpinDisplays.Contains(label))))
            SetButtonDisplay();
    }
}

/// <summary>Disables the machine's buttons during a spin, including those that would close it.</summary>
public class State_SpinPanelButtonsControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    [Authored, Resolved] DSGetter<DS_SpinPanel> _panel = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        EvaluateButtons();
        var spin = _spin.Required;
        spin.onReadyToSpinChanged += ReadyToSpinChanged;
        UntilExit(() => spin.onReadyToSpinChanged -= ReadyToSpinChanged);
    }

    public void EvaluateButtons()
    {
        var (panel, ready) = (_panel.Required, _spin.Required.ReadyToSpin);
        foreach (var buttons in (ReadOnlySpan<List<Button>>)[panel.SpinButtons, panel.SpecialSpinButtons, panel.CloseButtons])
            foreach (var button in buttons) button.IsInteractable = ready;
    }

    void ReadyToSpinChanged(IActor actor, bool value) => EvaluateButtons();
}

/// <summary>The sounds of a spin. It finishes at once, and plays them until it exits.</summary>
public class State_SpinSound : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_Spin> _spin = new();
    [Authored] AudioSource _columnEnd, _spinEnd, _itemCollectStart, _itemCollect, _spinStart, _spinClose;
    /// <summary>The turning reels. It ends together with the spin, so it must be longer than the longest spin.</summary>
    [Authored] AudioClip _spinSound;
    [Authored] AudioSource _audioSource;
    /// <summary>
    /// Separate from the pop delay of State_CollectGridMidLine, so the two must be tuned together.
    /// </summary>
    [Authored] float _itemCollectSoundDelay = 0.5f;

    protected override void OnEnter()
    {
        base.OnEnter();
        var spin = _spin.Required;
        spin.onIsSpinningChanged += OnIsSpinningChanged;
        spin.onColumnSpinningEnded += OnColumnSpinningEnded;
        spin.onIsCollectingChanged += OnIsCollectingChanged;
        UntilExit(() =>
        {
            spin.onIsSpinningChanged -= OnIsSpinningChanged;
            spin.onColumnSpinningEnded -= OnColumnSpinningEnded;
            spin.onIsCollectingChanged -= OnIsCollectingChanged;
        });
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _spinClose.Play();
    }

    void OnIsSpinningChanged(IActor actor, bool spinning)
    {
        if (!spinning)
        {
            _spinEnd.Play();
            return;
        }
        _spinStart.Play();
        _audioSource.Clip = _spinSound;
        _audioSource.Play();
        // Starts inside the clip so that both end together: with a clip of 8 seconds and a slowest
        // reel of 6, playback begins at 2. A shorter clip begins at 0.
        _audioSource.Time = Math.Max(0, _spinSound.Length - _spin.Required.SpinTimer!.Duration);
    }

    void OnIsCollectingChanged(IActor actor, bool collecting)
    {
        if (!collecting) return;
        _itemCollectStart.Play();
        StartRoutine(PlayCollected());
    }

    void OnColumnSpinningEnded() => _columnEnd.Play();

    IEnumerator PlayCollected()
    {
        yield return Wait.Seconds(_itemCollectSoundDelay);
        _itemCollect.Play();
    }
}
