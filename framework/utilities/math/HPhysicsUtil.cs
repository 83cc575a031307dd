namespace Norvane;

/// <summary>Velocities that bring a body where it should be, and the record of what an owner passes through.</summary>
public static class HPhysicsUtil
{
    /// <summary>Of the turn still to go, so much is done in one physics step.</summary>
    const float TurnShare = 0.95f;

    /// <summary>Lets the owner pass through the new colliders and no longer through those it passed through before.</summary>
    public static void OwnerIgnoreCollision(List<Collider> ownerCurrentlyIgnored, List<Collider> ownerColliders, List<Collider> newIgnoredColliders)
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
    /// Holds a velocity to a speed. One that leaves the forward direction can also be bent back into a cone about it, which
    /// widens as the slow-down grows, and loses speed the further it points away.
    /// </summary>
    public static Vector2 ClampVelocity(Vector2 velocity, float maxSpeed, float slowdownFactor, bool slowWhenNotFacingTarget, Vector2 forward)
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

    /// <summary>The velocity towards a place, faster the further it is.</summary>
    public static Vector3 CalculateDeltaPlacementVelocity(Vector3 oldPosition, Vector3 newPosition, float maxDistance, float speedPower, float maxSpeed)
    {
        var direction = HVectorMath.Normalize(newPosition - oldPosition, out var distance);
        return direction * ((distance / maxDistance).Clamp01() * speedPower).Clamp(0, maxSpeed);
    }

    /// <summary>The angular velocity that all but completes the shorter turn within a physics step, in radians a second.</summary>
    public static Vector3 CalculateDeltaPlacementAngularVelocity(Quaternion oldRotation, Quaternion newRotation)
    {
        var turn = HMath.QuaternionDifference(newRotation, oldRotation);
        var axis = HVectorMath.Normalize(new Vector3(turn.X, turn.Y, turn.Z), out var sine);
        var angle = 2 * MathF.Atan2(sine, turn.W);
        if (angle > MathF.PI) angle -= MathF.Tau;
        return axis * (angle * TurnShare / Clock.FixedStep);
    }

    /// <summary>The start velocity that arrives after the given time.</summary>
    public static Vector3 CalculateArcStartForce(Vector3 target, Vector3 origin, float time)
    {
        var way = target - origin;
        if (way == Vector3.Zero) return way;
        return (way / time).AddY(MathF.Abs(Physics.Gravity.Y) * 0.5f * time);
    }

    /// <summary>The same in the world, and as seen by a launcher that faces the target.</summary>
    public static void GetProjectileLaunchVelocity(Vector3 initialPositionWorld, Vector3 targetPositionWorld, float time, out Vector3 globalVelocity, out Vector3 localVelocity)
    {
        Vector3 start = initialPositionWorld.WithY(0), target = targetPositionWorld.WithY(0);
        var rise = (-0.5f * Physics.Gravity.Y * time * time - (initialPositionWorld.Y - targetPositionWorld.Y)) / time;
        localVelocity = new(0, rise, start.DistanceTo(target) / time);
        globalVelocity = Vector3.Transform(localVelocity, Rotations.Look(start.DirectionTo(target)));
    }

    // Shots under a gravity of any direction.

    /// <summary>The part of the way across gravity.</summary>
    public static Vector3 GetHorizontalVector(Vector3 AtoB, Vector3 gravityBase) =>
        Project(AtoB, Vector3.Cross(gravityBase, Vector3.Cross(AtoB, gravityBase)));

    /// <summary>The part of the way along gravity.</summary>
    public static Vector3 GetVerticalVector(Vector3 AtoB, Vector3 gravityBase) => Project(AtoB, gravityBase);

    static Vector3 Project(Vector3 vector, Vector3 onto) =>
        onto.LengthSquared() < float.Epsilon ? Vector3.Zero : onto * (Vector3.Dot(vector, onto) / onto.LengthSquared());

    /// <summary>The launch velocities of the low and the high arc; twice the one at 45 degrees when the shot falls short.</summary>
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

    /// <summary>The launch velocity at an elevation in degrees; zero when no speed hits.</summary>
    public static Vector3 HitTargetByAngle(Vector3 startPosition, Vector3 targetPosition, Vector3 gravityBase, float limitAngle)
    {
        if (limitAngle is 90 or -90) return default;
        var shot = new Shot(startPosition, targetPosition, gravityBase);
        var elevation = limitAngle * HMath.DegreesToRadians;
        var slope = MathF.Tan(elevation);
        if (shot.Height / shot.Distance > slope) return default;
        var speed = MathF.Sqrt(0.5f * shot.Gravity * shot.Distance * shot.Distance / (shot.Distance * slope - shot.Height)) / MathF.Cos(elevation);
        return shot.Launch(elevation, speed);
    }

    /// <summary>The launch velocity that arrives after the given time.</summary>
    public static Vector3 HitTargetAtTime(Vector3 startPosition, Vector3 targetPosition, Vector3 gravityBase, float timeToTarget)
    {
        var shot = new Shot(startPosition, targetPosition, gravityBase);
        return shot.Level * (shot.Distance / timeToTarget)
            - shot.Down * ((0.5f * shot.Gravity * timeToTarget * timeToTarget + shot.Height) / timeToTarget);
    }

    /// <summary>A way split into the stretch across gravity and the height against it.</summary>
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
