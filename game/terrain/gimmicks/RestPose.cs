namespace Blastrix;

/// <summary>Stores a transform's local pose, to restore it after tweens or physics have changed it.</summary>
public sealed class RestPose(Transform transform)
{
    readonly (Vector3, Quaternion, Vector3) _pose = (transform.LocalPosition, transform.LocalRotation, transform.LocalScale);

    public Transform Transform => transform;

    public void Restore()
    {
        Tweens.Kill(transform);
        (transform.LocalPosition, transform.LocalRotation, transform.LocalScale) = _pose;
    }
}
