namespace Blastrix;

/// <summary>
/// On a button whose key would otherwise press another one, such as "Back" on a page of a panel: hides the key on the other button.
/// </summary>
public class KeyTaker : Component
{
    [Authored] Button _other;

    protected override void WhenEnabled() => _other.KeyCap?.IsOthers = true;
    protected override void WhenDisabled() => _other.KeyCap.OrNull()?.IsOthers = false;
}
