namespace Engine;

/// <summary>
/// An object's position, rotation and scale relative to its parent. X points right, Y up, and Z away from the viewer. Angles are in
/// degrees, counter-clockwise on the screen.
/// </summary>
public class Transform : Component
{
    [Authored] Vector3 _position;
    [Authored] Quaternion _rotation = Quaternion.Identity;
    [Authored] Vector3 _scale = Vector3.One;

    /// <summary>True if a derived class computes the position from a layout.</summary>
    readonly bool _isLaidOut;
    readonly List<Transform> _children = [];
    Matrix4x4 _toWorld = Matrix4x4.Identity;
    Quaternion _worldRotation = Quaternion.Identity;
    Vector3 _worldScale = Vector3.One;
    bool _isStale = true;

    public Transform() { }

    private protected Transform(bool isLaidOut) => _isLaidOut = isLaidOut;

    /// <summary>The watched transforms that have moved since the list was last processed.</summary>
    internal static readonly List<Transform> Moved = [];

    /// <summary>Whether changes of the world pose add the transform to <see cref="Moved"/>.</summary>
    internal bool IsWatched { get; set; }
    internal bool IsNotedAsMoved { get; set; }

    /// <summary>Changes when the world pose changes after it has been read.</summary>
    public int Version { get; private set; }

    public Transform? Parent { get; private set; }

    public Transform Root
    {
        get
        {
            var at = this;
            while (at.Parent is { } above) at = above;
            return at;
        }
    }

    public Listing<Transform> Children => new(_children);
    public int ChildCount => _children.Count;
    public Transform GetChild(int index) => _children[index];

    public Vector3 LocalPosition
    {
        get
        {
            if (_isLaidOut) SettleLayout();
            return _position;
        }
        set
        {
            if (_isLaidOut) SettleLayout();
            if (_position == value) return;
            var step = value - _position;
            _position = value;
            if (_isLaidOut) WhenMovedByCode(step);
            MarkStale();
        }
    }

    public Quaternion LocalRotation
    {
        get => _rotation;
        set { if (_rotation != value) { _rotation = value; MarkStale(); } }
    }

    public Vector3 LocalScale
    {
        get => _scale;
        set { if (_scale != value) { _scale = value; MarkStale(); } }
    }

    public Vector3 LocalEulerAngles
    {
        get => Rotations.ToEuler(_rotation);
        set => LocalRotation = Rotations.FromEuler(value);
    }

    public Vector3 Position
    {
        get { Update(); return _toWorld.Translation; }
        set => LocalPosition = Parent is null ? value : Parent.InverseTransformPoint(value);
    }

    public Quaternion Rotation
    {
        get { Update(); return _worldRotation; }
        set => LocalRotation = Parent is null ? value
            : Rotations.Mirror(Quaternion.Normalize(Quaternion.Conjugate(Parent.Rotation) * value), Parent.WorldScale);
    }

    public Vector3 EulerAngles
    {
        get => Rotations.ToEuler(Rotation);
        set => Rotation = Rotations.FromEuler(value);
    }

    /// <summary>The rotation around z, in degrees.</summary>
    public float Angle
    {
        get => EulerAngles.Z;
        set => Rotation = Rotations.AboutZ(value);
    }

    /// <summary>
    /// The product of all scales up to the root. Only approximate if rotated objects have parents with non-uniform scales.
    /// </summary>
    public Vector3 WorldScale { get { Update(); return _worldScale; } }

    public Vector3 Right
    {
        get => Vector3.Transform(Vector3.UnitX, Rotation);
        set => Rotation = Rotations.FromTo(Vector3.UnitX, value, Rotation);
    }

    public Vector3 Up
    {
        get => Vector3.Transform(Vector3.UnitY, Rotation);
        set => Rotation = Rotations.FromTo(Vector3.UnitY, value, Rotation);
    }

    public Vector3 Forward { get => Vector3.Transform(Vector3.UnitZ, Rotation); set => Rotation = Rotations.Look(value); }

