namespace Norvane;

/// <summary>Lengths, angles, rotations and centres of vectors.</summary>
public static class HVectorMath
{
    const float SmallestLength = 1e-5f;

    /// <summary>Returns the direction and length. For a length of almost 0, the direction is zero.</summary>
    public static Vector2 Normalize(Vector2 v, out float magnitude)
    {
        magnitude = v.Length();
        return magnitude > SmallestLength ? v / magnitude : Vector2.Zero;
    }

    public static Vector3 Normalize(Vector3 v, out float magnitude)
    {
        magnitude = v.Length();
        return magnitude > SmallestLength ? v / magnitude : Vector3.Zero;
    }

    /// <summary>Turns from one vector towards another, and changes the length evenly.</summary>
    internal static Vector3 Slerp(Vector3 from, Vector3 to, float share)
    {
        var (start, end) = (Normalize(from, out var startLength), Normalize(to, out var endLength));
        if (start == Vector3.Zero || end == Vector3.Zero) return Vector3.Lerp(from, to, share);
        return Vector3.Transform(start, Quaternion.Slerp(Quaternion.Identity, FromTo(start, end), share)) * float.Lerp(startLength,
            endLength, share);
    }

    /// <summary>Returns the rotation about the axis. For a zero axis, returns the identity.</summary>
    internal static Quaternion AngleAxis(float degrees, Vector3 axis)
    {
        var direction = Normalize(axis, out _);
        return direction == Vector3.Zero ? Quaternion.Identity
            : Quaternion.CreateFromAxisAngle(direction, degrees * HMath.DegreesToRadians);
    }

    /// <summary>Returns the shortest rotation from one direction to another.</summary>
    internal static Quaternion FromTo(Vector3 from, Vector3 to)
    {
        (from, to) = (Normalize(from, out _), Normalize(to, out _));
        if (from == Vector3.Zero || to == Vector3.Zero) return Quaternion.Identity;

        var dot = Vector3.Dot(from, to);
        if (dot > -0.99999f) return Quaternion.Normalize(new(Vector3.Cross(from, to), 1 + dot));

        // For opposite directions, any perpendicular axis is suitable.
        var across = Vector3.Cross(from, MathF.Abs(from.X) < 0.9f ? Vector3.UnitX : Vector3.UnitY);
        return AngleAxis(180, across);
    }

    public static float GetMinOrMaxValue(MinMaxValueType type, Vector3 v) =>
        type == MinMaxValueType.Max ? MathF.Max(v.X, MathF.Max(v.Y, v.Z)) : MathF.Min(v.X, MathF.Min(v.Y, v.Z));

    /// <summary>Returns random coordinates for the given axes, and 0 for the others.</summary>
    public static Vector3 CreateRandomVector(V3AxisCombination v3Axis, float minValue, float maxValue) => new(
        v3Axis is V3AxisCombination.XY or V3AxisCombination.XZ or V3AxisCombination.XYZ ? Chance.Range(minValue, maxValue) : 0,
        v3Axis is V3AxisCombination.XY or V3AxisCombination.YZ or V3AxisCombination.XYZ ? Chance.Range(minValue, maxValue) : 0,
        v3Axis is V3AxisCombination.XZ or V3AxisCombination.YZ or V3AxisCombination.XYZ ? Chance.Range(minValue, maxValue) : 0);

    public static Vector3 NearestPointOnLine(Vector3 linePnt, Vector3 lineDir, Vector3 pnt)
    {
        var direction = Normalize(lineDir, out _);
        return linePnt + direction * Vector3.Dot(pnt - linePnt, direction);
    }

    public static Vector3 GetMidPoint(Vector3 pointStart, Vector3 pointEnd) => pointStart + (pointEnd - pointStart) * 0.5f;

    public static Vector3 GetMidPoint(Vector3[] points) => points.Aggregate(Vector3.Zero, (sum, point) => sum + point) / points.Length;

    /// <summary>Returns the centre of those that exist.</summary>
    public static Vector3 GetMidPoint(Component?[] components) =>
        GetMidPoint([.. components.Where(component => component.IsAlive()).Select(component => component!.Pos())]);

    public static Vector3 GetMidPoint(SceneObject[] sceneObjects) => GetMidPoint([.. sceneObjects.Select(item => item.transform.Position)]);

    /// <summary>Returns the angle, in degrees about the up axis, by which the transform must rotate to face the direction.</summary>
    public static float CalculateSignedAngleTowards(Transform transform, Vector3 desiredForward, Vector3? customForwardVector = null,
        Vector3? customUpVector = null)
    {
        var forward = IsGiven(customForwardVector) ? transform.TransformDirection(customForwardVector!.Value) : transform.Forward;
        return -SignedAngle(desiredForward, forward, IsGiven(customUpVector) ? customUpVector!.Value : Vector3.UnitY);
    }

    /// <summary>Returns it as an angular velocity about the up axis.</summary>
    public static Vector3 CalculateAngularVectorToward(Transform transform, Vector3 desiredForward, Vector3? customForwardVector = null,
        Vector3? customUpVector = null)
    {
        var up = IsGiven(customUpVector) ? customUpVector!.Value : Vector3.UnitY;
        return up * CalculateSignedAngleTowards(transform, desiredForward, customForwardVector, up);
    }

    static bool IsGiven(Vector3? vector) => vector is { } given && given.LengthSquared() >= 9.9999994e-11f;

    /// <summary>Returns the angle in degrees; 0 if one of the vectors is zero.</summary>
    internal static float Angle(Vector3 from, Vector3 to)
    {
        var lengths = MathF.Sqrt(from.LengthSquared() * to.LengthSquared());
        return lengths < 1e-15f ? 0 : MathF.Acos((Vector3.Dot(from, to) / lengths).Clamp(-1, 1)) * HMath.RadiansToDegrees;
    }

    internal static float SignedAngle(Vector3 from, Vector3 to, Vector3 axis) =>
        Vector3.Dot(axis, Vector3.Cross(from, to)) < 0 ? -Angle(from, to) : Angle(from, to);
}
