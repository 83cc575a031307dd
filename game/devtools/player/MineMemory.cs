using static Blastrix.BrixLayersHelper;

namespace Blastrix;

public enum MineCell { Rock, Open, Solid }

/// <summary>What the scripted player has seen of the mine, on a grid with cells of one unit. Unseen cells count as rock.</summary>
public sealed class MineMemory
{
    const float Clearance = 0.3f;
    /// <summary>The depth below the bedrock around the lava gate.</summary>
    public const float CoreBed = 847;

    /// <summary>Half the size of the near camera's view.</summary>
    static readonly Vector2Int _sight = new(6, 4);
    static readonly int _rock = GetLayer(KnownLayers.ForeGround, KnownLayers.ExplosionEffected);
    static readonly int _walls = GetLayer(KnownLayers.BoundWalls, KnownLayers.Environment);
    static readonly int _ore = GetLayer(KnownLayers.Resource);
    static readonly QueryFilter _props = new(GetLayer(KnownLayers.PlayerInteractable), WithTriggers: true);

    readonly Dictionary<Vector2Int, MineCell> _cells = [];
    readonly HashSet<Vector2Int> _nearHarm = [], _deadEnds = [], _doors = [];
    /// <summary>A row of bedrock that spans the whole mine, except for its gate.</summary>
    int? _bedrock;
    Vector2 _lastPlace;
    bool _wasAtChamber;
    readonly List<Collider> _found = [];

    /// <summary>The value of the ore in each cell, in coins.</summary>
    public Dictionary<Vector2Int, int> Ore { get; } = [];
    /// <summary>Cells that looked free, but that the unit could not enter in this run.</summary>
    public HashSet<Vector2Int> Obstacles { get; } = [];
    public float Deepest { get; set; }
    /// <summary>True in Old Quarry when the player has passed the bedrock around the lava gate.</summary>
    public bool IsNearCore => Deepest > CoreBed;
    /// <summary>Infinite until the player has seen the bottom of the map.</summary>
    public float FloorDepth { get; private set; } = float.PositiveInfinity;

    public MineCell this[Vector2Int cell] =>
        Obstacles.Contains(cell) ? MineCell.Solid : _cells.TryGetValue(cell, out var seen) ? seen
        : cell.Y >= 0 ? MineCell.Open : cell.Y == _bedrock && !_doors.Contains(cell) ? MineCell.Solid : MineCell.Rock;

    /// <summary>
    /// A deck can be in the same cell as the unit on top of it. Then the cell above is returned, or the path would lead through the deck.
    /// </summary>
    public Vector2Int UnitCell => CellOf(PlayerStatus.Position) is var cell && this[cell] == MineCell.Solid
        && Physics.Raycast(PlayerStatus.Position, -Vector2.UnitY, 0.5f, _walls) ? cell + new Vector2Int(0, 1) : cell;

    public static Vector2Int CellOf(Vector2 point) => new((int)MathF.Floor(point.X), (int)MathF.Floor(point.Y));
    public static Vector2 CenterOf(Vector2Int cell) => cell + new Vector2(0.5f);
    public static bool IsRockAhead(Vector2 direction, float distance) =>
        Physics.CircleCast(PlayerStatus.Position, 0.2f, direction, distance, _rock);

    public bool HasSeen(Vector2Int cell) => _cells.ContainsKey(cell);

    public bool IsNearHarm(Vector2Int cell) => _nearHarm.Contains(cell);

    public bool LeadsToDeadEnd(Vector2Int cell) => _deadEnds.Contains(cell);

    /// <summary>
    /// Marks the hollows around and above the last position as not worth another visit, unless there is the gate of a chamber.
    /// </summary>
    public void MarkDeadEnd()
    {
        if (!_wasAtChamber) _deadEnds.UnionWith(CellsAround(CellOf(_lastPlace) + new Vector2Int(0, 6), new(7, 10))
            .Where(cell => this[cell] == MineCell.Open));
    }

    /// <summary>
    /// Call it when the unit has fallen past the goal. Later paths avoid the shafts above the goal and the unit, and dig down beside them.
    /// </summary>
    public void MarkSlip(Vector2 goal)
    {
        var way = PlayerStatus.Position.X - goal.X;
        var center = CellOf(new(goal.X + way / 2, goal.Y + 15));
        _nearHarm.UnionWith(CellsAround(center, new(5 + (int)Math.Abs(way / 2), 15)).Where(cell => this[cell] == MineCell.Open));
    }

    /// <summary>Later paths avoid the unit's current position if possible.</summary>
    public void MarkMishap() => _nearHarm.UnionWith(CellsAround(CellOf(PlayerStatus.Position), new(6, 4)));

    /// <summary>
    /// Records a gate that closes after each run but opens for the unit. It is neither an obstacle nor a floor, and the only way through
    /// its bedrock.
    /// </summary>
    public void NoteDoor(Vector2 point)
    {
        _bedrock = CellOf(point).Y - 1;
        _doors.UnionWith(CellsAround(CellOf(point), new(2, 3)));
        foreach (var cell in _doors.Where(cell => _cells.GetValueOrDefault(cell) == MineCell.Solid)) _cells[cell] = MineCell.Open;
        if (Math.Abs(FloorDepth + point.Y) < 5) FloorDepth = float.PositiveInfinity;
    }

    /// <summary>Removes what it has seen at a position, for example because a gate has opened.</summary>
    public void Forget(Vector2 point)
    {
        foreach (var cell in CellsAround(CellOf(point), new(1, 1))) _cells.Remove(cell);
    }

