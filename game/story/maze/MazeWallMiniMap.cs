namespace Blastrix;

/// <summary>Registers a maze wall with the minimap.</summary>
public class MazeWallMiniMapRequester : ActorBehaviour
{
    [Authored] SceneObject _miniMapBlueprint;

    DS_MiniMapGlobal? _miniMapGlobal;
    MiniMapContent? _requestedContent;
    Rect? _worldBounds;

    public Rect WorldBounds => _worldBounds ??= BoundsOf(this);

    public void ShowOnMiniMap()
    {
        HideOnMiniMap();
        _miniMapGlobal ??= DS_MiniMapGlobal.GlobalSingle;
        _requestedContent = _miniMapGlobal.AddMiniMapContent<MiniMapContent>(Actor, _miniMapBlueprint, new(WorldBounds));
    }

    public void HideOnMiniMap()
    {
        if (_requestedContent?.RequestingActor is { } wall) _miniMapGlobal!.RemoveMiniMapContent<MiniMapContent>(wall);
        _requestedContent = null;
    }

    /// <summary>The world rectangle of the wall's box collider, including its edge radius.</summary>
    internal static Rect BoundsOf(Component wall) => wall.GetComponent<BoxCollider>() is { } box
        ? Rect.FromCenter(wall.transform.TransformPoint(box.Offset.XYZ()).XY(),
            box.Size * wall.transform.WorldScale.XY() + new Vector2(2 * box.EdgeRadius))
        : default;
}

/// <summary>Draws a wall on the minimap as a line through its cells, which extends into adjacent walls.</summary>
public class MiniMapContentActor_MazeWall : MiniMapIconActor
{
    const float Overhang = 0.25f, MinThickness = 0.5f;

    [Authored] RectTransform _sizeRect, _moved;

    protected override void OnBegin()
    {
        base.OnBegin();
        if (_miniMapContent.Value?.RequestingActor is not MazeWall wall || wall.UserActor?.TryGetDataSet<DS_Maze>() is not { } maze) return;
        name = $"MiniMapContent_{wall.name}";
        var (min, max) = JoinedExtents(wall, maze.Tilemap);
        var (from, to) = (maze.Grid.CellCenterToWorld(min).XY(), maze.Grid.CellCenterToWorld(max).XY());
        var unit = DS_MiniMapGlobal.MinimapPanelUIUnitMultiplier;
        _sizeRect.Size = Vector2.Max(to - from + new Vector2(Overhang), new(MinThickness)) * unit;
        _moved.AnchoredPosition = ((from + to) / 2 - wall.transform.Position.XY()) * unit;
    }

    static (Vector3Int Min, Vector3Int Max) JoinedExtents(MazeWall wall, Tilemap tiles)
    {
        var (width, height) = (wall.MinYCells.Count, wall.MinXCells.Count);
        var (isHorizontal, isVertical) = (width > height, width < height);
        var (left, right) = (!isVertical && tiles.HasTile(new(wall.MinX - 1, wall.MinY, 0)), !isVertical
            && tiles.HasTile(new(wall.MaxX + 1, wall.MaxY, 0)));
        var (down, up) = (!isHorizontal && tiles.HasTile(new(wall.MinX, wall.MinY - 1, 0)), !isHorizontal
            && tiles.HasTile(new(wall.MaxX, wall.MaxY + 1, 0)));
        return (new(wall.MinX - (left ? 1 : 0), wall.MinY - (down ? 1 : 0), 0),
            new(wall.MaxX + (right ? 1 : 0), wall.MaxY + (up ? 1 : 0), 0));
    }
}
