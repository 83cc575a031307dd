namespace Engine;

/// <summary>
/// A virtual camera that the <see cref="CameraRig"/> can show. It has its own pose and view angle, follows a target with an offset, can
/// move along a path, and sways.
/// </summary>
public sealed class RigCamera : Component
{
    /// <summary>If the target moves this far in a single frame, it was teleported, and the camera jumps with it.</summary>
    internal const float Jump = 25;

    internal static readonly Roll<RigCamera> Ready = new();
    static int _lastActivation;

    [Authored] int _priority;
    [Authored] float _fieldOfView = 40;
    [Authored] float _nearPlane = 0.1f;
    [Authored] float _farPlane = 200;
    [Authored] Transform? _follow;
    [Authored] Vector3 _offset = new(0, 0, -16.5f);
    [Authored] float _lag = 0.25f;
    [Authored] Transform? _lookAt;
    [Authored] bool _turnsToTarget;
    [Authored] Transform? _path;
    [Authored] float _pathPosition;
    [Authored] float _swayAmplitude;
    [Authored] float _swayFrequency = 1;
    [Authored] float _margin = 2;
    [Authored] Rect _room;

    Transform? _lastFollowed;
    Vector3 _lastTarget;

    /// <summary>
    /// The camera with the highest priority is shown. If several have the same, the one that was activated last is shown.
    /// </summary>
    public int Priority { get => _priority; set => _priority = value; }
    /// <summary>The vertical view angle in degrees.</summary>
    public float FieldOfView { get => _fieldOfView; set => _fieldOfView = value; }
    public float NearPlane { get => _nearPlane; set => _nearPlane = value; }
    public float FarPlane { get => _farPlane; set => _farPlane = value; }

    /// <summary>
    /// The target to follow. Without one, the camera stays at its own transform. For a <see cref="TargetGroup"/>, the whole group is kept
    /// in view.
    /// </summary>
    public Transform? Follow { get => _follow; set => _follow = value; }
    /// <summary>The offset from the target, in world space.</summary>
    public Vector3 Offset { get => _offset; set => _offset = value; }
    /// <summary>How many seconds the camera is behind its target; 0 for no lag.</summary>
    public float Lag { get => _lag; set => _lag = value; }

    /// <summary>
    /// The area that the camera can show, relative to its parent. The view stops at its sides. If the area is smaller than the view, it is
    /// centred. If empty, there is no limit.
    /// </summary>
    public Rect Room { get => _room; set => _room = value; }

    public Transform? LookAt { get => _lookAt; set => _lookAt = value; }
    /// <summary>Whether the camera rotates towards <see cref="LookAt"/>. Otherwise, it keeps its own rotation.</summary>
    public bool TurnsToTarget { get => _turnsToTarget; set => _turnsToTarget = value; }

    /// <summary>An object whose children are the points of a path. The camera moves along it instead of following the target.</summary>
    public Transform? Path { get => _path; set => _path = value; }
    /// <summary>From 0 at the first point of the path to 1 at the last one.</summary>
    public float PathPosition { get => _pathPosition; set => _pathPosition = value; }

    /// <summary>How far it sways, in world units, and how often per second.</summary>
    public float SwayAmplitude { get => _swayAmplitude; set => _swayAmplitude = value; }
    public float SwayFrequency { get => _swayFrequency; set => _swayFrequency = value; }

    internal int Activation { get; private set; }

    protected internal override void WhenEnabled()
    {
        Activation = ++_lastActivation;
        _lastFollowed = null;
        Ready.Add(this);
    }

    protected internal override void WhenDisabled() => Ready.Remove(this);

    /// <summary>Moves the transform to its position after this many seconds. A camera that has just been activated jumps there.</summary>
    internal void Advance(float seconds)
    {
        if (_path.IsAlive() && _path.ChildCount > 0) transform.Position = PointOnPath(_path, Math.Clamp(_pathPosition, 0, 1));
        else if (_follow.IsAlive())
        {
            var wanted = _follow.sceneObject.TryGetComponent<TargetGroup>(out var group) ? group.PlaceFor(this, _offset, _margin)
                : _follow.DrawnPosition + _offset;
            if (_room.Width > 0) wanted = IntoRoom(wanted);
            var hasJumped = _lastFollowed == _follow && Vector3.DistanceSquared(wanted, _lastTarget) > Jump * Jump;
            _lastTarget = wanted;
            var share = _lag <= 0 || _lastFollowed is null || hasJumped ? 1 : 1 - MathF.Exp(-seconds / _lag);
            transform.Position = Vector3.Lerp(transform.Position, wanted, share);
        }
        _lastFollowed = _follow;
        if (_turnsToTarget && _lookAt.IsAlive()) transform.Rotation = Rotations.Look(_lookAt.DrawnPosition - transform.Position);
    }

