namespace Blastrix;

/// <summary>Which bug places the player has dealt with. Both dictionaries map a place's ID to the play time, in seconds.</summary>
public class DS_TerrainBugSpawnPersistent : DS_CloudDatabaseSynced<DS_TerrainBugSpawnPersistent>
{
    /// <summary>The last catch of each point. The point that spawned the save's first bug has 0 until it is caught.</summary>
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
