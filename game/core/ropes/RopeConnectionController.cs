namespace Blastrix;

/// <summary>The ropes of a level.</summary>
[Toolkit]
public class RopeConnectionController : NonPersistentSingleton<RopeConnectionController>
{
    [Authored] SceneObject? _grabPointVisual;
    [Authored] bool _tearOnce;
    [Authored] bool _refreshControlPointsOnConnected;
    public RopeConfiguration? Configuration;
    bool _lastRopeReady;
    bool _generationInProgress;
    RopePack? _activeRopePack;
    readonly List<RopePack> _ropes = [];

    public List<RopePack> Ropes => _ropes;
    public bool LastRopeReady => _lastRopeReady;
    public bool GenerationInProgress => _generationInProgress;
    public RopePack? ActiveRopePack => _activeRopePack;
    public SceneObject? GrabPointVisual => _grabPointVisual;

    protected override void OnInitialize() { }
}

/// <summary>One rope with its pins.</summary>
public class RopePack;

/// <summary>A point to which ropes are attached.</summary>
[Toolkit]
public class RopePin : Component
{
    public int PinID;
    public List<int> ConnectedPins = [];

    public virtual void OnConnected(int connectedPin) => ConnectedPins.Add(connectedPin);

    /// <summary>Called when a rope has torn off. The object that hung on it no longer collides.</summary>
    public void OnJointBroken()
    {
        if (TryGetComponent<Collider3D>(out var collider)) collider.enabled = false;
    }
}
