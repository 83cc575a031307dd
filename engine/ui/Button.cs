namespace Engine;

/// <summary>Something to click, with the mouse or with its key.</summary>
public sealed class Button : Control, IPointerClick
{
    static readonly List<Button> enabledButtons = [];

    static Button() => Statics.OnReset(enabledButtons.Clear);

    [Authored] Key _key;
    [Authored] Key _otherKey;
    [Authored] KeyCap? _keyCap;
    [Authored] float _keyPause;

    /// <summary>Pressed and released on the button, which could be used at both moments.</summary>
    public event Action? Clicked;

    /// <summary>Presses the button while it is the topmost one with this key and nothing covers it.</summary>
    public Key Key
    {
        get => _key;
        set
        {
            _key = value;
            ShowKey();
        }
    }

    /// <summary>Works like the key but is not shown, such as Tab for closing the panel that Tab has opened.</summary>
    public Key OtherKey { get => _otherKey; set => _otherKey = value; }

    /// <summary>
    /// How many seconds after the key has clicked another button it can click this one. So quick presses that close one panel after the
    /// other don't run on into the button behind them.
    /// </summary>
    public float KeyPause { get => _keyPause; set => _keyPause = value; }

    public KeyCap? KeyCap { get => _keyCap; set => _keyCap = value; }

    /// <summary>The buttons that are active and enabled, the oldest first.</summary>
    public static IReadOnlyList<Button> Enabled => enabledButtons;

    protected internal override void WhenEnabled()
    {
        base.WhenEnabled();
        enabledButtons.Add(this);
        ShowKey();
    }

    protected internal override void WhenDisabled()
    {
        base.WhenDisabled();
        enabledButtons.Remove(this);
    }

    /// <summary>Clicks it from code, whatever its state.</summary>
    public void Click()
    {
        // Those who listen may change the list, the button and all around it.
        if (Clicked is not { } listeners) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, this);
    }

    internal bool HasKey(Key key) => _key == key || _otherKey == key;

    void IPointerClick.OnPointerClick(PointerEvent pointer)
    {
        if (TakeClick()) Click();
    }

    void ShowKey()
    {
        if (_keyCap.IsAlive()) _keyCap.Show(_key);
    }
}

/// <summary>Shows the name of a button's key. Its object is inactive while there is nothing to show.</summary>
public sealed class KeyCap : Component
{
    [Authored] Label _label = null!;
    Key shown;
    bool isOthers;

    public Label Label { get => _label; set => _label = value; }

    /// <summary>Whether the key presses another button that has it too.</summary>
    internal bool IsOthers
    {
        set
        {
            if (isOthers == value) return;
            isOthers = value;
            ShowOrHide();
        }
    }

    public void Show(Key key)
    {
        shown = key;
        _label.Text = key switch
        {
            Key.Escape => "Esc",
            >= Key.Digit0 and <= Key.Digit9 => $"{key - Key.Digit0}",
            _ => key.ToString(),
        };
        ShowOrHide();
    }

    void ShowOrHide() => sceneObject.SetActive(shown != Key.None && !isOthers);
}