    public int CoinsAround(Vector2Int center, int reach) => CellsAround(center, new(reach, reach)).Sum(cell => Ore.GetValueOrDefault(cell));

    public int CellsWithOreAround(Vector2Int center, int reach) => CellsAround(center, new(reach, reach)).Count(Ore.ContainsKey);

    /// <summary>Counts the cells with ore, plus the given share of those that the player has not seen.</summary>
    public float PiecesAround(Vector2Int center, int reach, float unseenShare) =>
        CellsAround(center, new(reach, reach)).Sum(cell => Ore.ContainsKey(cell) ? 1 : HasSeen(cell) || cell.Y >= 0 ? 0 : unseenShare);

    public void Look()
    {
        _lastPlace = PlayerStatus.Position;
        var center = CellOf(_lastPlace);
        // The floor of a chamber has a gate, which opens with more Power.
        _wasAtChamber = PassChamber.Chamber is not null;
        // If the unit is below a known floor, that was only the roof of a room.
        if (_wasAtChamber || Deepest > FloorDepth) FloorDepth = float.PositiveInfinity;
        if (!_wasAtChamber
            && Physics.Raycast(PlayerStatus.Position, -Vector2.UnitY, _sight.Y, GetLayer(KnownLayers.BoundWalls)) is { IsHit: true } floor
            && -floor.Point.Y > Deepest && !_doors.Any(door => door.Y == CellOf(floor.Point).Y)) FloorDepth = -floor.Point.Y;
        foreach (var cell in CellsAround(center, _sight))
        {
            _cells[cell] = GroundAt(CenterOf(cell)) is var ground && ground == MineCell.Solid && _doors.Contains(cell)
                ? MineCell.Open : ground;
            Ore.Remove(cell);
        }

        // Avoid portals too: they do no damage, but the unit ends up somewhere else.
        Physics.OverlapBox(CenterOf(center), (Vector2)_sight * 2, 0, _props, _found);
        foreach (var prop in _found.Where(
            prop => prop.GetComponent<DamagerManifest>() is not null || prop.GetComponent<Portal2D>() is not null))
            _nearHarm.UnionWith(CellsAround(CellOf(prop.transform.Position.XY()), new(1, 1)));

        Physics.OverlapBox(CenterOf(center), (Vector2)_sight * 2, 0, _ore, _found);
        foreach (var collider in _found)
        {
            var cell = CellOf(collider.transform.Position.XY());
            if (Math.Abs(cell.X - center.X) <= _sight.X && Math.Abs(cell.Y - center.Y) <= _sight.Y
                && PriceOf(collider) is > 0 and var price)
                Ore[cell] = Ore.GetValueOrDefault(cell) + price;
        }
        _found.Clear(); // this memory outlives its map
    }

    public void Write(BinaryWriter file)
    {
        file.Write(Deepest);
        file.Write(FloorDepth);
        WriteCells(_cells.Keys, cell => (int)_cells[cell]);
        WriteCells(Ore.Keys, cell => Ore[cell]);
        WriteCells(_nearHarm, _ => 0);
        WriteCells(_deadEnds, _ => 0);

        void WriteCells(IReadOnlyCollection<Vector2Int> list, Func<Vector2Int, int> valueOf)
        {
            file.Write(list.Count);
            foreach (var number in list.SelectMany(cell => (int[])[cell.X, cell.Y, valueOf(cell)])) file.Write(number);
        }
    }

    public static MineMemory Read(BinaryReader file)
    {
        var mine = new MineMemory { Deepest = file.ReadSingle(), FloorDepth = file.ReadSingle() };
        ReadCells((cell, ground) => mine._cells[cell] = (MineCell)ground);
        ReadCells((cell, coins) => mine.Ore[cell] = coins);
        ReadCells((cell, _) => mine._nearHarm.Add(cell));
        ReadCells((cell, _) => mine._deadEnds.Add(cell));
        return mine;

        void ReadCells(Action<Vector2Int, int> add)
        {
            for (var left = file.ReadInt32(); left > 0; left--) add(new(file.ReadInt32(), file.ReadInt32()), file.ReadInt32());
        }
    }

    static IEnumerable<Vector2Int> CellsAround(Vector2Int center, Vector2Int reach)
    {
        for (var x = -reach.X; x <= reach.X; x++)
            for (var y = -reach.Y; y <= reach.Y; y++) yield return center + new Vector2Int(x, y);
    }

    static MineCell GroundAt(Vector2 point)
    {
        if (Physics.OverlapCircle(point, Clearance, _walls) is not null) return MineCell.Solid;
        if (Physics.OverlapCircle(point, Clearance, _rock) is not { } ground) return MineCell.Open;
        var damage = PlayerStatus.Unit.DefaultBomb!.GetDataSet<DS_BombItem>().DamageBlueprint;
        return DS_TerrainCellItem.Of(ground.GetComponentInParent<IActor>())?.Refuses(damage) == true ? MineCell.Solid : MineCell.Rock;
    }

    static int PriceOf(Collider collider) =>
        collider.GetComponent<IActor>()?.TryGetDataSet<DS_TerrainSpawned>() is { StableSceneObject.IsActive: true } piece
        && piece.ItemKey.TryGetDataSet<SellAbleItemDataset>(out var sale) && sale.GivenItems.Length > 0 ? sale.GetPrice(1, 1) : 0;
}
