namespace Norvane;

// Ballistics with a gravity that is negative downwards. Distances are horizontal, and y is up.
public static partial class HMath
{
    const float AimPointDistance = 5, SearchStep = 0.35f, LongestSearch = 30;

    /// <summary>
    /// Calculates the pitch in degrees, negative for upwards, at which a shot with this speed hits. Returns false and -45 if the target is
    /// out of reach.
    /// </summary>
    public static bool CalculateTrajectory(Vector3 start, Vector3 end, float muzzleVelocity, float gravity, out float angle)
    {
        var speedSquared = muzzleVelocity * muzzleVelocity;
        var distance = start.ToDistance(end, V3AxisCombination.XZ);
        var root = speedSquared * speedSquared + (speedSquared * 2 * (end.Y - start.Y) - distance * distance * gravity) * gravity;
        angle = root < 0 ? -45 : -MathF.Atan2(distance * -gravity, speedSquared + MathF.Sqrt(root)) * RadiansToDegrees;
        return root >= 0;
    }

    /// <summary>Returns the position to aim at for a straight shot at a moving target.</summary>
    public static Vector3 CalculateMovingTargetProjectileAimPosition(Vector3 projStartPos, Vector3 targetVelocity, Vector3 targetExactPos,
        float launchSpeed) =>
            Lead(projStartPos, targetVelocity, targetExactPos, launchSpeed);

    /// <summary>Returns a point near the start of the trajectory of a lobbed shot at a moving target.</summary>
    public static Vector3 CalculateMovingTargetProjectileAimPosition(Vector3 projStartPos, Vector3 targetVelocity, Vector3 targetExactPos,
        float launchSpeed, float gravity)
    {
        CalculateTrajectory(projStartPos, targetExactPos, launchSpeed, gravity, out var firstAngle);
        var aim = Lead(projStartPos, targetVelocity, targetExactPos, MathF.Cos(firstAngle * DegreesToRadians) * launchSpeed);
        CalculateTrajectory(projStartPos, aim, launchSpeed, gravity, out var angle);
        return projStartPos
            + Vector3.Transform(projStartPos.DirectionTo(aim).WithY(0), Rotations.FromEuler(new(-angle, 0, 0))) * AimPointDistance;
    }

    static Vector3 Lead(Vector3 start, Vector3 targetVelocity, Vector3 target, float speed)
    {
        var distance = start.DistanceTo(target);
        if (distance == 0) return target;
        var time = distance / speed;
        time += time * ((target + targetVelocity * time).DistanceTo(start) - distance) / distance;
        return target + targetVelocity * time;
    }

    /// <summary>Returns the seconds until a shot with this elevation, in radians, is back at its initial height.</summary>
    public static float GetTimeOfFlight(float vel, float angle, float height, float gravity) => 2 * vel * MathF.Sin(angle) / -gravity;

    public static float CalculateMaxTrajectoryRange(float muzzleVelocity, float gravity) => muzzleVelocity * muzzleVelocity / -gravity;

    /// <summary>Returns the positions of a shot at regular intervals, until it is back at its initial height or the time is up.</summary>
    public static Vector3[] GetBallisticPath(Vector3 startPos, Vector3 forward, float velocity, float timeResolution, float gravity,
        float maxTime = float.PositiveInfinity)
    {
        var time = MathF.Min(maxTime,
            GetTimeOfFlight(velocity, HVectorMath.Angle(forward, Vector3.UnitY) * DegreesToRadians, startPos.Y, gravity));
        return Fly(startPos, forward * velocity, timeResolution, time);
    }

    /// <summary>Returns where a shot hits the first 3D collider; zero if it hits none within half a minute.</summary>
    public static Vector3 GetHitPosition(Vector3 startPos, Vector3 forward, float velocity)
    {
        var path = Fly(startPos, forward * velocity, SearchStep, LongestSearch);
        for (var i = 1; i < path.Length; i++)
        {
            var step = path[i] - path[i - 1];
            var hit = Physics3D.Raycast(path[i - 1], step, step.Length(), Layers.Everything);
            if (hit.IsHit) return hit.Point;
        }
        return default;
    }

    static Vector3[] Fly(Vector3 position, Vector3 velocity, float step, float time)
    {
        var path = new Vector3[Math.Max(0, (time / step).CeilToInt())];
        for (var i = 0; i < path.Length; i++)
        {
            path[i] = position;
            position += velocity * step;
            velocity += Physics.Gravity.XYZ() * step;
        }
        return path;
    }
}
