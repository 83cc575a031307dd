namespace Blastrix;

/// <summary>
/// Prices each upgrade at one average haul of the level at which the player is expected to buy it. For a player with a much higher level it
/// still costs a part of a haul, so that a permanent upgrade is never cheaper than one bomb.
/// </summary>
public class UpgradeCostGetter_Hauls : IUpgradeCostHandler
{
    const float MinHauls = 0.3f;

    /// <summary>The player level of the first upgrade.</summary>
    [Authored] int _playerLevel;
    [Authored] int _levelsPerUpgrade = 2;
    [Authored] float _hauls = 1;

    public int GetCost(int upgradeLevel)
    {
        var hauls = DS_PlayerExpGlobal.GlobalSingle.PlayerLevelBaseCurrencyCurve;
        var cost = _hauls * Math.Max(hauls.Evaluate(_playerLevel + _levelsPerUpgrade * upgradeLevel),
            MinHauls * hauls.Evaluate(GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel));
        return FloatValueRounder.RoundToValue(cost, cost switch { < 1000 => 10, < 10_000 => 100, _ => 1000 });
    }
}
