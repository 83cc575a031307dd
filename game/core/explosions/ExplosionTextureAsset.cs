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
        if (ColorCache is not { Length: > 0 } && Texture2D.LoadedAsset is { } texture) ColorCache = texture.TakePixels();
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
}
