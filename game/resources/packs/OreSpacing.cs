namespace Blastrix;

/// <summary>Moves ore that would cover other ore, because each kind is distributed without regard to the others.</summary>
/// <param name="area">The ore stays within this area.</param>
/// <param name="ground">If given, ore is only moved to places in its rock.</param>
public class OreSpacing(Rect area, DS_MapHollows? ground = null)
{
    /// <summary>The distance at which two pieces do not overlap.</summary>
    const float Room = 0.48f;
    const int Farthest = 2, Directions = 8;
    /// <summary>Offsets to the positions around one, nearest first.</summary>
    static readonly Vector2[] _ways =
        [default, .. Enumerable.Range(0, Farthest * Directions)
            .Select(i => (Vector2.UnitX * (Room * (1 + i / Directions))).Rotate((i + i / Directions * 0.5f) * 360 / Directions))];

    readonly Dictionary<Vector2Int, List<Vector2>> _squares = [];

    public void Add(ReadOnlySpan<Vector2> ores)
    {
        foreach (var ore in ores)
            if (area.Contains(ore)) Add(ore);
    }

    /// <summary>Adds a piece at the nearest free position, or at its original one if there is none.</summary>
    public Vector2 Settle(Vector2 ore)
    {
        foreach (var way in _ways)
            if (IsFree(ore + way) && (way == default || area.Contains(ore + way) && ground?.IsRockLeft(ore + way) != false))
            {
                ore += way;
                break;
            }
        Add(ore);
        return ore;
    }

    void Add(Vector2 ore)
    {
        var square = FindSpacing.SquareOf(ore, Room);
        if (_squares.TryGetValue(square, out var ores)) ores.Add(ore);
        else _squares.Add(square, [ore]);
    }

    bool IsFree(Vector2 place)
    {
        var middle = FindSpacing.SquareOf(place, Room);
        for (var x = -1; x <= 1; x++)
            for (var y = -1; y <= 1; y++)
                if (_squares.TryGetValue(middle + new Vector2Int(x, y), out var ores))
                    foreach (var ore in ores)
                        if (Vector2.DistanceSquared(ore, place) < Room * Room * 0.98f) return false;
        return true;
    }
}
