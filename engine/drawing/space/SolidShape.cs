namespace Engine;

public enum SolidKind
{
    Box,
    Ball,
    /// <summary>A ball's upper half. Its centre is in the middle of the flat side.</summary>
    HalfBall,
    Cylinder,
    Cone,
    /// <summary>The upper half of a cylinder along the x axis. Its centre is in the middle of the flat side.</summary>
    Arch,
    /// <summary>A box whose top slopes down to its front edge.</summary>
    Wedge,
}

/// <summary>
/// The measures of a solid: its size along the object's axes, where its top points, and the width of its top compared to its base.
/// </summary>
readonly record struct SolidMeasures(SolidKind Kind, Vector3 Size, Vector3 Top, float Taper, float Ink);

/// <summary>A corner of a solid in the object's space.</summary>
/// <param name="Normal">For shading. Neighbouring faces of a round surface share it.</param>
/// <param name="Outline">The corner moved outwards by the width of the ink.</param>
/// <param name="IsRound">Whether the surface is curved here.</param>
readonly record struct SolidCorner(Vector3 Place, Vector3 Normal, Vector3 Outline, bool IsRound);

/// <summary>The triangles of a solid, which solids of the same measures share.</summary>
sealed class SolidShape
{
    static readonly Dictionary<SolidMeasures, SolidShape> _known = [];

    readonly SolidMeasures _measures;
    readonly Quaternion _turn;
    readonly List<SolidCorner> _corners = [];
    readonly List<int> _triangles = [];

    static SolidShape() => Statics.OnReset(_known.Clear);

    SolidShape(SolidMeasures measures)
    {
        _measures = measures;
        _turn = measures.Kind is SolidKind.Box or SolidKind.Wedge or SolidKind.Arch ? Quaternion.Identity : TurnTo(measures.Top);
        switch (measures.Kind)
        {
            case SolidKind.Box: AddBox(frontTop: 0.5f); break;
            case SolidKind.Wedge: AddBox(frontTop: -0.5f); break;
            case SolidKind.Ball: AddDome(-1); break;
            case SolidKind.HalfBall: AddDome(0); break;
            case SolidKind.Cylinder: AddRoll(measures.Taper); break;
            case SolidKind.Cone: AddRoll(0); break;
            case SolidKind.Arch: AddArch(); break;
        }
        FaceOutwards();
        Corners = [.. _corners];
        Triangles = [.. _triangles];
    }

    public SolidCorner[] Corners { get; }
    /// <summary>Three indexes each.</summary>
    public int[] Triangles { get; }

    public static SolidShape Of(in SolidMeasures measures) =>
        _known.TryGetValue(measures, out var shape) ? shape : _known[measures] = new(measures);

    /// <summary>Small parts need fewer sides to look round.</summary>
    int Sides => Math.Max(_measures.Size.X, Math.Max(_measures.Size.Y, _measures.Size.Z)) switch { < 0.15f => 12, < 0.3f => 20, _ => 28 };

