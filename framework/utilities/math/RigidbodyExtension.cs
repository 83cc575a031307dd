namespace Norvane;

/// <summary>
/// Changes all bodies on an object and its active children at once. Rotations are given in degrees per second around each axis; 2D bodies
/// only use z. Bodies on objects with the same name as the given body's count as one.
/// </summary>
public static class RigidbodyExtension
{
    public enum VelocityMode { Velocity, AngularVelocity }

    public static void SetRigidbodyGravities(this Body original, bool childRigidbodies, bool thisRigidbody, bool resetVelocity) =>
        SetAll(original, childRigidbodies, thisRigidbody, resetVelocity, static (body, isOn) => body.GravityScale = isOn ? 1 : 0);

    public static void SetRigidbodyKinematics(this Body original, bool childRigidbodies, bool thisRigidbody, bool resetVelocity) =>
        SetAll(original, childRigidbodies, thisRigidbody, resetVelocity, static (body, isOn) => body.Type = isOn ? BodyType.Kinematic : BodyType.Dynamic);

    static void SetAll(Body original, bool children, bool own, bool resetVelocity, Action<Body, bool> set)
    {
        foreach (var body in original.GetComponentsInChildren<Body>())
        {
            set(body, body.name == original.name ? own : children);
            if (resetVelocity) body.Velocity = default;
        }
    }

    public static void AddVelocity(this Body original, Vector3 vel, VelocityMode velocityMode)
    {
        foreach (var body in original.GetComponentsInChildren<Body>())
            if (velocityMode == VelocityMode.Velocity) body.AddForce(vel.XY(), ForceMode.VelocityChange);
            else body.AddTorque(vel.Z, ForceMode.VelocityChange);
    }

    /// <summary>In units per second, or radians per second.</summary>
    public static void SetRigidbodyVelocities(this Body original, Vector3 vel, VelocityMode velocityMode)
    {
        foreach (var body in original.GetComponentsInChildren<Body>())
            if (velocityMode == VelocityMode.Velocity) body.Velocity = vel.XY();
            else body.AngularVelocity = vel.Z * HMath.RadiansToDegrees;
    }

    public static void SetRigidbodyPositions(this Body original, float? x = null, float? y = null, float? z = null)
    {
        foreach (var body in original.GetComponentsInChildren<Body>())
        {
            if (z is { } depth) body.transform.SetPositionZ(depth);
            body.MovePosition(new(x ?? body.Position.X, y ?? body.Position.Y));
        }
    }

    public static void ApplyRotationForceToRigidbodies(this Body original, Vector3 rot, ForceMode mode)
    {
        foreach (var body in original.GetComponentsInChildren<Body>()) body.AddTorque(rot.Z, mode);
    }

    // The body gets half the given rate.

    public static void ApplyAngularVelocity(this Body original, Vector3 rotationPerSecond) => original.AngularVelocity = rotationPerSecond.Z * 0.5f;

    public static void AddAngularVelocity(this Body original, Vector3 rotationPerSecond, ForceMode mode) =>
        original.AddTorque(rotationPerSecond.Z * HMath.DegreesToRadians * 0.5f, mode);

    /// <summary>Applies a force towards the desired rate, proportional to the difference.</summary>
    public static void AddAngularVelocity(this Body original, Vector3 desiredRotationPerSecond, float addedForce, ForceMode mode) =>
        original.AddAngularVelocity((desiredRotationPerSecond - new Vector3(0, 0, original.AngularVelocity * 2)) * addedForce, mode);

    public static void ApplyAngularVelocityTowards(this Body body, Vector3 desiredForward, float angularSpeed,
        Vector3? customForwardVector = null, Vector3? customUpVector = null) =>
        body.ApplyAngularVelocity(angularSpeed * HVectorMath.CalculateAngularVectorToward(body.transform, desiredForward, customForwardVector, customUpVector));

    public static void AddAngularVelocityTowards(this Body body, Vector3 desiredForward, float angularSpeed,
        Vector3? customForwardVector, Vector3? customUpVector, ForceMode mode) =>
        body.AddAngularVelocity(angularSpeed * HVectorMath.CalculateAngularVectorToward(body.transform, desiredForward, customForwardVector,
            customUpVector), mode);
}
