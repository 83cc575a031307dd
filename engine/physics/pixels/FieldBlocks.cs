using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// Divides a pixel field into blocks and tracks which of them have holes or are empty, so that renderers can skip invisible parts. Each
/// mask has one bit per block, row by row from the bottom.
/// </summary>
sealed class FieldBlocks(PixelField field)
{
    /// <summary>The number of blocks along each side of the field.</summary>
    public const int Side = 8;
    /// <summary>The maximum number of rectangles that <see cref="Cover"/> returns.</summary>
    public const int MostAreas = Side * Side / 2;

    ulong _open, _empty, _touched, _changed = ulong.MaxValue;

    /// <summary>Blocks with a hole.</summary>
    public ulong Open => UpToDate._open;
    /// <summary>Blocks that are completely empty.</summary>
    public ulong Empty => UpToDate._empty;
    /// <summary>Blocks that a cut has changed, even if only the colour.</summary>
    public ulong Touched => UpToDate._touched;

    FieldBlocks UpToDate
    {
        get
        {
            for (; _changed != 0; _changed &= _changed - 1) LookAt(BitOperations.TrailingZeroCount(_changed));
            return this;
        }
    }

    /// <summary>Call this after a cut.</summary>
    public void MarkChanged() => _changed = ~_empty;

    /// <summary>Returns the blocks that overlap a rectangle, given in shares of the field.</summary>
    public static ulong Under(Rect area)
    {
        var (min, max) =
            (Vector2.Clamp(area.Min, Vector2.Zero, Vector2.One) * Side, Vector2.Clamp(area.Max, Vector2.Zero, Vector2.One) * Side);
        var mask = 0ul;
        for (var y = (int)min.Y; y < max.Y; y++)
            for (var x = (int)min.X; x < max.X; x++) mask |= 1ul << y * Side + x;
        return mask;
    }

    /// <summary>Covers the blocks of a mask with few rectangles, in shares of the field.</summary>
    public static ReadOnlySpan<Rect> Cover(ulong mask, Span<Rect> room)
    {
        var count = 0;
        for (int low = 0, high; low < Side; low = high)
        {
            var row = RowOf(mask, low);
            for (high = low + 1; high < Side && RowOf(mask, high) == row;) high++;
            while (row != 0)
            {
                var from = BitOperations.TrailingZeroCount(row);
                var width = BitOperations.TrailingZeroCount(~(row >> from));
                row &= row + (1u << from);
                room[count++] = new(new Vector2(from, low) / Side, new Vector2(width, high - low) / Side);
            }
        }
        return room[..count];

        static uint RowOf(ulong mask, int y) => (byte)(mask >> y * Side);
    }

    void LookAt(int block)
    {
        var bit = 1ul << block;
        // Texture filtering extends a hole by one pixel, and the edge that shaders draw by another one.
        if ((_touched & bit) == 0 && IsUntouched(PixelsOf(block, margin: 2))) return;
        _touched |= bit;
        var (hasHole, hasRock) = Content(PixelsOf(block, margin: 1));
        if (hasHole) _open |= bit;
        if (!hasRock) _empty |= bit;
    }

    PixelRect PixelsOf(int block, int margin)
    {
        var (x, y) = (block % Side, block / Side);
        return new(
            Math.Max(x * field.Width / Side - margin, 0), Math.Max(y * field.Height / Side - margin, 0),
            Math.Min((x + 1) * field.Width / Side + 1 + margin, field.Width),
            Math.Min((y + 1) * field.Height / Side + 1 + margin, field.Height));
    }

    ReadOnlySpan<Color32> RowOf(in PixelRect pixels, int y) =>
        field.Pixels.AsSpan(y * field.Width + pixels.MinX, pixels.MaxX - pixels.MinX);

    bool IsUntouched(in PixelRect pixels)
    {
        for (var y = pixels.MinY; y < pixels.MaxY; y++)
            if (MemoryMarshal.Cast<Color32, uint>(RowOf(pixels, y)).ContainsAnyExcept(uint.MaxValue)) return false;
        return true;
    }

    (bool HasHole, bool HasRock) Content(in PixelRect pixels)
    {
        var (hasHole, hasRock) = (false, false);
        for (var y = pixels.MinY; y < pixels.MaxY; y++)
            foreach (var pixel in RowOf(pixels, y))
            {
                hasHole |= pixel.A < byte.MaxValue;
                hasRock |= pixel.A > 0;
                if (hasHole && hasRock) return (true, true);
            }
        return (hasHole, hasRock);
    }
}
