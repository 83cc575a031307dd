/*
 * Records past positions of the object, with the age of each in a parallel list, and hands them to
 * the line renderer. The tick that matches updateType calls UpdateTrail; with Manual, other code
 * has to call it. Each update adds a point if the object has moved far enough, trims the old end
 * and puts point 0 back on the object. Smoothing works on separate lists, so the recorded points
 * aren't changed by it.
 */
namespace Blastrix;

/// <summary>
/// Draws a smooth trail behind a moving object with the line renderer on it. The trail is limited by age, length, or both.
/// </summary>
public class SmoothLineTrailController : Component
{
    [Flags]
    public enum TrailMode { TimeBased = 1, LengthBased = 2 }

    public enum UpdateType { Update, LateUpdate, FixedUpdate, Manual }

    /// <summary>The share of a segment that is cut off at each end to smooth its corners.</summary>
    const float CornerShare = 0.25f;

    public TrailMode trailMode = TrailMode.TimeBased;
    public float trailLifetime = 1;
    public float maxTrailLength = 5;
    /// <summary>How far the object must move until a point is added.</summary>
    public float minPointDistance = 0.1f;
    public bool emitting = true;
    public bool ignoreTimeScale;
    public UpdateType updateType;
    /// <summary>How often the corners are smoothed.</summary>
    public int iterations = 1;

    // Newest first.
    readonly List<Vector3> _points = [];
    readonly List<float> _times = [];
    List<Vector3> _processedPoints = [], _smoothedPoints = [];
    LineRenderer _lineRenderer = null!;

    protected override void WhenCreated()
    {
        _lineRenderer = GetComponent<LineRenderer>()!;
        _lineRenderer.PointCount = 0;
    }

    protected override void WhenTicked() => UpdateIf(UpdateType.Update);
    protected override void WhenLateTicked() => UpdateIf(UpdateType.LateUpdate);
    protected override void WhenFixedTicked() => UpdateIf(UpdateType.FixedUpdate);

    public void Clear()
    {
        _points.Clear();
        _times.Clear();
        _processedPoints.Clear();
        _lineRenderer.PointCount = 0;
    }

    public void UpdateTrail()
    {
        var head = transform.DrawnPosition;
        while (emitting && _points.Count < 2) Add(head);
        // Point 0 moves along with the object, so the distance is measured from point 1, the
        // newest one that stays in place.
        if (_points.Count >= 2 && Vector3.Distance(head, _points[1]) > minPointDistance) Advance(head);
        if ((trailMode & TrailMode.TimeBased) != 0) TrimByAge();
        if ((trailMode & TrailMode.LengthBased) != 0) TrimByLength();
        if (!emitting && _points.Count <= 1)
        {
            _points.Clear();
            _times.Clear();
        }
        // Keeps the line attached to the object between two added points.
        if (_points.Count > 0) (_points[0], _times[0]) = (head, 0);
        _lineRenderer.SetPoints(
            System.Runtime.InteropServices.CollectionsMarshal.AsSpan(_points.Count < 3 || iterations < 1 ? _points : Smooth()));
    }

    void UpdateIf(UpdateType moment)
    {
        if (updateType == moment) UpdateTrail();
    }

    void Add(Vector3 head)
    {
        _points.Insert(0, head);
        _times.Insert(0, 0);
    }

    // If it no longer emits, the trail follows with the points that it has.
    void Advance(Vector3 head)
    {
        // Dropping the oldest point for each new one keeps the count constant, so the trail moves
        // on without growing.
        if (!emitting)
        {
            _points.RemoveAt(_points.Count - 1);
            _times.RemoveAt(_times.Count - 1);
        }
        Add(head);
    }

    void TrimByAge()
    {
        var delta = ignoreTimeScale ? Clock.RealDelta : Clock.Delta;
        // Runs backwards so that a removal doesn't shift the entries still to come, and stops
        // before the head, whose age stays 0.
        for (var i = _points.Count - 1; i > 0; i--)
        {
            _times[i] += delta;
            if (_times[i] <= trailLifetime) continue;
            _points.RemoveAt(i);
            _times.RemoveAt(i);
        }
    }

    void TrimByLength()
    {
        var length = 0f;
        for (var i = 1; i < _points.Count; i++) length += Vector3.Distance(_points[i - 1], _points[i]);
        // Two points always remain, so a single segment that is longer than the limit isn't cut.
        while (_points.Count > 2 && length > maxTrailLength)
        {
            var last = Vector3.Distance(_points[^2], _points[^1]);
            if (length - last < maxTrailLength)
            {
                // Shortens the last segment instead of removing it. With a limit of 5, a length of
                // 5.6 and a last segment of 1, the end moves 0.6 of the way to its neighbour,
                // which leaves exactly 5.
                _points[^1] = Vector3.Lerp(_points[^1], _points[^2], ((length - maxTrailLength) / last).Clamp01());
                return;
            }
            _points.RemoveAt(_points.Count - 1);
            _times.RemoveAt(_times.Count - 1);
            length -= last;
        }
    }

    /// <summary>
    /// Each pass keeps both ends and puts two points on every segment, which doubles the count: 3
    /// points become 6, then 12. The result is a working list that the next call overwrites.
    /// </summary>
    List<Vector3> Smooth()
    {
        _processedPoints.Clear();
        _processedPoints.AddRange(_points);
        for (var pass = 0; pass < iterations; pass++)
        {
            _smoothedPoints.Clear();
            _smoothedPoints.Add(_processedPoints[0]);
            for (var i = 1; i < _processedPoints.Count; i++)
            {
                _smoothedPoints.Add(Vector3.Lerp(_processedPoints[i - 1], _processedPoints[i], CornerShare));
                _smoothedPoints.Add(Vector3.Lerp(_processedPoints[i - 1], _processedPoints[i], 1 - CornerShare));
            }
            _smoothedPoints.Add(_processedPoints[^1]);
            (_processedPoints, _smoothedPoints) = (_smoothedPoints, _processedPoints);
        }
        return _processedPoints;
    }
}
