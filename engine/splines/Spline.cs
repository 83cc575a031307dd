namespace Engine;

/// <summary>
/// A smooth curve through control points. The points are transforms, whose movements it follows, or fixed world positions. Shares from 0 to
/// 1 always refer to the length. Tangents have length 1, or 0 if the curve has no length.
/// </summary>
public sealed class Spline : Component
{
    const int StepsBetweenPoints = 16;

    [Authored] Transform[] _points = [];
    [Authored] bool _isClosed;

    // The control points as last measured, the samples along the curve, and how far each sample is from the start.
    readonly List<Vector3> _measured = [], _places = [];
    readonly List<float> _distances = [];

    /// <summary>Setting them replaces any fixed positions.</summary>
    public Transform[] Points
    {
        get => _points;
        set
        {
            Clear();
            _points = value;
            FollowTransforms();
        }
    }

    /// <summary>A closed curve continues smoothly from its last point to its first. This part counts towards the length.</summary>
    public bool IsClosed
    {
        get => _isClosed;
        set
        {
            _isClosed = value;
            Measure();
        }
    }

    public int Count => _points.Length > 0 ? _points.Length : _measured.Count;

    public float Length
    {
        get
        {
            FollowTransforms();
            return _distances.Count > 0 ? _distances[^1] : 0;
        }
    }

    public void Clear()
    {
        _points = [];
        _measured.Clear();
        Measure();
    }

    /// <summary>Replaces all control points with world positions, and measures the curve once.</summary>
    public void SetPositions(IEnumerable<Vector3> positions)
    {
        _points = [];
        _measured.Clear();
        _measured.AddRange(positions);
        Measure();
    }

    public void Append(Vector3 position) => Insert(Count, position);

    /// <summary>
    /// Adds a fixed world position as a control point. Control points that are transforms are also converted to fixed positions.
    /// </summary>
    public void Insert(int index, Vector3 position)
    {
        FollowTransforms();
        _points = [];
        _measured.Insert(index, position);
        Measure();
    }

    /// <summary>Returns the world position at a share of the length. Without any points, that of the object.</summary>
    public Vector3 PointAt(float share) => PointAtDistance(share * Length);
    public Vector3 TangentAt(float share) => TangentAtDistance(share * Length);

    public Vector3 PointAtDistance(float distance)
    {
        if (Length == 0) return _places.Count > 0 ? _places[0] : transform.Position;
        var (step, share) = Locate(distance);
        return share < 1 ? Vector3.Lerp(_places[step], _places[step + 1], share) : _places[step + 1];
    }

    public Vector3 TangentAtDistance(float distance)
    {
        if (Length == 0) return Vector3.Zero;
        var (step, share) = Locate(distance);
        var along = Unit(_places[step + 1] - _places[step]);
        // Blended with the neighbouring steps, so that the direction changes smoothly.
        var neighbour = share < 0.5f ? step - 1 : step + 1;
        if (_isClosed) neighbour = Wrap(neighbour, _places.Count - 1);
        if (neighbour < 0 || neighbour + 1 >= _places.Count) return along;
        var blended = Unit(Vector3.Lerp(along, Unit(_places[neighbour + 1] - _places[neighbour]), Math.Abs(share - 0.5f)));
        return blended == Vector3.Zero ? along : blended;
    }

    /// <summary>Returns the share of the length where the curve is closest to a world position.</summary>
    public float NearestShare(Vector3 position)
    {
        var length = Length;
        if (length == 0) return 0;
        var (nearest, leastGap) = (0f, float.MaxValue);
        for (var i = 0; i + 1 < _places.Count; i++)
        {
            var step = _places[i + 1] - _places[i];
            if (step == Vector3.Zero) continue;
            var share = Math.Clamp(Vector3.Dot(position - _places[i], step) / step.LengthSquared(), 0, 1);
            var gap = Vector3.DistanceSquared(position, _places[i] + step * share);
            if (gap < leastGap) (nearest, leastGap) = (float.Lerp(_distances[i], _distances[i + 1], share), gap);
        }
        return nearest / length;
    }

