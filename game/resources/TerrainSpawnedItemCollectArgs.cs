namespace Blastrix;

/// <summary>Raised when an actor has collected an object from the ground.</summary>
public readonly record struct TerrainSpawnedItemCollectArgs(ItemKeyProvider CollectedItemKey, int Count, IActor TerrainSpawnedItemActor,
    IActor? CollectingActor)
{
    public int TerrainSpawnedItemID => TerrainSpawnedItemActor.GetDataSet<DS_TerrainSpawned>().ID;
    public bool OnceBuried => TerrainSpawnedItemActor.GetDataSet<DS_TerrainSpawned>().OnceBuried;
    public Vector3 Position => TerrainSpawnedItemActor.MovementTransform.Position;
}
