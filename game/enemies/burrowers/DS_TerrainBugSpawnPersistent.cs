namespace Blastrix;

/// <summary>
/// The spawn points whose bugs the player has already defeated. Both dictionaries map a point's ID to the play time in seconds.
/// </summary>
public class DS_TerrainBugSpawnPersistent : DS_CloudDatabaseSynced<DS_TerrainBugSpawnPersistent>
{
    /// <summary>
    /// The time of the last catch for each point. The point that spawned the save's first bug has 0 until that bug is caught.
    /// </summary>
    [CloudSyncedVariable] public SyncedDictionaryVar<string, double> SpawnedTreasureBugs = new();
    [CloudSyncedVariable] public SyncedDictionaryVar<string, double> CompletedMineBugs = new();

    public override string TableName => "Environment";
}

public class MNF_TerrainBugSpawn : MBDataSetManifest
{
    [Authored] DSInstaller<DS_TerrainBugSpawnPersistent> _persistent = new();

    public override void OnInstallManifestData(IActor? actor) => _persistent.InstallField(actor);

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        _persistent.RemoveIfGlobal();
    }
}
