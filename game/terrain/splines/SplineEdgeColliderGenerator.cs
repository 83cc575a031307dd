namespace Blastrix;

/// <summary>Places its object's edge collider along a part of a spline.</summary>
public class SplineEdgeColliderGenerator : Component
{
    [Authored] Spline _spline;
    /// <summary>Start and end, as shares of the length.</summary>
    [Authored] Vector2 _range = new(0, 1);
    /// <summary>World units between two points.</summary>
    [Authored] float _step = 0.1f;

    public Vector2 Range { get => _range; set => _range = value; }

    protected override void WhenStarted() => GenerateEdgeCollider();

    public void GenerateEdgeCollider()
    {
        var edgeCollider = sceneObject.GetOrAddComponent<EdgeCollider>();
        // Leave room for the rounded ends, so that they stay within the range.
        var (length, inset) = (_spline.Length, edgeCollider.EdgeRadius / 2);
        var (end, last) = (length * _range.Y, 0f);
        List<Vector2> points = [];
        for (var distance = inset + length * _range.X; distance < end; distance += _step)
            points.Add(_spline.LocalPointAtDistance(last = distance).XY());
        if (end > inset + last) points.Add(_spline.LocalPointAtDistance(end - inset).XY());
        edgeCollider.Points = [.. points];
    }

    /// <summary>Copies the range from the visible line.</summary>
    public void FindRange()
    {
        if (GetComponentInChildren<SplineLine>() is { } line) _range = line.Range;
        else Log.Error($"{name} has no SplineLine among its children to take the range from.", this);
    }
}
