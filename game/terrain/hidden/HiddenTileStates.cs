namespace Blastrix;

/// <summary>Marks a tile that is not hidden at first as discovered, and reduces its bounds to the room.</summary>
public class State_HiddenTileInitialize : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_HiddenTile> _hiddenTile = new();
    [Authored, Resolved] DSGetter<DS_TerrainTile> _terrainTile = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var tile = _hiddenTile.Required;
        if (!tile.StartHidden) tile.IsHidden = false;
        // The bounds include the darkness around the room. That is right for the zones that activate the tile, but not for the minimap.
        var (bounds, room) = (_terrainTile.Required.BoundsCollider, tile.HiddenTileObject.GetComponent<Collider>()!.Bounds);
        (bounds.Offset, bounds.Size) = ((room.Center - bounds.transform.Position).XY(), room.Size.XY());
        FinishIfNot();
    }
}

/// <summary>Keeps a hidden tile covered and inactive, and opens it when it is discovered.</summary>
public class State_HiddenTileControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_HiddenTile> _hiddenTile = new();
    [Authored, Resolved] DSGetter<DS_TerrainTile> _terrainTile = new();

    DS_HiddenTile Tile => _hiddenTile.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        Show(Tile.IsHidden);
        var record = DS_HiddenTile.Record;
        record.OnHiddenTileDiscovered += OnDiscovered;
        UntilExit(() => record.OnHiddenTileDiscovered -= OnDiscovered);
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var actor in Tile.HiddenTileRevealActors) Actor.StopTransientUsedActor(actor);
    }

    void OnDiscovered(string id)
    {
        if (id == Tile.HiddenTileID) Show(isHidden: false);
    }

    void Show(bool isHidden)
    {
        Tile.HiddenTileObject.SetActive(isHidden);
        Tile.RevealedTileObject.SetActive(!isHidden);
        if (isHidden) _terrainTile.Required.ActivationBlockers.Add(Actor);
        else _terrainTile.Required.ActivationBlockers.Remove(Actor);
        foreach (var actor in Tile.HiddenTileRevealActors)
            if (isHidden) Actor.StopTransientUsedActor(actor);
            else Actor.StartTransientUsedActor(actor);
    }
}

/// <summary>Opens its panel with the depth of a tile that has just been discovered.</summary>
public class State_HiddenTileRevealedPanel : MonoStateComponent
{
    const int RoundedTo = 5;

    [Authored] DSGetter<IPlayerDepthProvider> _depthProvider = DSGetter<IPlayerDepthProvider>.SingleGlobal();
    [Authored] EventField<DS_HiddenTile> _hiddenTileDiscoveredEvent = new();
    [Authored] EventField<ToggleableRequestArgs> _openRequest = new();
    [Authored] Label _depthText;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_hiddenTileDiscoveredEvent, OnDiscovered);
    }

    void OnDiscovered(EventArgs args, DS_HiddenTile tile)
    {
        var depth = _depthProvider.GetDataSet(Actor)!.GetMultipliedDepth(MathF.Abs(tile.EntrancePoint.Position.Y));
        _depthText.Text = FloatValueRounder.RoundToValue(depth, RoundedTo) + "m";
        _openRequest.Raise(Actor, new(Actor.ActorID));
    }
}
