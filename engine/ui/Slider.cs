namespace Engine;

/// <summary>Shows a share from 0 to 1 as a bar.</summary>
public class Progress : Component
{
    [Authored] RectTransform? _fill;
    [Authored] float _value;

    /// <summary>The filled part of the bar. Its left end is fixed, and its right end moves.</summary>
    public RectTransform? Filling
    {
        get => _fill;
        set
        {
            _fill = value;
            Show();
        }
    }

    public float Value
    {
        get => _value;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (_value == value) return;
            _value = value;
            Show();
        }
    }

    void Show() => Bars.Show(_fill, _value);

    protected internal override void WhenEnabled() => Show();
}

static class Bars
{
    /// <summary>Sets the length of a filling to this share of the bar, but at least to the width of its round ends; 0 hides it.</summary>
    public static void Show(RectTransform? fill, float share)
    {
        if (!fill.IsAlive()) return;
        fill.sceneObject.SetActive(share > 0);
        fill.AnchorMin = fill.AnchorMin with { X = 0 };
        fill.AnchorMax = fill.AnchorMax with { X = share };
    }
}

/// <summary>A slider for choosing a number.</summary>
public sealed class Slider : Control, IPointerDown, IPointerDrag
{
    [Authored] float _minimum;
    [Authored] float _maximum = 1;
    [Authored] float _value;
    [Authored] bool _isWhole;
    [Authored] RectTransform? _fill;
    [Authored] RectTransform? _knob;

    public Slider() => Lip = Lift = 0;

    /// <summary>Raised once when the value changes, by the player or by code.</summary>
    public event Action<float>? Changed;

    public float Minimum { get => _minimum; set => SetRange(value, _maximum); }
    public float Maximum { get => _maximum; set => SetRange(_minimum, value); }
    /// <summary>Whether only integers are allowed.</summary>
    public bool IsWhole { get => _isWhole; set { _isWhole = value; Value = _value; } }

    /// <summary>The filled part of the bar, and the knob at its end.</summary>
    public (RectTransform? Filling, RectTransform? Knob) Parts
    {
        get => (_fill, _knob);
        set
        {
            (_fill, _knob) = value;
            Show();
        }
    }

    public float Value
    {
        get => _value;
        set
        {
            if (!Store(value) || Changed is not { } listeners) return;
            foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, _value, this);
        }
    }

    /// <summary>The value as a share of the range.</summary>
    public float Share
    {
        get => _maximum > _minimum ? (_value - _minimum) / (_maximum - _minimum) : 0;
        set => Value = _minimum + value * (_maximum - _minimum);
    }

    /// <summary>Changes the value without raising an event.</summary>
    public void SetQuietly(float value) => Store(value);

    void SetRange(float minimum, float maximum)
    {
        (_minimum, _maximum) = (minimum, Math.Max(minimum, maximum));
        Value = _value;
        Show();
    }

    bool Store(float value)
    {
        value = Math.Clamp(value, _minimum, _maximum);
        if (_isWhole) value = MathF.Round(value);
        if (value == _value) return false;
        _value = value;
        Show();
        return true;
    }

    void Show()
    {
        Bars.Show(_fill, Share);
        if (!_knob.IsAlive()) return;
        _knob.AnchorMin = _knob.AnchorMin with { X = Share };
        _knob.AnchorMax = _knob.AnchorMax with { X = Share };
    }

    protected internal override void WhenEnabled()
    {
        base.WhenEnabled();
        Show();
    }

    void IPointerDown.OnPointerDown(PointerEvent pointer)
    {
        pointer.DragsAtOnce = true;
        Follow(pointer);
    }

    void IPointerDrag.OnDrag(PointerEvent pointer) => Follow(pointer);

    void Follow(PointerEvent pointer)
    {
        if (!CanInteract) return;
        var bar = _knob.IsAlive() && _knob.ParentRect is { } track ? track : (RectTransform)transform;
        if (bar.Rect.Width > 0 && ScreenPoints.TryToLocal(bar, pointer.Position, pointer.Camera, out var place))
            Share = (place.X - bar.Rect.X) / bar.Rect.Width;
    }
}
