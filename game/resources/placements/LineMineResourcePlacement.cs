namespace Blastrix;

/// <summary>
/// Places short rows of objects, horizontal or vertical, at whole coordinates. All lines of a map share a grid, so that no two objects have
/// the same position.
/// </summary>
public class LineMineResourcePlacement : MineResourcePlacement
{
    const float HorizontalShare = 0.3f;
    /// <summary>Horizontal offsets to try if the start of a row is occupied.</summary>
    static readonly int[] _asides = [-2, -1, 0, 1, 2];

    [Authored] float _range;
    [Authored] int _packCount = 15;
    [Authored] Vector2Int _packMineCountRange = new(6, 8);
    [Authored] float _mineDistance = 1;
    /// <summary>Contains no free positions until it is shared.</summary>
    [RunTime] public LineGrid Grid = new(default, new(-1, -1));

    public override float Range { get => _range; set => _range = value; }
    public int PackCount => _packCount;
    /// <summary>The minimum and maximum number of objects in a row.</summary>
    public Vector2Int PackMineCountRange => _packMineCountRange;
    /// <summary>The distance between the objects of a row.</summary>
    public float MineDistance => _mineDistance;

    readonly List<Vector2Int> _ownCells = [];

    /// <summary>Gives all lines the same new grid, which ends one row below the deepest line.</summary>
    public static void ShareGrid(List<LineMineResourcePlacement> lines, float halfWidth)
    {
        var lowest = lines.Select(line => (-line.StartDepth - line._range).RoundToInt()).Append(0).Min();
        var grid = new LineGrid(new(-(int)MathF.Floor(halfWidth), lowest - 1), new((int)MathF.Ceiling(halfWidth), 0));
        foreach (var line in lines)
        {
            line.Grid = grid;
            line._ownCells.Clear();
        }
    }

    /// <summary>The number of objects is different each time.</summary>
    public override bool Fits(int savedCount) => savedCount > 0 && savedCount <= _packCount * _packMineCountRange.Y;

    public override List<Vector2> CalculatePositions()
    {
        Grid.Taken.ExceptWith(_ownCells);
        _ownCells.Clear();

        var step = (_range - _mineDistance * _packMineCountRange.Y) / _packCount;
        for (var row = 0; row < _packCount; row++) LayRow((Top - step * row).RoundToInt());
        return [.. _ownCells.Select(cell => (Vector2)cell)];
    }

    void LayRow(int y)
    {
        var length = Chance.Range(_packMineCountRange.X, _packMineCountRange.Y + 1);
        var start = FreeStart(Chance.Range(-HorizontalBoundWidth, HorizontalBoundWidth).RoundToInt(), y);
        var isHorizontal = Chance.Range(0f, 1f) < HorizontalShare;
        var way = !isHorizontal ? new Vector2(0, -_mineDistance) : new(start.X > 0 ? -_mineDistance : _mineDistance, 0);
        for (var i = 1; i <= length; i++)
        {
            var place = start + way * i;
            var cell = new Vector2Int(place.X.RoundToInt(), place.Y.RoundToInt());
            if (IsTaken(cell)) continue;
            Grid.Taken.Add(cell);
            _ownCells.Add(cell);
        }
    }

    Vector2Int FreeStart(int x, int y)
    {
        if (!IsTaken(new(x, y))) return new(x, y);
        foreach (var aside in _asides)
            if (!IsTaken(new(x + aside, y))) return new(x + aside, y);
        return IsTaken(new(x, y - 1)) ? new(x, y) : new(x, y - 1);
    }

    bool IsTaken(Vector2Int cell) => !Grid.Contains(cell) || Grid.Taken.Contains(cell);
}

/// <summary>The free positions for lines, between two corners.</summary>
public sealed class LineGrid(Vector2Int min, Vector2Int max)
{
    public HashSet<Vector2Int> Taken { get; } = [];

    public bool Contains(Vector2Int cell) => cell.X >= min.X && cell.X <= max.X && cell.Y >= min.Y && cell.Y <= max.Y;
}
