namespace Engine;

/// <summary>
/// The one place where points go between the world, the screen and canvases. A canvas on the screen stands in screen
/// points itself, so only the world and the canvases in it need a camera.
/// </summary>
public static class ScreenPoints
{
    /// <summary>The screen point over a point of the world; false for what lies behind the camera.</summary>
    public static bool TryFromWorld(Vector3 world, Camera camera, out Vector2 point)
    {
        var seen = camera.WorldToScreenPoint(world);
        point = seen.XY();
        return seen.Z > 0;
    }

    /// <summary>
    /// Where a UI transform has to stand to cover a screen point: in world space, on the plane of the rectangle. False if
    /// the camera looks past that plane.
    /// </summary>
    public static bool TryToPlane(RectTransform plane, Vector2 point, Camera? camera, out Vector3 world)
    {
        var canvas = Canvas.Above(plane);
        camera ??= canvas?.Camera;
        if (camera is null || canvas is not { IsInWorld: true })
        {
            world = point.XYZ(plane.Position.Z);
            return true;
        }
        var (ray, normal) = (camera.ScreenPointToRay(point), plane.Forward);
        var slope = Vector3.Dot(ray.Direction, normal);
        var distance = slope == 0 ? -1 : Vector3.Dot(plane.Position - ray.Origin, normal) / slope;
        world = ray.At(Math.Max(0, distance));
        return distance >= 0;
    }

    /// <summary>The point of a rectangle's own space, which counts from its pivot, under a screen point.</summary>
    public static bool TryToLocal(RectTransform rect, Vector2 point, Camera? camera, out Vector2 local)
    {
        var found = TryToPlane(rect, point, camera, out var world);
        local = rect.InverseTransformPoint(world).XY();
        return found;
    }

    /// <summary>The world position at which a UI transform stands over a point of the world; false behind the camera.</summary>
    public static bool TryWorldToCanvas(Canvas canvas, Vector3 world, Camera camera, out Vector3 place)
    {
        place = default;
        return TryFromWorld(world, camera, out var point) && TryToPlane(canvas.Rect, point, camera, out place);
    }

    internal static bool TryToCanvas(Canvas canvas, Vector2 point, out Vector3 place)
    {
        place = point.XYZ();
        return !canvas.IsInWorld || canvas.Camera is { } camera && TryToPlane(canvas.Rect, point, camera, out place);
    }
}
