namespace Engine;

/// <summary>
/// A point of view that the <see cref="CameraRig"/> can show. It has a pose and a view angle of its own, follows its
/// target with an offset, runs along a path, and sways.
/// </summary>
public sealed class RigCamera : Component
{
    /// <summary>A target that covers this distance in one frame has been put there, and the camera goes with it.</summary>
    internal const float Jump = 25;

    internal static readonly Roll<RigCamera> Ready = new();
    static int lastActivation;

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

    Transform? lastFollowed;
    Vector3 lastTarget;

    /// <summary>Among cameras on active objects the highest is shown, and of equals the one activated last.</summary>
    public int Priority { get => _priority; set => _priority = value; }
    /// <summary>The vertical view angle in degrees.</summary>
    public float FieldOfView { get => _fieldOfView; set => _fieldOfView = value; }
    public float NearPlane { get => _nearPlane; set => _nearPlane = value; }
    public float FarPlane { get => _farPlane; set => _farPlane = value; }

    /// <summary>What it keeps in view; without a target it stays where its own transform stands. A <see cref="TargetGroup"/> is framed whole.</summary>
    public Transform? Follow { get => _follow; set => _follow = value; }
    /// <summary>Where it stands from its target, in world space.</summary>
    public Vector3 Offset { get => _offset; set => _offset = value; }
    /// <summary>Seconds by which it trails its target; 0 holds on to it.</summary>
    public float Lag { get => _lag; set => _lag = value; }

    /// <summary>
    /// The room it looks into, measured from its parent. The view stops at the room's sides, and a room smaller than the view stands in the
    /// middle. Empty, it looks anywhere.
    /// </summary>
    public Rect Room { get => _room; set => _room = value; }

    public Transform? LookAt { get => _lookAt; set => _lookAt = value; }
    /// <summary>Whether it turns towards <see cref="LookAt"/>, or keeps its own rotation.</summary>
    public bool TurnsToTarget { get => _turnsToTarget; set => _turnsToTarget = value; }

    /// <summary>An object whose children are the points of a path on which the camera runs instead of following.</summary>
    public Transform? Path { get => _path; set => _path = value; }
    /// <summary>From 0, the first point of the path, to 1, the last.</summary>
    public float PathPosition { get => _pathPosition; set => _pathPosition = value; }

    /// <summary>How far it sways, in world units, and how often in a second.</summary>
    public float SwayAmplitude { get => _swayAmplitude; set => _swayAmplitude = value; }
    public float SwayFrequency { get => _swayFrequency; set => _swayFrequency = value; }

    internal int Activation { get; private set; }

    protected internal override void WhenEnabled()
    {
        Activation = ++lastActivation;
        lastFollowed = null;
        Ready.Add(this);
    }

    protected internal override void WhenDisabled() => Ready.Remove(this);

    /// <summary>Moves its transform to where it should be after so many seconds; a camera just activated is there at once.</summary>
    internal void Advance(float seconds)
    {
        if (_path.IsAlive() && _path.ChildCount > 0) transform.Position = PointOnPath(_path, Math.Clamp(_pathPosition, 0, 1));
        else if (_follow.IsAlive())
        {
            var wanted = _follow.sceneObject.TryGetComponent<TargetGroup>(out var group) ? group.PlaceFor(this, _offset, _margin) : _follow.DrawnPosition + _offset;
            if (_room.Width > 0) wanted = IntoRoom(wanted);
            var hasJumped = lastFollowed == _follow && Vector3.DistanceSquared(wanted, lastTarget) > Jump * Jump;
            lastTarget = wanted;
            var share = _lag <= 0 || lastFollowed is null || hasJumped ? 1 : 1 - MathF.Exp(-seconds / _lag);
            transform.Position = Vector3.Lerp(transform.Position, wanted, share);
        }
        lastFollowed = _follow;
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

    // Sines that never meet again give an unrest without a visible pattern.
    static Vector3 Sway(float time)
    {
        var turn = time * MathF.Tau;
        return new(
            (MathF.Sin(turn) + MathF.Sin(turn * 1.618f + 1) + MathF.Sin(turn * 0.387f + 4)) / 3,
            (MathF.Sin(turn * 1.127f + 2) + MathF.Sin(turn * 0.711f + 5) + MathF.Sin(turn * 1.933f)) / 3,
            0);
    }

    /// <summary>A smooth line through all points, which are spread evenly over the way from 0 to 1.</summary>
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

/// <summary>What a camera shows: from where, in which direction, how wide and how deep.</summary>
readonly record struct Shot(Vector3 Position, Quaternion Rotation, float FieldOfView, float NearPlane, float FarPlane)
{
    public static Shot Blend(in Shot from, in Shot to, float share) => new(
        Vector3.Lerp(from.Position, to.Position, share),
        Quaternion.Slerp(from.Rotation, to.Rotation, share),
        float.Lerp(from.FieldOfView, to.FieldOfView, share),
        float.Lerp(from.NearPlane, to.NearPlane, share),
        float.Lerp(from.FarPlane, to.FarPlane, share));
}

/// <summary>Several things that a camera follows as one: it stands between them and goes back until all are in view.</summary>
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

/// <summary>One of a group: the heavier it is, the nearer to the middle of the picture.</summary>
public sealed class GroupTarget
{
    public Transform? Target;
    public float Weight = 1;
    public float Radius = 0.5f;
}
