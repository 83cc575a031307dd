/*
 * Turns points and a style into triangles in a batcher. Draw measures the points, collects the
 * positions along the length that need vertices, then walks them in order: At computes the
 * cross-section at each, Join spans strips from the previous one to it, and Cap rounds the two
 * ends on request. Lengths and stops are static and are overwritten by each call, so Measure must
 * run before FindStops, both before At, and one Draw must end before another begins.
 */
namespace Engine;

public enum LineTexture
{
    /// <summary>Stretched once over the whole length.</summary>
    Stretch,
    /// <summary>Repeated for each world unit of length, times the material's texture scale.</summary>
    Repeat,
}

/// <summary>The look of a line or trail from its start to its end.</summary>
public sealed class LineStyle
{
    [Authored] float _startWidth = 0.1f, _endWidth = 0.1f;
    [Authored] float _width = 1;
    [Authored] AnimationCurve? _widthCurve;
    [Authored] Gradient _colors = new();
    [Authored] LineTexture _texture;
    [Authored] bool _hasRoundEnds;
    [Authored] float _hollowWidth;

    public float StartWidth { get => _startWidth; set => _startWidth = value; }
    public float EndWidth { get => _endWidth; set => _endWidth = value; }
    /// <summary>A factor for all widths.</summary>
    public float Width { get => _width; set => _width = value; }
    /// <summary>The width along the line. Overrides the widths at start and end.</summary>
    public AnimationCurve? WidthCurve { get => _widthCurve; set => _widthCurve = value; }
    public Gradient Colors { get => _colors; set => _colors = value; }
    public LineTexture Texture { get => _texture; set => _texture = value; }
    public bool HasRoundEnds { get => _hasRoundEnds; set => _hasRoundEnds = value; }
    /// <summary>The width of the middle that is not drawn, for wide lines below another one, of which only the rims are visible.</summary>
    public float HollowWidth { get => _hollowWidth; set => _hollowWidth = value; }

    /// <summary>
    /// With a curve, the largest key value counts, and keys below zero are ignored. Without one,
    /// the wider end does: widths 0.1 and 0.3 with a factor of 2 give 0.6.
    /// </summary>
    internal float GreatestWidth
    {
        get
        {
            if (_widthCurve is not { Length: > 0 } curve) return Math.Max(_startWidth, _endWidth) * _width;
            var greatest = 0f;
            for (var i = 0; i < curve.Length; i++) greatest = Math.Max(greatest, curve[i].Value);
            return greatest * _width;
        }
    }
}

/// <summary>
/// Builds the mesh for a line through points. It faces the camera and its edges fade over one pixel. Also adds vertices where the colour or
/// alpha has a key between two points.
/// </summary>
static class Ribbon
{
    const float StepOfCurves = 1 / 16f;
    /// <summary>How far corners reach, in half widths. A right angle needs 1.42.</summary>
    const float LongestCorner = 1.5f;

    /// <summary>
    /// How far an edge lies from the centre line: half a pixel outside the width and transparent,
    /// half a pixel inside it and opaque, or at the border of the undrawn middle.
    /// </summary>
    enum Rim { Faded, Solid, Hollow }

    static readonly List<float> _stops = [];
    /// <summary>
    /// The distance from the first point to each point. Entries past the current number of points
    /// are left over from earlier calls.
    /// </summary>
    static float[] _lengths = new float[64];

    /// <summary>
    /// What stays the same along the whole line, while a Station holds what changes.
    /// </summary>
    ref struct Pen
    {
        public Batcher To;
        public Material Material;
        public PropertySet? Values;
        public Vertex Style;
        public float Feather;
        /// <summary>Half of the width that is not drawn.</summary>
        public float Hollow;
    }

    public static void Draw(Batcher to, Material material, PropertySet? values, Vertex style, ReadOnlySpan<Vector3> points, LineStyle look,
        Camera camera)
    {
        if (points.Length < 2) return;
        var total = Measure(points);
        // If all points coincide there is no direction, and the shares of the length would divide
        // by zero.
        if (total <= 0) return;

        // The depth of the first point sets the width of the fade for the whole line. The minimum
        // keeps it positive if that point is at or behind the camera.
        var distance = Math.Max(0.01f, Vector3.Dot(points[0] - camera.transform.Position, camera.transform.Forward));
        var pen = new Pen
        {
            To = to, Material = material, Values = values, Style = style,
            Feather = camera.HalfViewAt(distance).Y / (camera.Target?.Height ?? Screen.Area.Height),
            Hollow = look.HollowWidth * look.Width / 2,
        };

        FindStops(points.Length, total, look);
        // Only moves forward, which relies on the stops being sorted. A stop on an inner point
        // counts as the end of the segment before it.
        var segment = 0;
        Station last = default;
        for (var i = 0; i < _stops.Count; i++)
        {
            var place = _stops[i] * total;
            while (segment < points.Length - 2 && _lengths[segment + 1] < place - 1e-6f) segment++;
            var station = At(points, segment, place, total, look);
            if (i > 0) Join(pen, last, station);
            if (look.HasRoundEnds && (i == 0 || i == _stops.Count - 1)) Cap(pen, station, i == 0);
            last = station;
        }
    }