    /// <summary>From local to world space; the position is <c>Translation</c>.</summary>
    public Matrix4x4 LocalToWorld { get { Update(); return _toWorld; } }

    /// <summary>
    /// The offset in world space from the real pose to the drawn one, for this object and its descendants. Physics sets it on moving
    /// bodies, which are drawn between two steps. Null if both poses are the same.
    /// </summary>
    internal DrawnShift? DrawnShift { get; set; }

    /// <summary>Like <see cref="LocalToWorld"/>, but for the pose that is drawn. Only for drawing and the camera rig.</summary>
    public Matrix4x4 DrawnToWorld => NearestShift is { } shift ? LocalToWorld * shift.Matrix : LocalToWorld;

    public Vector3 DrawnPosition => DrawnToWorld.Translation;

    /// <summary>The rotation that is drawn. Set it in a late tick to keep something upright on a rolling body.</summary>
    public Quaternion DrawnRotation
    {
        get => NearestShift is { } shift ? Quaternion.CreateFromRotationMatrix(shift.Matrix) * Rotation : Rotation;
        set =>
            Rotation = NearestShift is { } shift ? Quaternion.Conjugate(Quaternion.CreateFromRotationMatrix(shift.Matrix)) * value : value;
    }

    DrawnShift? NearestShift
    {
        get
        {
            if (sceneObject.IsStatic) return null;
            for (var at = this; at is not null; at = at.Parent)
                if (at.DrawnShift is { } shift) return shift;
            return null;
        }
    }

    public Matrix4x4 WorldToLocal => Matrix4x4.Invert(LocalToWorld, out var inverse) ? inverse : default;

    /// <summary>The index among its siblings.</summary>
    public int SiblingIndex
    {
        get => Siblings?.IndexOf(this) ?? 0;
        set
        {
            if (Siblings is not { } siblings) return;
            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
            Parent?.WhenChildrenChanged();
        }
    }

    List<Transform>? Siblings => Parent?._children ?? sceneObject.Scene?.RootTransforms;

    public void SetAsFirstSibling() => SiblingIndex = 0;
    public void SetAsLastSibling() => SiblingIndex = int.MaxValue;

    /// <summary>Moves the object to another parent, or to the root of its scene.</summary>
    public void SetParent(Transform? parent, bool keepWorldPose = true)
    {
        if (parent == Parent) return;
        for (var at = parent; at is not null; at = at.Parent)
            if (at == this)
            {
                Log.Error($"{name} cannot become a child of {parent!.name}, which stands below it.", this);
                return;
            }

        var (position, rotation, scale) = keepWorldPose ? (Position, Rotation, WorldScale) : default;
        var scene = sceneObject.Scene;

        Leave();
        Parent = parent;
        if (parent is null)
        {
            if (!sceneObject.IsBuilding) (scene ?? Scenes.Active).Add(sceneObject);
        }
        else
        {
            parent._children.Add(this);
            parent.WhenChildrenChanged();
        }
        if (_isLaidOut) ForgetLayout();
        MarkStale();

        if (keepWorldPose)
        {
            Position = position;
            Rotation = rotation;
            LocalScale = parent is null ? scale : Rotations.DivideSafely(scale, parent.WorldScale);
        }
        WhenParentChanged();
        if (!sceneObject.IsBuilding && !sceneObject.IsDying) Lifecycle.Refresh(sceneObject);
    }

    /// <summary>Removes the object from its parent or scene, without callbacks.</summary>
    internal void Leave()
    {
        if (Parent is { } old)
        {
            old._children.Remove(this);
            old.WhenChildrenChanged();
            Parent = null;
        }
        else sceneObject.Scene?.Remove(sceneObject);
    }

    internal void ForgetChildren() => _children.Clear();

    /// <summary>Finds a descendant by a path of names.</summary>
    public Transform? Find(string path)
    {
        var at = this;
        foreach (var step in path.Split('/'))
        {
            Transform? next = null;
            foreach (var child in at._children)
                if (child.name == step) { next = child; break; }
            if (next is null) return null;
            at = next;
        }
        return at;
    }

