namespace Engine;

/// <summary>
/// Base class for interactive widgets. It shows their state: they rise and become brighter under the mouse, sink when pressed, and turn
/// grey while disabled.
/// </summary>
public abstract class Control : Component
{
    const float DoubleClickSeconds = 0.5f;

    static readonly Color _grey = new(0.72f, 0.72f, 0.78f);
    /// <summary>Shared by all widgets, so that a click sound is played to the end even if the click has closed the panel.</summary>
    static readonly SoundChannel _voice = new(Sound.Mixer, AudioMixer.Main.Effects) { BypassReverb = true };

    [Authored] bool _isInteractable = true;
    [Authored] Sprite? _disabledSprite;
    [Authored] float _lip = 10;
    [Authored] float _lift = 6;
    [Authored] AudioClip? _clickSound;
    [Authored] AudioClip? _refusalSound;

    int _presses;
    bool _couldInteract;
    float _clickedAt = float.NegativeInfinity;

    /// <summary>Whether the widget itself is enabled. Parent groups can disable it too.</summary>
    public bool IsInteractable
    {
        get => _isInteractable;
        set
        {
            if (_isInteractable == value) return;
            _isInteractable = value;
            MarkLookChanged();
        }
    }

    /// <summary>The sprite while it is disabled. Without one, it turns grey.</summary>
    public Sprite? DisabledSprite
    {
        get => _disabledSprite;
        set
        {
            _disabledSprite = value;
            MarkLookChanged();
        }
    }

    /// <summary>How far it sinks when pressed.</summary>
    public float Lip { get => _lip; set => _lip = value; }
    /// <summary>How far it rises under the mouse.</summary>
    public float Lift { get => _lift; set => _lift = value; }

    /// <summary>Whether it can be used now: it is active and enabled, and so are its groups.</summary>
    public bool CanInteract => IsActiveAndEnabled && _isInteractable && CanvasGroup.AllowInteraction(transform);

    public bool IsPressed => _presses > 0;

    /// <summary>
    /// Whether the last click came right after another one. What the first click has opened, such a click must not close.
    /// </summary>
    public bool IsDoubleClick { get; private set; }

    /// <summary>Whether the mouse is over it.</summary>
    public bool IsHovered => Pointers.Hovered == this;

    /// <summary>The sound of a click.</summary>
    public AudioClip? ClickSound { get => _clickSound; set => _clickSound = value; }

    /// <summary>The sound of a click while it is disabled.</summary>
    public AudioClip? RefusalSound { get => _refusalSound; set => _refusalSound = value; }

    /// <summary>
    /// Returns whether the current press counts as a click, and plays the click sound if so. The widget must have been enabled both when it
    /// was pressed and when it was released.
    /// </summary>
    protected bool TakeClick()
    {
        if (!_couldInteract || !CanInteract)
        {
            if (!_couldInteract) Refuse();
            return false;
        }
        IsDoubleClick = Clock.RealNow - _clickedAt < DoubleClickSeconds;
        _clickedAt = Clock.RealNow;
        _voice.PlayOneShot(_clickSound);
        return true;
    }

    /// <summary>Plays the refusal sound, unless this is a double click on a widget that the first click has disabled.</summary>
    internal void Refuse()
    {
        if (Clock.RealNow - _clickedAt > DoubleClickSeconds) _voice.PlayOneShot(_refusalSound);
    }

    /// <summary>How far it has sunk, including everything on it.</summary>
    internal float Depth { get; private set; }

    internal void MarkLookChanged()
    {
        if (transform is RectTransform { control: not null } rect) Canvas.MarkOrderChanged(rect);
    }

    /// <summary>Updates the visuals to the current state. Called while the canvas collects its graphics.</summary>
    internal virtual void RefreshLook()
    {
        var works = _isInteractable && CanvasGroup.AllowInteraction(transform);
        Depth = !works ? 0 : IsPressed ? _lip : Pointers.Hovered == this ? -_lift : 0;
        if (((RectTransform)transform).graphic is not { } graphic) return;
        graphic.Sink(Depth);
        graphic.Highlight(works && Pointers.Hovered == this);
        if (graphic is Image image) image.StateSprite = works ? null : _disabledSprite;
        graphic.Tint = works || _disabledSprite is not null ? Color.White : _grey;
    }

