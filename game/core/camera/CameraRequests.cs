namespace Blastrix;

/// <summary>Asks for another view, for good or for a while. The one who asked ends it by the same key.</summary>
public class CameraChangeArgs
{
    public GenericKey? CameraGenericKey;
    /// <summary>Counts before the asset key, whose ID is written here when the request is heard.</summary>
    public string CameraKey = "";
    /// <summary>Seconds of game time until the default camera is back; 0 is for good.</summary>
    public float Duration;
    public float Delay;

    public CameraChangeArgs() { }
    public CameraChangeArgs(GenericKey cameraKey, float duration, float delay) : this(cameraKey.ID, duration, delay) { }
    public CameraChangeArgs(string cameraKey, float duration, float delay) => (CameraKey, Duration, Delay) = (cameraKey, duration, delay);

    public bool HasDuration => Duration > float.Epsilon;
}

/// <summary>Asks the cameras to follow something else than the unit, for good or for a while.</summary>
public struct FollowTargetChangeArgs(Transform? targetTransform, float duration, float delay)
{
    public Transform? TargetTransform = targetTransform;
    public float Duration = duration;
    public float Delay = delay;

    public readonly bool HasDuration => Duration > float.Epsilon;
}

/// <summary>Asks the camera to shake.</summary>
public struct CameraRigImpulseArgs(float shake)
{
    public float Shake = shake;
}
