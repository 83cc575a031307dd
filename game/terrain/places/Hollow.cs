namespace Blastrix;

/// <summary>
/// An open space in the rock around a place: a cave, a room or a tunnel. It is part of the map, so it is cut whenever its cells are
/// created, is never saved, and gives no score.
/// </summary>
public class Hollow : Component
{
    const int CaveStamp = 32, RoomStamp = 4;
    /// <summary>Converts the radius of a hole to the size of its cut.</summary>
    const float CaveCutSize = 2.46f, RoomCutSize = 2.68f;
    /// <summary>Larger stamps would have a wide, blurry edge.</summary>
    const float LargestCaveRadius = 3, LargestRoomRadius = 1.5f;
    const float LargestVaultRadius = 1.2f;
    /// <summary>The same as in the pattern of basalt, whose columns are at multiples of it.</summary>
    const float ColumnWidth = 1.1f;
    const float CaveSpacing = 0.8f, RoomSpacing = 1.3f, VaultSpacing = 1.1f; // in radii

    /// <summary>The centre, relative to the object.</summary>
    [Authored] Vector2 _at;
    [Authored] Vector2 _size = new(3);
    /// <summary>If true, it is a rectangle with a flat floor; otherwise an irregular ellipse.</summary>
    [Authored] bool _isRoom;
    /// <summary>If true, the room has the irregular ceiling and walls of a cave, but a flat floor. Not for rooms in buildings.</summary>
    [Authored] bool _isVaulted;
    /// <summary>If true, the room has the stepped ceiling and walls of basalt, which breaks along its columns.</summary>
    [Authored] bool _isColumnar;
    /// <summary>If set, it is a tunnel from the centre through these points, which are also relative to the object.</summary>
    [Authored] Vector2[] _through = [];
    [Authored] float _tunnelWidth = 2.4f;

    /// <summary>The area without the irregular edges; not for tunnels.</summary>
    public Rect Area => Rect.FromCenter(Centre, _size);

    public IEnumerable<HollowCut> Cuts() => (_through.Length > 0, _isRoom) switch
    {
        (true, _) => Tunnel(),
        (_, false) => Cave(),
        _ => _isVaulted ? Room().Concat(Vault()) : _isColumnar ? Room().Concat(Columns()) : Room(),
    };

    Vector2 Centre => InWorld(_at);
    Vector2 InWorld(Vector2 point) => transform.Position.XY() + point;

    IEnumerable<HollowCut> Tunnel()
    {
        var (from, radius) = (Centre, _tunnelWidth / 2);
        yield return Disc(from, new(radius));
        foreach (var to in _through.Select(InWorld))
        {
            var steps = StepsFor(Vector2.Distance(from, to), radius * CaveSpacing);
            for (var i = 1; i <= steps; i++) yield return Disc(Vector2.Lerp(from, to, (float)i / steps), new(radius));
            from = to;
        }
    }

    IEnumerable<HollowCut> Room()
    {
        var radius = RadiusUpTo(LargestRoomRadius);
        var inner = _size - new Vector2(2 * radius);
        var (columns, rows) = (StepsFor(inner.X, radius * RoomSpacing), StepsFor(inner.Y, radius * RoomSpacing));
        for (var x = 0; x <= columns; x++)
            for (var y = 0; y <= rows; y++)
            {
                var at = Centre + inner * new Vector2((float)x / Math.Max(columns, 1) - 0.5f, (float)y / Math.Max(rows, 1) - 0.5f);
                yield return Square(at, radius);
            }
    }

    // Circles along the walls and the ceiling, each slightly larger than its part inside the room. The highest are in the middle.
    IEnumerable<HollowCut> Vault()
    {
        var radius = MathF.Min(LargestVaultRadius, _size.Y / 3);
        var (half, floor) = (_size / 2, Centre.Y - _size.Y / 2);
        for (var side = -1; side <= 1; side += 2)
            for (var y = radius * 1.1f; y < _size.Y - radius; y += radius * VaultSpacing)
                yield return Bulge(new(Centre.X + side * (half.X - radius), floor + y), radius, 0.3f);
        var steps = Math.Max(1, StepsFor(_size.X - 2 * radius, radius * VaultSpacing));
        for (var i = 0; i <= steps; i++)
        {
            var across = (float)i / steps * 2 - 1;
            yield return Bulge(new(Centre.X + across * (half.X - radius), floor + _size.Y - radius), radius,
                0.5f + 0.25f * (1 - across * across));
        }
    }

