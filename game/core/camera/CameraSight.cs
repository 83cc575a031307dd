namespace Blastrix;

public static class CameraSight
{
    /// <summary>Whether the point lies within the picture, or beside it by no more than the margin, a share of the picture's size.</summary>
    public static bool Sees(this Camera camera, Vector3 point, float margin = 0)
    {
        var place = camera.WorldToViewportPoint(point);
        return place.Z > 0 && place.X >= -margin && place.X <= 1 + margin && place.Y >= -margin && place.Y <= 1 + margin;
    }
}
