namespace Blastrix;

/// <summary>Draws a straight line between two transforms.</summary>
public class ZipLinePaint : Component
{
    public Transform? pointA, pointB;
    /// <summary>Width and material apply only if the object has no line renderer of its own.</summary>
    public float lineWidth = 0.02f;
    public Material? lineMaterial;
    LineRenderer _line = null!;

    protected override void WhenCreated()
    {
        _line = GetComponent<LineRenderer>() ?? AddLine();
        _line.PointCount = 2;
        WhenTicked();
    }

    protected override void WhenTicked()
    {
        if (pointA.IsAlive() && pointB.IsAlive()) (_line[0], _line[1]) = (pointA.Position, pointB.Position);
    }

    LineRenderer AddLine()
    {
        var added = sceneObject.AddComponent<LineRenderer>();
        added.Style.StartWidth = added.Style.EndWidth = lineWidth;
        added.Style.HasRoundEnds = true;
        if (lineMaterial is not null) added.SharedMaterial = lineMaterial;
        return added;
    }
}