    // Broken columns above the ceiling, with the highest in the middle, and at half height beside the walls.
    IEnumerable<HollowCut> Columns()
    {
        var (half, floor, ceiling) = (_size / 2, Centre.Y - _size.Y / 2, Centre.Y + _size.Y / 2);
        var (first, last) = ((int)MathF.Ceiling((Centre.X - half.X) / ColumnWidth), (int)MathF.Floor((Centre.X + half.X) / ColumnWidth));
        for (var column = first - 2; column <= last + 2; column++)
        {
            var chance = MathF.Abs(column * 0.618f + Centre.Y * 0.37f) % 1;
            var beside = Math.Max(first - column, column - last);
            var across = (column * ColumnWidth - Centre.X) / half.X;
            var (from, to) = beside > 0
                ? (floor + _size.Y * (0.12f + 0.16f * beside + 0.1f * chance), ceiling - _size.Y * (0.2f * beside - 0.12f * chance))
                : (ceiling - ColumnWidth, ceiling + _size.Y * 0.16f * (1 - across * across) + 0.9f * chance);
            var radius = ColumnWidth * 0.54f;
            for (var y = from + radius; y < to; y += radius * 1.2f)
            {
                yield return Square(new(column * ColumnWidth, y), radius);
                // Fill the gap between the column and the room, whose walls can be anywhere between two columns.
                if (beside == 1) yield return Square(new(column * ColumnWidth - MathF.Sign(across) * ColumnWidth / 2, y), radius);
            }
        }
    }

    // Moves the circle outwards by up to this share of its radius, depending on its position, but never into the floor.
    HollowCut Bulge(Vector2 at, float radius, float share)
    {
        var outwards = MathF.Abs(at.X * 1.7f + at.Y * 2.3f) % 1;
        var away = (at - Centre) / _size;
        away = Vector2.Normalize(away with { Y = MathF.Max(away.Y, 0) });
        return Disc(at + away * radius * share * (0.75f + outwards * 0.5f), new(radius));
    }

    // A ring of small stamps forms the edge, and one large stamp clears the middle.
    IEnumerable<HollowCut> Cave()
    {
        var radius = RadiusUpTo(LargestCaveRadius);
        var inner = _size / 2 - new Vector2(radius);
        var steps = Math.Max(1, StepsFor(MathF.Tau * MathF.Max(inner.X, inner.Y), radius * CaveSpacing));
        steps += steps > 1 ? steps % 2 : 0;
        // A flat ring would cut the same line twice.
        var count = inner.Y == 0 ? steps / 2 + 1 : steps;
        for (var i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau * i / steps);
            yield return Disc(Centre + inner * new Vector2(cos, sin), new(radius));
        }
        if (MathF.Min(inner.X, inner.Y) > radius / 2) yield return Disc(Centre, inner);
    }

    float RadiusUpTo(float largest) => MathF.Min(largest, MathF.Min(_size.X, _size.Y) / 2);
    static int StepsFor(float length, float longestStep) => (int)MathF.Ceiling(length / longestStep);

    static HollowCut Square(Vector2 at, float radius) => new(new(at, new(radius * RoomCutSize), RoomStamp, Color.White, 0), new(radius));

    // The rotation depends on the position, so that the hollow looks the same on every visit, but different from its neighbours.
    static HollowCut Disc(Vector2 at, Vector2 radii) =>
        new(new(at, radii * CaveCutSize, CaveStamp, Color.White, radii.X == radii.Y ? (at.X * 131 + at.Y * 197) % 360 : 0), radii);
}

/// <summary>One stamp of a hollow, and half the size of its hole.</summary>
public readonly record struct HollowCut(CutCommandArgs Command, Vector2 Radii)
{
    /// <summary>The hole including its dark edge.</summary>
    public Rect Area => Rect.FromCenter(Command.Position, Radii * 2.6f);

    public bool Contains(Vector2 point, float margin) => ((point - Command.Position) / (Radii + new Vector2(margin))).LengthSquared() < 1;
}
