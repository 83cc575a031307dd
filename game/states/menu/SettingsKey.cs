namespace Blastrix;

/// <summary>
/// Lets Escape open the settings at the base, but not just after a panel has closed, for which the press may still have been meant.
/// </summary>
public class SettingsKey : Component
{
    const float SecondsAfterPanel = 1;

    Button _button = null!;
    HiddenUnderPanels _page = null!;
    float _coveredAt;

    protected override void WhenCreated() =>
        (_button, _page) = (GetComponent<Button>()!, GetComponentInParent<HiddenUnderPanels>()!);

    protected override void WhenEnabled() => _coveredAt = Clock.RealNow;

    protected override void WhenTicked()
    {
        if (_page.IsCovered) _coveredAt = Clock.RealNow;
        _button.enabled = Clock.RealNow - _coveredAt > SecondsAfterPanel;
    }
}
