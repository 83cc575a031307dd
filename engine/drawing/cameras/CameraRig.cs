namespace Engine;

/// <summary>
/// Controls the camera on its object. It shows the rig camera with the highest priority, blends smoothly when another one takes over, and
/// applies camera shakes. The camera itself can be disabled while others copy its pose.
/// </summary>
public sealed class CameraRig : Component
{
    static readonly Roll<CameraRig> _running = new();

    [Authored] float _blendTime = 1;
    [Authored] bool _isManual;

    Camera? _driven;
    Shot _shown, _blendFrom;
    float _blendAge;
    /// <summary>The target of the previous camera. The blend keeps following it, so that a falling target stays in view.</summary>
    Transform? _blendTarget;
    Vector3 _blendTargetPlace;

    static CameraRig() => Loop.Add(Phase.CameraRig, static () =>
    {
        foreach (var rig in _running)
            if (rig is { _isManual: false }) rig.UpdateNow();
        _running.Close();
        RigCamera.Ready.Close();
    });

    /// <summary>The rig camera that is shown or being blended to.</summary>
    public RigCamera? ActiveCamera { get; private set; }
    /// <summary>Shown instead of the camera with the highest priority. Set by timelines.</summary>
    public RigCamera? Override { get; internal set; }
    public bool IsBlending => _blendAge < _blendTime;
    /// <summary>The duration of a blend between two cameras, in seconds; 0 switches immediately.</summary>
    public float BlendTime { get => _blendTime; set => _blendTime = value; }

    /// <summary>Whether code calls <see cref="UpdateNow"/> in each frame. Otherwise the rig does it by itself.</summary>
    public bool IsManual { get => _isManual; set => _isManual = value; }

    protected internal override void WhenEnabled()
    {
        ActiveCamera = null;
        _running.Add(this);
    }

    protected internal override void WhenDisabled() => _running.Remove(this);

    /// <summary>Moves the camera, for code that has just moved what it follows.</summary>
    public void UpdateNow()
    {
        var seconds = Clock.IsSuspended && GoesOnInPause.Covers(this) ? Clock.RealDelta : Clock.Delta;
        var best = Override.IsAlive() ? Override : Choose();
        if (best is null) return;
        foreach (var camera in RigCamera.Ready) camera?.Advance(seconds);

        if (best != ActiveCamera)
        {
            _blendAge = ActiveCamera is null ? _blendTime : 0;
            _blendFrom = _shown;
            _blendTarget = ActiveCamera.IsAlive() ? ActiveCamera.Follow : null;
            if (_blendTarget.IsAlive()) _blendTargetPlace = _blendTarget.DrawnPosition;
            ActiveCamera = best;
        }
        else
        {
            _blendAge += seconds;
            if (IsBlending) GoOnWithLastTarget();
        }
        _shown = IsBlending ? Shot.Blend(_blendFrom, best.Shot, Ease(_blendAge / _blendTime)) : best.Shot;

        transform.SetPositionAndRotation(_shown.Position + CameraImpulse.OffsetAt(_shown.Position), _shown.Rotation);
        if (!_driven.IsAlive() && !TryGetComponent(out _driven)) return;
        (_driven.FieldOfView, _driven.NearPlane, _driven.FarPlane) = (_shown.FieldOfView, _shown.NearPlane, _shown.FarPlane);
    }

    void GoOnWithLastTarget()
    {
        if (!_blendTarget.IsAlive()) return;
        var way = _blendTarget.DrawnPosition - _blendTargetPlace;
        _blendTargetPlace += way;
        if (way.LengthSquared() < RigCamera.Jump * RigCamera.Jump) _blendFrom = _blendFrom with { Position = _blendFrom.Position + way };
    }

    static RigCamera? Choose()
    {
        RigCamera? best = null;
        foreach (var camera in RigCamera.Ready)
            if (camera is not null
                && (best is null || (camera.Priority, camera.Activation).CompareTo((best.Priority, best.Activation)) > 0)) best = camera;
        return best;
    }

    static float Ease(float share) => share * share * (3 - 2 * share);
}

/// <summary>Camera shakes that decay by themselves. They are weaker at a distance.</summary>
public static class CameraImpulse
{
    const float Length = 0.5f, Swings = 4;
    // Up to this distance from the camera, an impulse has its full strength. Beyond it, the strength halves with each further unit of it.
    const float FullReach = 25;

    readonly record struct Impulse(Vector3 Position, Vector3 Velocity, double Start);

    static readonly List<Impulse> _impulses = [];

    static CameraImpulse() => Statics.OnReset(_impulses.Clear);

    /// <summary>Pushes the camera by about the velocity, in world units, and lets it swing back.</summary>
    public static void Raise(Vector3 position, Vector3 velocity) => _impulses.Add(new(position, velocity, Clock.NowExact));

    internal static Vector3 OffsetAt(Vector3 camera)
    {
        var sum = Vector3.Zero;
        for (var i = _impulses.Count - 1; i >= 0; i--)
        {
            var impulse = _impulses[i];
            var age = (float)(Clock.NowExact - impulse.Start) / Length;
            if (age >= 1)
            {
                _impulses.RemoveAt(i);
                continue;
            }
            var reach = Math.Min(1, MathF.Pow(2, 1 - Vector3.Distance(camera, impulse.Position) / FullReach));
            sum += impulse.Velocity * (reach * (1 - age) * (1 - age) * MathF.Sin(age * Swings * MathF.PI + 0.4f));
        }
        return sum;
    }
}

/// <summary>Raises camera impulses with an authored default strength.</summary>
public sealed class ImpulseSource : Component
{
    [Authored] Vector3 _velocity = new(0, -1, 0);

    public Vector3 Velocity { get => _velocity; set => _velocity = value; }

    public void Raise() => Raise(_velocity);
    public void Raise(Vector3 velocity) => RaiseAt(transform.Position, velocity);
    public void RaiseAt(Vector3 position, Vector3 velocity) => CameraImpulse.Raise(position, velocity);
}
