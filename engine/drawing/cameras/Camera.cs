namespace Engine;

/// <summary>A ray from a point in a direction of length 1.</summary>
public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 At(float distance) => Origin + Direction * distance;
}

/// <summary>
/// Looks along its forward axis and draws the layers of its mask. In screen and viewport points, the third value is the distance in front
/// of the camera; it is 0 or less behind it.
/// </summary>
public sealed class Camera : Component
{
    internal static readonly Roll<Camera> Running = new();

    /// <summary>The main camera: the first one that draws to the window.</summary>
    public static Camera? Main
    {
        get
        {
            Camera? main = null;
            foreach (var camera in Running)
                if (camera is { Target: null } && (main is null || camera._order < main._order)) main = camera;
            return main;
        }
    }

    [Authored] float _fieldOfView = 40;
    [Authored] float _nearPlane = 0.1f;
    [Authored] float _farPlane = 200;
    [Authored] LayerMask _layers = Engine.Layers.Everything;
    [Authored] int _order;
    [Authored] bool _isOrthographic;
    [Authored] float _halfHeight = 6;
    [Authored] bool _clears = true;
    [Authored] Color _background = new(0, 0, 0);
    [Authored] bool _usesRenderScale = true;
    [Authored, DrawOrder] int _sharpFromOrder = int.MaxValue;
    [Authored] bool _hasDepth;
    [Authored] List<PassList> _passLists = [];
    [Authored] int _passListIndex;

    /// <summary>The vertical view angle in degrees.</summary>
    public float FieldOfView { get => _fieldOfView; set => _fieldOfView = value; }
    public float NearPlane { get => _nearPlane; set => _nearPlane = value; }
    public float FarPlane { get => _farPlane; set => _farPlane = value; }
    /// <summary>The layers that the camera draws.</summary>
    public LayerMask Layers { get => _layers; set => _layers = value; }
    /// <summary>Cameras with a higher order draw over the others.</summary>
    public int Order { get => _order; set => _order = value; }

    /// <summary>
    /// True for no perspective, as in snapshots. The height of the view is then given by <see cref="HalfHeight"/> at any distance.
    /// </summary>
    public bool IsOrthographic { get => _isOrthographic; set => _isOrthographic = value; }
    public float HalfHeight { get => _halfHeight; set => _halfHeight = value; }

    /// <summary>Whether it fills the background first. Otherwise, it draws over the existing picture.</summary>
    public bool Clears { get => _clears; set => _clears = value; }
    public Color Background { get => _background; set => _background = value; }

    /// <summary>Whether the render scale of <see cref="Drawing.Settings"/> applies, as for the world.</summary>
    public bool UsesRenderScale { get => _usesRenderScale; set => _usesRenderScale = value; }
    /// <summary>
    /// Renderers with this sorting order or a higher one are drawn at full resolution on top of the scaled picture, unless a pass must
    /// cover them.
    /// </summary>
    public int SharpFromOrder { get => _sharpFromOrder; set => _sharpFromOrder = value; }

    /// <summary>
    /// Whether nearer things hide those behind them, whatever their drawing order, and whether it draws <see cref="Solid"/>s. Such a camera
    /// runs no passes.
    /// </summary>
    public bool HasDepth { get => _hasDepth; set => _hasDepth = value; }

    /// <summary>The lists of passes that the camera can use, and the index of the current one.</summary>
    public List<PassList> PassLists => _passLists;
    public int PassListIndex { get => _passListIndex; set => _passListIndex = value; }
    public PassList? Passes => _passListIndex >= 0 && _passListIndex < _passLists.Count ? _passLists[_passListIndex] : null;

    /// <summary>The texture to draw to; null for the window.</summary>
    public RenderTexture? Target { get; set; }

    /// <summary>The width of the picture divided by its height.</summary>
    public float Aspect => Target is { } target ? (float)target.Width / target.Height : Screen.Aspect;

    protected internal override void WhenEnabled() => Running.Add(this);
    protected internal override void WhenDisabled() => Running.Remove(this);

    /// <summary>Returns a point from (0, 0) at the lower left to (1, 1), and the distance.</summary>
    public Vector3 WorldToViewportPoint(Vector3 world)
    {
        var local = ToLocal(world);
        var half = HalfViewAt(local.Z);
        return new(Share(local.X, half.X), Share(local.Y, half.Y), local.Z);

        static float Share(float place, float half) => half == 0 ? 0.5f : 0.5f + place / half / 2;
    }

    public Vector3 ViewportToWorldPoint(Vector3 point)
    {
        var half = HalfViewAt(point.Z);
        return ToWorld(new((point.X * 2 - 1) * half.X, (point.Y * 2 - 1) * half.Y, point.Z));
    }

