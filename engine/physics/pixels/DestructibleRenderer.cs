namespace Engine;

/// <summary>A destructible sprite with the size and picture of the renderer on its object.</summary>
public sealed class DestructibleRenderer : DestructibleSprite
{
    /// <summary>Creates the field from the renderer's picture: with the alpha of its sprite, or completely solid.</summary>
    public override void Rebuild()
    {
        if (!MakeField(out var renderer)) return;
        if (renderer is SpriteRenderer { Sprite: { } sprite } picture) Copy(picture, sprite);
        else Field!.Fill(new(255, 255, 255));
        ApplyChannelMode();
        FinishRebuild(0);
    }

    /// <summary>Creates a completely solid field without reading the picture, and halves its resolution this many times.</summary>
    public void RebuildFast(int optimizeCount)
    {
        if (!MakeField(out _)) return;
        Field!.Fill(ChannelColor ?? new(255, 255, 255));
        FinishRebuild(optimizeCount);
    }

    /// <summary>Creates an empty field with the renderer's bounds.</summary>
    bool MakeField([NotNullWhen(true)] out Renderer? renderer)
    {
        renderer = GetComponent<Renderer>();
        var bounds = renderer?.Bounds ?? default;
        var (width, height) = ((int)MathF.Ceiling(PixelsPerUnit * bounds.Extents.X), (int)MathF.Ceiling(PixelsPerUnit * bounds.Extents.Y));
        if (renderer is null || width < 1 || height < 1)
        {
            Log.Error($"{name} has no picture to make a destructible one from.", this);
            return false;
        }
        var toWorld = Matrix4x4.CreateScale(bounds.Size.X, bounds.Size.Y, 1) * Matrix4x4.CreateTranslation(bounds.Min.X, bounds.Min.Y,
            transform.Position.Z);
        Put(new PixelField(width, height), toWorld * transform.WorldToLocal);
        return true;
    }

    void Copy(SpriteRenderer renderer, Sprite sprite)
    {
        var field = Field!;
        var toRenderer = PixelToWorld * renderer.transform.WorldToLocal;
        var area = renderer.Area;
        var pixels = sprite.Texture.Pixels;
        for (var y = 0; y < field.Height; y++)
            for (var x = 0; x < field.Width; x++)
            {
                var place = (Vector2.Transform(new Vector2(x, y), toRenderer) - area.Min) / area.Size;
                if (renderer.FlipX) place.X = 1 - place.X;
                if (renderer.FlipY) place.Y = 1 - place.Y;
                if (!new Rect(0, 0, 1, 1).Contains(place)) continue;
                var at = sprite.Rect.Min + place * sprite.Rect.Size;
                field.Pixels[y * field.Width + x] = pixels[(int)at.Y * sprite.Texture.Width + (int)at.X];
            }
    }
}

/// <summary>Draws a destructible sprite with the renderer on another object.</summary>
public sealed class DSpriteRendererHandler : Component
{
    [Authored] Renderer? _renderer;
    [Authored] DestructibleSprite? _sprite;

    Material? _copy;

    public Renderer? Renderer { get => _renderer.OrNull(); set => _renderer = value; }
    public DestructibleSprite? Sprite { get => _sprite.OrNull(); set => _sprite = value; }

    /// <summary>The material from which the private copy was made.</summary>
    public Material? OriginalMaterial { get; private set; }

    /// <summary>The renderer's private copy of its material; null if the sprite uses the renderer's property values instead.</summary>
    public Material? MaterialInstance
    {
        get
        {
            if (Sprite is not { UsesPropertyBlock: false } || Renderer is not { } renderer) return null;
            if (_copy is null)
            {
                OriginalMaterial = renderer.SharedMaterial;
                _copy = renderer.Material;
            }
            return _copy;
        }
    }
}
