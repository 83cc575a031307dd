namespace Blastrix;

/// <summary>
/// The areas of the loaded map without diggable rock, even before the first blast: hollows, gaps in the rows, and bedrock.
/// </summary>
public class DS_MapHollows : DataSet<DS_MapHollows>
{
    /// <summary>About half the size of a piece of ore.</summary>
    const float Margin = 0.5f;
    /// <summary>How far the map's side walls extend over its outermost cells.</summary>
    const float WallFace = 0.8f;

    /// <summary>Bombs cannot cut these kinds, so nothing must be placed in them.</summary>
    [Authored] ItemKeyProvider[] _barrenKinds = [];
    readonly List<Tile> _tiles = [];
    readonly List<(Vector2 Center, float Radius)> _earlyHoles = [];

    // Cached, because searching for rock beside a cave checks hundreds of points at the same height.
    readonly RockRow _rockInRow = new(), _leftInRow = new();
    float _row = float.NaN;

    /// <summary>The cuts of all hollows.</summary>
    public List<HollowCut> Cuts { get; } = [];

    public void Fill(ItemKeyProvider? map, IEnumerable<DS_TerrainTile> ground)
    {
        var places = MapPlaces.Of(map).ToList();
        Cuts.AddRange(places.SelectMany(place => place.GetComponentsInChildren<Hollow>(true)).SelectMany(hollow => hollow.Cuts()));
        foreach (var tile in ground)
        {
            var bounds = tile.BoundsCollider.Bounds;
            var area = new Rect(bounds.Min.XY(), bounds.Size.XY());
            var setup = tile.CellInstantiateSetup;
            var rock = setup.InstantiateData.Where(cell => !_barrenKinds.Contains(cell.ItemKeyProvider)).ToArray();
            _tiles.Add(new(tile, area, [.. Cuts.Where(cut => cut.Area.Overlaps(area))], [.. rock.Select(setup.AreaOf)],
                [.. rock.Where(cell => cell.ItemKeyProvider?.TryGetDataSet<DS_TerrainCellItem>(out var kind) == true && kind.HasFilter)
                    .Select(setup.AreaOf)]));
        }
    }

    public HollowCut[] CutsIn(DS_TerrainTile tile) => _tiles.Find(known => known.Data == tile)?.Cuts ?? [];

    /// <summary>Returns whether the untouched map has rock at the point that at least one bomb can cut.</summary>
    public bool IsRock(Vector2 point)
    {
        CollectRow(point.Y);
        return _rockInRow.Contains(point.X);
    }

    /// <summary>The same as <see cref="IsRock(Vector2)"/>, but false in the holes that are cut before the ore is placed.</summary>
    public bool IsRockLeft(Vector2 point)
    {
        CollectRow(point.Y);
        return _leftInRow.Contains(point.X);
    }

    /// <summary>Checks several points of an area inside a cell, given as shares of its size.</summary>
    public bool IsRock(Rect area, Vector2[] points)
    {
        foreach (var tile in _tiles)
            if (tile.Area.Contains(area.Center)) return tile.IsRock(area, points);
        return false;
    }

    /// <summary>Returns whether the untouched map has rock at the point that every bomb can cut.</summary>
    public bool IsSoftRock(Vector2 point) => IsRock(point) && !_tiles.Exists(tile => tile.HardRock.Any(cell => cell.Contains(point)));

    /// <summary>Returns the normal kind of ground of the stratum at the point; null outside the map.</summary>
    public GroundKind? GroundAt(Vector2 point)
    {
        foreach (var tile in _tiles)
            if (tile.Area.Contains(point) && tile.Data.CellInstantiateSetup is { Rows.Length: > 0 } ground) // a hidden room has no rows
                return ground.Setup.Find(cells => cells.Letter == ".")?.ItemKeyProvider as GroundKind;
        return null;
    }

    /// <summary>Adds a hole that is cut before the ore is placed, so that no ore hangs in the air there.</summary>
    public void AddEarlyHole(Vector2 center, float radius)
    {
        _earlyHoles.Add((center, radius));
        _row = float.NaN;
    }

    /// <summary>Finds the nearest rock to the left or right of the point. If the point is in rock, returns the point itself.</summary>
    public bool TryFindRockBeside(Vector2 point, out Vector2 found)
    {
        const float Widest = 48, Step = 0.5f, WallDepth = 3;
        found = point;
        CollectRow(point.Y);
        if (_leftInRow.Contains(point.X)) return true;
        if (_leftInRow.IsEmpty) return false;
        // Vary the depth in the wall, or the ore of a wide cave would form a line along it.
        var scatter = Margin + MathF.Abs(point.X * 7 % WallDepth);
        for (var distance = Step; distance < Widest; distance += Step)
            for (var side = -1; side <= 1; side += 2)
            {
                found = point with { X = point.X + side * (distance + scatter) };
                if (_leftInRow.Contains(found.X) && _rockInRow.Contains(found.X - side * scatter)) return true;
            }
        return false;
    }

    void CollectRow(float height)
    {
        if (height == _row) return;
        _row = height;
        _rockInRow.Clear();
        foreach (var tile in _tiles)
            if (height >= tile.Area.Y && height < tile.Area.Max.Y) tile.AddRock(height, _rockInRow);
        _leftInRow.Clear();
        _leftInRow.Add(_rockInRow);
        foreach (var (center, radius) in _earlyHoles) _leftInRow.Cut(height, center, new(radius + Margin));
    }

