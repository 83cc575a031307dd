namespace Blastrix;

/// <summary>An object in the ground that gives an item when it breaks.</summary>
public class DS_TerrainSpawnedItemGiver : DataSet
{
    public enum ItemGiveType
    {
        /// <summary>Into the haul, through a collect control.</summary>
        TerrainSpawnedCollect = 0,
        /// <summary>Into the inventory, with a burst of icons.</summary>
        DirectGive = 1,
        /// <summary>Into the inventory, with a panel.</summary>
        ObtainedPanel = 2,
    }

    public ParticleSystem OpenParticle;
    /// <summary>Gets the icon of the given item, unless <see cref="DoNotSetIcon"/> is set.</summary>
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

/// <summary>A kind of giver or chest as an item that placements name: what is spawned for it, and what it gives.</summary>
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
