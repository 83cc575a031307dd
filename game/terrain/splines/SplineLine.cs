namespace Blastrix;

/// <summary>Draws a part of a spline with all line renderers of its object. They must use local space.</summary>
public class SplineLine : Component
{
    const float Step = 0.2f;

    [Authored] Spline _spline;

    /// <summary>Start and end, as shares of the length.</summary>
    public Vector2 Range { get; private set; } = new(0, 1);

    public void Draw(Vector2 range)
    {
        Range = range;
        var points = new Vector3[Math.Max(2, (int)MathF.Ceiling(_spline.Length * (range.Y - range.X) / Step) + 1)];
        for (var i = 0; i < points.Length; i++)
            points[i] = transform.InverseTransformPoint(_spline.PointAt(float.Lerp(range.X, range.Y, i / (points.Length - 1f))));
        foreach (var line in GetComponents<LineRenderer>()) line.SetPoints(points);
    }
}

/// <summary>Makes its object's spline a circle that runs counter-clockwise and rotates with the object.</summary>
public class SplineCircle : Component
{
    const int PointCount = 24;

    public void SetShape(float radius, float startAngle)
    {
        var spline = GetComponent<Spline>()!;
        if (spline.Count != PointCount)
            spline.Points = [.. Enumerable.Range(0, PointCount).Select(_ => new SceneObject("Point", transform).transform)];
        for (var i = 0; i < PointCount; i++)
            spline.Points[i].LocalPosition = radius * Vector2.UnitX.Rotate(startAngle + 360f * i / PointCount).XYZ();
        spline.IsClosed = true;
    }
}
