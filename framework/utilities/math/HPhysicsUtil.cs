namespace Norvane;

/// <summary>Calculates velocities that move a body to a target, and sets the colliders that an owner ignores.</summary>
public static class HPhysicsUtil
{
    /// <summary>The share of the remaining rotation that is done per physics step.</summary>
    const float TurnShare = 0.95f;

    /// <summary>Makes the owner ignore the new colliders, and no longer the previous ones.</summary>
    public static void OwnerIgnoreCollision(List<Collider> ownerCurrentlyIgnored, List<Collider> ownerColliders,
        List<Collider> newIgnoredColliders)
    {
        ClearOwnerIgnoreCollision(ownerCurrentlyIgnored, ownerColliders);
        foreach (var collider in newIgnoredColliders)
        {
            foreach (var own in ownerColliders) own.IgnoreContacts(collider);
            ownerCurrentlyIgnored.Add(collider);
        }
    }

    public static void ClearOwnerIgnoreCollision(List<Collider> ownerCurrentlyIgnored, List<Collider> ownerColliders)
    {
        foreach (var collider in ownerCurrentlyIgnored)
            if (collider.IsAlive())
                foreach (var own in ownerColliders) own.IgnoreContacts(collider, ignore: false);
        ownerCurrentlyIgnored.Clear();
    }

    /// <summary>
    /// Limits the speed. A velocity that is not in the forward direction can also be bent back into a cone around it. The cone becomes
    /// wider with the slow-down factor, and the speed is reduced with the angle.
    /// </summary>
    public static Vector2 ClampVelocity(Vector2 velocity, float maxSpeed, float slowdownFactor, bool slowWhenNotFacingTarget,
        Vector2 forward)
    {
        var limit = maxSpeed * slowdownFactor;
        var direction = HVectorMath.Normalize(velocity, out var speed);
        if (!slowWhenNotFacingTarget || forward == Vector2.Zero) return speed > limit ? direction * limit : velocity;

        var facing = Vector2.Dot(forward, direction);
        var cone = ((1 - slowdownFactor * slowdownFactor) * 180 + 20) * HMath.DegreesToRadians;
        var angle = MathF.Min(MathF.Acos(facing.Clamp(-1, 1)), cone);
        var (sin, cos) = MathF.SinCos(angle);
        if (forward.Y * direction.X - forward.X * direction.Y < 0) sin = -sin;
        return new Vector2(forward.X * cos + forward.Y * sin, forward.Y * cos - forward.X * sin)
            * MathF.Min(speed, limit * (facing + 0.707f).Clamp(0.2f, 1));
    }

    /// <summary>Returns the velocity towards a position, which is higher for greater distances.</summary>
    public static Vector3 CalculateDeltaPlacementVelocity(Vector3 oldPosition, Vector3 newPosition, float maxDistance, float speedPower,
        float maxSpeed)
    {
        var direction = HVectorMath.Normalize(newPosition - oldPosition, out var distance);
        return direction * ((distance / maxDistance).Clamp01() * speedPower).Clamp(0, maxSpeed);
    }

    /// <summary>
    /// Returns the angular velocity, in radians per second, that almost completes the shorter rotation within one physics step.
    /// </summary>
    public static Vector3 CalculateDeltaPlacementAngularVelocity(Quaternion oldRotation, Quaternion newRotation)
    {
        var turn = HMath.QuaternionDifference(newRotation, oldRotation);
        var axis = HVectorMath.Normalize(new Vector3(turn.X, turn.Y, turn.Z), out var sine);
        var angle = 2 * MathF.Atan2(sine, turn.W);
        if (angle > MathF.PI) angle -= MathF.Tau;
        return axis * (angle * TurnShare / Clock.FixedStep);
    }

    /// <summary>Returns the initial velocity with which a projectile arrives after the given time.</summary>
    public static Vector3 CalculateArcStartForce(Vector3 target, Vector3 origin, float time)
    {
        var way = target - origin;
        if (way == Vector3.Zero) return way;
        return (way / time).AddY(MathF.Abs(Physics.Gravity.Y) * 0.5f * time);
    }

