namespace Blastrix;

/// <summary>Asks the player whether the game may send notifications. Closes after the answer.</summary>
public class NotificationPermissionPanel : Component
{
    [Authored] EventField _granted = new();
    [Authored] EventField _denied = new();
    [Authored] Button _allowButton;
    [Authored] Button[] _refuseButtons = [];

    protected override void WhenCreated()
    {
        _allowButton.Clicked += () => Answer(_granted);
        foreach (var button in _refuseButtons) button.Clicked += () => Answer(_denied);
    }

    void Answer(EventField answer)
    {
        Objects.Destroy(sceneObject);
        answer.Raise(null);
    }
}
