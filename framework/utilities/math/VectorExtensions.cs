/*
 * Derives new vectors, distances, checks and rotations from existing vectors. Vectors are passed
 * by value, so a caller must use the returned result; its own variable does not change. Optional
 * arguments use null for "leave this component alone", which keeps 0 usable as a real value.
 * Distances on a plane first flatten both points to 2D and then take the squared distance, and the
 * plain distance is the root of that. The results depend on the arguments alone, except for the
 * random methods, which draw from Chance, and the screen conversion, which reads the current main
 * camera.
 */
namespace Norvane;

/// <summary>
/// Names the components that take part in an operation. A value outside the list leaves the vector
/// unchanged in Set, but measures in full 3D in ToDistanceSqr.
/// </summary>
public enum V3AxisCombination { XY, XZ, YZ, XYZ }

public enum MinMaxValueType { Min, Max }

/// <summary>Changes and reads vectors by component.</summary>
public static class VectorExtensions
{
    public static Vector3 With(this Vector3 v, float? x = null, float? y = null, float? z = null) => new(x ?? v.X, y ?? v.Y, z ?? v.Z);
    /// <summary>
    /// A missing argument counts as 0, the neutral value of a sum.
    /// </summary>
    public static Vector3 WithAdded(this Vector3 v, float? addedX = null, float? addedY = null, float? addedZ = null) =>
        v + new Vector3(addedX ?? 0, addedY ?? 0, addedZ ?? 0);
    /// <summary>
    /// A missing argument counts as 1, so that component survives the product; passing 0 clears it.
    /// </summary>
    public static Vector3 WithMultiplied(this Vector3 v, float? mulX = null, float? mulY = null, float? mulZ = null) =>
        v * new Vector3(mulX ?? 1, mulY ?? 1, mulZ ?? 1);

    public static Vector2 WithX(this Vector2 v, float x) => v with { X = x };
    public static Vector2 WithY(this Vector2 v, float y) => v with { Y = y };
    public static Vector3 WithX(this Vector3 v, float x) => v with { X = x };
    public static Vector3 WithY(this Vector3 v, float y) => v with { Y = y };
    public static Vector3 WithZ(this Vector3 v, float z) => v with { Z = z };
    public static Vector3 WithYAdded(this Vector3 v, float addedY) => v.AddY(addedY);
    public static Vector3 AddX(this Vector3 v, float x) => v with { X = v.X + x };
    public static Vector3 AddY(this Vector3 v, float y) => v with { Y = v.Y + y };
    public static Vector3 AddZ(this Vector3 v, float z) => v with { Z = v.Z + z };

    public static Vector3 SwapYZ(this Vector3 v) => new(v.X, v.Z, v.Y);
    public static Vector3 SwapXZ(this Vector3 v) => new(v.Z, v.Y, v.X);

    public static Vector3 MultipliedBy(this Vector3 v, float value) => v * value;
    /// <summary>
    /// Returns a Vector3 with Z = 0, unlike ScaleWith for a Vector2, which stays in 2D.
    /// </summary>
    public static Vector3 MultipliedBy(this Vector2 v, float value) => new(v * value, 0);
    public static Vector3 ScaleWith(this Vector3 v, Vector3 scaler) => v * scaler;
    /// <summary>
    /// The Z of the scaler has no effect.
    /// </summary>
    public static Vector2 ScaleWith(this Vector2 v, Vector3 scaler) => v * scaler.XY();

    /// <summary>
    /// In this group, the first letter of the name supplies X of the result and the second supplies
    /// Y. For example, (1, 2, 3) by ZX gives (3, 1).
    /// </summary>
    public static Vector2 ToVector2ByXY(this Vector3 v) => new(v.X, v.Y);
    public static Vector2 ToVector2ByXZ(this Vector3 v) => new(v.X, v.Z);
    public static Vector2 ToVector2ByYX(this Vector3 v) => new(v.Y, v.X);
    public static Vector2 ToVector2ByYZ(this Vector3 v) => new(v.Y, v.Z);
    public static Vector2 ToVector2ByZX(this Vector3 v) => new(v.Z, v.X);
    public static Vector2 ToVector2ByZY(this Vector3 v) => new(v.Z, v.Y);

