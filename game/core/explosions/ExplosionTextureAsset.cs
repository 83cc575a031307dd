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

    readonly Dictionary<int, Color32[]> narrowRims = [];

    /// <summary>The picture's pixels while it is loaded, row by row from the lowest.</summary>
    public Color32[]? ColorCache { get; set; }

    public void SetColorCache()
    {
        if (ColorCache is { Length: > 0 } || Texture2D.LoadedAsset is not { } texture) return;
        ColorCache = texture.TakePixels();
        Soften(ColorCache, texture.Width);
    }

    public void ClearColorCache()
    {
        ColorCache = null;
        narrowRims.Clear();
    }

    /// <summary>The pixels for a cut of that size.</summary>
    public Color32[] PixelsFor(float size)
    {
        // In steps of a fifth, so that few pictures serve all sizes.
        var step = SizeOfWidestRim > 0 ? (MathF.Log2(size / SizeOfWidestRim) * 4).RoundToInt() : 0;
        if (step <= 0) return ColorCache!;
        if (!narrowRims.TryGetValue(step, out var pixels)) narrowRims.Add(step, pixels = NarrowRim(MathF.Pow(2, step / 4f)));
        return pixels;
    }

    Color32[] NarrowRim(float times)
    {
        var shades = new byte[256];
        for (var shade = 0; shade < shades.Length; shade++)
            shades[shade] = (byte)Math.Min(255, shade <= RimDarkness ? shade : RimDarkness + (shade - RimDarkness) * times);
        return Array.ConvertAll(ColorCache!, pixel => new Color32(shades[pixel.R], shades[pixel.G], shades[pixel.B], pixel.A));
    }

    /// <summary>Blurs the colour, which the pictures have in steps: they would show as a ragged line. The hole stays sharp.</summary>
    static void Soften(Color32[] pixels, int width)
    {
        const int Reach = 2;
        var shades = ArrayPool<byte>.Shared.Rent(pixels.Length);
        foreach (var step in new[] { 1, width })
        {
            for (var i = 0; i < pixels.Length; i++) shades[i] = pixels[i].R;
            for (var i = Reach * step; i < pixels.Length - Reach * step; i++)
            {
                var shade = (byte)((shades[i - 2 * step] + shades[i - step] + shades[i] + shades[i + step] + shades[i + 2 * step]) / (2 * Reach + 1));
                pixels[i] = new(shade, shade, shade, pixels[i].A);
            }
        }
        ArrayPool<byte>.Shared.Return(shades);
    }
}
