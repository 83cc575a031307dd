namespace Blastrix;

/// <summary>The item of an ore.</summary>
public class SOContext_MineResourceItem : ItemKeyProviderDataSetContext
{
    public DSInstaller<StringVar> ItemName = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    public DSInstaller<DS_LocalizedString> LocalizedString = new();
    public DSInstaller<DS_BlastrixCollectedItemCommon> Collected = new();
    public DSInstaller<SellAbleItemDataset> SellableItemDataset = new();
    public DSInstaller<DS_MineResourceItem> ResourceItemDataset = new();
    public DSInstaller<DS_TerrainSpawnedItem> TerrainSpawnedItem = new();
    public DSInstaller<DS_MiniMapContentItem> MiniMapContentItem = new();

    public override IDataSetInstaller[] GetInstallers() =>
        [ItemName, IconGetter, LocalizedString, Collected, SellableItemDataset, ResourceItemDataset, TerrainSpawnedItem, MiniMapContentItem];
}

/// <summary>Data that all pieces of one ore share.</summary>
public class DS_MineResourceItem : DataSet
{
    const float LightEfficiency = 0.8f;

    public Material StableMaterial;
    public Material BrokenMaterial;
    /// <summary>The depth at which it is found, in steps of 20 metres.</summary>
    public int FoundDepth;
    /// <summary>From 0 to 15. More valuable ore glows brighter.</summary>
    public int ValueClass;
    Material? _noDayLightStableMaterial, _noDayLightBrokenMaterial;

    public Material GetStableMaterial(bool hasDayLight) => hasDayLight ? StableMaterial : _noDayLightStableMaterial ??= Dim(StableMaterial);
    public Material GetBrokenMaterial(bool hasDayLight) => hasDayLight ? BrokenMaterial : _noDayLightBrokenMaterial ??= Dim(BrokenMaterial);

    static Material Dim(Material material) => DayLightMaterialHelper.CreateNoDayLightInstance(material, "_BaseColor", LightEfficiency);

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        Objects.Destroy(_noDayLightStableMaterial);
        Objects.Destroy(_noDayLightBrokenMaterial);
        _noDayLightStableMaterial = _noDayLightBrokenMaterial = null;
    }
}
