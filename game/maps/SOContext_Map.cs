namespace Blastrix;

/// <summary>The item of a map, which can be locked, displayed and played.</summary>
public class SOContext_Map : ItemKeyProviderDataSetContext
{
    [Authored] DSInstaller<StringVar> _mapName = new();
    public DSInstaller<DS_ItemIconGetter> IconGetter = new();
    [Authored] DSInstaller<DS_LockedItem> _locked = new();
    [Authored] DSInstaller<DS_MapItem> _mapItem = new();
    [Authored] DSInstaller<DS_MapItemsDiscovery> _mapDiscovery = new();
    [Authored] DSInstaller<DS_BrixObtainedItem> _obtainedItem = new();

    public DS_MapItem MapItem => _mapItem.DataSet!;
    public DS_MapItemsDiscovery MapItemsDiscovery => _mapDiscovery.DataSet!;

    public override IDataSetInstaller[] GetInstallers() => [_mapName, IconGetter, _mapItem, _locked, _mapDiscovery, _obtainedItem];
}

/// <summary>The items that can be discovered on a map, and the rewards for its discovery stars.</summary>
public class DS_MapItemsDiscovery : DataSet
{
    public List<ItemKeyProvider> IncludedMines = [];
    public List<ItemKeyProvider> IncludedBlastrixs = [];
    public List<ItemKeyProvider> IncludedFossils = [];
    public List<ItemKeyProvider> IncludedArtifacts = [];
    public List<string> IncludedHiddenTileIDs = [];
    public List<MapItemDiscoveredInTerrain> IncludedChestCounts = [];
    /// <summary>One for each star, in order.</summary>
    public ItemKeyProviderCountPackArray[] RewardPoints = [];
    public int MineDiscoveryPoint, BlastrixDiscoveryPoint, FossilDiscoveryPoint, ArtifactDiscoveryPoint, HiddenTileDiscoveryPoint,
        HiddenChestDiscoveryPoint;
}

/// <summary>A kind of chest and its number on the map.</summary>
public class MapItemDiscoveredInTerrain
{
    public ItemKeyProvider ItemKeyProvider;
    public int TargetCount;
}
