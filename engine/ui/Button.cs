namespace Engine;

/// <summary>A button for the mouse or a key.</summary>
public sealed class Button : Control, IPointerClick
{
    static readonly List<Button> _enabledButtons = [];

    static Button() => Statics.OnReset(_enabledButtons.Clear);

    [Authored] Key _key;
    [Authored] Key _otherKey;
    [Authored] KeyCap? _keyCap;
    [Authored] float _keyPause;
    [Authored] float _freshLook;
    [Authored] bool _isInSeries;
    [Authored] float _remembersKey;
    bool _isAsleep;

    /// <summary>Raised when the button is pressed and released, if it was enabled both times.</summary>
    public event Action? Clicked;

    /// <summary>This key clicks the button if it is the topmost one with that key and nothing covers it.</summary>
    public Key Key
    {
        get => _key;
        set
        {
            _key = value;
            ShowKey();
        }
    }

    /// <summary>A second key that is not displayed, such as Tab for closing a panel that Tab has opened.</summary>
    public Key OtherKey { get => _otherKey; set => _otherKey = value; }

    /// <summary>
    /// The delay in seconds until a key that has clicked another button can click this one. Without it, quick key presses that close
    /// several panels would also click a button behind them.
    /// </summary>
    public float KeyPause { get => _keyPause; set => _keyPause = value; }

    /// <summary>
    /// The time in seconds for which the button must have been uncovered before presses that were repeated until then can click it, by its
    /// key or in the same place. If they continue, it takes longer. Without it, one press too many for a series of panels would click a
    /// button behind them. Until then, it looks disabled and shows no key cap.
    /// </summary>
    public float FreshLook { get => _freshLook; set => _freshLook = value; }

    /// <summary>
    /// Whether the button closes one of such a series of panels itself. Then repeated presses do not make it wait any longer.
    /// </summary>
    public bool IsInSeries { get => _isInSeries; set => _isInSeries = value; }

    /// <summary>
    /// The time in seconds for which a press of its key counts that nothing has answered, because the button was still covered or inactive.
    /// </summary>
    public float RemembersKey { get => _remembersKey; set => _remembersKey = value; }

    public KeyCap? KeyCap { get => _keyCap; set => _keyCap = value; }

    /// <summary>When it was last covered or inactive, in real time.</summary>
    internal float CoveredAt { get; set; }

    /// <summary>Whether a click or its key would count as one press too many for the panels that have just closed.</summary>
    public bool WantsFreshLook => _freshLook > 0
        && (Pointers.IsLatePress(this, _key) || Pointers.IsLatePress(this, ButtonKeys.PlaceOf(this)));

    internal override bool IsAsleep => _isAsleep;

    /// <summary>The active and enabled buttons, in the order in which they were enabled.</summary>
    public static IReadOnlyList<Button> Enabled => _enabledButtons;

    protected internal override void WhenEnabled()
    {
        base.WhenEnabled();
        _enabledButtons.Add(this);
        CoveredAt = Clock.RealNow;
        ShowKey();
    }

    protected internal override void WhenDisabled()
    {
        base.WhenDisabled();
        _enabledButtons.Remove(this);
    }

    /// <summary>Clicks the button from code, even if it is disabled.</summary>
    public void Click()
    {
        // A listener may add listeners or destroy the button.
        if (Clicked is not { } listeners) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, this);
    }

    internal bool HasKey(Key key) => _key == key || _otherKey == key;

    void IPointerClick.OnPointerClick(PointerEvent pointer)
    {
        if (TakeClick()) Click();
    }

    internal void LookWhetherCovered()
    {
        if (_freshLook == 0) return;
        if (Pointers.HitTest(ButtonKeys.PlaceOf(this))?.transform.IsChildOf(transform) != true) CoveredAt = Clock.RealNow;
        if (_keyCap.IsAlive()) _keyCap.IsTooEarly = Pointers.IsLatePress(this, _key);
        if (_isAsleep == WantsFreshLook) return;
        _isAsleep = !_isAsleep;
        MarkLookChanged();
    }

    void ShowKey()
    {
        if (_keyCap.IsAlive()) _keyCap.Show(_key);
    }
}

/// <summary>Shows the name of a button's key. Its object is inactive if there is nothing to show.</summary>
public sealed class KeyCap : Component
{
    [Authored] Label _label = null!;
    Key _shown;
    bool _isOthers, _isTooEarly;

    public Label Label { get => _label; set => _label = value; }

    /// <summary>Whether another button with the same key is pressed instead.</summary>
    public bool IsOthers
    {
        set
        {
            if (_isOthers == value) return;
            _isOthers = value;
            ShowOrHide();
        }
    }

    /// <summary>Whether the button doesn't react to the key yet.</summary>
    internal bool IsTooEarly
    {
        set
        {
            if (_isTooEarly == value) return;
            _isTooEarly = value;
            ShowOrHide();
        }
    }

    public void Show(Key key)
    {
        _shown = key;
        _label.Text = key switch
        {
            Key.Escape => "Esc",
            >= Key.Digit0 and <= Key.Digit9 => $"{key - Key.Digit0}",
            _ => key.ToString(),
        };
        ShowOrHide();
    }

    void ShowOrHide() => sceneObject.SetActive(_shown != Key.None && !_isOthers && !_isTooEarly);
}
