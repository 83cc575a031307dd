namespace Blastrix;

/// <summary>A picture that decorates one cell of ground, in the rock or on the wall behind it.</summary>
public readonly record struct Ornament(Sprite Sprite, Color Tint, Vector2 Position, float Scale, bool IsMirrored)
{
    const float SmallestScale = 0.78f;

    /// <summary>In the world. Ornaments are drawn about their centre.</summary>
    public Rect Area => new(Position - Sprite.Area.Size * Scale / 2, Sprite.Area.Size * Scale);

    /// <summary>Sizes a picture and puts it somewhere in the room about a cell's centre.</summary>
    public static Ornament Place(Sprite sprite, Color tint, Vector2 centre, Vector2 room, ref CellDice dice)
    {
        var scale = float.Lerp(SmallestScale, 1, dice.Next());
        var slack = Vector2.Max(room - sprite.Area.Size * scale, Vector2.Zero);
        return new(sprite, tint, centre + slack * new Vector2(dice.Next() - 0.5f, dice.Next() - 0.5f), scale, dice.Next() < 0.5f);
    }

    /// <summary>Draws as much of it as lies within a rectangle of the world.</summary>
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

    /// <summary>Shows the ornament on a renderer, or turns that off if there is none.</summary>
    public static void Show(Ornament? ornament, SpriteRenderer renderer)
    {
        renderer.enabled = ornament is not null;
        if (ornament is not { } shown) return;
        (renderer.Sprite, renderer.Color, renderer.FlipX) = (shown.Sprite, shown.Tint, shown.IsMirrored);
        renderer.transform.Position = shown.Position.XYZ(renderer.transform.Position.Z);
        renderer.transform.LocalScale = new(shown.Scale, shown.Scale, 1);
    }
}

/// <summary>Random numbers that depend only on where a cell is, so that it looks the same on every visit and nothing is saved.</summary>
public struct CellDice(Vector2 centre, uint seed)
{
    const float CellSize = 6;

    readonly int column = (int)MathF.Floor(centre.X / CellSize), row = (int)MathF.Floor(centre.Y / CellSize);
    uint throws;

    /// <summary>From 0 to below 1.</summary>
    public float Next() => (Mix(Mix(Mix(seed + (uint)column * 31) + (uint)row) + ++throws) >> 8) / (float)(1 << 24);

    /// <summary>
    /// One of so many choices for that share of the cells, null for the others. The same one comes again as far away as the number of
    /// choices allows, so that a screen seldom shows it twice.
    /// </summary>
    public int? Pick(int count, float share)
    {
        if (count == 0 || Next() >= share) return null;
        // With an even count, every second row is shifted, or a straight shaft would only meet two of them.
        var shift = row * Math.Max(count / 2, 1) + (count % 2 == 0 ? row >> 1 : 0);
        var index = (column + shift) % count;
        return index < 0 ? index + count : index;
    }

    static uint Mix(uint value)
    {
        value = (value ^ value >> 15) * 0x2c1b3c6d;
        value = (value ^ value >> 12) * 0x297a2d39;
        return value ^ value >> 15;
    }
}
