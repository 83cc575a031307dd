namespace Blastrix;

/// <summary>A map as an item: it can be counted, locked, shown and played.</summary>
public class SOContext_Map : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _mapName = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    [Authored] DSInstaller<DS_LockedItem> _locked = new();
    [Authored] DSInstaller<DS_MapItem> _mapItem = new();
    [Authored] DSInstaller<DS_MapItemsDiscovery> _mapDiscovery = new();

    public DS_MapItem MapItem => _mapItem.DataSet!;
    public DS_MapItemsDiscovery MapItemsDiscovery => _mapDiscovery.DataSet!;

    public override IDataSetInstaller[] GetInstallers() => [_mapName, IconGetter, _mapItem, _locked, _mapDiscovery];
}

/// <summary>What there is to discover on a map, and what its discovery stars pay.</summary>
public class DS_MapItemsDiscovery : DataSet
{
    public List<ItemKeyProvider> IncludedMines = [];
    public List<ItemKeyProvider> IncludedBlastrixs = [];
    public List<ItemKeyProvider> IncludedFossils = [];
    public List<ItemKeyProvider> IncludedArtifacts = [];
    public List<string> IncludedHiddenTileIDs = [];
    public List<MapItemDiscoveredInTerrain> IncludedChestCounts = [];
    /// <summary>In the order of the stars.</summary>
    public ItemKeyProviderCountPackArray[] RewardPoints = [];
    public int MineDiscoveryPoint, BlastrixDiscoveryPoint, FossilDiscoveryPoint, ArtifactDiscoveryPoint, HiddenTileDiscoveryPoint, HiddenChestDiscoveryPoint;
}

/// <summary>A kind of chest and how many of it the map holds.</summary>
public class MapItemDiscoveredInTerrain
{
    public ItemKeyProvider ItemKeyProvider;
    public int TargetCount;
}
