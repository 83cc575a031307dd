namespace Norvane;

/// <summary>
/// Changes all 3D bodies on an object and its active children at once. Rotations are given in degrees per second around each axis, unless
/// noted. Bodies on objects with the same name as the given body's count as one.
/// </summary>
public static class RigidbodyExtension
{
    public enum VelocityMode { Velocity, AngularVelocity }

    public static void SetRigidbodyGravities(this Body3D original, bool childRigidbodies, bool thisRigidbody, bool resetVelocity) =>
        SetAll(original, childRigidbodies, thisRigidbody, resetVelocity, static (body, isOn) => body.UseGravity = isOn);

    public static void SetRigidbodyKinematics(this Body3D original, bool childRigidbodies, bool thisRigidbody, bool resetVelocity) =>
        SetAll(original, childRigidbodies, thisRigidbody, resetVelocity, static (body, isOn) => body.IsKinematic = isOn);

    static void SetAll(Body3D original, bool children, bool own, bool resetVelocity, Action<Body3D, bool> set)
    {
        foreach (var body in original.GetComponentsInChildren<Body3D>())
        {
            set(body, body.name == original.name ? own : children);
            if (resetVelocity) body.Velocity = default;
        }
    }

    /// <summary>In units per second, or radians per second. Kinematic bodies ignore it.</summary>
    public static void AddVelocity(this Body3D original, Vector3 vel, VelocityMode velocityMode)
    {
        foreach (var body in original.GetComponentsInChildren<Body3D>())
            if (velocityMode == VelocityMode.AngularVelocity) AddTorque(body, vel * HMath.RadiansToDegrees, ForceMode.VelocityChange);
            else if (!body.IsKinematic) body.Velocity += vel;
    }

    /// <summary>In units per second, or radians per second.</summary>
    public static void SetRigidbodyVelocities(this Body3D original, Vector3 vel, VelocityMode velocityMode)
    {
        foreach (var body in original.GetComponentsInChildren<Body3D>())
            if (velocityMode == VelocityMode.Velocity) body.Velocity = vel;
            else body.AngularVelocity = vel * HMath.RadiansToDegrees;
    }

    public static void SetRigidbodyPositions(this Body3D original, float? x = null, float? y = null, float? z = null)
    {
        foreach (var body in original.GetComponentsInChildren<Body3D>()) body.Position = body.Position.With(x, y, z);
    }

    /// <summary>In radians.</summary>
    public static void ApplyRotationForceToRigidbodies(this Body3D original, Vector3 rot, ForceMode mode)
    {
        foreach (var body in original.GetComponentsInChildren<Body3D>()) AddTorque(body, rot * HMath.RadiansToDegrees, mode);
    }

    // The body gets half the given rate.

    public static void ApplyAngularVelocity(this Body3D original, Vector3 rotationPerSecond) =>
        original.AngularVelocity = rotationPerSecond * 0.5f;

    public static void AddAngularVelocity(this Body3D original, Vector3 rotationPerSecond, ForceMode mode) =>
        AddTorque(original, rotationPerSecond * 0.5f, mode);

    /// <summary>Applies a force towards the desired rate, proportional to the difference.</summary>
    public static void AddAngularVelocity(this Body3D original, Vector3 desiredRotationPerSecond, float addedForce, ForceMode mode) =>
        original.AddAngularVelocity((desiredRotationPerSecond - original.AngularVelocity * 2) * addedForce, mode);

    public static void ApplyAngularVelocityTowards(this Body3D body, Vector3 desiredForward, float angularSpeed,
        Vector3? customForwardVector = null, Vector3? customUpVector = null) =>
        body.ApplyAngularVelocity(
            angularSpeed * HVectorMath.CalculateAngularVectorToward(body.transform, desiredForward, customForwardVector, customUpVector));

    public static void AddAngularVelocityTowards(this Body3D body, Vector3 desiredForward, float angularSpeed,
        Vector3? customForwardVector, Vector3? customUpVector, ForceMode mode) =>
        body.AddAngularVelocity(angularSpeed * HVectorMath.CalculateAngularVectorToward(body.transform, desiredForward, customForwardVector,
            customUpVector), mode);

    // 3D bodies have no mass, so a force has the effect of an acceleration.
    static void AddTorque(Body3D body, Vector3 degrees, ForceMode mode)
    {
        if (!body.IsKinematic) body.AngularVelocity += degrees * (mode is ForceMode.Force or ForceMode.Acceleration ? Clock.FixedStep : 1);
    }
}
