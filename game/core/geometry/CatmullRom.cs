namespace Blastrix;

/// <summary>A smooth curve through control points, returned as a list of points to draw or follow.</summary>
public class CatmullRom
{
    /// <param name="normal">Half a unit long, perpendicular to the curve.</param>
    public struct CatmullRomPoint(Vector3 position, Vector3 tangent, Vector3 normal)
    {
        public Vector3 position = position, tangent = tangent, normal = normal;
    }

    int _resolution;
    bool _closedLoop;
    CatmullRomPoint[] _splinePoints = [];
    Vector3[] _controlPoints;

    /// <param name="resolution">Number of points between two control points.</param>
    public CatmullRom(Vector3[] controlPoints, int resolution, bool closedLoop)
    {
        if (controlPoints is not { Length: > 2 } || resolution < 2)
            throw new ArgumentException("Catmull Rom Error: Too few control points or resolution too small");
        _controlPoints = controlPoints;
        _resolution = resolution;
        _closedLoop = closedLoop;
        GenerateSplinePoints();
    }

    public CatmullRomPoint[] GetPoints() => _splinePoints;

    public void Update(Vector3[] controlPoints)
    {
        ArgumentNullException.ThrowIfNull(controlPoints);
        if (controlPoints.Length == 0) throw new ArgumentException("Invalid control points");
        _controlPoints = controlPoints;
        GenerateSplinePoints();
    }

    public void Update(int resolution, bool closedLoop)
    {
        if (resolution < 2) throw new ArgumentException("Invalid Resolution. Make sure it's >= 2");
        _resolution = resolution;
        _closedLoop = closedLoop;
        GenerateSplinePoints();
    }

    void GenerateSplinePoints()
    {
        var count = _controlPoints.Length;
        var segments = _closedLoop ? count : count - 1;
        if (_splinePoints.Length != segments * _resolution) _splinePoints = new CatmullRomPoint[segments * _resolution];

        for (var segment = 0; segment < segments; segment++)
        {
            var (from, to) = (PointAt(segment), PointAt(segment + 1));
            var startTangent = (to - PointAt(segment - 1)) / 2;
            var endTangent = (PointAt(segment + 2) - from) / 2;
            // Only the last segment includes its end; for the others, it is the start of the next one.
            var step = 1f / (segment == segments - 1 ? _resolution - 1 : _resolution);
            for (var i = 0; i < _resolution; i++)
                _splinePoints[segment * _resolution + i] = Evaluate(from, to, startTangent, endTangent, i * step);
        }

        // An open curve has no points beyond its ends; a closed one wraps around.
        Vector3 PointAt(int index) => _controlPoints[_closedLoop ? (index + count) % count : Math.Clamp(index, 0, count - 1)];
    }

    static CatmullRomPoint Evaluate(Vector3 start, Vector3 end, Vector3 startTangent, Vector3 endTangent, float t)
    {
        var (t2, t3) = (t * t, t * t * t);
        var position = (2 * t3 - 3 * t2 + 1) * start + (t3 - 2 * t2 + t) * startTangent + (3 * t2 - 2 * t3) * end + (t3 - t2) * endTangent;
        var slope = (6 * t2 - 6 * t) * (start - end) + (3 * t2 - 4 * t + 1) * startTangent + (3 * t2 - 2 * t) * endTangent;
        var tangent = HVectorMath.Normalize(slope, out _);
        return new(position, tangent, HVectorMath.Normalize(Vector3.Cross(tangent, Vector3.UnitY), out _) * 0.5f);
    }
}
