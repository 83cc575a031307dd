using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>A rasterised character: its position in the atlas, and its offset from the origin on the baseline.</summary>
readonly record struct LetterPicture(Vector2 Corner, Vector2 Place, Vector2 Size)
{
    public Rect Uv => new(Corner / LetterAtlas.Area, Size / LetterAtlas.Area);
}

/// <summary>
/// A texture with all characters used so far, each at exactly the size at which it is displayed. When it is full, it is enlarged, and at
/// the maximum size it is cleared. All texts then request their characters again.
/// </summary>
static class LetterAtlas
{
    const int Width = 2048, FirstHeight = 512, Highest = 4096, Gap = 2;

    /// <summary>A row for characters of similar height. Sizes are mixed, so a single row for all would be mostly empty.</summary>
    record struct Shelf(int Y, int Height)
    {
        /// <summary>The position of the next character.</summary>
        public int X = Gap;
    }

    readonly record struct Key(byte Face, byte Shift, ushort Size, ushort Stroke, int Character);

    static readonly Dictionary<Key, LetterPicture> _letters = [];
    static readonly List<Shelf> _shelves = [];
    static int _top = Gap;

    public static AlphaTexture Texture { get; private set; } = Make(FirstHeight);

    /// <summary>The size in pixels.</summary>
    public static Vector2 Area => new(Texture.Width, Texture.Height);

    /// <summary>Increases when the texture is enlarged or cleared, which makes earlier characters invalid.</summary>
    public static int Generation { get; private set; }

    static AlphaTexture Make(int height) => new(Width, height, "Letters");

    /// <param name="size">The font size in quarters of a pixel.</param>
    /// <param name="stroke">The width of an outline around the character, in quarters of a pixel.</param>
    /// <param name="shift">The horizontal offset from a whole pixel, in quarters of a pixel.</param>
    public static LetterPicture Get(byte face, int character, int size, int stroke, int shift)
    {
        var key = new Key(face, (byte)shift, (ushort)size, (ushort)stroke, character);
        return _letters.TryGetValue(key, out var known) ? known : _letters[key] = Draw(key);
    }

    static LetterPicture Draw(Key key)
    {
        using var path = Typeface.Outline(key.Face, key.Character, key.Size / 4f, key.Stroke / 4f);
        path.Transform(SKMatrix.CreateTranslation(key.Shift / 4f, 0));
        var bounds = path.TightBounds;
        if (bounds.Width <= 0 || bounds.Height <= 0) return default;

        int left = (int)MathF.Floor(bounds.Left), above = (int)MathF.Floor(bounds.Top);
        int width = (int)MathF.Ceiling(bounds.Right) - left, height = (int)MathF.Ceiling(bounds.Bottom) - above;
        if (width + 2 * Gap > Width || height + 2 * Gap > Highest) return default;
        var (x, y) = TakeRoom(width, height);

        using var pixels = new SKBitmap(new SKImageInfo(width, height, SKColorType.Alpha8));
        using (var canvas = new SKCanvas(pixels))
        using (var paint = new SKPaint { IsAntialias = true, Color = SKColors.White })
        {
            canvas.Clear(SKColors.Transparent);
            canvas.Translate(-left, -above);
            canvas.DrawPath(path, paint);
        }
        Copy(pixels, x, y);
        return new(new(x, y), new(left, -above - height), new(width, height));
    }

    static void Copy(SKBitmap from, int x, int y)
    {
        var (width, height) = (from.Width, from.Height);
        var source = from.GetPixelSpan();
        for (var row = 0; row < height; row++)
            source.Slice(row * from.RowBytes, width).CopyTo(Texture.Alpha.AsSpan((y + height - 1 - row) * Width + x));
        Texture.MarkChanged(x, y, width, height);
    }

    static (int X, int Y) TakeRoom(int width, int height)
    {
        var rounded = (height + 3) / 4 * 4;
        foreach (ref var shelf in CollectionsMarshal.AsSpan(_shelves))
        {
            if (rounded > shelf.Height || rounded < shelf.Height * 3 / 4 || shelf.X + width + Gap > Width) continue;
            shelf.X += width + Gap;
            return (shelf.X - width - Gap, shelf.Y);
        }
        while (_top + rounded + Gap > Texture.Height) Grow();
        _shelves.Add(new(_top, rounded) { X = Gap + width + Gap });
        _top += rounded + Gap;
        return (Gap, _shelves[^1].Y);
    }

    static void Grow()
    {
        var old = Texture;
        var isFull = old.Height == Highest;
        Texture = Make(isFull ? Highest : old.Height * 2);
        if (isFull)
        {
            _letters.Clear();
            _shelves.Clear();
            _top = Gap;
        }
        else old.Alpha.CopyTo(Texture.Alpha, 0);
        Objects.Destroy(old); // at the end of the frame, because other texts are already queued with it
        Generation++;
    }
}
