namespace Blastrix;

/// <summary>
/// A fan of rays from straight down to beyond the steering direction. The last ray that hits ground determines the direction in which a
/// climbing unit is pushed.
/// </summary>
/// <param name="Rays">The number of rays.</param>
/// <param name="Steps">The number of steps between which the rays are distributed.</param>
/// <param name="OverhangReach">How much longer the remaining rays become after each hit on an overhang.</param>
public readonly record struct ClimbingProbe(int Rays, int Steps, float OverhangReach)
{
    /// <summary>With less input than this, the unit rests.</summary>
    public const float InputThreshold = 0.01f;
    const float Reach = 0.01f, SidewaysReach = 0.1f, OriginShift = 0.1f;
    /// <summary>Prevents rounding errors from turning a vertical wall into an overhang.</summary>
    const float NormalTolerance = 0.001f;

    static readonly int _ground =
        BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround, BrixLayersHelper.KnownLayers.Environment);

    /// <summary>One physics step: limits the horizontal speed, and pushes the body along the surface around the given circle.</summary>
    public void Climb(Body body, Vector2 center, float radius, DS_InputDataset input, DS_BlastrixMovementModule_Default module, float speed,
        float verticalSpeed)
    {
        body.SetVelocity(Math.Clamp(body.Velocity.X, -speed, speed), body.Velocity.Y);

        var steering = input.InputDirection.X * input.Input;
        var found = Feel(center, radius, input.InputDirection, steering < 0 ? -module.MovementRayAngle : module.MovementRayAngle);
        var lift = found.Y > 0 ? found.Y - Physics.Gravity.Y * found.Y : found.Y;
        var direction = new Vector2(MathF.Abs(found.X) * steering, lift * verticalSpeed);
        var force = direction * module.MovementAcceleration;
        body.AddForce(force);
        module.LastAppliedForce = force;
        module.AppliedVelocityDirection = direction;
    }

    Vector2 Feel(Vector2 center, float radius, Vector2 steered, float rayAngle)
    {
        // Without ground in reach, push in the steering direction, but never upwards.
        var found = steered.Y <= 0 ? steered : new(MathF.Abs(steered.X) > 1e-5f ? MathF.Sign(steered.X) : 0, 0);
        var fromDown = steered == default ? 0 : MathF.Atan2(MathF.Abs(steered.X), -steered.Y) * HMath.RadiansToDegrees;
        var sweep = 3 * rayAngle + (steered.X >= 0 ? fromDown : -fromDown);
        var origin = center + new Vector2(0, steered.Y * OriginShift);
        var length = radius + Reach;
        for (var i = 0; i < Rays; i++)
        {
            var ray = (-Vector2.UnitY).Rotate(sweep * i / Steps);
            var hit = Physics.Raycast(origin, ray, length + MathF.Abs(ray.X) * SidewaysReach, _ground);
            if (!hit) continue;
            found = ray;
            if (hit.Normal.Y < -NormalTolerance) length += OverhangReach;
        }
        return found;
    }
}