    /// <summary>
    /// The reverse mapping: X goes to the axis of the first letter, Y to that of the second, and
    /// the remaining axis becomes 0. For example, (3, 1) on ZX gives (1, 0, 3).
    /// </summary>
    public static Vector3 ToVector3OnXY(this Vector2 v) => new(v.X, v.Y, 0);
    public static Vector3 ToVector3OnXZ(this Vector2 v) => new(v.X, 0, v.Y);
    public static Vector3 ToVector3OnYX(this Vector2 v) => new(v.Y, v.X, 0);
    public static Vector3 ToVector3OnYZ(this Vector2 v) => new(0, v.X, v.Y);
    public static Vector3 ToVector3OnZX(this Vector2 v) => new(v.Y, 0, v.X);
    public static Vector3 ToVector3OnZY(this Vector2 v) => new(0, v.Y, v.X);

    /// <summary>Copies the selected components from the new value.</summary>
    public static Vector3 Set(this Vector3 original, Vector3 newValue, V3AxisCombination v3Axis) => v3Axis switch
    {
        V3AxisCombination.XY => newValue with { Z = original.Z },
        V3AxisCombination.XZ => newValue with { Y = original.Y },
        V3AxisCombination.YZ => newValue with { X = original.X },
        V3AxisCombination.XYZ => newValue,
        _ => original,
    };

    public static float ToDistance(this Vector3 original, Vector3 other, V3AxisCombination v3Axis) =>
        MathF.Sqrt(original.ToDistanceSqr(other, v3Axis));

    /// <summary>
    /// Enough for comparing distances without the cost of a root, provided the limit is squared
    /// too. XYZ is handled by the default case.
    /// </summary>
    public static float ToDistanceSqr(this Vector3 original, Vector3 other, V3AxisCombination v3Axis) => v3Axis switch
    {
        V3AxisCombination.XY => Vector2.DistanceSquared(original.ToVector2ByXY(), other.ToVector2ByXY()),
        V3AxisCombination.XZ => Vector2.DistanceSquared(original.ToVector2ByXZ(), other.ToVector2ByXZ()),
        V3AxisCombination.YZ => Vector2.DistanceSquared(original.ToVector2ByYZ(), other.ToVector2ByYZ()),
        _ => Vector3.DistanceSquared(original, other),
    };

    /// <summary>Raises the absolute value of each component to the power and keeps its sign.</summary>
    public static Vector3 GetSignedPower(this Vector3 v, float power) => v.GetSignedPower(power, power, power);
    public static Vector3 GetSignedPower(this Vector3 v, float xPower, float yPower, float zPower) =>
        new(SignedPower(v.X, xPower), SignedPower(v.Y, yPower), SignedPower(v.Z, zPower));
    /// <summary>
    /// The power is taken of the absolute value because MathF.Pow returns NaN for a negative base
    /// with a fractional exponent. For example, -4 to the power 0.5 gives -2. Zero counts as
    /// positive, so a power of 0 turns it into 1, and a negative power into infinity.
    /// </summary>
    static float SignedPower(float value, float power) => (value < 0 ? -1 : 1) * MathF.Pow(MathF.Abs(value), power);

    /// <summary>Clamps each component that has a limit to between -limit and +limit.</summary>
    public static Vector3 GetClamped(this Vector3 v, float? x = null, float? y = null, float? z = null) => new(
        x is { } limitX ? v.X.Clamp(-limitX, limitX) : v.X,
        y is { } limitY ? v.Y.Clamp(-limitY, limitY) : v.Y,
        z is { } limitZ ? v.Z.Clamp(-limitZ, limitZ) : v.Z);

