using Aether = nkast.Aether.Physics2D;

namespace Engine;

/// <summary>
/// Base class for shapes that collide with others, or only detect them if they are triggers. A collider belongs to the nearest body on its
/// object or its parents; without one, it does not move. It uses its object's scale, which can be 0.
/// </summary>
public abstract class Collider : Component
{
    /// <summary>In the order of their creation.</summary>
    internal static readonly Comparison<Collider> ByOrder = (a, b) => a.Order.CompareTo(b.Order);

    static int _lastOrder;

    [Authored] bool _isTrigger;
    [Authored] bool _onlyForQueries;
    [Authored] Vector2 _offset;
    [Authored] Surface? _surface;

    /// <summary>A convex part: the number of corners, and a radius around them.</summary>
    readonly record struct Piece(int Start, int Count, float Radius);

    // The shape, relative to the body. Without a body, relative to the object's position.
    readonly List<Vector2> _corners = [];
    readonly List<Piece> _pieces = [];
    (Vector2 Origin, Vector2 X, Vector2 Y) _frame;
    bool _isReshaped = true;

    readonly List<Aether.Dynamics.Fixture> _fixtures = [];
    Aether.Dynamics.Body? _footing;
    Body? _body;
    Pose _place;
    Box _box = Box.Empty;
    ColliderTree? _tree;
    int _leaf, _knownLayer;

    /// <summary>The order of creation, by which queries and events are sorted.</summary>
    internal int Order { get; } = Interlocked.Increment(ref _lastOrder);
    internal bool IsUnsettled { get; set; }
    internal bool HasChanged { get; set; }
    /// <summary>True if the collider is destroyed at the end of this frame and its exit events have been raised.</summary>
    internal bool IsEnding { get; set; }
    internal int PresentIndex { get; set; } = -1;

    /// <summary>Whether it is included in queries, steps and events.</summary>
    internal bool IsPresent => PresentIndex >= 0;
    internal bool JoinsPairs => !_onlyForQueries && _pieces.Count > 0;
    internal Box Box => _box;
    internal int PieceCount => _pieces.Count;
    internal Pose Pose => _body is null ? _place : _body.Pose;

    /// <summary>Whether it is active without a body.</summary>
    internal bool IsStanding => IsPresent && _body is null;

    /// <summary>Half the width at the thinnest part of the shape.</summary>
    internal float Thickness { get; private set; } = 1;

    /// <summary>If true, it detects other colliders but does not block them.</summary>
    public bool IsTrigger { get => _isTrigger; set => Reshape(ref _isTrigger, value); }

    /// <summary>If true, it can be found by queries but has no contacts or trigger events.</summary>
    public bool OnlyForQueries { get => _onlyForQueries; set => Reshape(ref _onlyForQueries, value); }

    /// <summary>The centre of the shape in the object's space.</summary>
    public Vector2 Offset { get => _offset; set => Reshape(ref _offset, value); }

    public Surface? Surface
    {
        get => _surface;
        set
        {
            if (_surface == value) return;
            _surface = value;
            foreach (var fixture in _fixtures) ApplySurface(fixture);
        }
    }

    /// <summary>The body that moves this collider, or null.</summary>
    public Body? Body
    {
        get
        {
            // The object may have a new parent.
            if (Transform.Moved.Count > 0) PhysicsWorld.Settle();
            return IsPresent && !IsUnsettled ? _body : sceneObject?.GetComponentInParent<Body>();
        }
    }

    /// <summary>The bounds of the shape in world space, without its edge radius. Also available while it is disabled.</summary>
    public Bounds Bounds
    {
        get
        {
            Prepare();
            var span = SpanWithoutEdge();
            var z = transform.Position.Z;
            return span.IsEmpty ? new Bounds(transform.Position, default) : Bounds.FromMinMax(span.Min.XYZ(z), span.Max.XYZ(z));
        }
    }

    /// <summary>The radius by which a shape with corners is rounded.</summary>
    private protected virtual float Edge => 0;

    /// <summary>Returns the point itself if it is inside.</summary>
    public Vector2 ClosestPoint(Vector2 point)
    {
        Prepare();
        if (_pieces.Count == 0) return transform.Position.XY();
        return Holds(point) ? point : Nearest(point);
    }

    public bool Contains(Vector2 point)
    {
        Prepare();
        return Holds(point);
    }