    /// <summary>Returns it in world space, and relative to a launcher that faces the target.</summary>
    public static void GetProjectileLaunchVelocity(Vector3 initialPositionWorld, Vector3 targetPositionWorld, float time,
        out Vector3 globalVelocity, out Vector3 localVelocity)
    {
        Vector3 start = initialPositionWorld.WithY(0), target = targetPositionWorld.WithY(0);
        var rise = (-0.5f * Physics.Gravity.Y * time * time - (initialPositionWorld.Y - targetPositionWorld.Y)) / time;
        localVelocity = new(0, rise, start.DistanceTo(target) / time);
        globalVelocity = Vector3.Transform(localVelocity, Rotations.Look(start.DirectionTo(target)));
    }

    // Ballistics with a gravity in any direction.

    /// <summary>Returns the part of the vector perpendicular to gravity.</summary>
    public static Vector3 GetHorizontalVector(Vector3 AtoB, Vector3 gravityBase) =>
        Project(AtoB, Vector3.Cross(gravityBase, Vector3.Cross(AtoB, gravityBase)));

    /// <summary>Returns the part of the vector parallel to gravity.</summary>
    public static Vector3 GetVerticalVector(Vector3 AtoB, Vector3 gravityBase) => Project(AtoB, gravityBase);

    static Vector3 Project(Vector3 vector, Vector3 onto) =>
        onto.LengthSquared() < float.Epsilon ? Vector3.Zero : onto * (Vector3.Dot(vector, onto) / onto.LengthSquared());

    /// <summary>
    /// Returns the launch velocities of the low and the high arc. If the target is out of reach, returns the one for 45 degrees twice.
    /// </summary>
    public static Vector3[] HitTargetBySpeed(Vector3 startPosition, Vector3 targetPosition, Vector3 gravityBase, float launchSpeed)
    {
        var shot = new Shot(startPosition, targetPosition, gravityBase);
        var squared = launchSpeed * launchSpeed;
        var root = squared * squared - shot.Gravity * (shot.Gravity * shot.Distance * shot.Distance + 2 * shot.Height * squared);
        if (root < 0) return [shot.Launch(MathF.PI / 4, launchSpeed), shot.Launch(MathF.PI / 4, launchSpeed)];
        return
        [
            shot.Launch(MathF.Atan((squared - MathF.Sqrt(root)) / (shot.Gravity * shot.Distance)), launchSpeed),
            shot.Launch(MathF.Atan((squared + MathF.Sqrt(root)) / (shot.Gravity * shot.Distance)), launchSpeed),
        ];
    }

    /// <summary>Returns the launch velocity at an elevation in degrees; zero if no speed is sufficient.</summary>
    public static Vector3 HitTargetByAngle(Vector3 startPosition, Vector3 targetPosition, Vector3 gravityBase, float limitAngle)
    {
        if (limitAngle is 90 or -90) return default;
        var shot = new Shot(startPosition, targetPosition, gravityBase);
        var elevation = limitAngle * HMath.DegreesToRadians;
        var slope = MathF.Tan(elevation);
        if (shot.Height / shot.Distance > slope) return default;
        var speed =
            MathF.Sqrt(0.5f * shot.Gravity * shot.Distance * shot.Distance / (shot.Distance * slope - shot.Height)) / MathF.Cos(elevation);
        return shot.Launch(elevation, speed);
    }

    /// <summary>Returns the launch velocity with which the shot arrives after the given time.</summary>
    public static Vector3 HitTargetAtTime(Vector3 startPosition, Vector3 targetPosition, Vector3 gravityBase, float timeToTarget)
    {
        var shot = new Shot(startPosition, targetPosition, gravityBase);
        return shot.Level * (shot.Distance / timeToTarget)
            - shot.Down * ((0.5f * shot.Gravity * timeToTarget * timeToTarget + shot.Height) / timeToTarget);
    }

    /// <summary>The distance to the target, split into the parts perpendicular and parallel to gravity.</summary>
    readonly struct Shot
    {
        public readonly Vector3 Level, Down;
        public readonly float Distance, Height, Gravity;

        public Shot(Vector3 start, Vector3 target, Vector3 gravity)
        {
            Level = HVectorMath.Normalize(GetHorizontalVector(target - start, gravity), out Distance);
            Down = HVectorMath.Normalize(gravity, out Gravity);
            Height = -Vector3.Dot(target - start, Down);
        }

        public Vector3 Launch(float elevation, float speed) => (Level * MathF.Cos(elevation) - Down * MathF.Sin(elevation)) * speed;
    }
}