    /// <summary>
    /// A cross-section of the line. Side has length 1 on straight parts but is longer at bends, so
    /// offsets must be multiplied by it as it is.
    /// </summary>
    struct Station
    {
        public Vector3 Place, Side;
        public float Half, U;
        public Color Color;
    }

    static float Measure(ReadOnlySpan<Vector3> points)
    {
        if (_lengths.Length < points.Length) _lengths = new float[points.Length * 2];
        _lengths[0] = 0;
        for (var i = 1; i < points.Length; i++) _lengths[i] = _lengths[i - 1] + Vector3.Distance(points[i - 1], points[i]);
        return _lengths[points.Length - 1];
    }

    /// <summary>Finds the positions that need vertices, as shares of the length.</summary>
    static void FindStops(int count, float total, LineStyle look)
    {
        _stops.Clear();
        // With points at lengths 0, 1 and 4, the stops are 0, 0.25 and 1. A colour key at 0.5 adds
        // one at length 2, a third of the way along the second segment.
        for (var i = 0; i < count; i++) _stops.Add(_lengths[i] / total);
        foreach (var key in look.Colors.Colors) AddStop(key.Time);
        foreach (var key in look.Colors.Alphas) AddStop(key.Time);
        if (look.WidthCurve is { Length: > 1 })
            for (var at = StepOfCurves; at < 1; at += StepOfCurves) AddStop(at);
        _stops.Sort();

        static void AddStop(float at)
        {
            // The first and last point already supply 0 and 1.
            if (at is > 0 and < 1) _stops.Add(at);
        }
    }

    static Station At(ReadOnlySpan<Vector3> points, int segment, float place, float total, LineStyle look)
    {
        var length = _lengths[segment + 1] - _lengths[segment];
        // A segment between equal points has no length to divide by.
        var within = length <= 0 ? 0 : Math.Clamp((place - _lengths[segment]) / length, 0, 1);
        var side = SideOf(points, segment);

        // At a bend, the edge follows the middle between both segments, up to where their sides meet. Sharp ones are cut off, or they would
        // be spikes.
        var neighbour = within >= 1 - 1e-5f ? segment + 1 : within <= 1e-5f ? segment - 1 : -1;
        // The first and last point have no segment beyond them, so they keep the plain side.
        if (neighbour >= 0 && neighbour < points.Length - 1)
        {
            // Two sides of length 1 add up to 1.41 at a right angle, so the corner reaches 2 /
            // 1.41 = 1.41 half widths. At a turn of 120° the sum is 1 and the reach of 2 is cut to
            // 1.5. If the line turns straight back, the sum is almost zero and has no usable
            // direction, so the segment's own side stays.
            var middle = side + SideOf(points, neighbour);
            var bend = middle.Length();
            if (bend > 1e-3f) side = middle * (Math.Min(2 / bend, LongestCorner) / bend);
        }

        var share = place / total;
        var width = look.WidthCurve is { Length: > 0 } curve ? curve.Evaluate(share) : float.Lerp(look.StartWidth, look.EndWidth, share);
        return new()
        {
            Place = Vector3.Lerp(points[segment], points[segment + 1], within),
            Side = side,
            Half = Math.Max(0, width * look.Width) / 2,
            U = look.Texture == LineTexture.Stretch ? share : place,
            Color = look.Colors.Evaluate(share),
        };
    }

    /// <summary>
    /// Turns the segment's direction a quarter to the left in the xy plane and ignores z. A segment
    /// without extent in that plane gets the y axis, because a zero vector cannot be normalized.
    /// </summary>
    static Vector3 SideOf(ReadOnlySpan<Vector3> points, int segment)
    {
        var along = points[segment + 1] - points[segment];
        var side = new Vector3(-along.Y, along.X, 0);
        return side.LengthSquared() < 1e-12f ? Vector3.UnitY : Vector3.Normalize(side);
    }

