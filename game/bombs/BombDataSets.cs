namespace Blastrix;

/// <summary>A bomb that sets its neighbours off.</summary>
public class DS_ConnectedBomb : DataSet
{
    public List<IActor> ConnectedBombs { get; } = [];
    /// <summary>How far it reaches for neighbours, in radii of its blast.</summary>
    public float ConnectionRadiusMultiplier = 2;
}

public class MNF_ConnectedBomb : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_ConnectedBomb> _connectedBombDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _connectedBombDataset.InstallField(actor);
}

/// <summary>All chain bombs that lie about.</summary>
public class GlobalConnectedBombsDataset : DataSet
{
    public SignalingList<IActor> ConnectedBombs { get; } = new();
}

public class GlobalConnectedBombsManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<GlobalConnectedBombsDataset> _connectedBombsDataset = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _connectedBombsDataset.InstallField(actor);
        GlobalDataSets.SetDataSet(_connectedBombsDataset.DataSet);
    }
}

/// <summary>A bomb that throws smaller ones, and how strong each generation of them is.</summary>
public class DS_SubBombSpawner : DataSet
{
    public SceneObject? DefaultBombBlueprint;

    public List<BombAttributes> SubBombAttributeStack { get; set; } = [];

    /// <summary>Takes the numbers of the next generation out.</summary>
    public BombAttributes? Pick()
    {
        if (SubBombAttributeStack is not [var next, ..]) return null;
        SubBombAttributeStack.RemoveAt(0);
        return next;
    }
}

public class MNF_SubBombSpawner : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_SubBombSpawner> _bombSpawnerDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _bombSpawnerDataset.InstallField(actor);
}
