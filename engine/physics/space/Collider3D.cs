namespace Engine;

/// <summary>
/// Base class for 3D shapes that are found by queries and detect each other. They don't block each other; they only raise events when they
/// touch. They use their object's pose and scale.
/// </summary>
public abstract class Collider3D : Component
{
    static int _lastOrder;

    [Authored] bool _isTrigger;
    [Authored] Vector3 _center;

    /// <summary>The order of creation, by which queries and events are sorted.</summary>
    internal int Order { get; } = Interlocked.Increment(ref _lastOrder);

    public bool IsTrigger { get => _isTrigger; set => _isTrigger = value; }
    /// <summary>The centre of the shape in the object's space.</summary>
    public Vector3 Center { get => _center; set => _center = value; }

    /// <summary>The body that moves it: the nearest one on its object or its parents.</summary>
    public Body3D? Body => sceneObject.GetComponentInParent<Body3D>();

    public Bounds Bounds => Solid.Bounds;

    /// <summary>Returns the point itself if it is inside.</summary>
    public Vector3 ClosestPoint(Vector3 point) => Solid.Nearest(point);

    internal RoundedBox Solid => Shape(transform.TransformPoint(_center), transform.Rotation, Vector3.Abs(transform.WorldScale));

    private protected abstract RoundedBox Shape(Vector3 center, Quaternion rotation, Vector3 scale);

    protected internal override void WhenEnabled() => Physics3D.Enter(this);
    protected internal override void WhenDisabled() => Physics3D.Leave(this);
}

public sealed class SphereCollider3D : Collider3D
{
    [Authored] float _radius = 0.5f;

    public float Radius { get => _radius; set => _radius = value; }

    private protected override RoundedBox Shape(Vector3 center, Quaternion rotation, Vector3 scale) =>
        new(center, rotation, default, _radius * Math.Max(scale.X, Math.Max(scale.Y, scale.Z)));
}

public sealed class BoxCollider3D : Collider3D
{
    [Authored] Vector3 _size = Vector3.One;

    public Vector3 Size { get => _size; set => _size = value; }

    private protected override RoundedBox Shape(Vector3 center, Quaternion rotation, Vector3 scale) =>
        new(center, rotation, _size * scale / 2, 0);
}

/// <summary>A capsule along the y axis.</summary>
public sealed class CapsuleCollider3D : Collider3D
{
    [Authored] float _radius = 0.5f;
    [Authored] float _height = 2;

    public float Radius { get => _radius; set => _radius = value; }
    /// <summary>The total height with both ends.</summary>
    public float Height { get => _height; set => _height = value; }

    private protected override RoundedBox Shape(Vector3 center, Quaternion rotation, Vector3 scale)
    {
        var radius = _radius * Math.Max(scale.X, scale.Z);
        return new(center, rotation, new(0, Math.Max(0, _height * scale.Y / 2 - radius), 0), radius);
    }
}

/// <summary>Moves its object by a velocity, and makes the colliders on it and below it detect others.</summary>
public sealed class Body3D : Component
{
    [Authored] float _drag;
    [Authored] float _angularDrag;
    /// <summary>A kinematic body only moves when code moves it.</summary>
    public bool IsKinematic;
    public bool UseGravity;

    public float Drag { get => _drag; set => _drag = value; }
    public float AngularDrag { get => _angularDrag; set => _angularDrag = value; }
    /// <summary>Units per second.</summary>
    public Vector3 Velocity { get; set; }
    /// <summary>Degrees per second around each axis.</summary>
    public Vector3 AngularVelocity { get; set; }

    public Vector3 Position { get => transform.Position; set => transform.Position = value; }
    public Quaternion Rotation { get => transform.Rotation; set => transform.Rotation = value; }

    protected internal override void WhenFixedTicked()
    {
        if (IsKinematic) return;
        if (UseGravity) Velocity += new Vector3(Physics.Gravity, 0) * Clock.Delta;
        Velocity /= 1 + _drag * Clock.Delta;
        AngularVelocity /= 1 + _angularDrag * Clock.Delta;
        if (Velocity != default) transform.Position += Velocity * Clock.Delta;
        if (AngularVelocity != default)
            transform.Rotation = Quaternion.Normalize(Rotations.FromEuler(AngularVelocity * Clock.Delta) * transform.Rotation);
    }
}

/// <summary>
/// A rotated box, extended by a radius. It is a sphere if it has no size, and a capsule if it only has a size along one axis.
/// </summary>
readonly record struct RoundedBox(Vector3 Center, Quaternion Rotation, Vector3 Half, float Radius)
{
    const float LongestRay = 1e5f;

    public bool IsEmpty => Radius <= 0 && (Half.X <= 0 || Half.Y <= 0 || Half.Z <= 0);

    public Bounds Bounds
    {
        get
        {
            var extents = Vector3.Abs(Vector3.Transform(Half with { Y = 0, Z = 0 }, Rotation))
                + Vector3.Abs(Vector3.Transform(Half with { X = 0, Z = 0 }, Rotation))
                + Vector3.Abs(Vector3.Transform(Half with { X = 0, Y = 0 }, Rotation));
            return new(Center, extents + new Vector3(Radius));
        }
    }

    public Vector3 Nearest(Vector3 point)
    {
        var core = OnCore(point);
        var away = point - core;
        var distance = away.Length();
        return distance <= Radius ? point : core + away * (Radius / distance);
    }

    public float Distance(Vector3 point) => Math.Max(0, Vector3.Distance(OnCore(point), point) - Radius);

    Vector3 OnCore(Vector3 point)
    {
        var local = Vector3.Transform(point - Center, Quaternion.Conjugate(Rotation));
        return Center + Vector3.Transform(Vector3.Clamp(local, -Half, Half), Rotation);
    }

    /// <summary>Moves alternately to the closest point of each box's core, which converges to the distance between them.</summary>
    public bool Overlaps(in RoundedBox other)
    {
        if (IsEmpty || other.IsEmpty || !Bounds.Intersects(other.Bounds)) return false;
        var reach = Radius + other.Radius + 1e-4f;
        var point = OnCore(other.Center);
        var last = float.PositiveInfinity;
        for (var round = 0; round < 100; round++)
        {
            var there = other.OnCore(point);
            point = OnCore(there);
            var gap = Vector3.Distance(point, there);
            if (gap <= reach) return true;
            if (last - gap < 1e-6f) return false;
            last = gap;
        }
        return false;
    }

    /// <summary>Returns how far a ray travels until it hits the surface. Each step is as long as the distance to the surface.</summary>
    public bool Stops(Vector3 origin, Vector3 direction, float length, out float way)
    {
        way = 0;
        if (IsEmpty) return false;
        length = Math.Min(length, LongestRay);
        for (var round = 0; round < 200 && way <= length; round++)
        {
            var free = Distance(origin + direction * way);
            if (free < 1e-4f) return true;
            way += free;
        }
        return false;
    }
}