    /// <summary>Returns the distance to the other collider: 0 if they touch, infinity if one has no shape.</summary>
    public float DistanceTo(Collider other)
    {
        Prepare();
        other.Prepare();
        var (mover, target) = other.FitsBetter(this) ? (other, this) : (this, other);
        var least = float.PositiveInfinity;
        Span<Vector2> room = stackalloc Vector2[Convex.MostPoints];
        for (var i = 0; i < mover.PieceCount; i++) least = Math.Min(least, target.Gap(mover.PieceAt(i, room)));
        // Resting objects keep a tiny distance to each other.
        return least <= RestingGap ? 0 : least;
    }

    public bool Touches(Collider other) => PreparedBox().Grown(RestingGap).Overlaps(other.PreparedBox()) && DistanceTo(other) <= 0;

    /// <summary>Disables or enables contacts between the two colliders. Queries and triggers are not affected.</summary>
    public void IgnoreContacts(Collider other, bool ignore = true)
    {
        if (ignore == Ignores(other)) return;
        if (ignore) (_ignored ??= []).Add(other);
        else
        {
            _ignored?.Remove(other);
            other._ignored?.Remove(this);
        }
        // The solver checks this only for new shapes.
        DropFixtures();
        Reshape();
    }

    internal bool Ignores(Collider other) => _ignored?.Contains(other) == true || other._ignored?.Contains(this) == true;

    HashSet<Collider>? _ignored;

    const float RestingGap = 0.016f;

    protected internal override void WhenEnabled()
    {
        transform.IsWatched = true;
        Unsettle();
    }

    protected internal override void WhenDisabled() => Withdraw();

    /// <summary>Adds the parts with <see cref="Add"/>, in the object's space around the offset.</summary>
    private protected abstract void Shape();

    private protected void Add(float radius, params ReadOnlySpan<Vector2> points)
    {
        _pieces.Add(new(_corners.Count, points.Length, radius));
        foreach (var point in points) _corners.Add(Map(point));
    }

    private protected Vector2 Map(Vector2 point)
    {
        point += _offset;
        return _frame.Origin + _frame.X * point.X + _frame.Y * point.Y;
    }

    /// <summary>The factor by which the object's scale enlarges the longer axis.</summary>
    private protected float Scale => MathF.Max(_frame.X.Length(), _frame.Y.Length());

    /// <summary>Sets a field that affects the shape.</summary>
    private protected void Reshape<T>(ref T field, T value) where T : IEquatable<T>
    {
        if (field.Equals(value)) return;
        field = value;
        Reshape();
    }

    /// <summary>Called when the shape or its type changes.</summary>
    private protected void Reshape()
    {
        _isReshaped = true;
        Unsettle();
    }

    /// <summary>Marks the collider as changed, so that it is updated before the next query or step.</summary>
    internal void Unsettle()
    {
        if (IsUnsettled || !IsRunning) return;
        IsUnsettled = true;
        PhysicsWorld.Unsettled(this);
    }

    /// <summary>Updates the body, the shape and the position.</summary>
    internal void Settle()
    {
        IsUnsettled = false;
        if (!IsRunning) return;
        var nearest = sceneObject.GetComponentInParent<Body>();
        if (nearest != _body || nearest is { TakesPart: false }) Withdraw();
        if (nearest is { TakesPart: false }) return;

        var isNew = !IsPresent;
        if (isNew)
        {
            _body = nearest;
            PhysicsWorld.Enter(this);
        }
        var now = FrameIn(_body, out var stand);
        var isMoved = _body is null && stand != _place;
        _place = stand;
        if (isNew || _isReshaped || !Alike(now, _frame)) Rebuild(now);
        else if (isMoved)
        {
            if (_footing is not null) PhysicsWorld.Place(_footing, _place.Position, _place.Radians);
            FollowBody();
        }
    }

    /// <summary>Removes the collider from queries, steps and events.</summary>
    internal void Withdraw()
    {
        if (!IsPresent) return;
        DropFixtures();
        if (_footing is not null) PhysicsWorld.Remove(_footing);
        _footing = null;
        _tree?.Remove(_leaf);
        _tree = null;
        PhysicsWorld.Leave(this);
        var old = _body;
        _body = null;
        old?.Detach(this);
    }

