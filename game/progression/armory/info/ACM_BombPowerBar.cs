/*
 * Sizes, colours and fills the bar when the bomb changes, moves it on when the level changes, and
 * passes MarkNextStep to the bar as a callback.
 */
namespace Blastrix;

/// <summary>Shows a bomb's upgrade level as a bar with one cell for each upgrade.</summary>
public class ACM_BombPowerBar : BombLevelBehaviour
{
    static readonly Color _unlockedColor = new(0.34f, 0.88f, 0.28f), _lockedColor = new(0.4f, 0.35f, 0.3f);

    [Authored] BlastrixPowerBar _powerBar;

    protected override void OnBombChanged()
    {
        var color = Bomb.GetDataSet<DS_LockedItem>().IsUnlocked ? _unlockedColor : _lockedColor;
        foreach (var cell in _powerBar.Bars) cell.FillColor = color;
        _powerBar.SetBarCount(Upgrades?.MaxUpgradeLevel ?? _powerBar.Bars.Count);
        // A bomb without upgrades keeps the bar's existing cells and is shown at level 1.
        _powerBar.SetLevel(Upgrades is null ? 1 : Level, MarkNextStep);
    }

    protected override void OnLevelChanged() => _powerBar.SetLevel(Level, 1, MarkNextStep);

    void MarkNextStep()
    {
        // The component may be destroyed or disabled by the time the bar calls back.
        if (this.IsAlive() && IsActiveAndEnabled) _powerBar.SetSelected(Level);
    }
}