    public Vector3 NearestPoint(Vector3 position) => PointAt(NearestShare(position));

    public Vector3 LocalPointAt(float share) => transform.InverseTransformPoint(PointAt(share));
    public Vector3 LocalPointAtDistance(float distance) => transform.InverseTransformPoint(PointAtDistance(distance));
    public Vector3 LocalTangentAt(float share) => LocalTangentAtDistance(share * Length);

    public Vector3 LocalTangentAtDistance(float distance) =>
        Matrix4x4.Invert(transform.LocalToWorld, out var toLocal)
            ? Unit(Vector3.TransformNormal(TangentAtDistance(distance), toLocal)) : default;

    static Vector3 Unit(Vector3 vector) => vector.LengthSquared() > 0 ? Vector3.Normalize(vector) : Vector3.Zero;

    /// <summary>
    /// Returns the step between two samples that contains the distance, and the share within it. Steps without length are skipped.
    /// </summary>
    (int Step, float Share) Locate(float distance)
    {
        distance = Math.Clamp(distance, 0, _distances[^1]);
        var found = _distances.BinarySearch(distance);
        var step = Math.Clamp(found >= 0 ? found : ~found - 1, 0, _distances.Count - 2);
        while (step < _distances.Count - 2 && _distances[step + 1] == _distances[step]) step++;
        while (_distances[step + 1] == _distances[step]) step--;
        return (step, (distance - _distances[step]) / (_distances[step + 1] - _distances[step]));
    }

    void FollowTransforms()
    {
        if (_points.Length == 0 || IsMeasured()) return;
        _measured.Clear();
        foreach (var point in _points) _measured.Add(point.Position);
        Measure();
    }

    bool IsMeasured()
    {
        if (_measured.Count != _points.Length) return false;
        for (var i = 0; i < _points.Length; i++)
            if (_measured[i] != _points[i].Position) return false;
        return true;
    }

    void Measure()
    {
        _places.Clear();
        _distances.Clear();
        var stretches = _isClosed && _measured.Count > 1 ? _measured.Count : _measured.Count - 1;
        for (var i = 0; i <= stretches * StepsBetweenPoints; i++)
        {
            _places.Add(Between(i / StepsBetweenPoints, i % StepsBetweenPoints / (float)StepsBetweenPoints));
            _distances.Add(i > 0 ? _distances[i - 1] + Vector3.Distance(_places[i - 1], _places[i]) : 0);
        }
    }

    Vector3 Between(int point, float share)
    {
        var (from, to) = (At(point), At(point + 1));
        var length = Vector3.Distance(from, to);
        if (length == 0) return from;
        var (out0, in1) = (DirectionAt(point) * length, DirectionAt(point + 1) * length);
        var (t2, t3) = (share * share, share * share * share);
        return (2 * t3 - 3 * t2 + 1) * from + (t3 - 2 * t2 + share) * out0 + (3 * t2 - 2 * t3) * to + (t3 - t2) * in1;
    }

    /// <summary>
    /// The direction is between those to the previous and the next point, and closer to that of the nearer one. This avoids loops with
    /// uneven distances.
    /// </summary>
    Vector3 DirectionAt(int point)
    {
        var (coming, going) = (At(point) - At(point - 1), At(point + 1) - At(point));
        var (before, after) = (coming.Length(), going.Length());
        return before == 0 ? after == 0 ? Vector3.Zero : going / after
            : after == 0 ? coming / before
            : coming / before + going / after - (coming + going) / (before + after);
    }

    Vector3 At(int index) => _measured[_isClosed ? Wrap(index, _measured.Count) : Math.Clamp(index, 0, _measured.Count - 1)];

    static int Wrap(int index, int count) => (index + count) % count;
}
