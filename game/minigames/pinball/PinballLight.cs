/*
 * Shows one of two optional scene objects; every switch goes through Show, which keeps IsOn and
 * both objects in step.
 */
namespace Blastrix;

/// <summary>A lamp on a pinball table.</summary>
public class PinballLight : Component
{
    [Authored] SceneObject? _onState, _offState;

    public bool IsOn { get; private set; }

    public void TurnOn() => Show(true);
    public void TurnOff() => Show(false);
    public void Toggle() => Show(!IsOn);

    void Show(bool isOn)
    {
        IsOn = isOn;
        _onState?.SetActive(isOn);
        _offState?.SetActive(!isOn);
    }
}