    static Quaternion TurnTo(Vector3 top) =>
        top == Vector3.UnitZ ? Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI / 2)
        : top == -Vector3.UnitZ ? Quaternion.CreateFromAxisAngle(Vector3.UnitX, -MathF.PI / 2)
        : top == -Vector3.UnitY ? Quaternion.CreateFromAxisAngle(Vector3.UnitX, MathF.PI)
        : Rotations.FromTo(Vector3.UnitY, top, Quaternion.Identity);

    void AddBox(float frontTop)
    {
        Span<Vector3> places = stackalloc Vector3[8];
        for (var i = 0; i < 8; i++)
        {
            float x = (i & 1) - 0.5f, y = (i >> 1 & 1) - 0.5f, z = (i >> 2) - 0.5f;
            if (y > 0)
            {
                // The top may be narrower, and a wedge has none at the front.
                if (z < 0) y = frontTop;
                (x, z) = (x * _measures.Taper, z * _measures.Taper);
            }
            places[i] = new(x, y, z);
        }
        AddFace(places, 0, 2, 1, 3);
        AddFace(places, 5, 7, 4, 6);
        AddFace(places, 4, 6, 0, 2);
        AddFace(places, 1, 3, 5, 7);
        AddFace(places, 2, 6, 3, 7);
        AddFace(places, 1, 5, 0, 4);
    }

    /// <summary>Adds the face between these corners. The first and the last one lie opposite each other.</summary>
    void AddFace(ReadOnlySpan<Vector3> places, int a, int b, int c, int d)
    {
        var size = _measures.Size;
        var normal = Vector3.Cross((places[b] - places[c]) * size, (places[d] - places[a]) * size);
        if (normal.LengthSquared() < 1e-12f) return;
        normal = Vector3.Normalize(normal);
        if (Vector3.Dot(normal, places[a] + places[b] + places[c] + places[d]) < 0) normal = -normal;
        var first = _corners.Count;
        foreach (var i in (ReadOnlySpan<int>)[a, b, c, d])
            Add(places[i], normal, new((i & 1) * 2 - 1, (i >> 1 & 1) * 2 - 1, (i >> 2) * 2 - 1), default, isRound: false);
        _triangles.AddRange([first, first + 1, first + 2, first + 2, first + 1, first + 3]);
    }

    /// <summary>Adds a ball from this height upwards, and closes it below.</summary>
    void AddDome(int bottom)
    {
        var sides = Sides;
        var rings = bottom < 0 ? sides / 2 : sides / 4 + 1;
        // A half ball has its full height above its middle.
        var scale = bottom < 0 ? new Vector3(0.5f) : new(0.5f, 1, 0.5f);
        for (var ring = 0; ring <= rings; ring++)
        {
            var angle = float.Lerp(bottom * MathF.PI / 2, MathF.PI / 2, (float)ring / rings);
            var (up, out_) = MathF.SinCos(angle);
            for (var side = 0; side <= sides; side++)
            {
                var (z, x) = MathF.SinCos(side * MathF.Tau / sides);
                var normal = new Vector3(x * out_, up, z * out_);
                Add(normal * scale, normal / scale, ring == 0 && bottom == 0 ? -Vector3.UnitY : default, normal / scale, isRound: true);
            }
        }
        AddRings(0, rings, sides);
        if (bottom == 0) AddLid(0, 1, -1, sides);
    }

    /// <summary>Adds a cylinder whose top has this share of its base's width.</summary>
    void AddRoll(float top)
    {
        var sides = Sides;
        var slope = (1 - top) / 2;
        for (var ring = 0; ring <= 1; ring++)
            for (var side = 0; side <= sides; side++)
            {
                var (z, x) = MathF.SinCos(side * MathF.Tau / sides);
                var width = ring == 0 ? 1 : top;
                var normal = new Vector3(x, slope, z);
                Add(new(x * width / 2, ring - 0.5f, z * width / 2), normal, new(0, ring * 2 - 1, 0), normal with { Y = 0 }, isRound: true);
            }
        AddRings(0, 1, sides);
        AddLid(-0.5f, 1, -1, sides);
        if (top > 0) AddLid(0.5f, top, 1, sides);
    }

    void AddArch()
    {
        var sides = Sides / 2;
        for (var end = 0; end <= 1; end++)
            for (var side = 0; side <= sides; side++)
            {
                var (y, z) = MathF.SinCos(side * MathF.PI / sides);
                Add(new(end - 0.5f, y, z / 2), new(0, y, z * 2), new(end * 2 - 1, y < 0.01f ? -1 : 0, 0), new(0, y, z * 2), isRound: true);
            }
        AddRings(0, 1, sides);
        var floor = _corners.Count;
        for (var i = 0; i < 4; i++)
        {
            var (x, z) = (i % 2 * 2 - 1, i / 2 * 2 - 1);
            Add(new(x / 2f, 0, z / 2f), -Vector3.UnitY, new(x, -1, z), default, isRound: false);
        }
        _triangles.AddRange([floor, floor + 1, floor + 2, floor + 2, floor + 1, floor + 3]);
        for (var end = 0; end <= 1; end++)
        {
            var first = _corners.Count;
            var out_ = new Vector3(end * 2 - 1, 0, 0);
            for (var side = 0; side <= sides; side++)
            {
                var (y, z) = MathF.SinCos(side * MathF.PI / sides);
                Add(new(end - 0.5f, y, z / 2), out_, out_, new(0, y, z * 2), isRound: false);
                if (side > 1) _triangles.AddRange([first, first + side - 1, first + side]);
            }
        }
    }

    void AddRings(int first, int rings, int sides)
    {
        for (var ring = 0; ring < rings; ring++)
            for (var side = 0; side < sides; side++)
            {
                var a = first + ring * (sides + 1) + side;
                var b = a + sides + 1;
                _triangles.AddRange([a, a + 1, b, b, a + 1, b + 1]);
            }
    }

    void AddLid(float height, float width, int up, int sides)
    {
        var middle = _corners.Count;
        Add(new(0, height, 0), new(0, up, 0), new(0, up, 0), default, isRound: false);
        for (var side = 0; side <= sides; side++)
        {
            var (z, x) = MathF.SinCos(side * MathF.Tau / sides);
            Add(new(x * width / 2, height, z * width / 2), new(0, up, 0), new(0, up, 0), new(x, 0, z), isRound: false);
            if (side == 0) continue;
            var (a, b) = (middle + side, middle + side + 1);
            _triangles.AddRange([middle, a, b]);
        }
    }

    /// <summary>Gives all triangles the same direction, so that those on the far side can be skipped.</summary>
    void FaceOutwards()
    {
        for (var i = 0; i < _triangles.Count; i += 3)
        {
            var (a, b, c) = (_corners[_triangles[i]], _corners[_triangles[i + 1]], _corners[_triangles[i + 2]]);
            var facing = Vector3.Cross(b.Place - a.Place, c.Place - a.Place);
            if (Vector3.Dot(facing, a.Normal + b.Normal + c.Normal) > 0)
                (_triangles[i], _triangles[i + 1]) = (_triangles[i + 1], _triangles[i]);
        }
    }

    /// <param name="edge">Where the ink goes from an edge, as whole steps along the axes.</param>
    /// <param name="round">The direction in which the ink leaves a round surface.</param>
    void Add(Vector3 place, Vector3 normal, Vector3 edge, Vector3 round, bool isRound)
    {
        var size = _measures.Size;
        var at = Vector3.Transform(place, _turn) * size;
        var outwards = Vector3.Transform(edge, _turn);
        if (round != default) outwards += Vector3.Normalize(Vector3.Transform(round, _turn) / size);
        // A flat face already has its normal in the object's space if its corners were scaled.
        var facing = isRound ? Vector3.Transform(normal, _turn) / size : Vector3.Transform(normal, _turn);
        _corners.Add(new(at, Vector3.Normalize(facing), at + outwards * _measures.Ink, isRound));
    }
}