    /// <summary>Called when the body or the object has moved without a change of the shape.</summary>
    internal virtual void FollowBody()
    {
        _box = Span();
        _tree?.Move(_leaf, _box);
        PhysicsWorld.Changed(this);
    }

    /// <summary>The solver does not need static colliders that no layer collides with, such as ore in the rock.</summary>
    bool IsMetBySolver => !_isTrigger && !_onlyForQueries && _pieces.Count > 0
        && (_body is not null || LayerRules.TouchedBy(_knownLayer) != 0);

    internal void CheckLayer()
    {
        if (_knownLayer == sceneObject.Layer) return;
        _knownLayer = sceneObject.Layer;
        if (_fixtures.Count == 0 && IsMetBySolver) MakeFixtures();
        foreach (var fixture in _fixtures) ApplyLayer(fixture);
    }

    internal Convex PieceAt(int index, Span<Vector2> room)
    {
        var piece = _pieces[index];
        var pose = Pose;
        for (var i = 0; i < piece.Count; i++) room[i] = pose.Apply(_corners[piece.Start + i]);
        return new(room[..piece.Count], piece.Radius + Edge);
    }

    internal virtual bool Holds(Vector2 point)
    {
        Span<Vector2> room = stackalloc Vector2[Convex.MostPoints];
        for (var i = 0; i < _pieces.Count; i++)
            if (PieceAt(i, room).Contains(point)) return true;
        return false;
    }

    internal virtual Vector2 Nearest(Vector2 point)
    {
        var least = float.PositiveInfinity;
        var nearest = point;
        Span<Vector2> room = stackalloc Vector2[Convex.MostPoints];
        for (var i = 0; i < _pieces.Count; i++)
        {
            var gap = Convex.Distance(new Convex([point]), PieceAt(i, room), out _, out var on, out _);
            if (gap >= least) continue;
            least = gap;
            nearest = on;
        }
        return nearest;
    }

    internal virtual bool Meets(in Convex shape)
    {
        Span<Vector2> room = stackalloc Vector2[Convex.MostPoints];
        for (var i = 0; i < _pieces.Count; i++)
            if (Convex.Overlap(shape, PieceAt(i, room))) return true;
        return false;
    }

    /// <summary>Returns the distance from the shape to this collider.</summary>
    internal virtual float Gap(in Convex shape)
    {
        var least = float.PositiveInfinity;
        Span<Vector2> room = stackalloc Vector2[Convex.MostPoints];
        for (var i = 0; i < _pieces.Count; i++)
            least = Math.Min(least, Convex.Distance(shape, PieceAt(i, room), out _, out _, out _));
        return least;
    }

    /// <summary>Finds where a shape that moves in the direction first touches this collider.</summary>
    internal virtual bool Stops(in Convex mover, Vector2 direction, float length, out float way, out Vector2 point, out Vector2 normal)
    {
        way = length;
        point = normal = default;
        var isHit = false;
        Span<Vector2> room = stackalloc Vector2[Convex.MostPoints];
        for (var i = 0; i < _pieces.Count; i++)
        {
            if (!Convex.Cast(mover, direction, way, PieceAt(i, room), out var reach, out var at, out var facing)) continue;
            if (isHit && reach >= way) continue;
            (way, point, normal, isHit) = (reach, at, facing, true);
        }
        return isHit;
    }

    internal bool Meets(Collider other)
    {
        if (!_box.Overlaps(other._box)) return false;
        var (mover, target) = other.FitsBetter(this) ? (other, this) : (this, other);
        Span<Vector2> room = stackalloc Vector2[Convex.MostPoints];
        for (var i = 0; i < mover.PieceCount; i++)
            if (target.Meets(mover.PieceAt(i, room))) return true;
        return false;
    }

    /// <summary>The bounds for a query, also for a disabled collider.</summary>
    internal Box PreparedBox()
    {
        Prepare();
        return IsPresent ? _box : _box = Span();
    }

    /// <summary>Whether it is cheaper to test the parts of this collider than those of the other one.</summary>
    bool FitsBetter(Collider other) => other is GroundCollider || this is not GroundCollider && PieceCount < other.PieceCount;

