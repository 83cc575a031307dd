/*
 * Moves its object to the mouse on each tick and swaps two child pictures as the left button goes
 * down or up. Either picture may be left unset, and is then skipped.
 */
namespace Blastrix;

/// <summary>A hand that follows the mouse and shows its presses.</summary>
public class ClickHandForVideo : Component
{
    [Authored] SceneObject? _handClicked, _handUnclicked;

    protected override void WhenStarted() => Show(isPressed: false);

    protected override void WhenTicked()
    {
        transform.Position = Mouse.Position.XYZ();
        if (Mouse.WasPressed(MouseButton.Left)) Show(isPressed: true);
        else if (Mouse.WasReleased(MouseButton.Left)) Show(isPressed: false);
    }

    void Show(bool isPressed)
    {
        _handClicked?.SetActive(isPressed);
        _handUnclicked?.SetActive(!isPressed);
    }
}
