namespace Blastrix;

/// <summary>Adds items to a map's discovery list, from the files of the feature that places them there.</summary>
public class MapFinds : DataAsset, ILoaded
{
    [Authored] SOContext_Map _map;
    [Authored] ItemKeyProvider[] _mines = [], _skins = [], _fossils = [], _artifacts = [];
    [Authored] string[] _hiddenTiles = [];
    [Authored] MapItemDiscoveredInTerrain[] _chests = [];

    void ILoaded.WhenLoaded()
    {
        if (_map?.MapItemsDiscovery is not { } discovery) return; // the content check reports a missing map
        discovery.IncludedMines.AddRange(_mines);
        discovery.IncludedBlastrixs.AddRange(_skins);
        discovery.IncludedFossils.AddRange(_fossils);
        discovery.IncludedArtifacts.AddRange(_artifacts);
        discovery.IncludedHiddenTileIDs.AddRange(_hiddenTiles);
        discovery.IncludedChestCounts.AddRange(_chests);
    }
}
