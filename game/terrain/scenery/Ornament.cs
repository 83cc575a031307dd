namespace Blastrix;

/// <summary>A sprite that decorates one cell of ground, in the rock or on the back wall.</summary>
public readonly record struct Ornament(Sprite Sprite, Color Tint, Vector2 Position, float Scale, bool IsMirrored, float Tilt = 0)
{
    const float SmallestScale = 0.78f;

    /// <summary>In world space. Ornaments are drawn around their centre.</summary>
    public Rect Area => Rect.FromCenter(Position, Reach(Sprite, Scale, Tilt));

    /// <summary>Scales and tilts a sprite, and places it at random around a cell's centre.</summary>
    public static Ornament Place(Sprite sprite, Color tint, Vector2 centre, Vector2 room, ref CellDice dice, float mostTilt = 0,
        float largestScale = 1)
    {
        var scale = float.Lerp(SmallestScale, 1, dice.Next()) * largestScale;
        var tilt = mostTilt * (dice.Next() * 2 - 1);
        var slack = Vector2.Max(room - Reach(sprite, scale, tilt), Vector2.Zero);
        return new(sprite, tint, centre + slack * new Vector2(dice.Next() - 0.5f, dice.Next() - 0.5f), scale, dice.Next() < 0.5f, tilt);
    }

    static Vector2 Reach(Sprite sprite, float scale, float tilt)
    {
        var (sin, cos) = MathF.SinCos(MathF.Abs(float.DegreesToRadians(tilt)));
        var size = sprite.Area.Size * scale;
        return new(size.X * cos + size.Y * sin, size.X * sin + size.Y * cos);
    }

    /// <summary>Draws the part that is inside a rectangle of the world. It must not be tilted.</summary>
    public void DrawWithin(Rect clip, Batcher to, Vertex style)
    {
        var area = Area;
        var (min, max) = (Vector2.Max(area.Min, clip.Min), Vector2.Min(area.Max, clip.Max));
        if (min.X >= max.X || min.Y >= max.Y) return;
        var uv = new Rect((min - area.Min) / area.Size, (max - min) / area.Size);
        if (IsMirrored) (uv.X, uv.Width) = (1 - uv.X, -uv.Width);
        to.AddQuad(Material.Plain, Sprite.Texture, null, QuadOver(new(min, max - min), uv, style));
    }

    public static Quad QuadOver(Rect area, Rect uv, Vertex style) => new()
    {
        A = area.Min.XYZ(0),
        B = new(area.X, area.Max.Y, 0),
        C = new(area.Max.X, area.Y, 0),
        D = area.Max.XYZ(0),
        Uv = uv,
        Style = style,
    };

    /// <summary>Shows the ornament on a renderer; null disables the renderer.</summary>
    public static void Show(Ornament? ornament, SpriteRenderer renderer)
    {
        renderer.enabled = ornament is not null;
        if (ornament is not { } shown) return;
        (renderer.Sprite, renderer.Color, renderer.FlipX) = (shown.Sprite, shown.Tint, shown.IsMirrored);
        renderer.transform.Position = shown.Position.XYZ(renderer.transform.Position.Z);
        renderer.transform.LocalScale = new(shown.Scale, shown.Scale, 1);
        renderer.transform.LocalRotation = Rotations.AboutZ(shown.Tilt);
    }
}

/// <summary>
/// Random numbers that only depend on a cell's position, so that the cell looks the same on every visit without being saved.
/// </summary>
public struct CellDice(Vector2 centre, uint seed)
{
    const float CellSize = 6;

    readonly int _column = (int)MathF.Floor(centre.X / CellSize), _row = (int)MathF.Floor(centre.Y / CellSize);
    uint _throws;

    /// <summary>Returns a number from 0 (inclusive) to 1 (exclusive).</summary>
    public float Next() => (Mix(Mix(Mix(seed + (uint)_column * 31) + (uint)_row) + ++_throws) >> 8) / (float)(1 << 24);

    /// <summary>
    /// Returns one of the choices for the given share of the cells, and null for the others. Equal choices are as far apart as possible, so
    /// that the same one is rarely on screen twice.
    /// </summary>
    public int? Pick(int count, float share)
    {
        if (count == 0 || Next() >= share) return null;
        // Steps of three keep equal choices furthest apart. For other counts, steps of half the count are the next best. With an even
        // count, every second row is shifted, or a straight shaft would only pass two different choices.
        var shift = count > 4 && count % 3 != 0 ? _row * 3 : _row * Math.Max(count / 2, 1) + (count % 2 == 0 ? _row >> 1 : 0);
        var index = (_column + shift) % count;
        return index < 0 ? index + count : index;
    }

    static uint Mix(uint value)
    {
        value = (value ^ value >> 15) * 0x2c1b3c6d;
        value = (value ^ value >> 12) * 0x297a2d39;
        return value ^ value >> 15;
    }
}