    /// <summary>
    /// Multiplies each selected component by its own random factor. A component is selected if its argument is not null, whatever the
    /// value.
    /// </summary>
    public static Vector3 WithRandom(this Vector3 v, float minValue, float maxValue,
        bool? xyz = null, bool? x = null, bool? y = null, bool? z = null) => new(
        (xyz ?? x) is null ? v.X : v.X * Chance.Range(minValue, maxValue),
        (xyz ?? y) is null ? v.Y : v.Y * Chance.Range(minValue, maxValue),
        (xyz ?? z) is null ? v.Z : v.Z * Chance.Range(minValue, maxValue));

    public static float GetRandomFloat(this Vector2 range) => Chance.Range(range.X, range.Y);

    /// <summary>Moves the full distance towards the target, even past it.</summary>
    public static Vector2 TowardsTarget(this Vector2 v, Vector2 target, float maxDistance) => v + v.DirectionTo(target) * maxDistance;
    /// <summary>
    /// Stays in place if the points almost coincide, since the direction is then zero. A negative
    /// distance moves away from the target.
    /// </summary>
    public static Vector3 TowardsTarget(this Vector3 v, Vector3 target, float maxDistance) => v + v.DirectionTo(target) * maxDistance;

    public static Quaternion ToQuaternion(this Vector3 euler) => Rotations.FromEuler(euler);

    /// <summary>Converts angles above 180 to negative ones.</summary>
    public static Vector3 ConvertSignedAngles(this Vector3 euler) => new(Signed(euler.X), Signed(euler.Y), Signed(euler.Z));
    /// <summary>
    /// Takes off one turn at most: 270 becomes -90, 180 stays 180, and 725 becomes 365. Negative
    /// angles pass through unchanged.
    /// </summary>
    static float Signed(float angle) => angle > 180 ? angle - 360 : angle;

    /// <summary>The minimum is inclusive for integer ranges; for float ranges, both ends are exclusive.</summary>
    public static bool ContainsInBetween(this Vector2Int range, int value) => range.X <= value && value < range.Y;
    /// <summary>
    /// With a range of (1, 3), only 2 is inside, while the integer range (1, 3) also contains 1.
    /// </summary>
    public static bool ContainsInBetween(this Vector2 range, int value) => range.X < value && value < range.Y;

    /// <summary>
    /// Compares the two components, so the range may be stored in either order.
    /// </summary>
    public static float GetMinOrMaxValue(this Vector2 v, MinMaxValueType type) =>
        type == MinMaxValueType.Max ? MathF.Max(v.X, v.Y) : MathF.Min(v.X, v.Y);

    public static bool IsZero(this Vector3 v) => v == Vector3.Zero;
    /// <summary>
    /// NaN needs its own checks, because a NaN length also differs from 0. Infinite components
    /// pass. Components so tiny that their squares underflow, such as 1e-30, count as zero here but
    /// not in IsZero.
    /// </summary>
    public static bool ValidAndNotZero(this Vector3 v) => !float.IsNaN(v.X) && !float.IsNaN(v.Y) && !float.IsNaN(v.Z) && v.Length() != 0;

    /// <summary>Rotates counter-clockwise.</summary>
    public static Vector2 Rotate(this Vector2 v, float angleInDegrees)
    {
        var (sin, cos) = MathF.SinCos(angleInDegrees * HMath.DegreesToRadians);
        // For example, (1, 0) turned by 90 degrees gives (0, 1), apart from rounding.
        return new(v.X * cos - v.Y * sin, v.X * sin + v.Y * cos);
    }

    /// <summary>Converts a screen point to a world position at the main camera's depth.</summary>
    public static Vector3 ToWorldPos(this Vector2 screenPoint) => Camera.Main?.ScreenToWorldPoint(screenPoint.XYZ()) ?? default;
}
