namespace Engine;

/// <summary>
/// A smooth curve through its control points, which are objects of any kind. When one of them moves, length and shape follow.
/// A share from 0 to 1 always means that much of the length.
/// </summary>
public sealed class Spline : Component
{
    const int StepsBetweenPoints = 16;

    [Authored] Transform[] _points = [];

    // Where the points were when the curve was measured, the places along it, and how far each of these is from the start.
    Vector3[] measured = [], places = [];
    float[] distances = [];

    public Transform[] Points { get => _points; set => _points = value; }

    public float Length
    {
        get
        {
            Measure();
            return distances.Length > 0 ? distances[^1] : 0;
        }
    }

    /// <summary>The world position at a share of the length; without any point that of the object.</summary>
    public Vector3 PointAt(float share)
    {
        Measure();
        if (places.Length == 0) return transform.Position;
        var wanted = Math.Clamp(share, 0, 1) * distances[^1];
        var next = Array.BinarySearch(distances, wanted);
        if (next >= 0) return places[next];
        next = Math.Clamp(~next, 1, places.Length - 1);
        return Vector3.Lerp(places[next - 1], places[next], (wanted - distances[next - 1]) / (distances[next] - distances[next - 1]));
    }

    void Measure()
    {
        if (IsMeasured()) return;
        if (measured.Length != _points.Length)
        {
            measured = new Vector3[_points.Length];
            places = new Vector3[_points.Length == 0 ? 0 : (_points.Length - 1) * StepsBetweenPoints + 1];
            distances = new float[places.Length];
        }
        for (var i = 0; i < measured.Length; i++) measured[i] = _points[i].Position;
        for (var i = 0; i < places.Length; i++)
        {
            places[i] = Between(i / StepsBetweenPoints, i % StepsBetweenPoints / (float)StepsBetweenPoints);
            if (i > 0) distances[i] = distances[i - 1] + Vector3.Distance(places[i - 1], places[i]);
        }
    }

    bool IsMeasured()
    {
        if (measured.Length != _points.Length) return false;
        for (var i = 0; i < measured.Length; i++)
            if (measured[i] != _points[i].Position) return false;
        return true;
    }

    Vector3 Between(int point, float share)
    {
        var (from, to) = (At(point), At(point + 1));
        var length = Vector3.Distance(from, to);
        var (out0, in1) = (DirectionAt(point) * length, DirectionAt(point + 1) * length);
        var (t2, t3) = (share * share, share * share * share);
        return (2 * t3 - 3 * t2 + 1) * from + (t3 - 2 * t2 + share) * out0 + (3 * t2 - 2 * t3) * to + (t3 - t2) * in1;
    }

    /// <summary>Between those to and from its neighbours, nearer to that of the nearer one, so that uneven distances make no loops.</summary>
    Vector3 DirectionAt(int point)
    {
        var (coming, going) = (At(point) - At(point - 1), At(point + 1) - At(point));
        var (before, after) = (coming.Length(), going.Length());
        return before == 0 ? after == 0 ? Vector3.Zero : going / after
            : after == 0 ? coming / before
            : coming / before + going / after - (coming + going) / (before + after);
    }

    Vector3 At(int index) => measured[Math.Clamp(index, 0, measured.Length - 1)];
}
