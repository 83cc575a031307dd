namespace Blastrix;

/// <summary>Lets particles bend the picture behind them as strongly as the thing they belong to is large.</summary>
public class DistortionStrengthByScale : Component
{
    /// <summary>The parent's scale at which the strength is 1.</summary>
    [Authored] float _targetScale = 1;
    [Authored] float _power = 1;
    ParticleSystem _particleSystem = null!;

    protected override void WhenCreated() => _particleSystem = GetComponent<ParticleSystem>()!;
    protected override void WhenEnabled() => _particleSystem.Custom = MathF.Pow(transform.Parent!.LocalScale.X / _targetScale, _power);
}

/// <summary>Gives a sprite a size in the world, whatever size its picture has.</summary>
public class SetSpriteSize : Component
{
    [Authored] Vector2 _currentSize;
    [Authored] SpriteRenderer? _spriteRenderer;

    /// <summary>Takes the size over that the sprite has now.</summary>
    public void OnSpriteRendererChange()
    {
        if (_spriteRenderer.IsAlive()) _currentSize = _spriteRenderer.Bounds.Size.XY();
    }

    public void SetSpriteWorldSize(Vector2 size, bool isWorldSize)
    {
        _currentSize = size;
        _spriteRenderer!.SetSizeConsideringSprite(size, isWorldSize);
    }

    /// <summary>The same by the width alone, in the sprite's shape.</summary>
    public void SetSpriteWorldSize(float size, bool isWorldSize)
    {
        _currentSize = new(size);
        _spriteRenderer!.SetSizeConsideringSprite(size, isWorldSize);
    }
}
