namespace Blastrix;

/// <summary>Holds a texture that was baked from colour gradients.</summary>
public class GradientTextureAsset : DataAsset
{
    [Authored] Texture _texture;

    public Texture Texture => _texture;
}