    public bool IsChildOf(Transform other)
    {
        for (var at = this; at is not null; at = at.Parent)
            if (at == other) return true;
        return false;
    }

    public Vector3 TransformPoint(Vector3 local) => Vector3.Transform(local, LocalToWorld);
    public Vector3 TransformVector(Vector3 local) => Vector3.TransformNormal(local, LocalToWorld);
    public Vector3 TransformDirection(Vector3 local) => Vector3.Transform(local, Rotation);
    public Vector3 InverseTransformDirection(Vector3 world) => Vector3.Transform(world, Quaternion.Conjugate(Rotation));

    /// <summary>Converts from world to local space. The result is finite even if a scale is 0.</summary>
    public Vector3 InverseTransformPoint(Vector3 world) => Matrix4x4.Invert(LocalToWorld, out var inverse)
        ? Vector3.Transform(world, inverse)
        : Rotations.DivideSafely(InverseTransformDirection(world - Position), WorldScale);

    public void SetPositionAndRotation(Vector3 position, Quaternion rotation)
    {
        Position = position;
        Rotation = rotation;
    }

    public void Translate(Vector3 step) => Position += step;
    public void Rotate(float degrees) => LocalRotation = Quaternion.Normalize(LocalRotation * Rotations.AboutZ(degrees));

    /// <summary>Overridden by transforms whose position depends on a layout, to update it through <see cref="Place"/>.</summary>
    private protected virtual void SettleLayout() { }
    private protected virtual void ForgetLayout() { }
    private protected virtual void WhenMovedByCode(Vector3 step) { }
    private protected void Place(Vector2 position) => _position = new(position, _position.Z);

    /// <summary>Called when the world pose has changed; also called for all descendants.</summary>
    protected virtual void WhenPoseChanged() { }
    protected virtual void WhenChildrenChanged() { }
    protected virtual void WhenParentChanged() { }

    internal void TakePlaceOf(Transform old)
    {
        (_position, _rotation, _scale) = (old._position, old._rotation, old._scale);
        var siblings = old.Parent?._children ?? old.sceneObject.Scene?.RootTransforms;
        if (siblings?.IndexOf(old) is int place and >= 0) siblings[place] = this;
        Parent = old.Parent;
        foreach (var child in old._children)
        {
            child.Parent = this;
            _children.Add(child);
            if (child._isLaidOut) child.ForgetLayout();
        }
        old._children.Clear();
        old.Parent = null;
        MarkStale();
    }

    protected void MarkStale()
    {
        WhenPoseChanged();
        if (IsWatched && !IsNotedAsMoved)
        {
            IsNotedAsMoved = true;
            Moved.Add(this);
        }
        if (_isStale) return;
        _isStale = true;
        Version++;
        foreach (var child in _children) child.MarkStale();
    }

    void Update()
    {
        if (!_isStale) return;
        if (_isLaidOut) SettleLayout();
        _isStale = false;

        var local = Matrix4x4.CreateScale(_scale) * Matrix4x4.CreateFromQuaternion(_rotation);
        local.Translation = _position;
        if (Parent is null)
        {
            (_toWorld, _worldRotation, _worldScale) = (local, _rotation, _scale);
            return;
        }
        _toWorld = local * Parent.LocalToWorld;
        _worldScale = Parent._worldScale * _scale;
        _worldRotation = Parent._worldRotation * Rotations.Mirror(_rotation, Parent._worldScale);
    }
}

/// <summary>The offset between the drawn pose of a body and its real one.</summary>
sealed class DrawnShift
{
    public Matrix4x4 Matrix = Matrix4x4.Identity;
}

/// <summary>Converts between angles, directions and quaternions. The result is never NaN.</summary>
public static class Rotations
{
    const float Degrees = 180 / MathF.PI;

