namespace Blastrix;

/// <summary>
/// A part of a skin that can glow with heat. If the direction changes halfway, the glow continues from its current value.
/// </summary>
public class BlastrixVisualPart : Component
{
    [Authored] Color _glowColor = new(1, 0.509804f, 0.2392157f);
    [Authored] Color _normalColor = Color.White;
    SpriteRenderer? _spriteRenderer;
    MeshRenderer? _meshRenderer;
    readonly PropertySet _materialPropertyBlock = new();
    /// <summary>0 is normal, 1 is glowing.</summary>
    float _colorMovement;

    protected override void WhenCreated() =>
        (_spriteRenderer, _meshRenderer) = (GetComponent<SpriteRenderer>(), GetComponent<MeshRenderer>());
    protected override void WhenEnabled() => Show(0);

    public void Glow(float duration) => FadeTo(1, duration);
    public void GlowReverse(float duration) => FadeTo(0, duration);

    void FadeTo(float goal, float duration)
    {
        StopAllRoutines();
        if (IsActiveAndEnabled) StartRoutine(Fade(goal, duration));
    }

    IEnumerator Fade(float goal, float duration)
    {
        while (_colorMovement != goal)
        {
            Show(duration > 0 ? (_colorMovement + MathF.Sign(goal - _colorMovement) * Clock.Delta / duration).Clamp01() : goal);
            yield return null;
        }
    }

    void Show(float glow)
    {
        _colorMovement = glow;
        var color = Color.Lerp(_normalColor, _glowColor, glow);
        if (_meshRenderer is null)
        {
            _spriteRenderer?.Color = color;
            return;
        }
        // Do not change the material, which other meshes share.
        _meshRenderer.GetProperties(_materialPropertyBlock);
        _materialPropertyBlock.SetColor("_BaseColor", color);
        _meshRenderer.SetProperties(_materialPropertyBlock);
    }
}
