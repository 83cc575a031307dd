namespace Blastrix;

/// <summary>Provides spot lights on request.</summary>
public interface IBlastrixLightProvideService
{
    /// <summary>Creates the light. Release an active request before requesting it again.</summary>
    void RequestLight(BlastrixLightRequest request);
    /// <summary>Does nothing if the request is not active.</summary>
    void ReleaseLight(BlastrixLightRequest request);
    /// <summary>Releases the first request with this ID, fixed lights first.</summary>
    void ReleaseLight(string requestID);
}

public enum LightEffectedLayerType
{
    ForeGround = 0,
    /// <summary>Lights the background as well as the foreground.</summary>
    BackGround = 1,
}

/// <summary>Describes one spot light. The requester owns it, and the service fills in the runtime values.</summary>
public class BlastrixLightRequest
{
    public string RequestID = "";
    /// <summary>Null for a fixed light at <see cref="InitialPosition"/>.</summary>
    public Transform? FollowTarget;
    public Vector3 Offset = new(0, 0, -5);
    public bool InfiniteDuration = true;
    public float Duration = 1;
    public float FadeOutDuration;
    public Vector2 InnerOuterSpotAngle = new(17, 120);
    public Color Color = Color.White;
    public float Intensity = 250;
    public float Range = 13;
    public LightEffectedLayerType EffectedLayer;
    public Vector3 InitialPosition;

    public Light? LightInstance { get; set; }
    public float ActivatedTime { get; set; }
}
