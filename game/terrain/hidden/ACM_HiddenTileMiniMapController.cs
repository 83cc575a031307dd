/*
 * Puts a hidden tile on the minimap once it has been discovered. Starting caches the record, the
 * minimap, the ID and the bounds, then adds the entry at once for a known tile or waits for the
 * record's event. From then on a routine compares the player's position with the bounds and
 * switches the entry's tag. Stopping removes the event handler, the entry and the routine.
 */
namespace Blastrix;

/// <summary>Adds a discovered tile to the minimap, and to the depth strip while the player is outside it.</summary>
public class ACM_HiddenTileMiniMapController : ActorBehaviour
{
    const int DisplayPriority = 10;
    static readonly Wait _betweenChecks = Wait.Seconds(1);

    [Authored] DSGetter<DS_HiddenTile> _hiddenTile = new();
    [Authored] DSGetter<DS_TerrainTile> _terrainTile = new();
    [Authored] DSGetter<BasePhysicsDataSet> _playerPhysics = new();
    [Authored] SceneObject _miniMapContentBlueprint, _depthDisplayMiniMapContentBlueprint;

    DS_HiddenTilesGlobalPersistent _record = null!;
    DS_MiniMapGlobal _miniMap = null!;
    string _id = "";
    Rect _bounds;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        var tile = _hiddenTile.GetDataSet(Actor)!;
        // Read once: the minimap entry and the player check both use this copy, so the collider
        // must have its final size by now.
        var area = _terrainTile.GetDataSet(Actor)!.BoundsCollider.Bounds;
        (_record, _miniMap, _id, _bounds) =
            (DS_HiddenTile.Record, DS_MiniMapGlobal.GlobalSingle, tile.HiddenTileID, new(area.Min.XY(), area.Size.XY()));
        if (tile.IsHidden) _record.OnHiddenTileDiscovered += OnDiscovered;
        else AddToMiniMap();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        _record.OnHiddenTileDiscovered -= OnDiscovered;
        _miniMap.RemoveMiniMapContent<MiniMapContent>(_id);
        StopAllRoutines();
    }

    void OnDiscovered(string discovered)
    {
        // The record announces discoveries of other tiles too.
        if (discovered != _id) return;
        _record.OnHiddenTileDiscovered -= OnDiscovered;
        AddToMiniMap();
    }

    void AddToMiniMap()
    {
        var content = _miniMap.AddMiniMapContent<MiniMapContent>(_id, _miniMapContentBlueprint, new(_bounds, transform.Position.XY()),
            MiniMapContentTag.SonarDetectable, _depthDisplayMiniMapContentBlueprint);
        content.InGamePanelDisplayPriority = DisplayPriority;
        // Ensures that a single routine sets the tag.
        StopAllRoutines();
        StartRoutine(FollowPlayer(content));
    }

    IEnumerator FollowPlayer(MiniMapContent content)
    {
        // The entry keeps the sonar tag it was added with until this first wait is over.
        yield return _betweenChecks;
        var player = _playerPhysics.GetDataSet(Actor)!.Rigidbody!.transform;
        while (true)
        {
            // Checked once a second, so the tag can lag about a second behind the player crossing
            // the edge.
            content.Tag = _bounds.Contains(player.Position.XY()) ? MiniMapContentTag.None : MiniMapContentTag.SonarDetectable;
            yield return _betweenChecks;
        }
    }
}
