namespace Blastrix;

/// <summary>The unique finds of the maps and their depths.</summary>
public class DS_UniqueTerrainSpawnedGlobal : DataSet
{
    public List<GlobalUniqueTerrainSpawnedPlacement> GlobalTerrainSpawns = [];

    public GlobalUniqueTerrainSpawnedPlacement? GetGlobalTerrainSpawnedPlacement(ItemKeyProvider itemKey) =>
        GlobalTerrainSpawns.Find(spawn => spawn.GivenItemPack?.ItemKey == itemKey);

    public GlobalUniqueTerrainSpawnedPlacementInMap? GetGlobalTerrainSpawnedPlacementInMap(ItemKeyProvider itemKey,
        ItemKeyProvider foundMap) =>
            GetGlobalTerrainSpawnedPlacement(itemKey)?.PlacementInMaps.Find(placement => placement.FoundMap == foundMap);
}

public class GlobalUniqueTerrainSpawnedPlacement
{
    public ItemKeyProviderCountPack? GivenItemPack;
    /// <summary>Cloned for each depth.</summary>
    public SceneObject? Blueprint;
    /// <summary>If true, it is hidden until the sonar has detected it.</summary>
    public bool IsBuriedInitially;
    public List<GlobalUniqueTerrainSpawnedPlacementInMap> PlacementInMaps = [];
}

public class GlobalUniqueTerrainSpawnedPlacementInMap
{
    public ItemKeyProvider FoundMap;
    /// <summary>Positive downwards. A find is saved by its index here: append, never reorder.</summary>
    public List<float> PlacedDepths = [];

    public string GetUniqueTerrainSpawnedId(int index, ItemKeyProvider givenItemKey) =>
        $"TerrainSpawned_{givenItemKey.MinimizedKey}_{FoundMap.MinimizedKey}_{index}";
}

public class SOManifest_UniqueTerrainSpawnedGlobal : SODataSetManifest
{
    [Authored] DSInstaller<DS_UniqueTerrainSpawnedGlobal> _global = new();
    [Authored] DSInstaller<DS_UniqueTerrainSpawnedGlobalPersistent> _persistent = new();

    public DS_UniqueTerrainSpawnedGlobal GlobalDataSet => _global.DataSet!;

    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        _persistent.DataSet = new();
        return [_global, _persistent];
    }
}
