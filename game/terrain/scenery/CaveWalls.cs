namespace Blastrix;

/// <summary>Draws the back wall behind the gaps in a tile's rows, where there is no cell to draw it.</summary>
public class CaveWalls : Renderer
{
    /// <summary>The letter of the kind whose back wall is drawn, except in the last row of the stratum.</summary>
    [Authored] string _letter = ".";

    readonly List<(Rect Area, GroundKind Kind)> _walls = [];
    readonly List<Ornament> _murals = [];
    Vector2 _extent;

    protected override void WhenStarted()
    {
        var tile = GetComponent<TerrainTileInstantiateSetup>()!;
        if (tile.Setup.Find(cells => cells.Letter == _letter) is not { ItemKeyProvider: GroundKind plain, Size: var size }) return;
        _extent = size * new Vector2(tile.Rows.FirstOrDefault("").Length, tile.Rows.Length);
        var corner = transform.Position.XY() - _extent / 2;

        for (var y = 0; y < tile.Rows.Length; y++)
        {
            var row = tile.Rows[y];
            var kind = tile.Setup.Where(cells => cells.Letter.Any(row.Contains)).Select(cells => cells.ItemKeyProvider)
                .OfType<GroundKind>().FirstOrDefault(found => found.EndsStratum, plain);
            for (var x = 0; x < row.Length; x++)
                if (row[x] == ' ') Add(new(corner + size * new Vector2(x, tile.Rows.Length - 1 - y), size), kind);
        }
        enabled = _walls.Count > 0;
    }

    protected override Bounds BoundsIn(in Matrix4x4 toWorld) => BoundsOf(new(-_extent / 2, _extent), toWorld);

    protected override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        foreach (var (area, kind) in _walls)
            to.AddQuad(kind.HollowMaterial, null, null, Ornament.QuadOver(area, new(0, 0, 1, 1), Brush(Color.White)));
        foreach (var mural in _murals)
            if (camera.CanSee(BoundsOf(mural.Area, Matrix4x4.Identity))) mural.DrawWithin(mural.Area, to, Brush(mural.Tint));
    }

    void Add(Rect area, GroundKind kind)
    {
        _walls.Add((area, kind));
        if (kind.MuralAt(area.Center) is { } mural) _murals.Add(mural);
    }
}

/// <summary>The back wall of a cell that has been cut. Its mural is also only drawn behind the holes.</summary>
public class HollowWall : HoleBackdropRenderer
{
    public Ornament? Mural { get; set; }

    protected override void DrawOver(Batcher to, Rect block)
    {
        if (Mural is { } mural) mural.DrawWithin(block, to, Brush(mural.Tint));
    }
}
