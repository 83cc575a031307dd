namespace Blastrix;

/// <summary>Places the active map's unique finds that have not been collected yet.</summary>
public class Actor_GlobalUniqueTerrainItemSpawner : MapFindSpawner
{
    protected override void OnBegin()
    {
        base.OnBegin();
        var collected = GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>().CollectedTerrainSpawns;
        foreach (var entry in GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobal>().GlobalTerrainSpawns)
        {
            if (entry is not { GivenItemPack.ItemKey: { } item, Blueprint: not null }) continue;
            foreach (var placement in entry.PlacementInMaps.Where(placement => placement.FoundMap == DS_MapLoad.GlobalSingle.ActiveMap))
                foreach (var (index, depth) in placement.PlacedDepths.Index())
                    if (placement.GetUniqueTerrainSpawnedId(index, item) is var id && !collected.Contains(id)) Spawn(entry, id, depth);
        }
    }

    void Spawn(GlobalUniqueTerrainSpawnedPlacement entry, string id, float depth)
    {
        var find = Place(entry.Blueprint!, depth, id);
        // The ID already contains the map, so the category must not be added.
        if (find.sceneObject.GetComponent<AwakeActiveMapCategorySetter>() is { } setter) Objects.DestroyNow(setter);
        (find.ActorID, find.CategoryID) = (id, "");
        find.InitializeIfNot();
        find.GetDataSet<IUniqueTerrainSpawned>().GivenItems = [entry.GivenItemPack!];
        if (find.TryGetDataSet<DS_RadarDetectable>(out var detectable)) detectable.IsDetected = !entry.IsBuriedInitially;
        find.BeginIfNot();
    }
}
