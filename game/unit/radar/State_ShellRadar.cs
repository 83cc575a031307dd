namespace Blastrix;

/// <summary>
/// The unit's radar. Below a certain depth, its rotating stick detects the hidden objects that it touches, and its sweep pings them. During
/// a sonar pulse it is visible at any depth, but the sonar does the scanning.
/// </summary>
public class State_ShellRadar : MonoStateComponent
{
    const float FromCurve = -1, CurveThreshold = 0.95f;
    const float GrowthRate = 5, CircleZ = -0.01f, StickZ = -0.011f;
    const int FramesPerScan = 4;

    static readonly int Direction = PropertyId.Of("_Dir");
    static readonly QueryFilter ResourceFilter = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Resource);

    [Authored, Resolved] DSGetter<DS_Radar> _radar = new();
    /// <summary>The radar is switched on at the first depth where this curve is below 0.95.</summary>
    [Authored, Resolved] DSVarGetter<AnimationCurve> _animationCurve = new();
    /// <summary>The centre of the radar. If null, the unit is used.</summary>
    [Authored, Resolved] DSVarGetter<Transform?> _followingTransform = DSVarGetter<Transform?>.Optional();
    /// <summary>The argument is an actor that runs for the length of the pulse.</summary>
    [Authored] EventField<IActor> _sonarUsed = new();
    [Authored] EventField _radarEvent = new();
    /// <summary>-1 to read the depth from the curve.</summary>
    [Authored] float _radarActivateDepth = FromCurve;

    readonly List<Collider> _resourceColliders = [];
    IActor? _lastUsedRadar;
    float _stickAngle;
    int _frames;

    public bool IsSonarActive => _lastUsedRadar.IsAlive() && _lastUsedRadar.IsRunning;

    DS_Radar Radar => _radar.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_radarActivateDepth == FromCurve) _radarActivateDepth = ActivationDepthOf(_animationCurve.Value);
        _frames = 0;
        RegisterUpdate(UpdateMode.LateUpdate, Sweep);
        RegisterToEventField(_sonarUsed, (_, pulse) => _lastUsedRadar = pulse);
    }

    protected override void OnExit()
    {
        base.OnExit();
        Show(false);
    }

    /// <summary>Returns -1 (any depth) if the curve never gets that low.</summary>
    public static float ActivationDepthOf(AnimationCurve curve)
    {
        var end = curve.Length == 0 ? 0 : curve.Keys[^1].Time;
        for (var depth = 0; depth < end; depth++)
            if (curve.Evaluate(depth) < CurveThreshold) return depth;
        return FromCurve;
    }

    void Sweep()
    {
        var center = (_followingTransform.Data?.Value.OrNull() ?? Actor.MovementTransform).Position.XY();
        if (!IsSonarActive && -center.Y <= _radarActivateDepth)
        {
            if (Radar.IsRadarActive) Show(false);
            return;
        }

        Draw(center);
        if (IsSonarActive || ++_frames < FramesPerScan) return;
        _frames = 0;
        DetectWithStick();
        PingAhead();
    }

    void Show(bool isOn)
    {
        Radar.IsRadarActive = isOn;
        Radar.CircularRadar.SetActive(isOn);
        Radar.StickRadar.SetActive(isOn);
    }

    void Draw(Vector2 center)
    {
        var (circle, stick) = (Radar.CircularRadar.transform, Radar.StickRadar.transform);
        if (!Radar.IsRadarActive)
        {
            Show(true);
            circle.LocalScale = stick.LocalScale = Vector3.Zero;
        }

        var growth = Math.Clamp(Clock.Delta * GrowthRate, 0, 1);
        circle.LocalScale = Vector3.Lerp(circle.LocalScale, new(Radar.CircularRadarScale), growth);
        stick.LocalScale = Vector3.Lerp(stick.LocalScale, new(Radar.StickRadarScale), growth);
        circle.Position = center.XYZ(CircleZ);
        stick.Position = center.XYZ(StickZ);

        // Set world rotations, because the unit rolls.
        _stickAngle = (_stickAngle + Clock.Delta * Radar.RadarRotateSpeed) % 360;
        circle.Rotation = Quaternion.Identity;
        stick.Rotation = Rotations.AboutZ(_stickAngle);
        Radar.CircularRadarMaterial?.SetVector(Direction, new(stick.Up, 0));
    }

    void DetectWithStick()
    {
        Physics.OverlapCollider(Radar.StickRadarCollider, ResourceFilter, _resourceColliders);
        foreach (var collider in _resourceColliders)
        {
            if (!InteractionExtension.TryGetActorFrom(collider, out var found)) continue;
            if (!found!.TryGetDataSet<DS_RadarDetectable>(out var detectable)) continue;
            _radarEvent.Raise(found);
            detectable.IsDetected = true;
        }
    }

    void PingAhead()
    {
        var stick = Radar.StickRadar.transform;
        Physics.OverlapCollider(Radar.CircularRadarCollider, ResourceFilter, _resourceColliders);
        foreach (var collider in _resourceColliders)
        {
            var isAhead = Vector2.Dot((collider.transform.Position - stick.Position).XY(), stick.Up.XY()) > 0;
            if (isAhead && InteractionExtension.TryGetActorFrom(collider, out var found)) _radarEvent.Raise(found);
        }
    }
}

/// <summary>The radar's two displays: the circular sweep and the rotating stick.</summary>
public class DS_Radar : DataSet
{
    public SceneObject CircularRadar;
    public Renderer CircularRadarRenderer;
    public Collider CircularRadarCollider;
    public float CircularRadarScale = 8;
    public SceneObject StickRadar;
    public Collider StickRadarCollider;
    public float StickRadarScale = 2;
    /// <summary>Degrees per second, anticlockwise.</summary>
    public float RadarRotateSpeed;

    public bool IsRadarActive { get; set; }
    public Material? CircularRadarMaterial => CircularRadarRenderer.SharedMaterial;
}

public class MNF_Radar : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_Radar> _radar = new();

    public override void OnInstallManifestData(IActor? actor) => _radar.InstallField(actor);
}
