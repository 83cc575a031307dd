namespace Blastrix;

/// <summary>Scrolls a list with the up and down arrow keys or W and S, unless something covers the list.</summary>
public class ListArrowKeys : Component
{
    /// <summary>In view heights.</summary>
    const float PerSecond = 1.4f;

    [Authored] ScrollList _list;

    protected override void WhenTicked()
    {
        var direction = Held(Key.Up, Key.W) - Held(Key.Down, Key.S);
        if (direction == 0 || !_list.Content.IsAlive() || !IsInFront) return;
        var view = ((RectTransform)_list.transform).Rect.Height;
        var hidden = _list.Content.Rect.Height - view;
        if (hidden <= 0) return;
        Tweens.Kill(_list);
        _list.Stop();
        _list.VerticalPosition = Math.Clamp(_list.VerticalPosition + direction * PerSecond * view / hidden * Clock.RealDelta, 0, 1);
    }

    bool IsInFront => Pointers.HitTest(OnScreen.CenterOf(_list.transform)) is { } hit && hit.transform.IsChildOf(_list.transform);
    static int Held(Key key, Key other) => Keyboard.IsHeld(key) || Keyboard.IsHeld(other) ? 1 : 0;
}
