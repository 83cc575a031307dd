namespace Blastrix;

/// <summary>Rectangles of the level, of the screen and of the canvas, turned into each other.</summary>
public static class RectUtility
{
    /// <summary>What a box covers on the screen of the main camera.</summary>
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

    /// <summary>Whether two rectangles touch that are given by their centres, not by their corners.</summary>
    public static bool RectOverlap(Rect firstRect, Rect secondRect) =>
        MathF.Abs(firstRect.X - secondRect.X) <= (firstRect.Width + secondRect.Width) / 2 &&
        MathF.Abs(firstRect.Y - secondRect.Y) <= (firstRect.Height + secondRect.Height) / 2;

    /// <summary>Between the places of the two corners in the world; of negative size where the transform mirrors.</summary>
    public static Rect GetWorldRect(Rect localRect, Transform transform) =>
        Between(transform.TransformPoint(localRect.Min.XYZ()), transform.TransformPoint(localRect.Max.XYZ()));

    public static Rect GetWorldRect(RectTransform rectTransform) => GetWorldRect(rectTransform.Rect, rectTransform);

    public static Rect GetLocalRect(Rect worldBounds, Transform transform) =>
        Between(transform.InverseTransformPoint(worldBounds.Min.XYZ()), transform.InverseTransformPoint(worldBounds.Max.XYZ()));

    /// <summary>From the first of four corners, as wide as the way to the second and as high as the way to the fourth.</summary>
    public static Rect GetRectFromCorners(Vector3[] corners) => new(corners[0].XY(),
        new(Vector2.Distance(corners[0].XY(), corners[1].XY()), Vector2.Distance(corners[0].XY(), corners[3].XY())));

    /// <summary>Lets the element fill the space between its anchors.</summary>
    public static void ResetRectTransformOffsets(RectTransform rectTransform) => rectTransform.SetOffsets(default, default);

    /// <summary>A square around the point; without size, the point itself.</summary>
    public static Rect PointRect(Vector2 centerPoint, float size) => PointRect(centerPoint, new Vector2(size));

    public static Rect PointRect(Vector2 centerPoint, Vector2 size) =>
        size.X < float.Epsilon && size.Y < float.Epsilon ? new(centerPoint, default) : Rect.FromCenter(centerPoint, size);

    public static Rect ToRect(this Bounds bounds) => new(bounds.Min.XY(), bounds.Size.XY());

    static Rect Between(Vector3 from, Vector3 to) => new(from.XY(), (to - from).XY());
}
