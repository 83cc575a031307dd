namespace Norvane;

/// <summary>
/// Distances, directions and offsets between points, and limited rotations. A component stands for its position. The direction between
/// almost equal points is zero.
/// </summary>
public static class KVectorCalculationExtensions
{
    const float Breadth = 0.01f;

    public static Vector3 Pos(this Component component) => component.transform.Position;
    public static Quaternion Rot(this Component component) => component.transform.Rotation;

    public static float DistanceTo(this Vector2 source, Vector2 destination) => Vector2.Distance(source, destination);
    public static float DistanceTo(this Vector3 source, Vector3 destination) => Vector3.Distance(source, destination);
    public static float DistanceTo(this Vector3 source, Component destination) => source.DistanceTo(destination.Pos());
    public static float DistanceTo(this Component source, Vector3 destination) => source.Pos().DistanceTo(destination);
    public static float DistanceTo(this Component source, Component destination) => source.Pos().DistanceTo(destination.Pos());

    /// <summary>Returns the absolute distance on each axis.</summary>
    public static Vector3 VectorDistanceTo(this Vector3 source, Component destination) => (destination.Pos() - source).Absolute();
    public static Vector3 VectorDistanceTo(this Component source, Vector3 destination) => (destination - source.Pos()).Absolute();
    public static Vector3 VectorDistanceTo(this Component source, Component destination) => (destination.Pos() - source.Pos()).Absolute();

    public static Vector3 VectorTo(this Vector3 from, Vector3 destination) => destination - from;

    /// <summary>Returns the velocity with which it arrives after one second.</summary>
    public static Vector3 VelocityTo(this Vector3 source, Vector3 destination) => destination - source;
    public static Vector3 VelocityTo(this Vector3 source, Component destination) => destination.Pos() - source;
    public static Vector3 VelocityTo(this Component source, Vector3 destination) => destination - source.Pos();

    public static Vector2 DirectionTo(this Vector2 source, Vector2 destination) => HVectorMath.Normalize(destination - source, out _);
    public static Vector3 DirectionTo(this Vector3 source, Vector3 destination) => HVectorMath.Normalize(destination - source, out _);
    public static Vector3 DirectionTo(this Vector3 source, Component destination) => source.DirectionTo(destination.Pos());
    public static Vector3 DirectionTo(this Component source, Vector3 destination) => source.Pos().DirectionTo(destination);
    public static Vector3 DirectionTo(this Component source, Component destination) => source.Pos().DirectionTo(destination.Pos());

    public static Vector3 Absolute(this Vector3 v) => Vector3.Abs(v);
    public static float Dot(this Vector3 a, Vector3 b) => Vector3.Dot(a, b);
    public static Vector3 Rotate(this Vector3 vector, Vector3 normal, float angle) =>
        Vector3.Transform(vector, HVectorMath.AngleAxis(angle, normal));

    /// <summary>Applies the rotation from one normal to the other to the vector.</summary>
    public static Vector3 RotateToNewNormal(this Vector3 vector, Vector3 currentNormal, Vector3 targetNormal) =>
        Vector3.Transform(vector, HVectorMath.FromTo(currentNormal, targetNormal));

    // Angles from one direction to another, from 0 to a full circle. The signs are chosen so that equal directions give 0.

    public static float ClockwiseRadians2D(this Vector2 from, Vector2 to) =>
        MathF.Atan2(-(from.Y * to.X - from.X * to.Y), -(from.X * to.X + from.Y * to.Y)) + MathF.PI;

    public static float CounterClockwiseRadians2D(this Vector2 from, Vector2 to) =>
        MathF.Atan2(-(from.X * to.Y - from.Y * to.X), -(from.X * to.X + from.Y * to.Y)) + MathF.PI;

    public static float ClockwiseRadians3D(this Vector3 from, Vector3 to, Vector3 normal)
    {
        var (a, b) = OnPlane(from, to, normal);
        return MathF.Atan2(-(a.Z * b.X - a.X * b.Z), -(a.X * b.X + a.Z * b.Z)) + MathF.PI;
    }

    public static float CounterClockwiseRadians3D(this Vector3 from, Vector3 to, Vector3 normal)
    {
        var (a, b) = OnPlane(from, to, normal);
        return MathF.Atan2(-(a.X * b.Z - a.Z * b.X), -(a.X * b.X + a.Z * b.Z)) + MathF.PI;
    }

    // Projects both onto the horizontal plane, as seen from the normal's side.
    static (Vector3 From, Vector3 To) OnPlane(Vector3 from, Vector3 to, Vector3 normal)
    {
        var axis = Vector3.Cross(from, to);
        if (Vector3.Dot(axis, normal) < 0) axis = -axis;
        return (from.RotateToNewNormal(axis, Vector3.UnitY), to.RotateToNewNormal(axis, Vector3.UnitY));
    }

    /// <summary>
    /// Limits a rotation, in degrees and positive clockwise about the axis, to the arc that runs clockwise from the start to the end
    /// direction. The result stays slightly inside the limit.
    /// </summary>
    public static float GetClampedRotationAngle(this Vector3 current, float desiredRotationAngle, Vector3 clockwiseStartDirection,
        Vector3 clockwiseEndDirection, Vector3 axis)
    {
        if (desiredRotationAngle == 0) return 0;
        var isClockwise = desiredRotationAngle > 0;
        var gone = isClockwise ? clockwiseStartDirection.ClockwiseRadians3D(current, axis)
            : clockwiseEndDirection.CounterClockwiseRadians3D(current, axis);
        var arc = isClockwise
            ? clockwiseStartDirection.ClockwiseRadians3D(clockwiseEndDirection, axis)
            : clockwiseEndDirection.CounterClockwiseRadians3D(clockwiseStartDirection, axis);

        var room = (arc - gone) * HMath.RadiansToDegrees;
        if (MathF.Abs(desiredRotationAngle) <= room) return desiredRotationAngle;
        if (room == 0) return 0;
        return isClockwise ? room - Breadth : -(room - Breadth);
    }

    public static Vector3 RotateClamped(this Vector3 currentDirection, float angle, Vector3 clockwiseStartDirection,
        Vector3 clockwiseEndDirection, Vector3 normal) =>
        currentDirection.Rotate(normal,
            currentDirection.GetClampedRotationAngle(angle, clockwiseStartDirection, clockwiseEndDirection, normal));
}
