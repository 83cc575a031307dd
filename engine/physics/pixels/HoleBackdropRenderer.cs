namespace Engine;

/// <summary>
/// Draws a material behind the holes of a destructible sprite. It leaves out the blocks of the field that are still solid
/// throughout, so a narrow shaft costs a narrow strip and not a second layer over the whole window.
/// </summary>
public class HoleBackdropRenderer : Renderer
{
    /// <summary>Blocks along each side of the field; each has a bit in a mask, row by row from the lowest.</summary>
    internal const int Blocks = 8;

    [Authored] DestructibleSprite _sprite = null!;

    ulong open, empty, changed;

    internal DestructibleSprite Sprite => _sprite;
    /// <summary>The blocks with a hole, and those with nothing left in them, as of the last drawing.</summary>
    internal (ulong Open, ulong Empty) Holes => (open, empty);

    protected internal override void WhenEnabled()
    {
        base.WhenEnabled();
        _sprite.FieldReplaced += Forget;
        _sprite.FieldCut += MarkChanged;
        Forget();
    }

    protected internal override void WhenDisabled()
    {
        base.WhenDisabled();
        _sprite.FieldReplaced -= Forget;
        _sprite.FieldCut -= MarkChanged;
    }

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld) =>
        _sprite is { IsReady: true } ? BoundsOf(new(0, 0, 1, 1), _sprite.FieldToWorld) : new(toWorld.Translation, default);

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        if (_sprite.Field is not { } field) return;
        for (; changed != 0; changed &= changed - 1)
        {
            var block = BitOperations.TrailingZeroCount(changed);
            var (hasHole, hasRock) = LookAt(field, PixelsOf(field, block));
            if (hasHole) open |= 1ul << block;
            if (!hasRock) empty |= 1ul << block;
        }

        var fieldToWorld = _sprite.FieldToWorld;
        for (var left = open; left != 0; left &= left - 1)
        {
            var block = BitOperations.TrailingZeroCount(left);
            var area = new Rect(new Vector2(block % Blocks, block / Blocks) / Blocks, new Vector2(1f / Blocks));
            to.AddQuad(Look, null, Properties, new Quad
            {
                A = Place(area.Min), B = Place(new(area.X, area.Max.Y)), C = Place(new(area.Max.X, area.Y)), D = Place(area.Max),
                Uv = area,
                Style = Brush(Color.White),
            });
        }
        for (var left = open; left != 0; left &= left - 1)
        {
            var block = BitOperations.TrailingZeroCount(left);
            var corner = new Vector2(block % Blocks, block / Blocks) / Blocks;
            var (min, max) = (Place(corner).XY(), Place(corner + new Vector2(1f / Blocks)).XY());
            DrawOver(to, new(min, max - min));
        }

        Vector3 Place(Vector2 inField) => Vector3.Transform(inField.XYZ(), fieldToWorld);
    }

    /// <summary>Called with the world area of each open block, after all of them have been drawn.</summary>
    protected virtual void DrawOver(Batcher to, Rect block) { }

    void Forget() => (open, empty, changed) = (0, 0, ulong.MaxValue);

    void MarkChanged(PixelRect cut) => changed = ~empty;

    // With a margin of one pixel, since filtering spreads a hole that far.
    static PixelRect PixelsOf(PixelField field, int block)
    {
        var (x, y) = (block % Blocks, block / Blocks);
        return new(
            Math.Max(x * field.Width / Blocks - 1, 0), Math.Max(y * field.Height / Blocks - 1, 0),
            Math.Min((x + 1) * field.Width / Blocks + 2, field.Width), Math.Min((y + 1) * field.Height / Blocks + 2, field.Height));
    }

    static (bool HasHole, bool HasRock) LookAt(PixelField field, PixelRect pixels)
    {
        var (hasHole, hasRock) = (false, false);
        for (var y = pixels.MinY; y < pixels.MaxY; y++)
            foreach (var pixel in field.Pixels.AsSpan(y * field.Width + pixels.MinX, pixels.MaxX - pixels.MinX))
            {
                hasHole |= pixel.A < byte.MaxValue;
                hasRock |= pixel.A > 0;
                if (hasHole && hasRock) return (true, true);
            }
        return (hasHole, hasRock);
    }
}
