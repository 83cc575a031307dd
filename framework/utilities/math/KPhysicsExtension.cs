namespace Norvane;

/// <summary>Corrects the movement of bodies.</summary>
public static class KPhysicsExtension
{
    const float AxisSpeed = 0.1f, AxisTurn = 10;

    public static void MoveByVector(this Body3D body, Vector3 vector) => body.Position += vector;

    /// <summary>Limits the speed to the range. A body at rest does not move.</summary>
    public static void ClampVelocity2D(this Body body, float maxSpeed, float minSpeed)
    {
        var direction = HVectorMath.Normalize(body.Velocity, out var speed);
        if (speed < minSpeed) body.Velocity = direction * (speed = minSpeed);
        if (speed > maxSpeed) body.Velocity = direction * maxSpeed;
    }

    /// <summary>
    /// Rotates a velocity along one of the world's axes slightly, so that the body does not bounce back and forth forever.
    /// </summary>
    public static void ChangeDirectionIfWorldAxis(this Body body)
    {
        if (MathF.Abs(body.Velocity.X) < AxisSpeed) body.Velocity = body.Velocity.Rotate(AxisTurn);
        if (MathF.Abs(body.Velocity.Y) < AxisSpeed) body.Velocity = body.Velocity.Rotate(AxisTurn);
    }
}

/// <summary>Makes bodies rotate and fly towards a target.</summary>
public static class KMechanicalExtension
{
    /// <summary>Rotates the body's right side towards the point, faster for greater angles.</summary>
    public static void AimAtTarget(this Body rb, Vector2 target, float aimSpeed)
    {
        var way = target - rb.Position;
        var angle = MathF.Atan2(way.Y, way.X) * HMath.RadiansToDegrees;
        if (rb.Rotation + 90 >= 180) rb.Rotation = -270;
        else if (rb.Rotation + 90 <= -180) rb.Rotation = 90;

        var difference = angle - rb.Rotation;
        if (difference > 180) difference -= 360;
        else if (difference < -180) difference += 360;
        rb.AngularVelocity = difference * Clock.Delta * aimSpeed * 100;
    }

    /// <summary>One frame of a flight that turns towards the target and accelerates.</summary>
    public static void HomingMovement(this Body3D rb, float selfSpeed, float speedUp, float directingSpeed, float speedFactor,
        ref float gainedSpeed, Transform? target)
    {
        if (!target.IsAlive()) return;
        var heading = Vector3.Lerp(rb.transform.Forward, rb.Position.DirectionTo(target.Position),
            (Clock.Delta * directingSpeed).Clamp01());
        var direction = Vector3.Zero.DirectionTo(heading);
        gainedSpeed += Clock.Delta * speedUp;
        rb.Position += direction * (gainedSpeed + selfSpeed) * Clock.Delta * speedFactor;
        rb.Rotation = Rotations.Look(direction);
    }
}
