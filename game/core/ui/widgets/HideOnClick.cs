namespace Blastrix;

/// <summary>A button that deactivates an object, such as the popup it belongs to.</summary>
public class HideOnClick : Component
{
    [Authored] Button _button;
    [Authored] SceneObject _hidden;

    protected override void WhenEnabled() => _button.Clicked += Hide;
    protected override void WhenDisabled() => _button.Clicked -= Hide;

    void Hide() => _hidden.SetActive(false);
}
