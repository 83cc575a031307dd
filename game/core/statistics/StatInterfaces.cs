namespace Blastrix;

// One interface per statistic, so that a controller applies its rule to every pack that has it.
// Dictionaries and sets are keyed by an item's minimized key unless they say otherwise.

public interface IAbilityUsageStat
{
    int UsedAbilityCount { get; set; }
    Dictionary<string, int> UsedAbilityDictionary { get; set; }
}

public interface IBombUsageStat
{
    int UsedBombCount { get; set; }
    int UsedSpecialBombCount { get; set; }
    /// <summary>The summed prices of the special bombs used.</summary>
    int UsedSpecialBombValue { get; set; }
    Dictionary<string, int> UsedBombDictionary { get; set; }
}

public interface IDefaultBombUsageStat
{
    /// <summary>Runs started with each default bomb.</summary>
    Dictionary<string, int> ReleaseWithDefaultBombCount { get; set; }
}

public interface IDeformationStat
{
    float DeformedTerrain { get; set; }
}

/// <summary>Keyed by the actor IDs of enemies and killers, and by zone IDs.</summary>
public interface IEnemyStat
{
    int KilledEnemiesCount { get; set; }
    Dictionary<string, int> KilledEnemiesByType { get; }
    int CompletedAttackZonesCount { get; set; }
    Dictionary<string, int> CompletedAttackZonesByType { get; }
    Dictionary<string, int> KillingToolByType { get; }
}

public interface IHiddenTileStat
{
    /// <summary>Tile keys, each at most once.</summary>
    List<string> DiscoveredHiddenTiles { get; }
}

public interface IMaxDepthStat
{
    float MaxDepth { get; set; }
}

public interface IMineCollectStat
{
    int CollectedMineCount { get; set; }
    /// <summary>What the collected ore sells for.</summary>
    int CollectedMineValue { get; set; }
    Dictionary<string, int> CollectedMines { get; set; }
}

public interface IFossilCollectStat
{
    HashSet<string> CollectedFossils { get; }
}

public interface IArtifactCollectStat
{
    HashSet<string> CollectedArtifacts { get; }
}

public interface ITerrainSpawnedItemItemGiverCollectStat
{
    /// <summary>Only items that were never buried.</summary>
    Dictionary<string, int> CollectedTerrainSpawnedItemGiverCounts { get; }
    Dictionary<string, int> CollectedTerrainSpawnedBuriedItemGiverCounts { get; }
}

public interface ITerrainSpawnedBoostBoxCollectStat
{
    Dictionary<string, int> CollectedBoostBoxCounts { get; }
}

public interface ITerrainSpawnedChestCollectStat
{
    /// <summary>Only chests that were never buried.</summary>
    Dictionary<string, int> CollectedTerrainSpawnedChestCounts { get; }
    Dictionary<string, int> CollectedTerrainSpawnedBuriedChestCounts { get; }
}

public interface ITotalEarnedCurrencyStat
{
    Dictionary<string, int> TotalEarnedCurrency { get; set; }
}
