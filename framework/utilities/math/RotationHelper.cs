namespace Norvane;

/// <summary>Rotates an object to face a point, a direction or its movement.</summary>
public static class RotationHelper
{
    public enum Type { UseRigidbody, LookAtVector, SetDirection }

    /// <summary>Rotates at once, or gradually if smooth. With <c>FreezeY</c>, the forward direction stays horizontal.</summary>
    public static void SetRotation(SceneObject sceneObject, Type TurnType, Vector3 Vector, bool SmoothLookAt, float TurnSpeed, bool FreezeY)
    {
        var transform = sceneObject.transform;
        var direction = TurnType switch
        {
            Type.UseRigidbody => sceneObject.GetComponent<Body3D>()?.Velocity ?? default,
            Type.LookAtVector => Vector - transform.Position,
            _ => Vector,
        };
        if (direction != Vector3.Zero)
            transform.Rotation = SmoothLookAt ? Quaternion.Lerp(transform.Rotation, Rotations.Look(direction), TurnSpeed.Clamp01())
                : Rotations.Look(direction);
        if (FreezeY) transform.EulerAngles = transform.EulerAngles.WithX(0);
    }
}
