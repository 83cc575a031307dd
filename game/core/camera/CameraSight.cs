namespace Blastrix;

public static class CameraSight
{
    /// <summary>Returns whether the camera sees the point. The margin extends the picture on each side, as a share of its size.</summary>
    public static bool Sees(this Camera camera, Vector3 point, float margin = 0)
    {
        var place = camera.WorldToViewportPoint(point);
        return place.Z > 0 && place.X >= -margin && place.X <= 1 + margin && place.Y >= -margin && place.Y <= 1 + margin;
    }
}
