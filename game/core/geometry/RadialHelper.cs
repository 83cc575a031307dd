namespace Blastrix;

/// <summary>Splits a direction into a fan of evenly spaced ones, for shots, probing rays and flying icons.</summary>
public static class RadialHelper
{
    /// <param name="TotalRadius">The angle between the outermost directions, in degrees.</param>
    public record struct RadialDirectionInfo(Vector3 MiddleVector, float TotalRadius, int DivisionCount)
    {
        public Vector3 MiddleVector = MiddleVector;
        public float TotalRadius = TotalRadius;
        public int DivisionCount = DivisionCount;
    }

    public static IEnumerable<Vector3> GetDirections(RadialDirectionInfo radialDirectionInfo) =>
        GetDirections(radialDirectionInfo.MiddleVector, radialDirectionInfo.TotalRadius, radialDirectionInfo.DivisionCount);

    /// <summary>
    /// From the right edge of the fan to the left one, both included. A full circle starts opposite the middle direction. Returns nothing
    /// for a single direction, unless it is a full circle.
    /// </summary>
    public static IEnumerable<Vector3> GetDirections(Vector3 middleVector, float totalRadius, int divisionCount)
    {
        var isCircle = totalRadius % 360 == 0;
        var steps = isCircle ? divisionCount : divisionCount - 1;
        if (steps < 1) yield break;
        for (var i = 0; i < divisionCount; i++)
            yield return Vector3.Transform(middleVector, Rotations.AboutZ(totalRadius * i / steps - totalRadius / 2));
    }
}