    /// <summary>
    /// Lays strips side by side from the low edge to the high one: fade, middle, fade. A hollow
    /// line has two bands in place of the middle.
    /// </summary>
    static void Join(in Pen pen, in Station from, in Station to)
    {
        if (from.Half <= 0 && to.Half <= 0) return;
        Strip(pen, from, to, -1, Rim.Faded, -1, Rim.Solid);
        if (pen.Hollow <= 0) Strip(pen, from, to, -1, Rim.Solid, 1, Rim.Solid);
        else
        {
            Strip(pen, from, to, -1, Rim.Solid, -1, Rim.Hollow);
            Strip(pen, from, to, 1, Rim.Hollow, 1, Rim.Solid);
        }
        Strip(pen, from, to, 1, Rim.Solid, 1, Rim.Faded);
    }

    /// <summary>
    /// Fills the area between two edges with two triangles, which share the diagonal from the first
    /// station's high edge to the second one's low edge.
    /// </summary>
    static void Strip(in Pen pen, in Station from, in Station to, int lowSide, Rim low, int highSide, Rim high)
    {
        var room = pen.To.Add(6, pen.Material, null, pen.Values);
        room[0] = Edge(pen, from, lowSide, low);
        room[1] = Edge(pen, from, highSide, high);
        room[2] = Edge(pen, to, lowSide, low);
        room[3] = room[2];
        room[4] = room[1];
        room[5] = Edge(pen, to, highSide, high);
    }

    static Vertex Edge(in Pen pen, in Station at, int side, Rim rim)
    {
        // In a line thinner than a pixel, both solid edges meet at the centre and only the fades
        // remain. The hollow part is limited to the solid one, or its bands would turn inside out.
        var solid = Math.Max(0, at.Half - pen.Feather);
        var reach = rim switch { Rim.Faded => at.Half + pen.Feather, Rim.Solid => solid, _ => Math.Min(pen.Hollow, solid) };
        var vertex = pen.Style;
        vertex.Position = at.Place + at.Side * (side * reach);
        // Across the line, the texture runs from 0 to 1 between the solid edges, and the fades
        // repeat its border. With a half width of 1 and a hollow half of 0.5, the inner edges get
        // 0.25 and 0.75.
        vertex.Uv = new(at.U, rim == Rim.Hollow ? 0.5f + side * 0.5f * reach / at.Half : side < 0 ? 0 : 1);
        vertex.Color = rim == Rim.Faded ? at.Color.WithAlpha(0) : at.Color;
        return vertex;
    }

    /// <summary>
    /// Draws a half disc from one side of the line, around the outside of its end, to the other
    /// side. Each piece has an opaque ring, which starts at the centre unless the line is hollow,
    /// and a fading one around it.
    /// </summary>
    static void Cap(in Pen pen, in Station at, bool isStart)
    {
        var pieces = at.Half > 1 ? 24 : 8;
        // Turning the side back by a quarter gives the line's direction, which must be reversed at
        // the start to point outwards.
        var along = new Vector3(at.Side.Y, -at.Side.X, 0) * (isStart ? -1 : 1);
        for (var i = 0; i < pieces; i++)
        {
            var (inner, faded) = (at.Half - pen.Feather, at.Half + pen.Feather);
            // A line that is no wider than the fade gets no cap.
            if (inner <= 0) return;
            var (a, b) = (Direction((float)i / pieces, at.Side, along), Direction((float)(i + 1) / pieces, at.Side, along));
            Ring(pen, at, a, b, Math.Min(pen.Hollow, inner), inner, 1);
            Ring(pen, at, a, b, inner, faded, 0);
        }

        static void Ring(in Pen pen, in Station at, Vector3 a, Vector3 b, float inner, float outer, float outerAlpha)
        {
            var room = pen.To.Add(6, pen.Material, null, pen.Values);
            room[0] = Point(pen, at, a * inner, 1);
            room[1] = Point(pen, at, a * outer, outerAlpha);
            room[2] = Point(pen, at, b * inner, 1);
            room[3] = room[2];
            room[4] = room[1];
            room[5] = Point(pen, at, b * outer, outerAlpha);
        }

        static Vector3 Direction(float share, Vector3 side, Vector3 along)
        {
            var (sine, cosine) = MathF.SinCos(share * MathF.PI);
            return side * cosine + along * sine;
        }
    }

    static Vertex Point(in Pen pen, in Station at, Vector3 offset, float alpha)
    {
        var vertex = pen.Style;
        vertex.Position = at.Place + offset;
        // The texture runs from its middle at the centre to 1 at the rim. The fading ring reaches
        // beyond the half width, so it is held at 1.
        vertex.Uv = new(at.U, 0.5f + 0.5f * Math.Min(1, offset.Length() / at.Half));
        vertex.Color = at.Color.WithAlpha(at.Color.A * alpha);
        return vertex;
    }
}
