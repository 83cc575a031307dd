namespace Blastrix;

/// <summary>Shows the name of a button that only has an icon, while the mouse is over it.</summary>
public class PointerName : Component
{
    [Authored] string _text = "";
    /// <summary>The blueprint of the name; it contains a label.</summary>
    [Authored] SceneObject _bubble;
    /// <summary>
    /// From the middle of the button to the near end of the name, for a button in the left half of the window. In the right half, it is
    /// mirrored, so that the name always grows towards the middle. With an X of 0, the name is centered.
    /// </summary>
    [Authored] Vector2 _offset;
    Control _button = null!;
    SceneObject? _shown;

    protected override void WhenCreated() => _button = GetComponent<Control>()!;
    protected override void WhenDisabled() => Hide();

    protected override void WhenTicked()
    {
        if (_button.IsHovered == _shown is not null || _text == "") return;
        if (_button.IsHovered) Show();
        else Hide();
    }

    void Show()
    {
        var side = transform.Position.X < Screen.Width / 2 ? 1 : -1;
        _shown = Objects.Clone(_bubble, transform);
        var rect = (RectTransform)_shown.transform;
        rect.Pivot = new(_offset.X == 0 ? 0.5f : (1 - side) / 2f, 0.5f);
        rect.AnchoredPosition = _offset with { X = _offset.X * side };
        _shown.GetComponentInChildren<Label>()!.Text = _text;
    }

    void Hide()
    {
        if (_shown.IsAlive()) Objects.Destroy(_shown);
        _shown = null;
    }
}
