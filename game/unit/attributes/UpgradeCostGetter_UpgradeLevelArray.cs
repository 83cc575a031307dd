/*
 * Searches a short list of cost points for the requested level; the list is authored or set from a
 * dictionary.
 */
namespace Blastrix;

/// <summary>Costs for individual levels. All other levels are free.</summary>
public class UpgradeCostGetter_UpgradeLevelArray : IUpgradeCostHandler
{
    [Authored] UpgradeCostPoint[] _upgradeCostPoints = [];

    public int GetCost(int upgradeLevel)
    {
        // The first match wins: if level 3 is listed with 50 and again with 80, it costs 50.
        foreach (var point in _upgradeCostPoints)
            if (point.UpgradeLevel == upgradeLevel) return point.Cost;
        return 0;
    }

    /// <summary>
    /// Replaces all earlier points, so levels missing from the map become free.
    /// </summary>
    public void SetCostPoints(IReadOnlyDictionary<int, int> levelCostMap) =>
        _upgradeCostPoints = [.. levelCostMap.Select(pair => new UpgradeCostPoint { UpgradeLevel = pair.Key, Cost = pair.Value })];
}

public class UpgradeCostPoint
{
    public int UpgradeLevel;
    public int Cost;
}
