namespace Engine;

/// <summary>
/// If several buttons of a scroll list have the same key, shows its name only on the one that it presses: the first visible one.
/// </summary>
public sealed class ListKeyCaps : Component
{
    readonly List<Button> _first = [];
    Mask _view = null!;

    protected internal override void WhenCreated() => _view = GetComponentInParent<Mask>()!;

    protected internal override void WhenLateTicked()
    {
        _first.Clear();
        foreach (var button in Button.Enabled)
            if (HasCap(button)) Compare(button);
        foreach (var button in Button.Enabled)
            if (HasCap(button)) button.KeyCap!.IsOthers = !IsFirst(button);
    }

    bool HasCap(Button button) => button.Key != Key.None && button.KeyCap.IsAlive() && button.transform.IsChildOf(transform);

    void Compare(Button button)
    {
        if (!_view.LetsThrough(ButtonKeys.PlaceOf(button).XYZ())) return;
        for (var i = 0; i < _first.Count; i++)
        {
            if (_first[i].Key != button.Key) continue;
            if (IsBefore(button, _first[i])) _first[i] = button;
            return;
        }
        _first.Add(button);
    }

    bool IsFirst(Button button)
    {
        foreach (var other in _first)
            if (other.Key == button.Key) return other == button;
        return true;
    }

    // In reading order: by rows from the top, and from left to right.
    static bool IsBefore(Button one, Button other)
    {
        var (a, b) = (ButtonKeys.PlaceOf(one), ButtonKeys.PlaceOf(other));
        return Math.Abs(a.Y - b.Y) > 1 ? a.Y > b.Y : a.X < b.X;
    }
}
