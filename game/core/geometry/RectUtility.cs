namespace Blastrix;

/// <summary>Converts rectangles between world, screen and canvas.</summary>
public static class RectUtility
{
    /// <summary>The screen area that a box covers in the main camera.</summary>
    public static Rect GetScreenRect(Bounds bounds)
    {
        if (Camera.Main is not { } camera) return default;
        var (min, max) = (new Vector2(float.MaxValue), new Vector2(float.MinValue));
        for (var corner = 0; corner < 8; corner++)
        {
            var side = new Vector3((corner & 1) * 2 - 1, (corner & 2) - 1, (corner & 4) / 2 - 1);
            var point = camera.WorldToScreenPoint(bounds.Center + bounds.Extents * side).XY();
            (min, max) = (Vector2.Min(min, point), Vector2.Max(max, point));
        }
        return new(min, max - min);
    }

    /// <summary>Returns whether two rectangles touch, where each one's position is its centre.</summary>
    public static bool RectOverlap(Rect firstRect, Rect secondRect) =>
        MathF.Abs(firstRect.X - secondRect.X) <= (firstRect.Width + secondRect.Width) / 2 &&
        MathF.Abs(firstRect.Y - secondRect.Y) <= (firstRect.Height + secondRect.Height) / 2;

    /// <summary>Spans the world positions of the two corners. The size is negative if the transform is mirrored.</summary>
    public static Rect GetWorldRect(Rect localRect, Transform transform) =>
        Between(transform.TransformPoint(localRect.Min.XYZ()), transform.TransformPoint(localRect.Max.XYZ()));

    public static Rect GetWorldRect(RectTransform rectTransform) => GetWorldRect(rectTransform.Rect, rectTransform);

    public static Rect GetLocalRect(Rect worldBounds, Transform transform) =>
        Between(transform.InverseTransformPoint(worldBounds.Min.XYZ()), transform.InverseTransformPoint(worldBounds.Max.XYZ()));

    /// <summary>Starts at the first corner; the width is the distance to the second corner, the height that to the fourth.</summary>
    public static Rect GetRectFromCorners(Vector3[] corners) => new(corners[0].XY(),
        new(Vector2.Distance(corners[0].XY(), corners[1].XY()), Vector2.Distance(corners[0].XY(), corners[3].XY())));

    /// <summary>Stretches the element to fill the space between its anchors.</summary>
    public static void ResetRectTransformOffsets(RectTransform rectTransform) => rectTransform.SetOffsets(default, default);

    /// <summary>A square around the point.</summary>
    public static Rect PointRect(Vector2 centerPoint, float size) => PointRect(centerPoint, new Vector2(size));

    public static Rect PointRect(Vector2 centerPoint, Vector2 size) =>
        size.X < float.Epsilon && size.Y < float.Epsilon ? new(centerPoint, default) : Rect.FromCenter(centerPoint, size);

    public static Rect ToRect(this Bounds bounds) => new(bounds.Min.XY(), bounds.Size.XY());

    static Rect Between(Vector3 from, Vector3 to) => new(from.XY(), (to - from).XY());
}
