using System.Buffers;

namespace Blastrix;

/// <summary>The shape that a blast cuts out of the ground. Opaque pixels are removed.</summary>
public class ExplosionTextureAsset : DataAsset
{
    /// <summary>The picture's grey value at the edge of the hole. From there it fades to white.</summary>
    const int RimDarkness = 26;

    public LoadableReferenceHandlerTexture2D Texture2D = new();
    public float ScaleMultiplier = 1;
    /// <summary>For larger cuts, the dark rim stays as wide as for a cut of this size. With 0, it grows with the cut.</summary>
    public float SizeOfWidestRim;

    readonly Dictionary<int, Color32[]> _narrowRims = [];

    /// <summary>The picture's pixels while it is loaded, in rows from the bottom.</summary>
    public Color32[]? ColorCache { get; set; }

    public void SetColorCache()
    {
        if (ColorCache is { Length: > 0 } || Texture2D.LoadedAsset is not { } texture) return;
        ColorCache = texture.TakePixels();
        Soften(ColorCache, texture.Width);
    }

    public void ClearColorCache() => ColorCache = null;

    /// <summary>Returns the table that replaces the picture's shades for a cut of that size; null to keep them.</summary>
    public Color32[]? ShadesFor(float size)
    {
        // Round the size to coarse steps, so that a few cached tables are enough.
        var step = SizeOfWidestRim > 0 ? (MathF.Log2(size / SizeOfWidestRim) * 2).RoundToInt() : 0;
        if (step <= 0) return null;
        if (!_narrowRims.TryGetValue(step, out var shades)) _narrowRims.Add(step, shades = NarrowRim(MathF.Pow(2, step / 2f)));
        return shades;
    }

    static Color32[] NarrowRim(float times) =>
        [.. Enumerable.Range(0, 256)
            .Select(shade => (byte)Math.Min(255, shade <= RimDarkness ? shade : RimDarkness + (shade - RimDarkness) * times))
            .Select(shade => new Color32(shade, shade, shade))];

    /// <summary>
    /// Blurs colour and alpha. Stepped colours would show as a ragged line. And as the ground has few pixels, an edge can only lie between
    /// two of them if it is at least a pixel wide.
    /// </summary>
    static void Soften(Color32[] pixels, int width)
    {
        const int Reach = 2;
        var sharp = ArrayPool<Color32>.Shared.Rent(pixels.Length);
        foreach (var step in new[] { 1, width })
        {
            pixels.CopyTo(sharp, 0);
            for (var i = Reach * step; i < pixels.Length - Reach * step; i++)
            {
                var (a, b, c, d, e) = (sharp[i - 2 * step], sharp[i - step], sharp[i], sharp[i + step], sharp[i + 2 * step]);
                var shade = (byte)((a.R + b.R + c.R + d.R + e.R) / (2 * Reach + 1));
                pixels[i] = new(shade, shade, shade, (byte)((a.A + b.A + c.A + d.A + e.A) / (2 * Reach + 1)));
            }
        }
        ArrayPool<Color32>.Shared.Return(sharp);
    }
}
