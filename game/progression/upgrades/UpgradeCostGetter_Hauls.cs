namespace Blastrix;

/// <summary>Prices each upgrade as one ordinary haul of the level at which the player is expected to buy it.</summary>
public class UpgradeCostGetter_Hauls : IUpgradeCostHandler
{
    /// <summary>The player level of the first upgrade.</summary>
    [Authored] int _playerLevel;
    [Authored] int _levelsPerUpgrade = 2;
    [Authored] float _hauls = 1;

    public int GetCost(int upgradeLevel)
    {
        var cost = _hauls * DS_PlayerExpGlobal.GlobalSingle.PlayerLevelBaseCurrencyCurve.Evaluate(_playerLevel + _levelsPerUpgrade * upgradeLevel);
        return FloatValueRounder.RoundToValue(cost, cost switch { < 1000 => 10, < 10_000 => 100, _ => 1000 });
    }
}
