using SkiaSharp;

namespace Engine;

/// <summary>A character as pixels: where it lies in the atlas, and where it stands from its origin on the baseline, in pixels.</summary>
readonly record struct LetterPicture(Rect Uv, Vector2 Place, Vector2 Size);

/// <summary>
/// One texture with every character drawn so far, each at exactly the size at which it is seen. When it is full it begins
/// anew, and all texts fetch their characters again.
/// </summary>
static class LetterAtlas
{
    const int Largest = 4096, Gap = 2;

    readonly record struct Key(byte Face, byte Shift, ushort Size, ushort Stroke, int Character);

    static readonly Dictionary<Key, LetterPicture> letters = [];
    static int side = 1024, x = Gap, y = Gap, rowHeight;

    public static Texture Texture { get; private set; } = Make();

    /// <summary>Counts how often it began anew; what was fetched before is gone.</summary>
    public static int Generation { get; private set; }

    static Texture Make() => new(side, side, "Letters", TextureFilter.Linear);

    /// <param name="size">The font size in quarters of a pixel.</param>
    /// <param name="stroke">The width of an outline around the character, in quarters of a pixel.</param>
    /// <param name="shift">How many quarters of a pixel it stands to the right of a whole one.</param>
    public static LetterPicture Get(byte face, int character, int size, int stroke, int shift)
    {
        var key = new Key(face, (byte)shift, (ushort)size, (ushort)stroke, character);
        return letters.TryGetValue(key, out var known) ? known : letters[key] = Draw(key);
    }

    static LetterPicture Draw(Key key)
    {
        using var path = Typeface.Outline(key.Face, key.Character, key.Size / 4f, key.Stroke / 4f);
        path.Transform(SKMatrix.CreateTranslation(key.Shift / 4f, 0));
        var bounds = path.TightBounds;
        if (bounds.Width <= 0 || bounds.Height <= 0) return default;

        int left = (int)MathF.Floor(bounds.Left), top = (int)MathF.Floor(bounds.Top);
        int width = (int)MathF.Ceiling(bounds.Right) - left, height = (int)MathF.Ceiling(bounds.Bottom) - top;
        if (width + 2 * Gap > Largest || height + 2 * Gap > Largest) return default;
        FindRoom(width, height);

        using var pixels = new SKBitmap(new SKImageInfo(width, height, SKColorType.Alpha8));
        using (var canvas = new SKCanvas(pixels))
        using (var paint = new SKPaint { IsAntialias = true, Color = SKColors.White })
        {
            canvas.Clear(SKColors.Transparent);
            canvas.Translate(-left, -top);
            canvas.DrawPath(path, paint);
        }
        Copy(pixels, width, height);

        var letter = new LetterPicture(new((float)x / side, (float)y / side, (float)width / side, (float)height / side), new(left, -top - height), new(width, height));
        x += width + Gap;
        rowHeight = Math.Max(rowHeight, height);
        return letter;
    }

    static void Copy(SKBitmap from, int width, int height)
    {
        var source = from.GetPixelSpan();
        var to = Texture.Pixels;
        for (var row = 0; row < height; row++)
            for (var column = 0; column < width; column++)
                to[(y + height - 1 - row) * side + x + column] = new(255, 255, 255, source[row * from.RowBytes + column]);
        Texture.MarkChanged(x, y, width, height);
    }

    static void FindRoom(int width, int height)
    {
        if (x + width + Gap > side)
        {
            x = Gap;
            y += rowHeight + Gap;
            rowHeight = 0;
        }
        if (y + height + Gap <= side && width + 2 * Gap <= side) return;

        // What is seen at once has to fit, so a full atlas grows before it only begins anew.
        var old = Texture;
        side = Math.Min(side * 2, Largest);
        Texture = Make();
        Objects.DestroyNow(old);
        letters.Clear();
        (x, y, rowHeight) = (Gap, Gap, 0);
        Generation++;
        FindRoom(width, height);
    }
}
