namespace Blastrix;

/// <summary>The costs of successive upgrades, for several items. The last one is also used for higher levels.</summary>
public class UpgradeCostTable : DataAsset, IUpgradeCostHandler
{
    [Authored] int[] _costs = [];

    public int GetCost(int upgradeLevel) => _costs[Math.Min(upgradeLevel, _costs.Length - 1)];
}
