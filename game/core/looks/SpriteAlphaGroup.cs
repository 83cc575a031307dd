namespace Blastrix;

/// <summary>Fades several sprites together. Clips can animate <see cref="Alpha"/>.</summary>
public class SpriteAlphaGroup : Component, IAnimated
{
    public SpriteRenderer?[] SpriteRenderers = [];
    public float Alpha = 1;
    /// <summary>Applied when <see cref="Alpha"/> changes, and while a clip animates the group.</summary>
    public float Multiplier = 1;
    float _previousAlpha = -1;

    protected override void WhenLateTicked()
    {
        if (!Alpha.IsApproximately(_previousAlpha)) ApplyAlpha();
    }

    void IAnimated.WhenAnimated() => ApplyAlpha();

    void ApplyAlpha()
    {
        _previousAlpha = Alpha;
        UpdateAlpha();
    }

    public void UpdateAlpha()
    {
        var target = Alpha * Multiplier;
        foreach (var renderer in SpriteRenderers)
            if (renderer.IsAlive() && !renderer.Color.A.IsApproximately(target)) renderer.Color = renderer.Color with { A = target };
    }
}
