namespace Norvane;

/// <summary>Turns an object's forward axis to a point, along a direction, or the way it moves.</summary>
public static class RotationHelper
{
    public enum Type { UseRigidbody, LookAtVector, SetDirection }

    /// <summary>Turns at once, or by a share of the way if smooth; frozen in y, forward stays level.</summary>
    public static void SetRotation(SceneObject sceneObject, Type TurnType, Vector3 Vector, bool SmoothLookAt, float TurnSpeed, bool FreezeY)
    {
        var transform = sceneObject.transform;
        var direction = TurnType switch
        {
            Type.UseRigidbody => sceneObject.GetComponent<Body>()?.Velocity.XYZ() ?? default,
            Type.LookAtVector => Vector - transform.Position,
            _ => Vector,
        };
        if (direction != Vector3.Zero)
            transform.Rotation = SmoothLookAt ? Quaternion.Lerp(transform.Rotation, Rotations.Look(direction), TurnSpeed.Clamp01()) : Rotations.Look(direction);
        if (FreezeY) transform.EulerAngles = transform.EulerAngles.WithX(0);
    }
}
