namespace Blastrix;

/// <summary>Calculations for one physics step of a missile.</summary>
public static class MissileSteps
{
    /// <summary>Moves towards the wanted vector by a share, which is clamped to 0..1.</summary>
    public static Vector2 Blend(Vector2 current, Vector2 wanted, float share) => Vector2.Lerp(current, wanted, Math.Clamp(share, 0, 1));

    /// <summary>Returns the velocity that takes a missile to the next point of its circle.</summary>
    /// <param name="turn">Positive is counter-clockwise; the magnitude scales the angle.</param>
    /// <param name="pull">How strongly the steep parts of the circle are pulled down.</param>
    public static Vector2 Circle(Vector2 position, Vector2 center, float radius, float speed, float turn, float pull, float stepTime)
    {
        // For a step longer than the diameter there is no chord; clamp it, and the missile crosses the circle.
        var halfAngle = radius > 0 ? MathF.Asin(Math.Clamp(stepTime * speed / (2 * radius), -1, 1)) : 0;
        var next = center + (position - center).Rotate(float.RadiansToDegrees(2 * halfAngle * turn));
        var velocity = (next - position) / stepTime;
        return velocity with { Y = velocity.Y - MathF.Abs(position.DirectionTo(next).Y) * pull };
    }

    /// <summary>Returns a point of a sine wave along a line. Positive values are to the right of its direction.</summary>
    public static Vector2 WavePoint(Vector2 start, Vector2 direction, float progress, float phase, float amplitude) =>
        start + direction * progress + new Vector2(direction.Y, -direction.X) * (MathF.Sin(phase) * amplitude);

    /// <summary>Returns the angle in degrees, or 0 if either vector is zero.</summary>
    public static float AngleBetween(Vector3 first, Vector3 second)
    {
        var lengths = first.Length() * second.Length();
        return lengths < 1e-15f ? 0 : float.RadiansToDegrees(MathF.Acos(Math.Clamp(Vector3.Dot(first, second) / lengths, -1, 1)));
    }

    /// <summary>Returns the 2D rotation whose up axis points in the direction, or the fallback for a zero vector.</summary>
    public static Quaternion Facing(Vector2 direction, Quaternion fallback) =>
        direction.Length() > 1e-5f ? Rotations.AboutZ(float.RadiansToDegrees(MathF.Atan2(-direction.X, direction.Y))) : fallback;
}