    public static Quaternion AboutZ(float degrees) => Quaternion.CreateFromAxisAngle(Vector3.UnitZ, degrees / Degrees);

    public static Quaternion FromEuler(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y / Degrees, degrees.X / Degrees, degrees.Z / Degrees);

    /// <summary>Returns angles from 0 to below 360.</summary>
    public static Vector3 ToEuler(Quaternion q)
    {
        var sinPitch = Math.Clamp(2 * (q.W * q.X - q.Y * q.Z), -1f, 1f);
        var pitch = MathF.Asin(sinPitch);
        float yaw, roll;
        if (MathF.Abs(sinPitch) > 0.99999f)
        {
            yaw = MathF.Atan2(2 * (q.W * q.Y - q.X * q.Z), 1 - 2 * (q.Y * q.Y + q.Z * q.Z));
            roll = 0;
        }
        else
        {
            yaw = MathF.Atan2(2 * (q.W * q.Y + q.X * q.Z), 1 - 2 * (q.X * q.X + q.Y * q.Y));
            roll = MathF.Atan2(2 * (q.W * q.Z + q.X * q.Y), 1 - 2 * (q.X * q.X + q.Z * q.Z));
        }
        return new(Wrap(pitch * Degrees), Wrap(yaw * Degrees), Wrap(roll * Degrees));
    }

    /// <summary>
    /// Returns the rotation from the axis to the direction. For directions in the xy plane, this is a rotation around z. The zero vector
    /// keeps the current rotation.
    /// </summary>
    public static Quaternion FromTo(Vector3 axis, Vector3 direction, Quaternion current)
    {
        if (direction.LengthSquared() < 1e-10f) return current;
        var to = Vector3.Normalize(direction);
        if (MathF.Abs(to.Z) < 1e-6f && axis.Z == 0)
            return AboutZ((MathF.Atan2(to.Y, to.X) - MathF.Atan2(axis.Y, axis.X)) * Degrees);

        var dot = Vector3.Dot(axis, to);
        if (dot < -0.99999f) return Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI);
        return Quaternion.Normalize(new Quaternion(Vector3.Cross(axis, to), 1 + dot));
    }

    /// <summary>Returns the rotation that looks in the direction, with the top up; the identity for the zero vector.</summary>
    public static Quaternion Look(Vector3 direction) => Look(direction, Vector3.UnitY);

    public static Quaternion Look(Vector3 direction, Vector3 up)
    {
        if (direction.LengthSquared() < 1e-10f) return Quaternion.Identity;
        var z = Vector3.Normalize(direction);
        var x = Vector3.Cross(up, z);
        if (x.LengthSquared() < 1e-10f) return FromTo(Vector3.UnitZ, direction, Quaternion.Identity);
        x = Vector3.Normalize(x);
        var y = Vector3.Cross(z, x);
        return Quaternion.CreateFromRotationMatrix(new Matrix4x4(
            x.X, x.Y, x.Z, 0, y.X, y.Y, y.Z, 0, z.X, z.Y, z.Z, 0, 0, 0, 0, 1));
    }

    /// <summary>Returns the same rotation in a space that is mirrored according to the signs of the scale.</summary>
    internal static Quaternion Mirror(Quaternion q, Vector3 scale)
    {
        if (scale is { X: >= 0, Y: >= 0, Z: >= 0 }) return q;
        float x = scale.X < 0 ? -1 : 1, y = scale.Y < 0 ? -1 : 1, z = scale.Z < 0 ? -1 : 1;
        return new(q.X * y * z, q.Y * x * z, q.Z * x * y, q.W);
    }

    internal static Vector3 DivideSafely(Vector3 value, Vector3 by) => new(
        by.X == 0 ? 0 : value.X / by.X, by.Y == 0 ? 0 : value.Y / by.Y, by.Z == 0 ? 0 : value.Z / by.Z);

    static float Wrap(float degrees)
    {
        degrees %= 360;
        if (degrees < 0) degrees += 360;
        return degrees >= 360 ? 0 : degrees;
    }
}
