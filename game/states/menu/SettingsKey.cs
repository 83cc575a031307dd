namespace Blastrix;

/// <summary>
/// Lets Escape open the settings at the base, but not soon after a panel, for which the press may still have been meant. Who goes on pressing
/// keys has hardly noticed that the panel is gone.
/// </summary>
public class SettingsKey : Component
{
    const float Pause = 1.5f, LongestSeries = 2;

    Button _button = null!;
    HiddenUnderPanels _page = null!;
    float _coveredAt, _quietSince;

    protected override void WhenCreated() =>
        (_button, _page) = (GetComponent<Button>()!, GetComponentInParent<HiddenUnderPanels>()!);

    protected override void WhenEnabled() => _coveredAt = _quietSince = Clock.RealNow;

    protected override void WhenTicked()
    {
        if (_page.IsCovered) _coveredAt = _quietSince = Clock.RealNow;
        else if (Pointers.KeyPressedAt - _coveredAt is > 0 and < LongestSeries) _quietSince = Pointers.KeyPressedAt;
        _button.enabled = Clock.RealNow - _quietSince > Pause;
    }
}
