/*
 * Keeps the discovered tile IDs in a synced list and announces additions. The tiles, their
 * revealers and the minimap all hang on this one event, so a discovery has to go through
 * AddDiscoveredHiddenTile to reach them.
 */
namespace Blastrix;

/// <summary>The IDs of the hidden tiles that the player has discovered.</summary>
public class DS_HiddenTilesGlobalPersistent : DS_CloudDatabaseSynced
{
    [CloudSyncedVariable] public StringListSyncVar DiscoveredHiddenTiles = new();

    /// <summary>Raised once for each new ID.</summary>
    public event Action<string>? OnHiddenTileDiscovered;

    public override string TableName => "Environment";

    public void AddDiscoveredHiddenTile(string hiddenTileKey)
    {
        // Keeps the list free of duplicates and avoids a needless save.
        if (DiscoveredHiddenTiles.Contains(hiddenTileKey)) return;
        DiscoveredHiddenTiles.Add(hiddenTileKey);
        SaveData(null);
        // Raised after the ID is in the list, so a listener that reads IsHidden already gets
        // false.
        OnHiddenTileDiscovered.InvokeSafe(hiddenTileKey);
    }
}

public class DS_HiddenTilesGlobal : DataSet<DS_HiddenTilesGlobal>
{
    public GenericKey? HiddenTileKey;
}

public class MNF_HiddenTilesGlobal : MBDataSetManifest
{
    [Authored] DSInstaller<DS_HiddenTilesGlobal> _global = new();
    [Authored] DSInstaller<DS_HiddenTilesGlobalPersistent> _persistent = new();

    public override void OnInstallManifestData(IActor? actor)
    {
        _global.InstallField(actor);
        _persistent.InstallField(actor);
    }
}
