using Aether = nkast.Aether.Physics2D;

namespace Engine;

public sealed class CircleCollider : Collider
{
    [Authored] float _radius = 0.5f;

    public float Radius { get => _radius; set => Reshape(ref _radius, value); }

    private protected override void Shape()
    {
        if (_radius > 0) Add(_radius * Scale, default(Vector2));
    }
}

public sealed class BoxCollider : Collider
{
    [Authored] Vector2 _size = Vector2.One;
    [Authored] float _edgeRadius;

    public Vector2 Size { get => _size; set => Reshape(ref _size, value); }

    /// <summary>Rounds the corners and extends the box by this distance on every side.</summary>
    public float EdgeRadius { get => _edgeRadius; set => Reshape(ref _edgeRadius, value); }

    private protected override float Edge => _edgeRadius;

    private protected override void Shape()
    {
        var (x, y) = (_size.X / 2, _size.Y / 2);
        if (x > 0 && y > 0) Add(0, new(-x, -y), new(x, -y), new(x, y), new(-x, y));
    }
}

/// <summary>A box with semicircles at two ends.</summary>
public sealed class CapsuleCollider : Collider
{
    [Authored] Vector2 _size = new(0.5f, 1);

    /// <summary>The round ends are at the shorter sides.</summary>
    public Vector2 Size { get => _size; set => Reshape(ref _size, value); }

    private protected override void Shape()
    {
        var origin = Map(-Offset);
        var size = new Vector2((Map(Vector2.UnitX - Offset) - origin).Length() * _size.X,
            (Map(Vector2.UnitY - Offset) - origin).Length() * _size.Y);
        var radius = Math.Min(size.X, size.Y) / 2;
        if (radius <= 0) return;
        var half = Math.Abs(size.X - size.Y) / 2;
        if (half < 1e-4f) Add(radius, default(Vector2));
        else if (size.X > size.Y) Add(radius, new(-half * _size.X / size.X, 0), new(half * _size.X / size.X, 0));
        else Add(radius, new(0, -half * _size.Y / size.Y), new(0, half * _size.Y / size.Y));
    }
}

/// <summary>A filled polygon without crossing edges. It can be concave.</summary>
public sealed class PolygonCollider : Collider
{
    [Authored] Vector2[] _points = [new(-0.5f, -0.5f), new(0.5f, -0.5f), new(0.5f, 0.5f), new(-0.5f, 0.5f)];

    public Vector2[] Points
    {
        get => _points;
        set
        {
            _points = value;
            Reshape();
        }
    }

    private protected override void Shape()
    {
        if (_points.Length < 3) return;
        var outline = new Aether.Common.Vertices(_points.Length);
        foreach (var point in _points)
            if (outline.Count == 0 || outline[^1] != point.ToSolver()) outline.Add(point.ToSolver());
        if (outline.Count > 1 && outline[0] == outline[^1]) outline.RemoveAt(outline.Count - 1);
        if (outline.Count < 3 || outline.GetArea() < 1e-6f) return;
        outline.ForceCounterClockWise();

        Span<Vector2> corners = stackalloc Vector2[Convex.MostPoints];
        if (outline.Count <= Convex.MostPoints && outline.IsConvex())
        {
            AddPart(outline, corners);
            return;
        }
        foreach (var part in Aether.Common.Decomposition.Triangulate.ConvexPartition(
            outline, Aether.Common.Decomposition.TriangulationAlgorithm.Earclip, true, 0.001f, false))
            AddPart(part, corners);
    }

    void AddPart(Aether.Common.Vertices part, Span<Vector2> corners)
    {
        if (part.Count is < 3 or > Convex.MostPoints) return;
        for (var i = 0; i < part.Count; i++) corners[i] = part[i].ToEngine();
        Add(0, corners[..part.Count]);
    }
}

/// <summary>A line of edges without an inside. It needs at least two points.</summary>
public sealed class EdgeCollider : Collider
{
    [Authored] Vector2[] _points = [new(-0.5f, 0), new(0.5f, 0)];
    [Authored] float _edgeRadius;

    public Vector2[] Points
    {
        get => _points;
        set
        {
            _points = value;
            Reshape();
        }
    }

    public float EdgeRadius { get => _edgeRadius; set => Reshape(ref _edgeRadius, value); }

    private protected override float Edge => _edgeRadius;

    private protected override void Shape()
    {
        for (var i = 1; i < _points.Length; i++)
            if (Vector2.DistanceSquared(Map(_points[i - 1]), Map(_points[i])) > 1e-6f) Add(0, _points[i - 1], _points[i]);
    }

    /// <summary>Creates a single chain, so that a ball rolls smoothly over its corners.</summary>
    private protected override void MakeSolid(List<Aether.Collision.Shapes.Shape> shapes)
    {
        if (_edgeRadius > 0)
        {
            base.MakeSolid(shapes);
            return;
        }
        var chain = new Aether.Common.Vertices(_points.Length);
        foreach (var point in _points)
        {
            var corner = Map(point);
            if (chain.Count == 0 || Vector2.DistanceSquared(chain[^1].ToEngine(), corner) > 1e-4f) chain.Add(corner.ToSolver());
        }
        if (chain.Count > 1) shapes.Add(new Aether.Collision.Shapes.ChainShape(chain));
    }
}
