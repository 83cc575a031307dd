/*
 * Collects the data sets that make a medallion an item: the context lists one installer per set,
 * and the medallion's own set holds its two blueprints and its colour.
 */
namespace Blastrix;

/// <summary>A medallion as an item.</summary>
public class SOContext_MedallionKeyItem : ItemKeyProviderDataSetContext
{
    public DSInstaller<StringVar> Name = new();
    public DSInstaller<DS_BrixObtainedItem> ObtainedItem = new();
    public DSInstaller<DS_BlastrixCollectedItemCommon> Collected = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    public DSInstaller<DS_ItemValue> ItemValue = new();
    public DSInstaller<DS_MedallionKeyItem> Medallion = new();

    /// <summary>
    /// The list is written by hand, so a new installer field must be added here as well.
    /// </summary>
    public override IDataSetInstaller[] GetInstallers() => [Name, ObtainedItem, Collected, IconGetter, ItemValue, Medallion];
}

public class DS_MedallionKeyItem : DataSet
{
    /// <summary>Has a <see cref="MedallionKeyUIDisplay"/>.</summary>
    public SceneObject UIBlueprint;
    /// <summary>Has an <see cref="Actor_TerrainSpawnedMedallionKey"/>.</summary>
    public SceneObject TerrainSpawnedBlueprint;
    public Color RepresentationColor = Color.White;
}
