/*
 * Gives one view of an actor's size as a vector, a radius and a height, and reports changes to
 * them. The getters of these three go through Measures, which reads a live box, sphere or capsule
 * and otherwise falls back to the stored fields. Their setters can resize that collider, so they
 * fetch the old value before writing. Each reported change raises its specific event and then
 * onSizeChanged. Without such a collider, size, radius and height are independent, and setting one
 * leaves the others alone.
 */
namespace Norvane;

/// <summary>The size of an actor. If it has a size collider, the collider determines the size and is resized with it.</summary>
public class SizeDataSet : DataSet
{
    /// <summary>
    /// Compared with a squared distance, so vectors closer than 0.00001 count as the same.
    /// </summary>
    const float SameWithin = 1e-10f;

    /// <summary>Only boxes, spheres and capsules are measured exactly.</summary>
    [Authored] Collider3D? _sizeCollider;
    [Authored] Vector3 _size;
    [Authored] float _radius = 0.5f;
    [Authored] float _height = 2;
    /// <summary>
    /// Kept apart from the other measures: setting the size, radius or height does not update it.
    /// </summary>
    Bounds _bounds;

    public event Action<IDataSetContext?, SizeDataSet>? onSizeChanged;
    public event Action<IDataSetContext?, Collider3D?, Collider3D?>? onSizeColliderChanged;
    public event Action<IDataSetContext?, Vector3, Vector3>? onSizeValueChanged;
    public event Action<IDataSetContext?, Bounds, Bounds>? onBoundsChanged;
    public event Action<IDataSetContext?, float, float>? onRadiusChanged;
    public event Action<IDataSetContext?, float, float>? onHeightChanged;

    public bool HasSizeCollider => _sizeCollider.IsAlive();

    public Collider3D? SizeCollider
    {
        get => _sizeCollider;
        set
        {
            var old = _sizeCollider;
            _sizeCollider = value;
            if (old == value) return;
            onSizeColliderChanged?.Invoke(Context, old, value);
            onSizeChanged?.Invoke(Context, this);
        }
    }

    public Vector3 Size
    {
        get => Measures.Size;
        set
        {
            var old = Size;
            // A capsule takes its radius from X and its height from Y, a sphere only its radius
            // from X. Z is not used for either.
            if (IsBox) SetBox(value);
            else if (IsRound) SetRound(value.X, value.Y);
            else _size = value;
            if (IsSame(old, value)) return;
            onSizeValueChanged?.Invoke(Context, old, value);
            onSizeChanged?.Invoke(Context, this);
        }
    }

    public float Radius
    {
        get => Measures.Radius;
        set
        {
            var old = Radius;
            // The radius of a box is the larger of X and Z, and setting it makes both equal: a box
            // of (4, 2, 6) has radius 6, and setting radius 3 turns it into (3, 2, 3).
            if (IsBox) SetBox(Size.With(x: value, z: value));
            else if (IsRound) SetRound(value, Height);
            else _radius = value;
            Tell(onRadiusChanged, old, value);
        }
    }

    public float Height
    {
        get => Measures.Height;
        set
        {
            var old = Height;
            // SetRound ignores the height of a sphere, so the value is passed as its radius as
            // well; a capsule keeps its radius.
            if (IsBox) SetBox(Size.WithY(value));
            else if (IsRound) SetRound(_sizeCollider is CapsuleCollider3D ? Radius : value, value);
            else _height = value;
            Tell(onHeightChanged, old, value);
        }
    }

    /// <summary>Setting it only has an effect if there is no size collider.</summary>
    public Bounds Bounds
    {
        get => _sizeCollider.OrNull()?.Bounds ?? _bounds;
        set
        {
            var old = _bounds;
            _bounds = value;
            if (IsSame(old.Center, value.Center) && IsSame(old.Extents, value.Extents)) return;
            onBoundsChanged?.Invoke(Context, old, value);
            onSizeChanged?.Invoke(Context, this);
        }
    }

    bool IsBox => _sizeCollider.IsAlive() && _sizeCollider is BoxCollider3D;
    bool IsRound => _sizeCollider.IsAlive() && _sizeCollider is SphereCollider3D or CapsuleCollider3D;

    (Vector3 Size, float Radius, float Height) Measures => _sizeCollider.OrNull() switch
    {
        SphereCollider3D sphere => Round(sphere.Radius, sphere.Radius),
        CapsuleCollider3D capsule => Round(capsule.Radius, capsule.Height),
        BoxCollider3D box => Box(box.Size),
        _ => (_size, _radius, _height),
    };

    static (Vector3, float, float) Round(float radius, float height) => (new(radius, height, radius), radius, height);
    static (Vector3, float, float) Box(Vector3 size) => (size, MathF.Max(size.X, size.Z), size.Y);

    void SetRound(float radius, float height)
    {
        if (_sizeCollider is SphereCollider3D sphere) sphere.Radius = radius;
        else if (_sizeCollider is CapsuleCollider3D capsule) (capsule.Radius, capsule.Height) = (radius, height);
    }

    void SetBox(Vector3 size)
    {
        // Stored as well, so that Size still returns this value when the collider is gone.
        _size = size;
        if (_sizeCollider is BoxCollider3D box) box.Size = size;
    }

    void Tell(Action<IDataSetContext?, float, float>? changed, float old, float value)
    {
        if (old == value) return;
        changed?.Invoke(Context, old, value);
        onSizeChanged?.Invoke(Context, this);
    }

    static bool IsSame(Vector3 a, Vector3 b) => Vector3.DistanceSquared(a, b) < SameWithin;
}