    /// <summary>Updates the shape for distance queries, even if the collider is disabled.</summary>
    private protected void Prepare()
    {
        if (this is GroundCollider) PhysicsWorld.Settle();
        else PhysicsWorld.SettleColliders();
        if (IsPresent) return;
        var now = FrameIn(null, out _place);
        if (!_isReshaped && Alike(now, _frame) && _corners.Count > 0) return;
        _frame = now;
        BuildPieces();
        _isReshaped = true;
    }

    (Vector2 Origin, Vector2 X, Vector2 Y) FrameIn(Body? body, out Pose stand)
    {
        // The shape does not change when the object only rotates. The pixels of the ground are aligned to the world's axes.
        stand = this is GroundCollider ? new(transform.Position.XY(), 1, 0) : Planar.PoseOf(transform);
        var pose = body?.Pose ?? stand;
        var (x, y) = Planar.Axes(transform);
        var origin = body is null || transform == body.transform ? default : pose.Undo(stand.Position);
        return (origin, pose.TurnBack(x), pose.TurnBack(y));
    }

    static bool Alike((Vector2 Origin, Vector2 X, Vector2 Y) a, (Vector2 Origin, Vector2 X, Vector2 Y) b) =>
        Vector2.DistanceSquared(a.Origin, b.Origin) < 1e-6f && Vector2.DistanceSquared(a.X, b.X) < 1e-9f
        && Vector2.DistanceSquared(a.Y, b.Y) < 1e-9f;

    void Rebuild((Vector2 Origin, Vector2 X, Vector2 Y) now)
    {
        _frame = now;
        _isReshaped = false;
        BuildPieces();
        _box = Span();

        var home = _isTrigger || _onlyForQueries ? PhysicsWorld.Triggers : PhysicsWorld.Solids;
        if (_tree != home || _box.IsEmpty)
        {
            _tree?.Remove(_leaf);
            _tree = _box.IsEmpty ? null : home;
            if (_tree is not null) _leaf = _tree.Add(this, _box);
        }
        else _tree.Move(_leaf, _box);

        if (!ResizeFixtures())
        {
            DropFixtures();
            _knownLayer = sceneObject.Layer;
            if (IsMetBySolver) MakeFixtures();
        }
        if (_body is not null)
        {
            if (!_body.Attached.Contains(this)) _body.Attach(this);
            else _body.Weigh();
        }
        PhysicsWorld.Changed(this);
    }

    void BuildPieces()
    {
        _corners.Clear();
        _pieces.Clear();
        if (_frame.X.LengthSquared() > 1e-9f && _frame.Y.LengthSquared() > 1e-9f) Shape();
        Thickness = 1;
        foreach (var piece in _pieces)
        {
            var span = Box.Around(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(_corners).Slice(piece.Start, piece.Count));
            var size = span.Max - span.Min;
            Thickness = Math.Min(Thickness, piece.Radius + Edge + (piece.Count > 2 ? Math.Min(size.X, size.Y) / 2 : 0));
        }
    }

    private protected virtual Box Span() => SpanWithoutEdge().Grown(Edge);

    private protected virtual Box SpanWithoutEdge()
    {
        var span = Box.Empty;
        var pose = Pose;
        foreach (var piece in _pieces)
            for (var i = 0; i < piece.Count; i++)
            {
                var corner = pose.Apply(_corners[piece.Start + i]);
                span.Add(corner - new Vector2(piece.Radius));
                span.Add(corner + new Vector2(piece.Radius));
            }
        return span;
    }

    void MakeFixtures()
    {
        if (_footing is not null) PhysicsWorld.Place(_footing, _place.Position, _place.Radians);
        var shapes = Scratch<Aether.Collision.Shapes.Shape>.Rent();
        MakeSolid(shapes);
        foreach (var shape in shapes) AddFixture(shape);
        Scratch<Aether.Collision.Shapes.Shape>.Return(shapes);
    }

    /// <summary>Updates circles that only change their size or offset, as in an animation, so that they keep their contacts.</summary>
    bool ResizeFixtures()
    {
        if (_isTrigger || _onlyForQueries || _pieces.Count == 0 || _fixtures.Count != _pieces.Count) return false;
        for (var i = 0; i < _pieces.Count; i++)
            if (_pieces[i].Count != 1 || _fixtures[i].Shape is not Aether.Collision.Shapes.CircleShape) return false;

        for (var i = 0; i < _pieces.Count; i++)
        {
            var circle = (Aether.Collision.Shapes.CircleShape)_fixtures[i].Shape;
            circle.Radius = _pieces[i].Radius + Edge;
            circle.Position = _corners[_pieces[i].Start].ToSolver();
        }
        // The solver updates its bounds when the body is placed.
        var solid = _fixtures[0].Body;
        PhysicsWorld.Place(solid, solid.Position.ToEngine(), solid.Rotation);
        _body?.WakeUp();
        return true;
    }