    /// <summary>Returns a point in the units of <see cref="Screen"/>, or in pixels of the target, and the distance.</summary>
    public Vector3 WorldToScreenPoint(Vector3 world) => WorldToViewportPoint(world) * ScreenScale;
    public Vector3 ScreenToWorldPoint(Vector3 point) => ViewportToWorldPoint(point / ScreenScale);

    public Ray ScreenPointToRay(Vector2 point) => ViewportPointToRay(point / new Vector2(ScreenScale.X, ScreenScale.Y));

    /// <summary>Returns the ray through a point of the picture, starting at the near plane.</summary>
    public Ray ViewportPointToRay(Vector2 point)
    {
        var near = ViewportToWorldPoint(point.XYZ(_nearPlane));
        return new(near, Vector3.Normalize(ViewportToWorldPoint(point.XYZ(_nearPlane + 1)) - near));
    }

    /// <summary>
    /// Returns the corners of the view at a distance, in the camera's local space: lower left, upper left, upper right, lower right.
    /// </summary>
    public void GetCorners(float distance, Span<Vector3> corners)
    {
        var half = HalfViewAt(distance);
        corners[0] = new(-half.X, -half.Y, distance);
        corners[1] = new(-half.X, half.Y, distance);
        corners[2] = new(half.X, half.Y, distance);
        corners[3] = new(half.X, -half.Y, distance);
    }

    /// <summary>Returns whether any part of the box may be visible, by testing it against the six planes of the view.</summary>
    public bool CanSee(Bounds bounds) => new Frustum(this).Touches(bounds);

    /// <summary>Returns half the width and height of the view at a distance.</summary>
    internal Vector2 HalfViewAt(float distance)
    {
        var height = _isOrthographic ? _halfHeight : distance * MathF.Tan(_fieldOfView * MathF.PI / 360);
        return new(height * Aspect, height);
    }

    internal View View => new(ToCamera * Projection);

    Vector3 ScreenScale => Target is { } target ? new(target.Width, target.Height, 1) : new(Screen.Width, Screen.Height, 1);

    Vector3 ToLocal(Vector3 world) => transform.InverseTransformDirection(world - transform.Position);
    Vector3 ToWorld(Vector3 local) => transform.Position + transform.TransformDirection(local);

    Matrix4x4 ToCamera =>
        Matrix4x4.CreateTranslation(-transform.Position) * Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(transform.Rotation));

    Matrix4x4 Projection
    {
        get
        {
            var depth = _farPlane - _nearPlane;
            if (_isOrthographic)
                return new(
                    1 / (_halfHeight * Aspect), 0, 0, 0,
                    0, 1 / _halfHeight, 0, 0,
                    0, 0, 2 / depth, 0,
                    0, 0, -(_farPlane + _nearPlane) / depth, 1);
            var scale = 1 / MathF.Tan(_fieldOfView * MathF.PI / 360);
            return new(
                scale / Aspect, 0, 0, 0,
                0, scale, 0, 0,
                0, 0, (_farPlane + _nearPlane) / depth, 1,
                0, 0, -2 * _farPlane * _nearPlane / depth, 0);
        }
    }
}

/// <summary>The six planes of a view, for testing many boxes.</summary>
readonly ref struct Frustum
{
    readonly Vector3 _position, _right, _up, _forward;
    readonly float _near, _far, _slopeX, _slopeY, _baseX, _baseY;

    public Frustum(Camera camera)
    {
        var transform = camera.transform;
        (_position, _right, _up, _forward) = (transform.Position, transform.Right, transform.Up, transform.Forward);
        (_near, _far) = (camera.NearPlane, camera.FarPlane);
        var atZero = camera.HalfViewAt(0);
        var slope = camera.HalfViewAt(1) - atZero;
        (_slopeX, _slopeY, _baseX, _baseY) = (slope.X, slope.Y, atZero.X, atZero.Y);
    }

    public bool Touches(in Bounds bounds)
    {
        var center = bounds.Center - _position;
        float x = Vector3.Dot(center, _right), y = Vector3.Dot(center, _up), z = Vector3.Dot(center, _forward);
        var depth = Reach(bounds.Extents, _forward);
        if (z + depth < _near || z - depth > _far) return false;

        // The side planes are tilted by the slope, so the extents are measured along their normals.
        return IsWithin(x, z, _slopeX, _baseX, _right, bounds.Extents) && IsWithin(y, z, _slopeY, _baseY, _up, bounds.Extents);
    }

    bool IsWithin(float side, float z, float slope, float width, Vector3 axis, Vector3 extents) =>
        side - slope * z - width <= Reach(extents, axis - _forward * slope) &&
        -side - slope * z - width <= Reach(extents, -axis - _forward * slope);

    static float Reach(Vector3 extents, Vector3 axis) => Vector3.Dot(extents, Vector3.Abs(axis));
}