    sealed record Tile(DS_TerrainTile Data, Rect Area, HollowCut[] Cuts, Rect[] Rock, Rect[] HardRock)
    {
        readonly (Vector2 Center, Vector2 Radii)[] _holes =
            Array.ConvertAll(Cuts, cut => (cut.Command.Position, cut.Radii + new Vector2(Margin)));

        /// <summary>The distance from the middle to the usable end of the rock at each side.</summary>
        float HalfWidth => Area.Width / 2 - WallFace - Margin;

        public void AddRock(float height, RockRow row)
        {
            var (left, right) = (Area.Center.X - HalfWidth, MathF.BitIncrement(Area.Center.X + HalfWidth)); // much ore lies exactly there
            foreach (var cell in Rock)
                if (height >= cell.Y && height < cell.Max.Y) row.Add(MathF.Max(cell.X, left), MathF.Min(cell.Max.X, right));
            foreach (var (center, radii) in _holes) row.Cut(height, center, radii);
        }

        public bool IsRock(Rect area, Vector2[] points)
        {
            var reach = new Rect(area.Min - new Vector2(Margin), area.Size + new Vector2(2 * Margin));
            foreach (var cut in Cuts)
            {
                if (!cut.Area.Overlaps(reach)) continue;
                foreach (var share in points)
                    if (cut.Contains(area.Min + area.Size * share, Margin)) return false;
            }
            foreach (var share in points)
                if (IsUnderWall(area.X + area.Width * share.X)) return false;
            foreach (var cell in Rock)
                if (cell.Contains(area.Center)) return true;
            return false;
        }

        bool IsUnderWall(float x) => MathF.Abs(x - Area.Center.X) > HalfWidth;
    }

    /// <summary>The ranges of rock at one height.</summary>
    sealed class RockRow
    {
        readonly List<(float From, float To)> _stretches = [];

        public bool IsEmpty => _stretches.Count == 0;

        public void Clear() => _stretches.Clear();
        public void Add(float from, float to) => _stretches.Add((from, to));
        public void Add(RockRow other) => _stretches.AddRange(other._stretches);

        public void Cut(float height, Vector2 center, Vector2 radii)
        {
            var up = (height - center.Y) / radii.Y;
            if (MathF.Abs(up) >= 1) return;
            var half = radii.X * MathF.Sqrt(1 - up * up);
            var (from, to) = (MathF.BitIncrement(center.X - half), center.X + half); // the rim itself is rock
            for (var i = _stretches.Count - 1; i >= 0; i--)
            {
                var rock = _stretches[i];
                if (from >= rock.To || to <= rock.From) continue;
                _stretches.RemoveAt(i);
                if (rock.From < from) _stretches.Add((rock.From, from));
                if (to < rock.To) _stretches.Add((to, rock.To));
            }
        }

        public bool Contains(float x)
        {
            foreach (var (from, to) in _stretches)
                if (x >= from && x < to) return true;
            return false;
        }
    }
}

public class MNF_MapHollows : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_MapHollows> _hollows = new();

    public override void OnInstallManifestData(IActor? actor) => _hollows.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_hollows];
}

/// <summary>Collects the map's hollows and the holes of its predefined shapes when its tiles have been initialized.</summary>
public class State_CollectHollows : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_MapHollows> _hollows = DSGetter<DS_MapHollows>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_Environment> _environment = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var tiles = _environment.Required.TerrainTiles;
        _hollows.Required.Fill(DS_MapLoad.GlobalSingle.CurrentMap, tiles.Select(tile => tile.GetDataSet<DS_TerrainTile>()));
        foreach (var (center, radius) in tiles.SelectMany(tile =>
            tile.sceneObject.GetComponentsInChildren<TerrainPredefinedShapeActor>(true)).SelectMany(shape => shape.Holes))
            _hollows.Required.AddEarlyHole(center, radius);
        FinishIfNot();
    }
}

/// <summary>Cuts the hollows into a tile's cells when they are created, and again after a reset.</summary>
[ListedAfter(typeof(State_ResetTerrainTile))]
public class State_CutHollows : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TerrainTile> _terrainTile = new();
    [Authored, Resolved(Optional = true)] DSGetter<DS_MapHollows> _hollows = DSGetter<DS_MapHollows>.SingleGlobal();
    [Authored] EventField _onResetTerrainTile = new();

    HollowCut[] _cuts = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        var tile = _terrainTile.Required;
        _cuts = _hollows.Data?.CutsIn(tile) ?? [];
        if (_cuts.Length == 0) return;
        CutAll();
        tile.OnTerrainTileCellAdded += Cut;
        UntilExit(() => tile.OnTerrainTileCellAdded -= Cut);
        RegisterToEventField(_onResetTerrainTile, OnReset);
    }

    void OnReset(EventArgs args) => CutAll();

    void CutAll()
    {
        foreach (var (id, cell) in _terrainTile.Required.TerrainCellDictionary)
            if (cell.IsRunning) Cut(cell, id);
    }

    void Cut(IActor cell, int id)
    {
        var bounds = cell.GetDataSet<DS_Destructible>().OriginalColliderBounds;
        var area = new Rect(bounds.Min.XY(), bounds.Size.XY());
        var handler = cell.GetDataSet<ICutCommandHandler>();
        foreach (var cut in _cuts)
            if (cut.Area.Overlaps(area)) handler.HandleCutCommand(cut.Command, isNewCommand: false);
    }
}
