namespace Blastrix;

/// <summary>Holds a texture that was baked from colour gradients.</summary>
[Toolkit]
public class GradientTextureAsset : DataAsset
{
    [Authored] Texture _texture;

    public Texture Texture => _texture;
}
