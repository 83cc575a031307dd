namespace Engine;

/// <summary>Defines which colliders a query includes. A layer mask alone excludes triggers.</summary>
public readonly record struct QueryFilter(int Layers, bool WithTriggers = false)
{
    public static readonly QueryFilter Everything = new(Engine.Layers.Everything, true);

    public static implicit operator QueryFilter(int layers) => new(layers);
    public static implicit operator QueryFilter(LayerMask layers) => new(layers.Bits);

    internal bool Admits(Collider collider) =>
        (Layers & 1 << collider.sceneObject.Layer) != 0 && (WithTriggers || !collider.IsTrigger && !collider.OnlyForQueries);
}

/// <summary>The result of a raycast or shape cast. The collider is null if nothing was hit.</summary>
/// <param name="Point">The point of contact.</param>
/// <param name="Normal">Points away from the collider that was hit. If the cast started inside it, this is the reverse direction.</param>
/// <param name="Distance">The distance that the cast travelled; 0 if it started inside.</param>
/// <param name="Fraction">The distance as a share of the cast's length.</param>
/// <param name="Center">The centre of the moving shape at the time of contact.</param>
public readonly record struct CastHit(Collider? Collider, Vector2 Point, Vector2 Normal, float Distance, float Fraction, Vector2 Center)
{
    [MemberNotNullWhen(true, nameof(Collider))]
    public bool IsHit => Collider is not null;

    public Body? Body => Collider?.Body;

    public static implicit operator bool(in CastHit hit) => hit.IsHit;
}

/// <summary>
/// Queries for colliders. They include all movements and changes so far, even those in this frame. Buffers are filled in a fixed order, for
/// casts by distance; results that don't fit are dropped. Lists grow as needed.
/// </summary>
public static class Physics
{
    /// <summary>Longer than any level; the length of casts without a limit.</summary>
    const float LongestCast = 1e5f;

    static readonly List<Collider> _near = [], _overlapping = [];
    static readonly List<CastHit> _hits = [];
    static readonly Comparison<CastHit> _byDistance = (a, b) =>
        a.Distance != b.Distance ? a.Distance.CompareTo(b.Distance) : a.Collider!.Order.CompareTo(b.Collider!.Order);

    /// <summary>The acceleration of all dynamic bodies, in units per second squared.</summary>
    public static Vector2 Gravity
    {
        get => PhysicsWorld.Gravity;
        set => PhysicsWorld.Gravity = value;
    }

    /// <summary>
    /// The top speed of all bodies, in units per step; faster ones are slowed down. It is 2 by default, which is also the solver's own
    /// limit.
    /// </summary>
    public static float TopSpeed
    {
        get => PhysicsWorld.TopSpeed;
        set => PhysicsWorld.TopSpeed = Math.Clamp(value, 0, PhysicsWorld.SolverTopSpeed);
    }

    public static Collider? OverlapPoint(Vector2 point, QueryFilter filter) => First(new Convex([point]), filter);
    public static int OverlapPoint(Vector2 point, QueryFilter filter, Collider[] buffer) => Fill(new Convex([point]), filter, buffer);
    public static int OverlapPoint(Vector2 point, QueryFilter filter, List<Collider> found) => Fill(new Convex([point]), filter, found);

    public static Collider? OverlapCircle(Vector2 center, float radius, QueryFilter filter) => First(new Convex([center], radius), filter);
    public static int OverlapCircle(Vector2 center, float radius, QueryFilter filter, Collider[] buffer) =>
        Fill(new Convex([center], radius), filter, buffer);
    public static int OverlapCircle(Vector2 center, float radius, QueryFilter filter, List<Collider> found) =>
        Fill(new Convex([center], radius), filter, found);

    /// <summary>Tests a box of this size around its centre, rotated by the angle in degrees.</summary>
    public static Collider? OverlapBox(Vector2 center, Vector2 size, float angle, QueryFilter filter) =>
        First(new Convex(Corners(center, size, angle, stackalloc Vector2[4])), filter);
    public static int OverlapBox(Vector2 center, Vector2 size, float angle, QueryFilter filter, Collider[] buffer) =>
        Fill(new Convex(Corners(center, size, angle, stackalloc Vector2[4])), filter, buffer);
    public static int OverlapBox(Vector2 center, Vector2 size, float angle, QueryFilter filter, List<Collider> found) =>
        Fill(new Convex(Corners(center, size, angle, stackalloc Vector2[4])), filter, found);

    /// <summary>Returns the colliders that overlap the given one, without itself.</summary>
    public static int OverlapCollider(Collider collider, QueryFilter filter, Collider[] buffer)
    {
        FindAround(collider, filter);
        return CopyTo(buffer);
    }

    public static int OverlapCollider(Collider collider, QueryFilter filter, List<Collider> found)
    {
        FindAround(collider, filter);
        found.Clear();
        found.AddRange(_overlapping);
        return found.Count;
    }

    /// <summary>Returns the first hit. If the ray starts inside a collider, that one is hit at distance 0.</summary>
    public static CastHit Raycast(Vector2 origin, Vector2 direction, float length, QueryFilter filter) =>
        Nearest(new Convex([origin]), origin, direction, length, filter);
    public static int Raycast(Vector2 origin, Vector2 direction, float length, QueryFilter filter, CastHit[] buffer) =>
        Cast(new Convex([origin]), origin, direction, length, filter, buffer);
    public static int Raycast(Vector2 origin, Vector2 direction, float length, QueryFilter filter, List<CastHit> found) =>
        Cast(new Convex([origin]), origin, direction, length, filter, found);

