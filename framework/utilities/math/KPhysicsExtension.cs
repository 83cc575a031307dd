namespace Norvane;

/// <summary>Small corrections of a body's movement.</summary>
public static class KPhysicsExtension
{
    const float AxisSpeed = 0.1f, AxisTurn = 10;

    public static void MoveByVector(this Body body, Vector3 vector) => body.MovePosition(body.Position + vector.XY());

    /// <summary>Holds the speed between two limits; a body at rest stays at rest.</summary>
    public static void ClampVelocity2D(this Body body, float maxSpeed, float minSpeed)
    {
        var direction = HVectorMath.Normalize(body.Velocity, out var speed);
        if (speed < minSpeed) body.Velocity = direction * (speed = minSpeed);
        if (speed > maxSpeed) body.Velocity = direction * maxSpeed;
    }

    /// <summary>Turns a movement along one of the world's axes a little aside, so that it does not go to and fro for ever.</summary>
    public static void ChangeDirectionIfWorldAxis(this Body body)
    {
        if (MathF.Abs(body.Velocity.X) < AxisSpeed) body.Velocity = body.Velocity.Rotate(AxisTurn);
        if (MathF.Abs(body.Velocity.Y) < AxisSpeed) body.Velocity = body.Velocity.Rotate(AxisTurn);
    }
}

/// <summary>Bodies that turn and fly towards something, their right side first.</summary>
public static class KMechanicalExtension
{
    /// <summary>Turns towards the point, faster the more is missing.</summary>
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

    /// <summary>One frame of a flight that bends towards the target and gains speed.</summary>
    public static void HomingMovement(this Body rb, float selfSpeed, float speedUp, float directingSpeed, float speedFactor, ref float gainedSpeed, Transform? target)
    {
        if (!target.IsAlive()) return;
        var heading = rb.transform.Right.XY();
        var direction = Vector2.Zero.DirectionTo(Vector2.Lerp(heading, rb.Position.DirectionTo(target.Position.XY()), (Clock.Delta * directingSpeed).Clamp01()));
        gainedSpeed += Clock.Delta * speedUp;
        rb.MovePosition(rb.Position + direction * (gainedSpeed + selfSpeed) * Clock.Delta * speedFactor);
        rb.MoveRotation(MathF.Atan2(direction.Y, direction.X) * HMath.RadiansToDegrees);
    }
}
