namespace Blastrix;

/// <summary>
/// The cheapest paths from the unit through the known mine. Costs are roughly seconds, with an extra cost for each bomb. The paths are
/// valid until the next call of <see cref="Explore"/>.
/// </summary>
/// <param name="stopsInFalls">If true, a path may leave a shaft halfway down, which requires luck or climbing back.</param>
public sealed class Routes(MineMemory mine, bool stopsInFalls = true)
{
    const float ThroughRock = 1.5f, ThroughOre = 0.7f, NearHarm = 5, IntoDeadEnd = 4, Falling = 0.12f, Crawling = 0.35f, Climbing = 1.2f,
        Flying = 10;
    /// <summary>High enough that a path starts at the last ledge above its goal.</summary>
    const float OutOfFall = 90;
    /// <summary>For each cell of a fall that ends in ground that is too hard to dig.</summary>
    const float IntoHardGround = 4;

    static readonly Vector2Int _left = new(-1, 0), _right = new(1, 0), _up = new(0, 1), _down = new(0, -1);
    static readonly Vector2Int[] _steps = [_down, _left, _right, _up];

    // These grow to megabytes, and the player searches every second. Reuse them to avoid a fragmented heap.
    static readonly Dictionary<Vector2Int, (float Cost, Vector2Int From)> _reached = [];
    static readonly Dictionary<Vector2Int, bool> _trapShafts = [];
    static readonly PriorityQueue<Vector2Int, float> _open = new();

    readonly Vector2Int _start = mine.UnitCell;
    readonly Dictionary<int, float> _hardnessOfRow = [];
    readonly float _maxDepth = Math.Min(PlayerStatus.TooWeakDepth, mine.FloorDepth);

    /// <summary>Returns the cells that can be reached, cheapest first.</summary>
    public IEnumerable<(Vector2Int Cell, float Cost)> Explore()
    {
        var bounds = GlobalDataSets.GetDataSet<IVar<Bounds>>("WorldBounds").Value;
        _reached.Clear();
        _trapShafts.Clear();
        _open.Clear();
        _reached[_start] = (0, _start);
        _open.Enqueue(_start, 0);
        while (_open.TryDequeue(out var cell, out var cost))
        {
            if (cost > _reached[cell].Cost) continue;
            yield return (cell, cost);
            foreach (var step in _steps)
            {
                var next = cell + step;
                if (next.Y > 0 && step == _up || -next.Y > _maxDepth && step == _down) continue;
                if (mine[next] == MineCell.Solid || !bounds.Contains(MineMemory.CenterOf(next).XYZ())) continue;
                var total = cost + CostOf(cell, step);
                if (_reached.TryGetValue(next, out var known) && known.Cost <= total) continue;
                _reached[next] = (total, cell);
                _open.Enqueue(next, total);
            }
        }
    }

    /// <summary>
    /// Returns the path to a cell that <see cref="Explore"/> has returned. It starts with the first step, and is empty if the unit is
    /// already there.
    /// </summary>
    public List<Vector2Int> PathTo(Vector2Int goal)
    {
        List<Vector2Int> path = [];
        for (var cell = goal; cell != _start; cell = _reached[cell].From) path.Add(cell);
        path.Reverse();
        return path.Count > 0 ? path : [_start];
    }

    float CostOf(Vector2Int from, Vector2Int step)
    {
        var to = from + step;
        var ground = mine[to] == MineCell.Open ? 0 : (mine.Ore.ContainsKey(to) ? ThroughOre : ThroughRock) * HardnessOf(to.Y);
        if (mine.IsNearHarm(to)) ground += NearHarm;
        // The unit cannot stop during a fall: a shaft leads to its end, so a bad end makes the whole shaft bad.
        if (step == _down) return ground + (mine.LeadsToDeadEnd(to) ? IntoDeadEnd : IsTrapShaft(to) ? IntoHardGround : Falling);
        if (step == _up) return ground + (IsFirm(from + _left) || IsFirm(from + _right) ? Climbing : Flying);
        if (!stopsInFalls && mine[from] == MineCell.Open && !IsFirm(from + _down) && !IsFirm(from + _down + _down))
            return ground + OutOfFall;
        return ground + (IsFirm(from + _down) || IsFirm(to + _down) ? Crawling : Flying);
    }

    float HardnessOf(int row) =>
        _hardnessOfRow.TryGetValue(row, out var hardness) ? hardness
            : _hardnessOfRow[row] = 1 / MathF.Pow(PlayerStatus.BlastShareAt(-row), 2);

    /// <summary>Returns whether an open shaft continues below the depth at which the Power is too weak.</summary>
    bool IsTrapShaft(Vector2Int cell)
    {
        if (mine[cell] != MineCell.Open) return false;
        if (!_trapShafts.TryGetValue(cell, out var isTrap)) _trapShafts[cell] = isTrap = -cell.Y > _maxDepth || IsTrapShaft(cell + _down);
        return isTrap;
    }

    bool IsFirm(Vector2Int cell) => mine[cell] is MineCell.Rock or MineCell.Solid;
}