    /// <summary>Called when a finger starts or stops pressing the widget.</summary>
    internal static void PressChanged(PointerEvent pointer, bool isPressed)
    {
        if (isPressed)
        {
            pointer.control = pointer.Hit?.GetComponentInParent<Control>();
            if (pointer.control is not { } control) return;
            control._presses++;
            control._couldInteract = control.CanInteract;
            control.MarkLookChanged();
        }
        else if (pointer.control is { } control)
        {
            pointer.control = null;
            control._presses = Math.Max(0, control._presses - 1);
            control.MarkLookChanged();
        }
    }

    protected internal override void WhenEnabled()
    {
        if (transform is not RectTransform rect) return;
        rect.control = this;
        MarkLookChanged();
    }

    protected internal override void WhenDisabled()
    {
        _presses = 0;
        if (transform is not RectTransform rect) return;
        if (rect.control == this) rect.control = null;
        Canvas.MarkOrderChanged(rect);
    }
}

/// <summary>A switch with two states.</summary>
public sealed class Toggle : Control, IPointerClick
{
    const float SlideTime = 0.1f;

    [Authored] bool _isOn;
    [Authored] Sprite? _onSprite;
    [Authored] Sprite? _offSprite;
    [Authored] SceneObject? _mark;
    [Authored] RectTransform? _knob;

    float _knobAt = -1;

    /// <summary>Raised once when the state changes, by a click or by code.</summary>
    public event Action<bool>? Changed;

    public bool IsOn
    {
        get => _isOn;
        set
        {
            if (_isOn == value) return;
            SetQuietly(value);
            if (Changed is not { } listeners) return;
            foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, value, this);
        }
    }

    /// <summary>The sprites of its own image in the two states.</summary>
    public (Sprite? On, Sprite? Off) Sprites
    {
        get => (_onSprite, _offSprite);
        set
        {
            (_onSprite, _offSprite) = value;
            Show();
        }
    }

    /// <summary>An object that is only visible while the toggle is on.</summary>
    public SceneObject? Mark
    {
        get => _mark;
        set
        {
            _mark = value;
            Show();
        }
    }

    /// <summary>A knob that moves from left to right when the toggle is switched on.</summary>
    public RectTransform? Knob
    {
        get => _knob;
        set
        {
            _knob = value;
            _knobAt = -1;
            Show();
        }
    }

    /// <summary>Changes the state without raising an event.</summary>
    public void SetQuietly(bool isOn)
    {
        _isOn = isOn;
        Show();
    }

    void Show()
    {
        if ((_isOn ? _onSprite : _offSprite) is { } sprite && TryGetComponent<Image>(out var image)) image.Sprite = sprite;
        if (_mark.IsAlive()) _mark.SetActive(_isOn);
        if (_knobAt < 0) MoveKnob(1);
    }

    void MoveKnob(float step)
    {
        var end = _isOn ? 1f : 0;
        if (_knobAt == end || !_knob.IsAlive()) return;
        _knobAt = _knobAt < end ? Math.Min(end, Math.Max(0, _knobAt) + step) : Math.Max(end, _knobAt - step);
        _knob.AnchorMin = _knob.AnchorMin with { X = _knobAt };
        _knob.AnchorMax = _knob.AnchorMax with { X = _knobAt };
        _knob.Pivot = _knob.Pivot with { X = _knobAt };
    }

    protected internal override void WhenLateTicked() => MoveKnob(Clock.RealDelta / SlideTime);

    protected internal override void WhenEnabled()
    {
        base.WhenEnabled();
        Show();
    }

    void IPointerClick.OnPointerClick(PointerEvent pointer)
    {
        if (TakeClick()) IsOn = !_isOn;
    }
}
