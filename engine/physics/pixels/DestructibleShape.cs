namespace Engine;

/// <summary>A destructible sprite with its own shape, independent of its renderer.</summary>
public sealed class DestructibleShape : DestructibleSprite
{
    [Authored] Sprite? _shape;

    /// <summary>Replacing it rebuilds an existing field without its holes.</summary>
    public Sprite? Shape
    {
        get => _shape.OrNull();
        set
        {
            if (_shape == value) return;
            _shape = value;
            if (IsReady) Rebuild();
        }
    }

    /// <summary>Without a shape, this clears the field.</summary>
    public override void Rebuild()
    {
        if (Shape is not { } shape)
        {
            Clear();
            return;
        }

        var area = shape.Area;
        var field = new PixelField(PixelsAcross(area.Width), PixelsAcross(area.Height));
        var step = shape.Rect.Size / new Vector2(field.Width, field.Height);
        var pixels = shape.Texture.Pixels;
        for (var y = 0; y < field.Height; y++)
            for (var x = 0; x < field.Width; x++)
            {
                var at = shape.Rect.Min + step * new Vector2(x + 0.5f, y + 0.5f);
                field.Pixels[y * field.Width + x] = pixels[(int)at.Y * shape.Texture.Width + (int)at.X];
            }
        Put(field, Matrix4x4.CreateScale(area.Width, area.Height, 1) * Matrix4x4.CreateTranslation(area.X, area.Y, 0));
        ApplyChannelMode();
        FinishRebuild(0);
    }

    int PixelsAcross(float length) => Math.Max(1, (int)MathF.Ceiling(PixelsPerUnit * length / 2));
}
