namespace Norvane;

/// <summary>Random points in and around a box.</summary>
public static class KBoundsExtension
{
    public static Vector3 GetRandomPointInBounds(this Bounds bounds) => new(
        Chance.Range(bounds.Min.X, bounds.Max.X), Chance.Range(bounds.Min.Y, bounds.Max.Y), Chance.Range(bounds.Min.Z, bounds.Max.Z));

    /// <summary>Returns a point outside the box on every axis, but within the outer limits.</summary>
    public static Vector3 GetRandomPointOutOfBounds(this Bounds bounds, float minimumX, float maximumX, float minimumY, float maximumY,
        float minimumZ, float maximumZ) => new(
        OutOf(bounds.Min.X, bounds.Max.X, minimumX, maximumX),
        OutOf(bounds.Min.Y, bounds.Max.Y, minimumY, maximumY),
        OutOf(bounds.Min.Z, bounds.Max.Z, minimumZ, maximumZ));

    static float OutOf(float min, float max, float lowest, float highest) =>
        HMath.RandomBool() ? Chance.Range(MathF.Min(lowest, min), min) : Chance.Range(max, MathF.Max(highest, max));
}
