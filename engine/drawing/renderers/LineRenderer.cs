using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Draws a line through points, for beams, ropes and aiming lines.</summary>
public sealed class LineRenderer : Renderer
{
    [Authored] List<Vector3> _points = [];
    [Authored] bool _isInWorld = true;
    [Authored] LineStyle _style = new();

    Vector3[] _placed = [];

    public LineRenderer() => IsLit = false;

    /// <summary>Width, colours and texture of the line. Can be changed at any time.</summary>
    public LineStyle Style => _style;

    /// <summary>Whether the points are world positions. Otherwise, they move with the object.</summary>
    public bool IsInWorld { get => _isInWorld; set => _isInWorld = value; }

    /// <summary>The number of points. New points are at the origin.</summary>
    public int PointCount
    {
        get => _points.Count;
        set => CollectionsMarshal.SetCount(_points, value);
    }

    public Vector3 this[int index] { get => _points[index]; set => _points[index] = value; }

    public void SetPoints(params ReadOnlySpan<Vector3> points)
    {
        PointCount = points.Length;
        points.CopyTo(CollectionsMarshal.AsSpan(_points));
    }

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld)
    {
        var points = Place(toWorld);
        if (points.IsEmpty) return new(toWorld.Translation, default);
        var bounds = new Bounds(points[0], default);
        foreach (var point in points) bounds = bounds.Encapsulate(point);
        var half = _style.GreatestWidth / 2;
        return bounds with { Extents = bounds.Extents + new Vector3(half, half, 0) };
    }

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera) =>
        Ribbon.Draw(to, Look, Properties, Brush(Color.White), Place(toWorld), _style, camera);

    ReadOnlySpan<Vector3> Place(in Matrix4x4 toWorld)
    {
        var points = CollectionsMarshal.AsSpan(_points);
        if (_isInWorld) return points;
        if (_placed.Length < points.Length) _placed = new Vector3[points.Length];
        for (var i = 0; i < points.Length; i++) _placed[i] = Vector3.Transform(points[i], toWorld);
        return _placed.AsSpan(0, points.Length);
    }
}

/// <summary>Draws a fading trail behind its object.</summary>
public sealed class TrailRenderer : Renderer
{
    [Authored] float _time = 0.5f;
    [Authored] float _step = 0.1f;
    [Authored] bool _isEmitting = true;
    [Authored] LineStyle _style = new() { StartWidth = 0.2f, EndWidth = 0 };

    readonly List<Vector3> _points = [];
    readonly List<float> _times = [];

    public TrailRenderer() => IsLit = false;

    /// <summary>Width, colours and texture, from the object to the end of the trail.</summary>
    public LineStyle Style => _style;
    /// <summary>The seconds after which a part of the trail disappears.</summary>
    public float Time { get => _time; set => _time = value; }
    /// <summary>Whether the trail grows. Existing parts always fade.</summary>
    public bool IsEmitting { get => _isEmitting; set => _isEmitting = value; }

    /// <summary>Removes the whole trail immediately.</summary>
    public void Clear()
    {
        _points.Clear();
        _times.Clear();
    }

    protected internal override void WhenEnabled()
    {
        Clear(); // a pooled object has not moved here from its old position
        base.WhenEnabled();
    }

    protected internal override void WhenLateTicked()
    {
        var old = 0;
        while (old < _times.Count && _times[old] < Clock.Now - _time) old++;
        _points.RemoveRange(0, old);
        _times.RemoveRange(0, old);
        if (!_isEmitting) return;

        // The last point follows the object, and becomes permanent when it is far enough from the previous one.
        var here = transform.DrawnPosition;
        if (_points.Count >= 2 && Vector3.DistanceSquared(_points[^2], here) < _step * _step) (_points[^1], _times[^1]) = (here, Clock.Now);
        else
        {
            _points.Add(here);
            _times.Add(Clock.Now);
        }
    }

    protected internal override Bounds BoundsIn(in Matrix4x4 toWorld)
    {
        var bounds = new Bounds(_points.Count > 0 ? _points[0] : toWorld.Translation, default);
        foreach (var point in _points) bounds = bounds.Encapsulate(point);
        var half = _style.GreatestWidth / 2;
        return bounds with { Extents = bounds.Extents + new Vector3(half, half, 0) };
    }

    protected internal override void Draw(Batcher to, in Matrix4x4 toWorld, Camera camera)
    {
        if (_points.Count < 2) return;
        Span<Vector3> fromHead = _points.Count <= 256 ? stackalloc Vector3[_points.Count] : new Vector3[_points.Count];
        CollectionsMarshal.AsSpan(_points).CopyTo(fromHead);
        fromHead.Reverse();
        Ribbon.Draw(to, Look, Properties, Brush(Color.White), fromHead, _style, camera);
    }
}
