namespace Blastrix;

/// <summary>Animates a switch's fill, and lets a button flip it, which gives it a key and a larger area to click.</summary>
public class BrixSettingsToggle : Component
{
    [Authored] Toggle _toggle;
    [Authored] Progressor _progressor;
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

    void Show(bool isOn) => _progressor.SetValue(isOn ? 1 : 0, animated: true);
    void Flip() => _toggle.IsOn = !_toggle.IsOn;
}
