namespace Blastrix;

/// <summary>The creatures that a bomb has released.</summary>
public class DS_CreatureSpawner : DataSet
{
    public SignalingList<IActor, Actor> SpawnedCreatures = new();

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        SpawnedCreatures.InitializeIfNot();
    }
}

public class MNF_CreatureSpawner : MBDataSetManifest
{
    [Authored] DSInstaller<DS_CreatureSpawner> _spawnedCreaturesDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _spawnedCreaturesDataset.InstallField(actor);
}