    Vector3 IntoRoom(Vector3 place)
    {
        var height = -place.Z * MathF.Tan(_fieldOfView * MathF.PI / 360);
        var play = Vector2.Max(_room.Size / 2 - new Vector2(height * Screen.Aspect, height), Vector2.Zero);
        var middle = _room.Center + (transform.Parent?.Position.XY() ?? Vector2.Zero);
        return new(Vector2.Clamp(place.XY(), middle - play, middle + play), place.Z);
    }

    internal Shot Shot
    {
        get
        {
            var sway = _swayAmplitude == 0 ? Vector3.Zero : Sway(Clock.Now * _swayFrequency) * _swayAmplitude;
            return new(transform.Position + sway, transform.Rotation, _fieldOfView, _nearPlane, _farPlane);
        }
    }

    // Sine waves whose periods don't match give a movement without a visible pattern.
    static Vector3 Sway(float time)
    {
        var turn = time * MathF.Tau;
        return new(
            (MathF.Sin(turn) + MathF.Sin(turn * 1.618f + 1) + MathF.Sin(turn * 0.387f + 4)) / 3,
            (MathF.Sin(turn * 1.127f + 2) + MathF.Sin(turn * 0.711f + 5) + MathF.Sin(turn * 1.933f)) / 3,
            0);
    }

    /// <summary>Returns a point on a smooth curve through all points, which are spaced evenly from 0 to 1.</summary>
    static Vector3 PointOnPath(Transform path, float share)
    {
        var last = path.ChildCount - 1;
        var place = share * last;
        var from = Math.Min((int)place, Math.Max(0, last - 1));
        var (a, b, c, d) = (At(from - 1), At(from), At(from + 1), At(from + 2));
        var t = place - from;
        return 0.5f * (2 * b + (c - a) * t + (2 * a - 5 * b + 4 * c - d) * (t * t) + (3 * b - a - 3 * c + d) * (t * t * t));

        Vector3 At(int index) => path.GetChild(Math.Clamp(index, 0, last)).Position;
    }
}

/// <summary>The view of a camera: position, rotation, view angle and depth range.</summary>
readonly record struct Shot(Vector3 Position, Quaternion Rotation, float FieldOfView, float NearPlane, float FarPlane)
{
    public static Shot Blend(in Shot from, in Shot to, float share) => new(
        Vector3.Lerp(from.Position, to.Position, share),
        Quaternion.Slerp(from.Rotation, to.Rotation, share),
        float.Lerp(from.FieldOfView, to.FieldOfView, share),
        float.Lerp(from.NearPlane, to.NearPlane, share),
        float.Lerp(from.FarPlane, to.FarPlane, share));
}

/// <summary>Several targets that a camera follows together. It stays in the middle and moves back until all are in view.</summary>
public sealed class TargetGroup : Component
{
    [Authored] List<GroupTarget> _targets = [];

    public List<GroupTarget> Targets => _targets;

    internal Vector3 PlaceFor(RigCamera camera, Vector3 offset, float margin)
    {
        var (sum, weights) = (Vector3.Zero, 0f);
        var (min, max) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var target in _targets)
        {
            if (!target.Target.IsAlive() || target.Weight <= 0) continue;
            var place = target.Target.DrawnPosition;
            sum += place * target.Weight;
            weights += target.Weight;
            (min, max) = (Vector3.Min(min, place - new Vector3(target.Radius)), Vector3.Max(max, place + new Vector3(target.Radius)));
        }
        if (weights == 0) return transform.DrawnPosition + offset;

        var center = sum / weights;
        var half = Vector3.Max(max - center, center - min) + new Vector3(margin);
        var height = Math.Max(half.Y, half.X / Screen.Aspect);
        var distance = height / MathF.Tan(camera.FieldOfView * MathF.PI / 360);
        return center + offset with { Z = Math.Min(offset.Z, -distance) };
    }
}

/// <summary>A member of a target group. A higher weight moves it closer to the middle of the picture.</summary>
public sealed class GroupTarget
{
    public Transform? Target;
    public float Weight = 1;
    public float Radius = 0.5f;
}
