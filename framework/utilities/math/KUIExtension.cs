namespace Norvane;

/// <summary>Positions and sizes on a canvas.</summary>
public static class KUIExtension
{
    /// <summary>
    /// Makes the image as large as possible within the parent, keeping its proportions. The padding is a share of the size. Supports images
    /// that are rotated by 90 degrees.
    /// </summary>
    public static Vector2 SizeToParent(this Image image, RectTransform? parentRect, RectTransform imageRect, float padding = 0)
    {
        var size = Vector2.Zero;
        if (image.Sprite is { } sprite)
        {
            if (!parentRect.IsAlive()) return imageRect.SizeDelta;
            var room = parentRect.Size * (1 - padding);
            if (imageRect.EulerAngles.Z.RoundToInt() % 180 == 90) room = new(room.Y, room.X);
            size = sprite.Rect.Size * MathF.Min(room.X / sprite.Rect.Width, room.Y / sprite.Rect.Height);
        }
        imageRect.SetSize(0, size.X);
        imageRect.SetSize(1, size.Y);
        return imageRect.SizeDelta;
    }

    /// <summary>Returns the canvas position, relative to its pivot, that covers a world position.</summary>
    public static Vector3 GetWorldToCanvasPoint(this Canvas canvas, Camera camera, Vector3 worldPosition) =>
        ((camera.WorldToViewportPoint(worldPosition).XY() - canvas.Rect.Pivot) * canvas.Rect.Size).XYZ();

    public static Vector3 GetWorldToCanvasPoint(this Canvas canvas, Camera camera, Transform transform) =>
        canvas.GetWorldToCanvasPoint(camera, transform.Position);
}

public static class CanvasExtensions
{
    public static Vector2 SizeToParent(this Image image, float padding = 0) =>
        image.SizeToParent(image.Rect.ParentRect, image.Rect, padding);
}

public static class KImageExtensions
{
    public static void SetAlpha(this Graphic image, float alpha) => image.Alpha = alpha;
    public static float GetAlpha(this Graphic image) => image.Alpha;
}
