/*
 * Listens for explosions while its tile is hidden and marks the tile as discovered when one
 * arrives. Setting IsHidden stores the ID, and the record then notifies its listeners, among them
 * OnDiscovered here, which ends the proximity check and the minimap entry. The actor's own event
 * follows and carries the whole tile.
 */
namespace Blastrix;

/// <summary>Discovers a hidden tile when a blast reaches it.</summary>
public class Actor_HiddenTileRevealer : Actor
{
    [Authored] DSGetter<DS_HiddenTile> _hiddenTile = new(DataSetInstallType.Single, DataSetAddressType.ContextUser);
    [Authored] ACM_PlayerCloseStateAndSceneObjectActivator _activator;
    [Authored] EventField<ExplosionSignalArgs> _explosionReceived = new();
    [Authored] EventField<DS_HiddenTile> _hiddenTileDiscoveredEvent = new();
    [Authored] ACM_MiniMapContent? _miniMapContent;

    protected override void OnBegin()
    {
        base.OnBegin();
        var tile = _hiddenTile.GetDataSet(this)!;
        _activator.Container!.SetActive(false);
        if (!tile.IsHidden)
        {
            // An already discovered tile needs neither the handlers nor the proximity check, so
            // nothing is registered.
            StopIfNot();
            return;
        }
        _explosionReceived.Register(this, OnExplosionReceived);
        DS_HiddenTile.Record.OnHiddenTileDiscovered += OnDiscovered;
        _activator.StartChecking();
        if (_miniMapContent is null) return;
        // The suffix keeps this entry apart from the tile's own, which uses the bare ID.
        _miniMapContent.MiniMapContentName = tile.HiddenTileID + "_Revealer";
        _miniMapContent.IsActive = true;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _explosionReceived.Unregister(this, OnExplosionReceived);
        DS_HiddenTile.Record.OnHiddenTileDiscovered -= OnDiscovered;
    }

    void OnExplosionReceived(EventArgs args, ExplosionSignalArgs explosion)
    {
        // The setter saves the discovery and notifies the record's listeners before the event
        // below is raised.
        _hiddenTile.Required.IsHidden = false;
        _hiddenTileDiscoveredEvent.Raise(this, _hiddenTile.Required);
    }

    // The explosion may have reached another revealer of the same tile.
    void OnDiscovered(string id)
    {
        if (id != _hiddenTile.Required.HiddenTileID) return;
        _activator.StopChecking(deactivateContainer: true, setPlayerCloseFalse: true);
        _miniMapContent?.IsActive = false;
    }
}
