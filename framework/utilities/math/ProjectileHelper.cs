namespace Norvane;

/// <summary>Calculates directions and speeds for hitting a target, with a gravity that is negative downwards.</summary>
public static class ProjectileHelper
{
    /// <summary>
    /// Calculates the steep and the flat direction in which a shot with this speed hits. Returns false if the target is out of reach.
    /// </summary>
    public static bool ComputeDirectionToHitTargetWithSpeed(Vector3 startPosition, Vector3 targetPosition, float gravity_negative,
        float speed, out Vector3 direction1, out Vector3 direction2)
    {
        var way = targetPosition - startPosition;
        var distance = way.WithY(0).Length();
        var speedSquared = speed * speed;
        var root = speedSquared * speedSquared + gravity_negative * (2 * way.Y * speedSquared - gravity_negative * distance * distance);

        var level = HVectorMath.Normalize(way.WithY(0), out _);
        var axis = Vector3.Cross(level, Vector3.UnitY);
        direction1 = Tilt(speedSquared + MathF.Sqrt(MathF.Max(root, 0)));
        direction2 = Tilt(speedSquared - MathF.Sqrt(MathF.Max(root, 0)));
        return root >= 0;

        Vector3 Tilt(float rise) => distance <= 1e-5f ? Vector3.Zero
            : level.Rotate(axis, MathF.Atan(rise / (distance * -gravity_negative)) * HMath.RadiansToDegrees);
    }

    /// <summary>
    /// Calculates the speed at which a shot with this elevation hits. Returns false if the target is above the launch line.
    /// </summary>
    public static bool ComputeSpeedToReachTargetWithElevation(Vector3 startPosition, Vector3 targetPosition, float elevationRadians,
        float gravity_negative, out float outSpeed)
    {
        outSpeed = 0;
        var distance = startPosition.ToDistance(targetPosition, V3AxisCombination.XZ);
        var height = targetPosition.Y - startPosition.Y;
        if (MathF.Abs(elevationRadians - MathF.PI / 2) < 1e-6f)
        {
            if (distance > 1e-6f) return false;
            if (height > 0) outSpeed = MathF.Sqrt(-2 * gravity_negative * height);
            return true;
        }

        var (sin, cos) = MathF.SinCos(elevationRadians);
        var below = height - distance * sin / cos;
        if (below >= 0) return false;
        outSpeed = MathF.Sqrt(gravity_negative * distance * distance / (2 * cos * cos * below));
        return true;
    }
}
