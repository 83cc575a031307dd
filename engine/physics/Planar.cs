namespace Engine;

/// <summary>
/// Converts 3D poses to 2D: the rotation around z, and whether the object is mirrored. It is mirrored if it is turned around y by more than
/// 90 degrees, but smaller angles don't make it narrower, because figures turn around on the spot.
/// </summary>
static class Planar
{
    const float Degrees = 180 / MathF.PI;

    /// <summary>Returns the rotation around z that is closest to the given angle, including full turns.</summary>
    public static float AngleOf(Quaternion rotation, float near)
    {
        var up = Up(rotation);
        var angle = MathF.Atan2(-up.X, up.Y) * Degrees;
        return angle + MathF.Round((near - angle) / 360) * 360;
    }

    /// <summary>Returns the rotation around z and the remaining rotation.</summary>
    public static (float Angle, Quaternion Tilt) Split(Quaternion rotation, float near)
    {
        var angle = AngleOf(rotation, near);
        var tilt = Rotations.AboutZ(-angle) * rotation;
        return (angle, MathF.Abs(tilt.W) > 0.999999f ? Quaternion.Identity : tilt);
    }

    /// <summary>Returns the object's axes in the plane, including its scale.</summary>
    public static (Vector2 X, Vector2 Y) Axes(Transform transform)
    {
        var rotation = transform.Rotation;
        var scale = transform.WorldScale;
        var up = Up(rotation);
        var right = new Vector2(up.Y, -up.X);
        var facesAway = Vector3.Transform(Vector3.UnitZ, rotation).Z < 0;
        return (right * (facesAway ? -scale.X : scale.X), up * scale.Y);
    }

    /// <summary>Returns the position and rotation of the object.</summary>
    public static Pose PoseOf(Transform transform)
    {
        var up = Up(transform.Rotation);
        return new(transform.Position.XY(), up.Y, -up.X);
    }

    static Vector2 Up(Quaternion rotation)
    {
        var up = Vector3.Transform(Vector3.UnitY, rotation).XY();
        var length = up.Length();
        return length < 1e-3f ? Vector2.UnitY : up / length;
    }
}

/// <summary>An axis-aligned rectangle, defined by its corners.</summary>
record struct Box(Vector2 Min, Vector2 Max)
{
    public Vector2 Min = Min, Max = Max;

    public static readonly Box Empty = new(new(float.PositiveInfinity), new(float.NegativeInfinity));

    public readonly bool IsEmpty => Min.X > Max.X;

    public static Box Around(ReadOnlySpan<Vector2> points)
    {
        var box = Empty;
        foreach (var point in points) box.Add(point);
        return box;
    }

    public void Add(Vector2 point)
    {
        Min = Vector2.Min(Min, point);
        Max = Vector2.Max(Max, point);
    }

    public readonly Box Grown(float by) => new(Min - new Vector2(by), Max + new Vector2(by));

    public readonly Box Swept(Vector2 way) => new(Vector2.Min(Min, Min + way), Vector2.Max(Max, Max + way));

    public readonly bool Overlaps(in Box other) =>
        Min.X <= other.Max.X && other.Min.X <= Max.X && Min.Y <= other.Max.Y && other.Min.Y <= Max.Y;

    public readonly bool Contains(Vector2 point) => point.X >= Min.X && point.X <= Max.X && point.Y >= Min.Y && point.Y <= Max.Y;
}

/// <summary>The position and rotation of a body, with precomputed sine and cosine.</summary>
readonly record struct Pose(Vector2 Position, float Cos, float Sin)
{
    public static Pose At(Vector2 position, float degrees)
    {
        var (sin, cos) = MathF.SinCos(degrees * (MathF.PI / 180));
        return new(position, cos, sin);
    }

    public float Radians => MathF.Atan2(Sin, Cos);

    public Vector2 Apply(Vector2 v) => new(Position.X + v.X * Cos - v.Y * Sin, Position.Y + v.X * Sin + v.Y * Cos);
    public Vector2 Turn(Vector2 v) => new(v.X * Cos - v.Y * Sin, v.X * Sin + v.Y * Cos);
    public Vector2 Undo(Vector2 v) => TurnBack(v - Position);
    public Vector2 TurnBack(Vector2 v) => new(v.X * Cos + v.Y * Sin, v.Y * Cos - v.X * Sin);
}
