namespace Blastrix;

/// <summary>
/// Creates a new gear puzzle. It starts from a solved one and only slides blocks into the empty cell, so that every result can be solved.
/// </summary>
public class GearGrid
{
    public const int Empty = 0, Gear = 1, Plain = 2;

    const int MaxExtraPicks = 100, MaxDisconnectPasses = 100, MaxConnectPasses = 50, MaxAttempts = 50;

    /// <summary>The neighbours of a cell, in the order in which they are always checked.</summary>
    public static readonly Vector2Int[] Neighbors = [new(0, 1), new(0, -1), new(1, 0), new(-1, 0)];

    readonly int _size;
    readonly int[,] _cells;
    readonly Vector2Int _source, _target;
    Vector2Int _empty;

    /// <param name="size">The number of cells on each side.</param>
    /// <param name="source">The cell beside the gear that drives the others.</param>
    /// <param name="target">The cell beside the gear that must be driven.</param>
    /// <param name="totalGears">The number of gears, unless the way between the two needs more.</param>
    public GearGrid(int size, Vector2Int source, Vector2Int target, int totalGears)
    {
        (_size, _cells, _source, _target) = (size, new int[size, size], source, target);
        GenerateSolvedBoardMap(totalGears);
    }

    public int this[int x, int y] => _cells[x, y];

    public bool IsSolved => GetConnectedGearPositions(_source).Contains(_target);

    public static bool IsAdjacent(int x1, int y1, int x2, int y2) => Math.Abs(x1 - x2) + Math.Abs(y1 - y2) == 1;

    void GenerateSolvedBoardMap(int totalGears)
    {
        var (x, y) = _source;
        _cells[x, y] = Gear;
        var gears = 1;
        while ((x, y) != (_target.X, _target.Y))
        {
            if (x != _target.X) x += Math.Sign(_target.X - x);
            else y += Math.Sign(_target.Y - y);
            _cells[x, y] = Gear;
            gears++;
        }

        for (var picks = 0; gears < totalGears && picks < MaxExtraPicks; picks++)
        {
            var (column, row) = (Chance.Range(0, _size), Chance.Range(0, _size));
            if (_cells[column, row] == Gear) continue;
            _cells[column, row] = Gear;
            gears++;
        }

        var free = AllCells.Where(cell => At(cell) == Empty).ToArray();
        _empty = free.Length > 0 ? free[Chance.Range(0, free.Length)] : _target;
        foreach (var cell in free) _cells[cell.X, cell.Y] = Plain;
        _cells[_empty.X, _empty.Y] = Empty;
    }

    /// <summary>
    /// Shuffles the blocks until exactly this many gears are connected to the source. Gives up after 50 attempts, but never returns a
    /// solved puzzle.
    /// </summary>
    public void ShuffleAndValidate(int shuffleMoves, int connectedGears)
    {
        var attempt = 1;
        while (true)
        {
            ShuffleBoard(Math.Max(1, shuffleMoves)); // without a move, it would stay solved
            var missing = connectedGears - CountConnectedGearsFromSource();
            var isValid = missing == 0
                || (missing > 0 ? TryConnectMoreGears(missing, connectedGears) : TryDisconnectGears(-missing, connectedGears));
            if ((isValid || attempt >= MaxAttempts) && !IsSolved) break;
            attempt++;
        }
        Log.Info($"Shuffle complete. Connected gears: {CountConnectedGearsFromSource()}, Target: {connectedGears}, Attempts: {attempt}");
    }

    // Never moves the same block back immediately, unless no other can move.
    void ShuffleBoard(int moves)
    {
        var last = new Vector2Int(-1, -1);
        for (; moves > 0; moves--)
        {
            var movable = NeighborsOf(_empty).ToList();
            if (movable.Count > 1) movable.Remove(last);
            last = _empty;
            Slide(movable[Chance.Range(0, movable.Count)]);
        }
    }

    public int CountConnectedGearsFromSource() => GetConnectedGearPositions(_source).Count;

    HashSet<Vector2Int> GetConnectedGearPositions(Vector2Int start)
    {
        HashSet<Vector2Int> found = [];
        if (At(start) != Gear) return found;
        found.Add(start);
        for (Queue<Vector2Int> open = new([start]); open.TryDequeue(out var cell);)
            foreach (var next in NeighborsOf(cell))
                if (At(next) == Gear && found.Add(next)) open.Enqueue(next);
        return found;
    }

