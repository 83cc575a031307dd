namespace Blastrix;

public static class CameraSight
{
    /// <summary>Whether the point lies within the picture.</summary>
    public static bool Sees(this Camera camera, Vector3 point) => camera.WorldToViewportPoint(point) is { Z: > 0, X: >= 0 and <= 1, Y: >= 0 and <= 1 };
}
