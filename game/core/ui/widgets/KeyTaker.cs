namespace Blastrix;

/// <summary>On a button that is pressed instead of another one with the same key, such as "Back" on a page: hides the key on the other.</summary>
public class KeyTaker : Component
{
    [Authored] Button _other;

    protected override void WhenEnabled() => _other.KeyCap?.IsOthers = true;
    protected override void WhenDisabled() => _other.KeyCap.OrNull()?.IsOthers = false;
}
