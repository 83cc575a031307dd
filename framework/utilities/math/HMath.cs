namespace Norvane;

/// <summary>Random numbers, percentages, ranges and rotations.</summary>
public static partial class HMath
{
    public const float DegreesToRadians = 0.017453292f, RadiansToDegrees = 57.29578f;

    /// <summary>Returns true with the given probability from 0 to 1.</summary>
    public static bool RollPercentageChance(float chance) => chance >= Chance.Value;

    public static bool RandomBool() => Chance.Range(0, 2) == 1;

    public static Vector3 RandomVector3(Bounds bounds, Transform? referencedTransform = null) => bounds.GetRandomPointInBounds();

    /// <summary>Returns a random point, with each coordinate from its own range. Relative to the transform, if there is one.</summary>
    public static Vector3 RandomVector3(Vector2 xRange, Vector2 yRange, Vector2 zRange, Transform? referencedTransform = null)
    {
        var point = new Vector3(xRange.GetRandomFloat(), yRange.GetRandomFloat(), zRange.GetRandomFloat());
        return referencedTransform.IsAlive() ? referencedTransform.TransformPoint(point) : point;
    }

    /// <summary>Returns the position of the value between the two, which can be below 0 or above 1. Returns 1 if both are equal.</summary>
    public static float GetPercentage(float min, float max, float value) => min == max ? 1 : (value - min) / (max - min);

    public static float MapTo(float startMin, float startMax, float targetMin, float targetMax, float value) =>
        targetMin + (targetMax - targetMin) * (startMin == startMax ? 0 : ((value - startMin) / (startMax - startMin)).Clamp01());

    /// <summary>Returns both roots of ax² + bx + c. If there are none, returns the x of the vertex twice.</summary>
    public static Vector2 Quadratic(float a, float b, float c) =>
        b * b - 4 * a * c > 0 ? new(QuadriaticPlus(a, b, c), QuadriaticNeg(a, b, c)) : new(-b / (2 * a));

    public static float QuadriaticPlus(float a, float b, float c) => (-b + MathF.Sqrt(b * b - 4 * a * c)) / (2 * a);
    public static float QuadriaticNeg(float a, float b, float c) => (-b - MathF.Sqrt(b * b - 4 * a * c)) / (2 * a);

    /// <summary>Returns the sum of 1 to the amount.</summary>
    public static int Sigma(int amount) => amount * (amount + 1) / 2;

    public static float ClampMin(float target, float minimum) => target > minimum ? target : minimum;
    public static int ClampMin(int target, int minimum) => Math.Max(target, minimum);
    public static float ClampMax(float target, float maximum) => target < maximum ? target : maximum;
    public static int ClampMax(int target, int maximum) => Math.Min(target, maximum);

    public static bool IsCachedTimePassedThreshold(float cachedStartTime, float currentTime, float waitTime) =>
        waitTime <= currentTime - cachedStartTime;

    public static Quaternion QuaternionDifference(Quaternion from, Quaternion to) => from * Quaternion.Inverse(to);

    public static Quaternion PlaneRotation(Vector3 normal) => HVectorMath.AngleAxis(0, normal);

    /// <summary>Returns the matrix that rotates the forward axis to the direction.</summary>
    public static Matrix4x4 CreateDirectionTransformer(Vector3 worldDirection) =>
        Matrix4x4.CreateFromQuaternion(Rotations.Look(worldDirection));

    /// <summary>Returns the forward direction after rotating towards the target for one frame, at the given degrees per second.</summary>
    public static Vector3 RotateTowards(Quaternion currentRotation, Vector3 targetDirection, Vector3 characterUp, Vector3 characterForward,
        float rotateRate, bool isPlanar)
    {
        if (isPlanar && characterUp.LengthSquared() >= float.Epsilon)
            targetDirection -= characterUp * (Vector3.Dot(targetDirection, characterUp) / characterUp.LengthSquared());
        if (targetDirection == Vector3.Zero) return targetDirection;

        var share = (rotateRate * DegreesToRadians * Clock.Delta).Clamp01();
        return Vector3.Transform(Vector3.UnitZ, Quaternion.Slerp(currentRotation, Rotations.Look(targetDirection, characterUp), share));
    }
}
