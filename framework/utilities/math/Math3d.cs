namespace Norvane;

/// <summary>Lines and planes in space.</summary>
public static class Math3d
{
    const float Flat = 1e-5f;

    /// <summary>Where the line meets the plane; false when it runs along it.</summary>
    public static bool LinePlaneIntersection(out Vector3 intersection, Vector3 linePoint, Vector3 lineVec, Vector3 planeNormal, Vector3 planePoint)
    {
        intersection = default;
        var slope = Vector3.Dot(lineVec, planeNormal);
        if (slope == 0) return false;
        intersection = linePoint + lineVec * (Vector3.Dot(planePoint - linePoint, planeNormal) / slope);
        return true;
    }

    public static Vector3 SetVectorLength(Vector3 vector, float size) => HVectorMath.Normalize(vector, out _) * size;

    /// <summary>Where the first stretch, as long as its vector, meets the second line.</summary>
    public static bool LineLineIntersection(out Vector3 intersection, Vector3 linePoint1, Vector3 lineVec1, Vector3 linePoint2, Vector3 lineVec2)
    {
        intersection = default;
        var between = linePoint2 - linePoint1;
        var across = Vector3.Cross(lineVec1, lineVec2);
        if (MathF.Abs(Vector3.Dot(between, across)) >= Flat) return false;

        var share = Vector3.Dot(Vector3.Cross(between, lineVec2), across) / across.LengthSquared();
        if (share is not (>= 0 and <= 1)) return false;
        intersection = linePoint1 + lineVec1 * share;
        return true;
    }

    /// <summary>The foot of the point on a line whose vector has length 1.</summary>
    public static Vector3 ProjectPointOnLine(Vector3 linePoint, Vector3 lineVec, Vector3 point) =>
        linePoint + lineVec * Vector3.Dot(point - linePoint, lineVec);
}