    /// <summary>Created with the first fixture, since ground that is surrounded by other ground needs none.</summary>
    Aether.Dynamics.Body Footing
    {
        get
        {
            if (_footing is not null) return _footing;
            _footing = PhysicsWorld.MakeFooting(_place.Position);
            PhysicsWorld.Place(_footing, _place.Position, _place.Radians);
            return _footing;
        }
    }

    private protected Aether.Dynamics.Fixture AddFixture(Aether.Collision.Shapes.Shape shape)
    {
        var fixture = new Aether.Dynamics.Fixture(shape) { Tag = this };
        _fixtures.Add(fixture);
        (_body?.Solid ?? Footing).Add(fixture);
        ApplySurface(fixture);
        ApplyLayer(fixture);
        return fixture;
    }

    private protected void RemoveFixture(Aether.Dynamics.Fixture fixture)
    {
        _fixtures.Remove(fixture);
        Release(fixture);
    }

    // The solver keeps removed fixtures for reuse. Through the tag, they would keep the collider's whole scene in memory.
    static void Release(Aether.Dynamics.Fixture fixture)
    {
        fixture.Body?.Remove(fixture);
        fixture.Tag = null;
    }

    /// <summary>Adds the solver's shapes for this collider.</summary>
    private protected virtual void MakeSolid(List<Aether.Collision.Shapes.Shape> shapes)
    {
        foreach (var piece in _pieces)
        {
            var radius = piece.Radius + Edge;
            if (piece.Count == 1)
                shapes.Add(new Aether.Collision.Shapes.CircleShape(radius, 1) { Position = _corners[piece.Start].ToSolver() });
            else if (piece.Count == 2) AddCapsule(shapes, _corners[piece.Start], _corners[piece.Start + 1], radius);
            else
            {
                var vertices = new Aether.Common.Vertices(piece.Count);
                for (var i = 0; i < piece.Count; i++) vertices.Add(_corners[piece.Start + i].ToSolver());
                vertices.ForceCounterClockWise();
                var polygon = new Aether.Collision.Shapes.PolygonShape(vertices, 1);
                if (radius > 0) polygon.Radius = radius;
                shapes.Add(polygon);
            }
        }
    }

    static void AddCapsule(List<Aether.Collision.Shapes.Shape> shapes, Vector2 from, Vector2 to, float radius)
    {
        if (radius <= 0)
        {
            shapes.Add(new Aether.Collision.Shapes.EdgeShape(from.ToSolver(), to.ToSolver()));
            return;
        }
        var side = Vector2.Normalize(to - from) * radius;
        side = new(-side.Y, side.X);
        shapes.Add(new Aether.Collision.Shapes.CircleShape(radius, 1) { Position = from.ToSolver() });
        shapes.Add(new Aether.Collision.Shapes.CircleShape(radius, 1) { Position = to.ToSolver() });
        shapes.Add(new Aether.Collision.Shapes.PolygonShape(
            [(from + side).ToSolver(), (from - side).ToSolver(), (to - side).ToSolver(), (to + side).ToSolver()], 1));
    }

    private protected virtual void DropFixtures()
    {
        foreach (var fixture in _fixtures) Release(fixture);
        _fixtures.Clear();
    }

    void ApplySurface(Aether.Dynamics.Fixture fixture)
    {
        fixture.Friction = _surface?.Friction ?? Surface.DefaultFriction;
        fixture.Restitution = _surface?.Bounce ?? 0;
        for (var edge = fixture.Body?.ContactList; edge is not null; edge = edge.Next)
        {
            edge.Contact.ResetFriction();
            edge.Contact.ResetRestitution();
        }
    }

    void ApplyLayer(Aether.Dynamics.Fixture fixture)
    {
        fixture.CollisionCategories = (Aether.Dynamics.Category)(1 << _knownLayer);
        fixture.CollidesWith = (Aether.Dynamics.Category)LayerRules.TouchedBy(_knownLayer);
    }
}
