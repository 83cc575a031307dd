namespace Blastrix;

/// <summary>Fades sprites between invisible and their original opacity.</summary>
public sealed class SpriteFader(SpriteRenderer[] sprites)
{
    readonly float[] _initialAlphas = Array.ConvertAll(sprites, sprite => sprite.Color.A);

    public void Show(float share)
    {
        for (var i = 0; i < sprites.Length; i++) sprites[i].Color = sprites[i].Color.WithAlpha(_initialAlphas[i] * share.Clamp01());
    }
}
