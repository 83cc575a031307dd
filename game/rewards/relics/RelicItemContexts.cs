namespace Blastrix;

public class SOContext_Artifact : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _itemName = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    public DSInstaller<DS_BlastrixCollectedItemCommon> CollectedItemCommon = new();
    public DSInstaller<DS_ArtifactItem> Artifact = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();
    [Authored] DSInstaller<DS_ItemValue> _itemValue = new();

    public override IDataSetInstaller[] GetInstallers() =>
        [_itemName, IconGetter, CollectedItemCommon, Artifact, _obtainedItem, _itemValue];
}

/// <summary>A fossil, which is both a find and the type of the cell that contains it.</summary>
public class SOContext_BigFossil : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _itemName = new();
    public DSInstaller<DS_TerrainSpawnedItem> TerrainSpawnedItem = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    public DSInstaller<DS_TerrainCellItem> TerrainCell = new();
    public DSInstaller<DS_FossilItem> Fossil = new();
    /// <summary>The sprite of the stone around it.</summary>
    public DSInstaller<DS_LoadableTextureOwner> LoadableTextureOwner = new();
    public bool ShowInMiniMap;
    public DSInstaller<DS_MiniMapContentItem> MiniMapContent = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();
    [Authored] DSInstaller<DS_ItemValue> _itemValue = new();

    public override IDataSetInstaller[] GetInstallers() =>
    [
        _itemName, TerrainSpawnedItem, IconGetter, TerrainCell, Fossil, LoadableTextureOwner, _obtainedItem, _itemValue,
        .. ShowInMiniMap ? [MiniMapContent] : Array.Empty<IDataSetInstaller>(),
    ];
}
