namespace Blastrix;

/// <summary>Requests a camera, permanently or for some time. The requester ends it with the same key.</summary>
public class CameraChangeArgs
{
    public GenericKey? CameraGenericKey;
    /// <summary>Takes precedence over the asset key, whose ID is written here when the request is handled.</summary>
    public string CameraKey = "";
    /// <summary>Seconds of game time until the default camera returns; 0 means no limit.</summary>
    public float Duration;
    public float Delay;

    public CameraChangeArgs() { }
    public CameraChangeArgs(GenericKey cameraKey, float duration, float delay) : this(cameraKey.ID, duration, delay) { }
    public CameraChangeArgs(string cameraKey, float duration, float delay) => (CameraKey, Duration, Delay) = (cameraKey, duration, delay);

    public bool HasDuration => Duration > float.Epsilon;
}

/// <summary>Requests another follow target than the unit, permanently or for some time.</summary>
public struct FollowTargetChangeArgs(Transform? targetTransform, float duration, float delay)
{
    public Transform? TargetTransform = targetTransform;
    public float Duration = duration;
    public float Delay = delay;

    public readonly bool HasDuration => Duration > float.Epsilon;
}

/// <summary>Requests a camera shake.</summary>
public struct CameraRigImpulseArgs(float shake)
{
    public float Shake = shake;
}
