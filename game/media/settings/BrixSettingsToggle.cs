namespace Blastrix;

/// <summary>Animates the fill of a switch, and lets a button toggle it. The button has a key and a larger click area.</summary>
public class BrixSettingsToggle : Component
{
    [Authored] Toggle _toggle;
    [Authored] Progressor? _progressor;
    [Authored] Button? _button;

    protected override void WhenStarted()
    {
        _toggle.Changed += Show;
        _button?.Clicked += Flip;
        Show(_toggle.IsOn);
    }

    protected override void WhenDestroyed()
    {
        _toggle.Changed -= Show;
        _button?.Clicked -= Flip;
    }

    void Show(bool isOn) => _progressor?.SetValue(isOn ? 1 : 0, animated: true);
    void Flip() => _toggle.IsOn = !_toggle.IsOn;
}