    bool TryDisconnectGears(int countToDisconnect, int wanted)
    {
        for (var (moved, passes) = (0, 0); moved < countToDisconnect && passes < MaxDisconnectPasses; passes++)
        {
            var chain = GetConnectedGearPositions(_source);
            var ends = chain.Where(gear => gear != _source && NeighborsOf(gear).Count(chain.Contains) == 1).ToArray();
            if (ends.Length == 0) break;
            if (TryMoveGearAwayFromChain(ends[Chance.Range(0, ends.Length)], chain)) moved++;
        }
        return CountConnectedGearsFromSource() == wanted;
    }

    bool TryMoveGearAwayFromChain(Vector2Int gear, HashSet<Vector2Int> chain)
    {
        foreach (var place in NeighborsOf(gear))
        {
            if (chain.Contains(place) || !TryMoveEmptyTo(place, chain)) continue;
            Slide(gear);
            return true;
        }
        return false;
    }

    bool TryConnectMoreGears(int countToConnect, int wanted)
    {
        for (var (moved, passes) = (0, 0); moved < countToConnect && passes < MaxConnectPasses; passes++)
        {
            var chain = GetConnectedGearPositions(_source);
            var loose = AllCells.Where(cell => At(cell) == Gear && !chain.Contains(cell)).ToArray();
            if (loose.Length == 0) break;
            var gear = loose.MinBy(cell => MinDistanceToSet(cell, chain));
            if (TryMoveGearTowardChain(gear, chain) && NeighborsOf(gear).Any(GetConnectedGearPositions(_source).Contains)) moved++;
        }
        return CountConnectedGearsFromSource() >= wanted;
    }

    bool TryMoveGearTowardChain(Vector2Int gear, HashSet<Vector2Int> chain)
    {
        var nearest = NeighborsOf(gear).MinBy(place => MinDistanceToSet(place, chain));
        if (MinDistanceToSet(nearest, chain) >= MinDistanceToSet(gear, chain) || !TryMoveEmptyTo(nearest, chain)) return false;
        Slide(gear); // may be another block by now, because the empty cell can have passed through here
        return true;
    }

    bool TryMoveEmptyTo(Vector2Int place, HashSet<Vector2Int> avoided)
    {
        if (FindPathForEmpty(place, avoided) is not { } path) return false;
        foreach (var step in path) Slide(step);
        return true;
    }

    /// <summary>Returns the steps of the shortest path, or null if there is none.</summary>
    List<Vector2Int>? FindPathForEmpty(Vector2Int end, HashSet<Vector2Int> avoided)
    {
        Dictionary<Vector2Int, Vector2Int> cameFrom = new() { [_empty] = _empty };
        for (Queue<Vector2Int> open = new([_empty]); open.TryDequeue(out var cell) && cell != end;)
            foreach (var next in NeighborsOf(cell))
                if ((next == end || !avoided.Contains(next)) && cameFrom.TryAdd(next, cell)) open.Enqueue(next);
        if (!cameFrom.ContainsKey(end)) return null;

        List<Vector2Int> path = [];
        for (var step = end; step != _empty; step = cameFrom[step]) path.Insert(0, step);
        return path;
    }

    static int MinDistanceToSet(Vector2Int cell, HashSet<Vector2Int> set) =>
        set.Count == 0 ? int.MaxValue : set.Min(other => Math.Abs(cell.X - other.X) + Math.Abs(cell.Y - other.Y));

    /// <summary>Moves the block at this cell into the empty cell next to it.</summary>
    void Slide(Vector2Int block)
    {
        (_cells[_empty.X, _empty.Y], _cells[block.X, block.Y]) = (_cells[block.X, block.Y], Empty);
        _empty = block;
    }

    int At(Vector2Int cell) => _cells[cell.X, cell.Y];

    IEnumerable<Vector2Int> AllCells => Enumerable.Range(0, _size * _size).Select(index => new Vector2Int(index / _size, index % _size));

    IEnumerable<Vector2Int> NeighborsOf(Vector2Int cell) => Neighbors.Select(step => new Vector2Int(cell.X + step.X, cell.Y + step.Y))
        .Where(next => next.X >= 0 && next.X < _size && next.Y >= 0 && next.Y < _size);
}
