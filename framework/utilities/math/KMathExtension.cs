namespace Norvane;

/// <summary>
/// Extension methods for rounding, limits, ranges and random numbers. Halves are rounded to the even neighbour, and results are limited to
/// the range of int.
/// </summary>
public static class KMathExtension
{
    public static float Abs(this float value) => MathF.Abs(value);
    public static double Abs(this double value) => Math.Abs(value);

    public static int RoundToInt(this float value) => (int)Math.Round((double)value);
    public static int RoundToInt(this double value) => (int)Math.Round(value);
    /// <summary>Rounds to the nearest multiple.</summary>
    public static int RoundToInt(this float value, int roundTo) => (int)(roundTo * Math.Round((double)(value / roundTo)));
    public static int ToInt(this long value) => (int)Math.Clamp(value, int.MinValue, int.MaxValue);

    public static int CeilToInt(this float value) => (int)MathF.Ceiling(value);
    public static int CeilToInt(this double value) => (int)Math.Ceiling(value);
    public static int FloorToInt(this float value) => (int)MathF.Floor(value);
    public static int FloorToInt(this double value) => (int)Math.Floor(value);

    public static bool RollChance(this float chance) => HMath.RollPercentageChance(chance);
    public static bool RollChance(this double chance) => HMath.RollPercentageChance((float)chance);

    /// <summary>Returns whether the difference can be a rounding error.</summary>
    public static bool IsApproximately(this float value, float other) =>
        MathF.Abs(other - value) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(value), MathF.Abs(other)), float.Epsilon * 8);

    public static float Clamp(this float value, float min, float max) => value < min ? min : value > max ? max : value;
    public static double Clamp(this double value, double min, double max) => Math.Clamp(value, min, max);
    public static float Clamp01(this float value) => value.Clamp(0, 1);
    public static double Clamp01(this double value) => value.Clamp(0, 1);

    /// <summary>Maps the value from one range to another, and limits it to the target range.</summary>
    public static float Map(this float value, float fromMin, float fromMax, float toMin, float toMax) =>
        fromMax.IsApproximately(fromMin)
            ? toMin
            : toMin + (toMax - toMin) * ((value - fromMin) / (fromMax - fromMin)).Clamp01();

    /// <summary>Maps the value from one range to another, without limiting it.</summary>
    public static double Map(this double value, double fromMin, double fromMax, double toMin, double toMax) =>
        Math.Abs(fromMin - fromMax) < float.Epsilon ? toMin : toMin + (value - fromMin) / (fromMax - fromMin) * (toMax - toMin);

    public static double Lerp(this double start, double end, double t) => start + (end - start) * t;

    /// <summary>Returns the rotation by this number of degrees about the axis.</summary>
    public static Quaternion ToAxisRotation(this float value, Vector3 angleAxis) => HVectorMath.AngleAxis(value, angleAxis);
}
