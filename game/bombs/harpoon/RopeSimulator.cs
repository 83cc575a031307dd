namespace Blastrix;

/// <summary>Calculates the points of a waving rope between two ends.</summary>
/// <param name="affectZ">If true, the wave also moves points along the rope.</param>
public class RopeSimulator(bool affectZ)
{
    // Radians per rope length, and world units.
    float _periodX, _periodY, _periodZ;
    float _amplitudeX, _amplitudeY, _amplitudeZ;

    /// <summary>Picks a new wave from the two (minimum, maximum) ranges.</summary>
    public void Regenerate(Vector2 period, Vector2 amplitude)
    {
        (_periodX, _periodY, _periodZ) = (Pick(period), Pick(period), affectZ ? Pick(period) : 0);
        (_amplitudeX, _amplitudeY, _amplitudeZ) = (Pick(amplitude), Pick(amplitude), Pick(amplitude));

        static float Pick(Vector2 range) => Chance.Range(range.X, range.Y);
    }

    /// <summary>Returns a point of a thrown rope. The wave flattens out while the rope extends to B.</summary>
    /// <param name="section">The position along the rope, from 0 at A to 1 at the tip.</param>
    public Vector3 GetThrowPhase(Vector3 pointA, Vector3 pointB, float section, float t)
    {
        var wave = pointA + Wave(pointA, pointB, section, phaseY: 0) * (1 - t);
        return Vector3.Lerp(Vector3.Lerp(wave, pointA, (2 * t).Clamp01()), pointB, (4 * section * t).Clamp01());
    }

    /// <summary>Returns a point of a rope that is reeled back to A.</summary>
    public Vector3 GetReelPhase(Vector3 pointA, Vector3 pointB, float section, float t)
    {
        section *= 1 - t;
        return Vector3.Lerp(pointA + Wave(pointA, pointB, section, MathF.Cos(5 * t)) * t.Clamp01(), pointB, section.Clamp01());
    }

    Vector3 Wave(Vector3 pointA, Vector3 pointB, float section, float phaseY)
    {
        var forward = pointA.DirectionTo(pointB);
        var right = Vector3.Cross(forward, MathF.Abs(forward.Y) > float.Epsilon ? Vector3.UnitY : Vector3.UnitX);
        return right * _amplitudeX * MathF.Sin(_periodX * section)
            + Vector3.Cross(forward, right) * _amplitudeY * MathF.Sin(phaseY + _periodY * section)
            + forward * _amplitudeZ * MathF.Sin(_periodZ * section);
    }
}
