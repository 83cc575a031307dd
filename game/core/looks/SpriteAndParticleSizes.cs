namespace Blastrix;

/// <summary>Adjusts the distortion of particles to the size of the object they belong to.</summary>
[Toolkit]
public class DistortionStrengthByScale : Component
{
    /// <summary>The parent's scale at which the strength is 1.</summary>
    [Authored] float _targetScale = 1;
    [Authored] float _power = 1;
    ParticleSystem _particleSystem = null!;

    protected override void WhenCreated() => _particleSystem = GetComponent<ParticleSystem>()!;
    protected override void WhenEnabled() => _particleSystem.Custom = MathF.Pow(transform.Parent!.LocalScale.X / _targetScale, _power);
}

/// <summary>Gives a sprite a size in world units, whatever the size of its picture.</summary>
[Toolkit]
public class SetSpriteSize : Component
{
    [Authored] Vector2 _currentSize;
    [Authored] SpriteRenderer? _spriteRenderer;

    /// <summary>Sets the wanted size to the sprite's current one.</summary>
    public void OnSpriteRendererChange()
    {
        if (_spriteRenderer.IsAlive()) _currentSize = _spriteRenderer.Bounds.Size.XY();
    }

    public void SetSpriteWorldSize(Vector2 size, bool isWorldSize)
    {
        _currentSize = size;
        _spriteRenderer!.SetSizeConsideringSprite(size, isWorldSize);
    }

    /// <summary>Sets the width; the height follows from the sprite's shape.</summary>
    public void SetSpriteWorldSize(float size, bool isWorldSize)
    {
        _currentSize = new(size);
        _spriteRenderer!.SetSizeConsideringSprite(size, isWorldSize);
    }
}
