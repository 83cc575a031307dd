namespace Blastrix;

public class StatController_FossilAndArtifact : StatControllerBase
{
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _fossilCollect = new();
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _artifactCollect = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        Listen(_fossilCollect, OnFossilCollected);
        Listen(_artifactCollect, OnArtifactCollected);
    }

    void OnFossilCollected(EventArgs _, TerrainSpawnedItemCollectArgs find) =>
        Count<IFossilCollectStat, ItemKeyProvider>(find.CollectedItemKey, ApplyFossil);

    void OnArtifactCollected(EventArgs _, TerrainSpawnedItemCollectArgs find) =>
        Count<IArtifactCollectStat, ItemKeyProvider>(find.CollectedItemKey, ApplyArtifact);

    static void ApplyFossil(IFossilCollectStat pack, ItemKeyProvider fossil) => pack.CollectedFossils.Add(fossil.MinimizedKey);
    static void ApplyArtifact(IArtifactCollectStat pack, ItemKeyProvider artifact) => pack.CollectedArtifacts.Add(artifact.MinimizedKey);
}

public class StatController_HiddenTile : StatControllerBase
{
    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        var tiles = GlobalDataSets.GetDataSet<DS_HiddenTilesGlobalPersistent>();
        tiles.OnHiddenTileDiscovered += OnHiddenTileDiscovered;
        UntilDestroyed(() => tiles.OnHiddenTileDiscovered -= OnHiddenTileDiscovered);
    }

    void OnHiddenTileDiscovered(string tile) => Count<IHiddenTileStat, string>(tile, ApplyHiddenTileStat);

    static void ApplyHiddenTileStat(IHiddenTileStat pack, string tile)
    {
        if (!pack.DiscoveredHiddenTiles.Contains(tile)) pack.DiscoveredHiddenTiles.Add(tile);
    }
}

public class StatController_TerrainSpawnedBoostBox : StatControllerBase
{
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _boostBoxCollected = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        Listen(_boostBoxCollected, OnBoostBoxCollected);
    }

    void OnBoostBoxCollected(EventArgs _, TerrainSpawnedItemCollectArgs box) =>
        Count<ITerrainSpawnedBoostBoxCollectStat, ItemKeyProvider>(box.CollectedItemKey, ApplyItemGiverBox);

    static void ApplyItemGiverBox(ITerrainSpawnedBoostBoxCollectStat pack, ItemKeyProvider box) =>
        Add(pack.CollectedBoostBoxCounts, box.MinimizedKey);
}

public class StatController_TerrainSpawnedChest : StatControllerBase
{
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _terrainSpawnedChestCollected = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        Listen(_terrainSpawnedChestCollected, OnChestCollected);
    }

    void OnChestCollected(EventArgs _, TerrainSpawnedItemCollectArgs chest)
    {
        if (chest is { CollectedItemKey: not null, TerrainSpawnedItemActor: { } actor }
            && actor.TryGetDataSet<DS_TerrainSpawned>(out var _))
            Count<ITerrainSpawnedChestCollectStat, TerrainSpawnedItemCollectArgs>(chest, ApplyItemGiverBox);
    }

    static void ApplyItemGiverBox(ITerrainSpawnedChestCollectStat pack, TerrainSpawnedItemCollectArgs chest) =>
        Add(chest.OnceBuried ? pack.CollectedTerrainSpawnedBuriedChestCounts : pack.CollectedTerrainSpawnedChestCounts,
            chest.CollectedItemKey.MinimizedKey);
}

public class StatController_TerrainSpawnedItemGiver : StatControllerBase
{
    [Authored] EventField<TerrainSpawnedItemCollectArgs> _itemGiverBoxCollected = new();

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        Listen(_itemGiverBoxCollected, OnItemGiverBoxCollected);
    }

    void OnItemGiverBoxCollected(EventArgs _, TerrainSpawnedItemCollectArgs giver) =>
        Count<ITerrainSpawnedItemItemGiverCollectStat, TerrainSpawnedItemCollectArgs>(giver, ApplyItemGiverBox);

    static void ApplyItemGiverBox(ITerrainSpawnedItemItemGiverCollectStat pack, TerrainSpawnedItemCollectArgs giver) =>
        Add(giver.OnceBuried ? pack.CollectedTerrainSpawnedBuriedItemGiverCounts : pack.CollectedTerrainSpawnedItemGiverCounts,
            giver.CollectedItemKey.MinimizedKey);
}
