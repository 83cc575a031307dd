namespace Blastrix;

/// <summary>An object in the ground that gives an item when it breaks.</summary>
public class DS_TerrainSpawnedItemGiver : DataSet
{
    public enum ItemGiveType
    {
        /// <summary>Added to the haul, through a collect control.</summary>
        TerrainSpawnedCollect = 0,
        /// <summary>Added to the inventory, with flying icons.</summary>
        DirectGive = 1,
        /// <summary>Added to the inventory, and shown on a panel.</summary>
        ObtainedPanel = 2,
    }

    public ParticleSystem OpenParticle;
    /// <summary>Shows the icon of the given item, unless <see cref="DoNotSetIcon"/> is set.</summary>
    public SpriteRenderer ItemIcon;
    public bool DoNotSetIcon;
    public ItemGiveType GiveType;
}

public class MNF_TerrainSpawnedItemGiver : MBDataSetManifest
{
    [Authored] DSInstaller<DS_TerrainSpawnedItemGiver> _itemGiverBox = new();
    [Authored] DSInstaller<DS_TerrainSpawned> _terrainSpawned = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _itemGiverBox.InstallField(actor);
        _terrainSpawned.InstallField(actor);
    }
}

/// <summary>A type of giver or chest, as an item for placements. Defines what is spawned and what it gives.</summary>
public class SOContext_TerrainSpawnedItemGiver : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _name = new();
    [Authored] DSInstaller<DS_BlastrixCollectedItemCommon> _collected = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    public DSInstaller<DS_TerrainSpawnedItem> TerrainSpawnedItem = new();
    [Authored] DSInstaller<DS_GivenItem> _givenItem = new();
    [Authored] bool _isVisibleInMap;
    [Authored] DSInstaller<DS_MiniMapContentItem> _minimapContentItem = new();

    public override IDataSetInstaller[] GetInstallers()
    {
        IDataSetInstaller[] always = [_name, _givenItem, _collected, TerrainSpawnedItem, IconGetter];
        return _isVisibleInMap ? [.. always, _minimapContentItem] : always;
    }
}
