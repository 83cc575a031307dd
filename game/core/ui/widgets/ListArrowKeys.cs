namespace Blastrix;

/// <summary>Scrolls a list with the left and right arrow keys or A and D, unless something covers the list.</summary>
public class ListArrowKeys : Component
{
    /// <summary>In view widths.</summary>
    const float PerSecond = 1.4f;

    [Authored] ScrollList _list;

    protected override void WhenTicked()
    {
        var direction = Held(Key.Right, Key.D) - Held(Key.Left, Key.A);
        if (direction == 0 || !_list.Content.IsAlive() || !IsInFront) return;
        var view = ((RectTransform)_list.transform).Rect.Width;
        var hidden = _list.Content.Rect.Width - view;
        if (hidden <= 0) return;
        Tweens.Kill(_list);
        _list.Stop();
        _list.HorizontalPosition = Math.Clamp(_list.HorizontalPosition + direction * PerSecond * view / hidden * Clock.RealDelta, 0, 1);
    }

    bool IsInFront => Pointers.HitTest(OnScreen.CenterOf(_list.transform)) is { } hit && hit.transform.IsChildOf(_list.transform);
    static int Held(Key key, Key other) => Keyboard.IsHeld(key) || Keyboard.IsHeld(other) ? 1 : 0;
}
