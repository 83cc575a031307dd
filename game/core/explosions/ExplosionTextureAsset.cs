using System.Buffers;

namespace Blastrix;

/// <summary>The shape that a blast cuts out of the ground: what its picture covers is gone.</summary>
public class ExplosionTextureAsset : DataAsset
{
    /// <summary>How dark the picture is at the edge of the hole. From there it fades to white.</summary>
    const int RimDarkness = 26;

    public LoadableReferenceHandlerTexture2D Texture2D = new();
    public float ScaleMultiplier = 1;
    /// <summary>Larger cuts keep the rim that a cut of this size has; 0 if the rim grows with the cut.</summary>
    public float SizeOfWidestRim;

    readonly Dictionary<int, Color32[]> _narrowRims = [];

    /// <summary>The picture's pixels while it is loaded, row by row from the lowest.</summary>
    public Color32[]? ColorCache { get; set; }

    public void SetColorCache()
    {
        if (ColorCache is { Length: > 0 } || Texture2D.LoadedAsset is not { } texture) return;
        ColorCache = texture.TakePixels();
        Soften(ColorCache, texture.Width);
    }

    public void ClearColorCache() => ColorCache = null;

    /// <summary>What the picture's shades become in a cut of that size; null if they stay.</summary>
    public Color32[]? ShadesFor(float size)
    {
        // In wide steps, so that few tables serve all sizes.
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
    /// Blurs colour and alpha. The colour has steps, which would show as a ragged line, and the ground has so few pixels that it can only
    /// place the edge of a hole between two of them if the edge is as wide as one.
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
