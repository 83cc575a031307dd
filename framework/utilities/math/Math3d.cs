namespace Norvane;

/// <summary>Intersections of lines and planes in 3D.</summary>
public static class Math3d
{
    const float Flat = 1e-5f;

    /// <summary>Finds the point where the line intersects the plane. Returns false if they are parallel.</summary>
    public static bool LinePlaneIntersection(out Vector3 intersection, Vector3 linePoint, Vector3 lineVec, Vector3 planeNormal,
        Vector3 planePoint)
    {
        intersection = default;
        var slope = Vector3.Dot(lineVec, planeNormal);
        if (slope == 0) return false;
        intersection = linePoint + lineVec * (Vector3.Dot(planePoint - linePoint, planeNormal) / slope);
        return true;
    }

    public static Vector3 SetVectorLength(Vector3 vector, float size) => HVectorMath.Normalize(vector, out _) * size;

    /// <summary>
    /// Finds the point where the first line segment, from its point to the end of its vector, intersects the second line.
    /// </summary>
    public static bool LineLineIntersection(out Vector3 intersection, Vector3 linePoint1, Vector3 lineVec1, Vector3 linePoint2,
        Vector3 lineVec2)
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

    /// <summary>Returns the nearest point on a line. The line's vector must have length 1.</summary>
    public static Vector3 ProjectPointOnLine(Vector3 linePoint, Vector3 lineVec, Vector3 point) =>
        linePoint + lineVec * Vector3.Dot(point - linePoint, lineVec);
}
