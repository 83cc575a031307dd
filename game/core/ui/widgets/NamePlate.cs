namespace Blastrix;

/// <summary>
/// The name and the key of a button, which appear while the mouse is over it. Who plays with keys also sees them when the button appears
/// and after each key press, for a moment. With a plate, they slide out beside the button, and take its presses too; in the right half of
/// the window, to the left.
/// </summary>
public class NamePlate : Component
{
    const float SlideSeconds = 0.14f, SecondsForKeys = 3;

    [Authored] CanvasGroup _group;
    /// <summary>The plate grows to the width of the content, a row with the name and the key.</summary>
    [Authored] RectTransform? _plate, _content;
    /// <summary>The space on both sides of the content.</summary>
    [Authored] float _margin;
    /// <summary>The name, if it needs the room of the neighbors' keys. It is only shown under the mouse, not after a key.</summary>
    [Authored] SceneObject? _onlyPointed;
    Control _button = null!;
    float _shown, _enabledAt;
    static NamePlate? _pointed;

    static NamePlate() => Statics.OnReset(() => _pointed = null);

    bool AreKeysWanted => Pointers.IsPlayedWithKeys
        && Clock.RealNow - Math.Max(Pointers.KeyPressedAt, _enabledAt) < SecondsForKeys;

    protected override void WhenCreated() => _button = GetComponentInParent<Control>()!;

    protected override void WhenEnabled() => _enabledAt = Clock.RealNow;

    protected override void WhenDisabled()
    {
        if (_pointed == this) _pointed = null;
        Show(0);
    }

    protected override void WhenLateTicked()
    {
        if (_button.IsPressed) return; // a held mouse hovers over nothing
        if (_button.IsHovered) _pointed = this;
        else if (_pointed == this) _pointed = null;
        var hasRoom = _onlyPointed is null || _pointed?._onlyPointed is null;
        var goal = _button.IsHovered || AreKeysWanted && hasRoom ? 1 : 0;
        if (goal == 1) _onlyPointed?.SetActive(_button.IsHovered);
        if (_shown == 0 && goal == 0) return;
        var step = Clock.RealDelta / SlideSeconds;
        Show((_shown + Math.Clamp(goal - _shown, -step, step)).Clamp01());
    }

    void Show(float share)
    {
        _shown = share;
        _group.Alpha = share;
        if (_plate is null || _content is null) return;
        _group.BlocksInput = share == 1;
        var side = transform.Position.X < Screen.Width / 2 ? 0 : 1;
        var end = new Vector2(side, 0.5f);
        foreach (var rect in (ReadOnlySpan<RectTransform>)[_plate, _content])
        {
            rect.SetAnchors(end, end);
            rect.Pivot = end;
        }
        var height = _plate.Size.Y;
        _content.AnchoredPosition = new((side == 0 ? 1 : -1) * (height + _margin), 0);
        _plate.Size = new(height + share * (_content.Size.X + _margin * 2), height);
    }
}
