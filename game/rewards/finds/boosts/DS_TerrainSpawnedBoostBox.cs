namespace Blastrix;

/// <summary>A box in the ground with a boost.</summary>
public class DS_TerrainSpawnedBoostBox : DataSet
{
    public ParticleSystem? OpenParticle;
    /// <summary>The delay between the last hit and opening, in seconds.</summary>
    public float BoxOpenDelay = 1;
    public Collider Collider;
}

public class MNF_TerrainSpawnedBoostBox : MBDataSetManifest
{
    [Authored] DSInstaller<DS_TerrainSpawnedBoostBox> _chest = new();
    [Authored] DSInstaller<DS_TerrainSpawned> _terrainSpawned = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _chest.InstallField(actor);
        _terrainSpawned.InstallField(actor);
    }
}

/// <summary>The boost in a type of box. Each box gives a copy of it.</summary>
public class DS_TerrainSpawnedBoostBoxItem : DataSet
{
    public BoostInstanceData BoostData = new();
}

/// <summary>A type of boost box, as an item for placements.</summary>
public class SOContext_TerrainSpawnedBoostBox : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _name = new();
    [Authored] DSInstaller<DS_BlastrixCollectedItemCommon> _collected = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    public DSInstaller<DS_TerrainSpawnedItem> TerrainSpawnedItem = new();
    public DSInstaller<DS_TerrainSpawnedBoostBoxItem> Boost = new();
    [Authored] bool _isVisibleInMap;
    [Authored] DSInstaller<DS_MiniMapContentItem> _minimapContentItem = new();

    public override IDataSetInstaller[] GetInstallers()
    {
        IDataSetInstaller[] always = [_name, _collected, TerrainSpawnedItem, IconGetter, Boost];
        return _isVisibleInMap ? [.. always, _minimapContentItem] : always;
    }
}