    public static CastHit CircleCast(Vector2 center, float radius, Vector2 direction, float length, QueryFilter filter) =>
        Nearest(new Convex([center], radius), center, direction, length, filter);
    public static int CircleCast(Vector2 center, float radius, Vector2 direction, float length, QueryFilter filter, CastHit[] buffer) =>
        Cast(new Convex([center], radius), center, direction, length, filter, buffer);
    public static int CircleCast(Vector2 center, float radius, Vector2 direction, float length, QueryFilter filter, List<CastHit> found) =>
        Cast(new Convex([center], radius), center, direction, length, filter, found);

    public static CastHit BoxCast(Vector2 center, Vector2 size, float angle, Vector2 direction, float length, QueryFilter filter) =>
        Nearest(new Convex(Corners(center, size, angle, stackalloc Vector2[4])), center, direction, length, filter);
    public static int BoxCast(Vector2 center, Vector2 size, float angle, Vector2 direction, float length, QueryFilter filter,
        CastHit[] buffer) =>
            Cast(new Convex(Corners(center, size, angle, stackalloc Vector2[4])), center, direction, length, filter, buffer);
    public static int BoxCast(Vector2 center, Vector2 size, float angle, Vector2 direction, float length, QueryFilter filter,
        List<CastHit> found) =>
            Cast(new Convex(Corners(center, size, angle, stackalloc Vector2[4])), center, direction, length, filter, found);

    static ReadOnlySpan<Vector2> Corners(Vector2 center, Vector2 size, float angle, Span<Vector2> room)
    {
        var pose = Pose.At(center, angle);
        var half = size / 2;
        room[0] = pose.Apply(-half);
        room[1] = pose.Apply(new(half.X, -half.Y));
        room[2] = pose.Apply(half);
        room[3] = pose.Apply(new(-half.X, half.Y));
        return room;
    }

    static Collider? First(in Convex shape, QueryFilter filter)
    {
        Find(shape, filter);
        return _overlapping.Count > 0 ? _overlapping[0] : null;
    }

    static int Fill(in Convex shape, QueryFilter filter, Collider[] buffer)
    {
        Find(shape, filter);
        return CopyTo(buffer);
    }

    static int Fill(in Convex shape, QueryFilter filter, List<Collider> found)
    {
        Find(shape, filter);
        found.Clear();
        found.AddRange(_overlapping);
        return found.Count;
    }

    static int CopyTo(Collider[] buffer)
    {
        var count = Math.Min(buffer.Length, _overlapping.Count);
        _overlapping.CopyTo(0, buffer, 0, count);
        return count;
    }

    static void Find(in Convex shape, QueryFilter filter)
    {
        PhysicsWorld.Settle();
        FindNear(shape.Bounds, filter);
        _overlapping.Clear();
        foreach (var collider in _near)
            if (filter.Admits(collider) && collider.Meets(shape)) _overlapping.Add(collider);
        _overlapping.Sort(Collider.ByOrder);
    }

    static void FindAround(Collider asked, QueryFilter filter)
    {
        var span = asked.PreparedBox();
        _overlapping.Clear();
        if (span.IsEmpty) return;
        FindNear(span, filter);
        foreach (var collider in _near)
            if (collider != asked && filter.Admits(collider) && collider.Meets(asked)) _overlapping.Add(collider);
        _overlapping.Sort(Collider.ByOrder);
    }

    static void FindNear(in Box box, QueryFilter filter)
    {
        _near.Clear();
        PhysicsWorld.Solids.Find(box, _near);
        if (filter.WithTriggers) PhysicsWorld.Triggers.Find(box, _near);
    }

    static CastHit Nearest(in Convex shape, Vector2 center, Vector2 direction, float length, QueryFilter filter)
    {
        Sweep(shape, center, direction, length, filter);
        var best = default(CastHit);
        foreach (var hit in _hits)
            if (!best.IsHit || _byDistance(hit, best) < 0) best = hit;
        return best;
    }

    static int Cast(in Convex shape, Vector2 center, Vector2 direction, float length, QueryFilter filter, CastHit[] buffer)
    {
        Sweep(shape, center, direction, length, filter);
        _hits.Sort(_byDistance);
        var count = Math.Min(buffer.Length, _hits.Count);
        _hits.CopyTo(0, buffer, 0, count);
        return count;
    }

    static int Cast(in Convex shape, Vector2 center, Vector2 direction, float length, QueryFilter filter, List<CastHit> found)
    {
        Sweep(shape, center, direction, length, filter);
        _hits.Sort(_byDistance);
        found.Clear();
        found.AddRange(_hits);
        return found.Count;
    }

    static void Sweep(in Convex shape, Vector2 center, Vector2 direction, float length, QueryFilter filter)
    {
        _hits.Clear();
        var speed = direction.Length();
        if (!(speed > 0) || !(length >= 0)) return;
        PhysicsWorld.Settle();
        direction /= speed;
        length = Math.Min(length, LongestCast);

        _near.Clear();
        if (shape.Points.Length == 1 && shape.Radius == 0 && length > 1e-3f)
        {
            PhysicsWorld.Solids.FindAlong(center, center + direction * length, _near);
            if (filter.WithTriggers) PhysicsWorld.Triggers.FindAlong(center, center + direction * length, _near);
        }
        else FindNear(shape.Bounds.Swept(direction * length), filter);

        foreach (var collider in _near)
            if (filter.Admits(collider) && collider.Stops(shape, direction, length, out var way, out var point, out var normal))
                _hits.Add(new(collider, point, normal, way, length > 0 ? way / length : 0, center + direction * way));
    }
}
