namespace Norvane;

/// <summary>The size of an actor. If it has a size collider, the collider determines the size and is resized with it.</summary>
public class SizeDataSet : DataSet
{
    const float SameWithin = 1e-10f;

    [Authored] Collider? _sizeCollider;
    /// <summary>For a box collider, which is two-dimensional, only the depth is used.</summary>
    [Authored] Vector3 _size;
    [Authored] float _radius = 0.5f;
    [Authored] float _height = 2;
    Bounds _bounds;

    public event Action<IDataSetContext?, SizeDataSet>? onSizeChanged;
    public event Action<IDataSetContext?, Collider?, Collider?>? onSizeColliderChanged;
    public event Action<IDataSetContext?, Vector3, Vector3>? onSizeValueChanged;
    public event Action<IDataSetContext?, Bounds, Bounds>? onBoundsChanged;
    public event Action<IDataSetContext?, float, float>? onRadiusChanged;
    public event Action<IDataSetContext?, float, float>? onHeightChanged;

    public bool HasSizeCollider => _sizeCollider.IsAlive();

    public Collider? SizeCollider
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
        get => _sizeCollider.OrNull() switch
        {
            CapsuleCollider capsule => new(capsule.Size.X / 2, capsule.Size.Y, capsule.Size.X / 2),
            CircleCollider circle => new(circle.Radius),
            BoxCollider box => new(box.Size, _size.Z),
            _ => _size,
        };
        set
        {
            var old = Size;
            switch (_sizeCollider.OrNull())
            {
                case CapsuleCollider capsule: capsule.Size = new(value.X * 2, value.Y); break;
                case CircleCollider circle: circle.Radius = value.X; break;
                case BoxCollider box: SetBox(box, value); break;
                default: _size = value; break;
            }
            if (IsSame(old, value)) return;
            onSizeValueChanged?.Invoke(Context, old, value);
            onSizeChanged?.Invoke(Context, this);
        }
    }

    public float Radius
    {
        get => _sizeCollider.OrNull() switch
        {
            CapsuleCollider capsule => capsule.Size.X / 2,
            CircleCollider circle => circle.Radius,
            BoxCollider box => MathF.Max(box.Size.X, _size.Z),
            _ => _radius,
        };
        set
        {
            var old = Radius;
            switch (_sizeCollider.OrNull())
            {
                case CapsuleCollider capsule: capsule.Size = capsule.Size with { X = value * 2 }; break;
                case CircleCollider circle: circle.Radius = value; break;
                case BoxCollider box: SetBox(box, Size.With(x: value, z: value)); break;
                default: _radius = value; break;
            }
            Tell(onRadiusChanged, old, value);
        }
    }

    public float Height
    {
        get => _sizeCollider.OrNull() switch
        {
            CapsuleCollider capsule => capsule.Size.Y,
            CircleCollider circle => circle.Radius,
            BoxCollider box => box.Size.Y,
            _ => _height,
        };
        set
        {
            var old = Height;
            switch (_sizeCollider.OrNull())
            {
                case CapsuleCollider capsule: capsule.Size = capsule.Size with { Y = value }; break;
                case CircleCollider circle: circle.Radius = value; break;
                case BoxCollider box: SetBox(box, Size.WithY(value)); break;
                default: _height = value; break;
            }
            Tell(onHeightChanged, old, value);
        }
    }

    /// <summary>Setting it only has an effect if there is no size collider.</summary>
    public Bounds Bounds
    {
        get => _sizeCollider.IsAlive() ? _sizeCollider.Bounds : _bounds;
        set
        {
            var old = _bounds;
            _bounds = value;
            if (IsSame(old.Center, value.Center) && IsSame(old.Extents, value.Extents)) return;
            onBoundsChanged?.Invoke(Context, old, value);
            onSizeChanged?.Invoke(Context, this);
        }
    }

    void SetBox(BoxCollider box, Vector3 size)
    {
        box.Size = size.ToVector2ByXY();
        _size = size;
    }

    void Tell(Action<IDataSetContext?, float, float>? changed, float old, float value)
    {
        if (old == value) return;
        changed?.Invoke(Context, old, value);
        onSizeChanged?.Invoke(Context, this);
    }

    static bool IsSame(Vector3 a, Vector3 b) => Vector3.DistanceSquared(a, b) < SameWithin;
}
