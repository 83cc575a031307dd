namespace Blastrix;

/// <summary>Lists a discovered tile on the minimap, and in the depth strip while the player is outside it.</summary>
public class ACM_HiddenTileMiniMapController : ActorBehaviour
{
    const int DisplayPriority = 10;
    static readonly Wait betweenChecks = Wait.Seconds(1);

    [Authored] DSGetter<DS_HiddenTile> _hiddenTile = new();
    [Authored] DSGetter<DS_TerrainTile> _terrainTile = new();
    [Authored] DSGetter<BasePhysicsDataSet> _playerPhysics = new();
    [Authored] SceneObject _miniMapContentBlueprint = null!, _depthDisplayMiniMapContentBlueprint = null!;

    DS_HiddenTilesGlobalPersistent record = null!;
    DS_MiniMapGlobal miniMap = null!;
    string id = "";
    Rect bounds;

    protected override void OnBehaviourReadyToStart()
    {
        base.OnBehaviourReadyToStart();
        var tile = _hiddenTile.GetDataSet(Actor)!;
        var area = _terrainTile.GetDataSet(Actor)!.BoundsCollider.Bounds;
        (record, miniMap, id, bounds) = (DS_HiddenTile.Record, DS_MiniMapGlobal.GlobalSingle, tile.HiddenTileID, new(area.Min.XY(), area.Size.XY()));
        if (tile.IsHidden) record.OnHiddenTileDiscovered += OnDiscovered;
        else AddToMiniMap();
    }

    protected override void OnBehaviourReadyToStop()
    {
        base.OnBehaviourReadyToStop();
        record.OnHiddenTileDiscovered -= OnDiscovered;
        miniMap.RemoveMiniMapContent<MiniMapContent>(id);
        StopAllRoutines();
    }

    void OnDiscovered(string discovered)
    {
        if (discovered != id) return;
        record.OnHiddenTileDiscovered -= OnDiscovered;
        AddToMiniMap();
    }

    void AddToMiniMap()
    {
        var content = miniMap.AddMiniMapContent<MiniMapContent>(id, _miniMapContentBlueprint, new(bounds, transform.Position.XY()),
            MiniMapContentTag.SonarDetectable, _depthDisplayMiniMapContentBlueprint);
        content.InGamePanelDisplayPriority = DisplayPriority;
        StopAllRoutines();
        StartRoutine(FollowPlayer(content));
    }

    IEnumerator FollowPlayer(MiniMapContent content)
    {
        yield return betweenChecks;
        var player = _playerPhysics.GetDataSet(Actor)!.Rigidbody!.transform;
        while (true)
        {
            content.Tag = bounds.Contains(player.Position.XY()) ? MiniMapContentTag.None : MiniMapContentTag.SonarDetectable;
            yield return betweenChecks;
        }
    }
}
