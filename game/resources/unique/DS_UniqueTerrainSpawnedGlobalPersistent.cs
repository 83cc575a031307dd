namespace Blastrix;

/// <summary>The IDs of all unique finds that have been collected.</summary>
public class DS_UniqueTerrainSpawnedGlobalPersistent : DS_CloudDatabaseSynced
{
    [CloudSyncedVariable] public StringListSyncVar CollectedTerrainSpawns = new();

    /// <summary>Raised once for each new ID.</summary>
    public event Action<string>? OnTerrainSpawnCollected;

    public override string TableName => "Environment";

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        CollectedTerrainSpawns.onElementAdded += RelayCollected;
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        CollectedTerrainSpawns.onElementAdded -= RelayCollected;
    }

    public void AddCollectedTerrainSpawn(string terrainSpawnId)
    {
        if (CollectedTerrainSpawns.Contains(terrainSpawnId)) return;
        CollectedTerrainSpawns.Add(terrainSpawnId);
        SaveData(null);
    }

    void RelayCollected(string terrainSpawnId) => OnTerrainSpawnCollected.InvokeSafe(terrainSpawnId);
}
