namespace Blastrix;

/// <summary>Collects the cuts that the minimap draws, without near-duplicates. Its lists are reused.</summary>
public sealed class MiniMapHoles
{
    /// <summary>In canvas units. Also the size of a grid cell, so a near-duplicate is always in a neighbouring one.</summary>
    const float Tolerance = 10;
    static readonly Vector2 _outlineWidth = new(2, 2);

    /// <summary>Each grid cell is a linked list: its latest hole, and for each hole the one before it, or -1.</summary>
    readonly Dictionary<int, int> _latestInCell = [];
    readonly List<int> _previousInCell = [];

    public List<Vector2> Positions { get; } = [];
    public List<Vector2> Sizes { get; } = [];
    public List<Vector2> OutlineSizes { get; } = [];

    public void Clear()
    {
        _latestInCell.Clear();
        _previousInCell.Clear();
        Positions.Clear();
        Sizes.Clear();
        OutlineSizes.Clear();
    }

    public void Add(Vector2 position, Vector2 size)
    {
        var (x, y) = ((int)MathF.Floor(position.X / Tolerance), (int)MathF.Floor(position.Y / Tolerance));
        var length = size.Length();
        for (var row = y - 1; row <= y + 1; row++)
            for (var column = x - 1; column <= x + 1; column++)
                if (HasDuplicate(Cell(column, row), position, length)) return;

        _previousInCell.Add(_latestInCell.GetValueOrDefault(Cell(x, y), -1));
        _latestInCell[Cell(x, y)] = Positions.Count;
        Positions.Add(position);
        Sizes.Add(size);
        OutlineSizes.Add(size + _outlineWidth);
    }

    /// <summary>Converts the positions to fractions of a size, as the drawers need them. Do not add any holes afterwards.</summary>
    public void Normalize(Vector2 size)
    {
        for (var i = 0; i < Positions.Count; i++) Positions[i] /= size;
    }

    static int Cell(int x, int y) => y * 4096 + x;

    bool HasDuplicate(int cell, Vector2 position, float length)
    {
        if (!_latestInCell.TryGetValue(cell, out var i)) return false;
        for (; i >= 0; i = _previousInCell[i])
            if (Vector2.DistanceSquared(position, Positions[i]) < Tolerance * Tolerance
                && MathF.Abs(length - Sizes[i].Length()) < Tolerance)
                return true;
        return false;
    }
}
