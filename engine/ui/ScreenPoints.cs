namespace Engine;

/// <summary>
/// Converts points between world, screen and canvases. Screen canvases use screen points, so only the world and the canvases in it need a
/// camera.
/// </summary>
public static class ScreenPoints
{
    /// <summary>Returns the screen point of a world position; false if it is behind the camera.</summary>
    public static bool TryFromWorld(Vector3 world, Camera camera, out Vector2 point)
    {
        var seen = camera.WorldToScreenPoint(world);
        point = seen.XY();
        return seen.Z > 0;
    }

    /// <summary>
    /// Returns the world position on the plane of the rectangle that covers a screen point. Returns false if the camera does not see that
    /// plane there.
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

    /// <summary>Converts a screen point to the local space of a rectangle, with the pivot as the origin.</summary>
    public static bool TryToLocal(RectTransform rect, Vector2 point, Camera? camera, out Vector2 local)
    {
        var found = TryToPlane(rect, point, camera, out var world);
        local = rect.InverseTransformPoint(world).XY();
        return found;
    }

    /// <summary>Returns the position for a UI transform that covers a world position; false if that is behind the camera.</summary>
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
