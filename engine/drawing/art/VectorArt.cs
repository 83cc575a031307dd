using SkiaSharp;

namespace Engine;

/// <summary>
/// Turns the drawings below one folder into pixels at the size that is needed, and keeps them on disk for the next start.
/// Pictures are asked for by file name, whatever folder they lie in. All members may be called from any thread.
/// </summary>
public sealed class VectorArt
{
    const int LongestSide = 8192;

    readonly Dictionary<string, string> paths = [];
    readonly PixelCache cache;

    /// <param name="artFolder">The folder of the drawings; they may lie in folders below it.</param>
    /// <param name="cacheFolder">Where the pixels are kept. It is made when needed and may be deleted at any time.</param>
    /// <param name="report">Hears, in a sentence, of a cache that can't be written. The pictures come all the same.</param>
    public VectorArt(string artFolder, string cacheFolder, Action<string>? report = null)
    {
        cache = new PixelCache(cacheFolder, report);

        // Pictures of the same name are reported by the content loader, as duplicate assets.
        foreach (var path in Directory.EnumerateFiles(artFolder, "*.svg", SearchOption.AllDirectories))
            paths.TryAdd(Path.GetFileNameWithoutExtension(path), path);
    }

    public IReadOnlyCollection<string> Names => paths.Keys;

    public bool Has(string name) => paths.ContainsKey(name);

    /// <summary>Size, pivot and border of a picture, without drawing it.</summary>
    public PictureFrame Frame(string name) => PictureFrame.Read(Read(name), paths[name]);

    /// <summary>The picture with so many pixels for each world unit (100 canvas units), rounded to whole pixels.</summary>
    public PixelImage Rasterise(string name, float pixelsPerUnit)
    {
        var size = Frame(name).Size * pixelsPerUnit;
        return Rasterise(name, Pixels(size.X), Pixels(size.Y));

        static int Pixels(float length) => (int)Math.Max(1, MathF.Round(length));
    }

    /// <summary>The picture at exactly this size in pixels.</summary>
    public PixelImage Rasterise(string name, int width, int height)
    {
        if (width is < 1 or > LongestSide || height is < 1 or > LongestSide)
            throw new ArgumentOutOfRangeException(nameof(width), $"{name} can't be drawn at {width} × {height} pixels.");

        var image = new PixelImage(width, height, new byte[width * height * 4]);
        Rasterise(name, width, height, image.Rgba);
        return image;
    }

    /// <summary>The same, into memory that the caller has ready.</summary>
    public void Rasterise(string name, int width, int height, Span<byte> rgba)
    {
        var svg = Read(name);
        cache.GetOrAdd(name, svg, width, height, rgba, () => PictureFrame.Read(svg, paths[name]).IsStamp
            ? JoinHalves(Draw(svg, paths[name], width * 2, height))
            : Draw(svg, paths[name], width, height));
    }

    byte[] Read(string name) => paths.TryGetValue(name, out var path)
        ? File.ReadAllBytes(path)
        : throw new FileNotFoundException($"There is no picture named '{name}'.");

    static PixelImage Draw(byte[] svg, string path, int width, int height)
    {
        // Half floats, because eight bits multiplied by a faint alpha lose the colour of glows and soft edges.
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.RgbaF16, SKAlphaType.Premul));
        try { SvgDrawing.Draw(svg, surface.Canvas, width, height); }
        catch (InvalidDataException error) { throw new InvalidDataException($"The picture {path} is faulty: {error.Message}", error); }

        var rgba = new byte[width * height * 4];
        unsafe
        {
            fixed (byte* pixels = rgba)
                surface.ReadPixels(
                    new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Unpremul), (nint)pixels, width * 4, 0, 0);
        }

        SpreadColour(rgba, width, height);
        return new PixelImage(width, height, rgba);
    }

    /// <summary>The colours of the left half with the alpha of the right one.</summary>
    static PixelImage JoinHalves(PixelImage drawn)
    {
        var (width, height) = (drawn.Width / 2, drawn.Height);
        var rgba = new byte[width * height * 4];
        for (var i = 0; i < width * height; i++)
        {
            var left = (i / width * drawn.Width + i % width) * 4;
            drawn.Rgba.AsSpan(left, 3).CopyTo(rgba.AsSpan(i * 4));
            rgba[i * 4 + 3] = drawn.Rgba[left + width * 4 + 3];
        }
        return new PixelImage(width, height, rgba);
    }

    /// <summary>Gives each transparent pixel the colour of the nearest visible one, in rings that grow outwards.</summary>
    static void SpreadColour(byte[] rgba, int width, int height)
    {
        var coloured = new bool[width * height];
        var ring = new Queue<int>();
        for (var i = 0; i < coloured.Length; i++)
            if (rgba[i * 4 + 3] > 0)
            {
                coloured[i] = true;
                ring.Enqueue(i);
            }

        while (ring.TryDequeue(out var from))
        {
            var (x, y) = (from % width, from / width);
            if (x > 0) Spread(from, from - 1);
            if (x < width - 1) Spread(from, from + 1);
            if (y > 0) Spread(from, from - width);
            if (y < height - 1) Spread(from, from + width);
        }

        void Spread(int from, int to)
        {
            if (coloured[to]) return;
            coloured[to] = true;
            rgba.AsSpan(from * 4, 3).CopyTo(rgba.AsSpan(to * 4, 3));
            ring.Enqueue(to);
        }
    }
}
