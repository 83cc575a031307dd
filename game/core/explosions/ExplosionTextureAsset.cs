namespace Blastrix;

/// <summary>The shape that a blast cuts out of the ground: what its picture covers is gone.</summary>
public class ExplosionTextureAsset : DataAsset
{
    public LoadableReferenceHandlerTexture2D Texture2D = new();
    public float ScaleMultiplier = 1;

    /// <summary>The picture's pixels while it is loaded, row by row from the lowest.</summary>
    public Color32[]? ColorCache { get; set; }

    public void SetColorCache()
    {
        if (ColorCache is not { Length: > 0 } && Texture2D.LoadedAsset is { } texture) ColorCache = texture.Pixels.ToArray();
    }

    public void ClearColorCache() => ColorCache = null;
}
