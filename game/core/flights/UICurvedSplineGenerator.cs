namespace Blastrix;

/// <summary>Places the control points of one flight path.</summary>
public class UICurvedSplineGenerator : Component
{
    public Transform FirstControlPoint;
    /// <summary>Null for a straight path.</summary>
    public Transform? SecondControlPoint;
    public Transform ThirdControlPoint;
    public Spline TrackSpline;
    /// <summary>Position of the middle point along the straight line, from 0 to 1.</summary>
    public float SecondPosMovementPoint = 0.2f;

    /// <param name="cross">How far the path curves to the left, or to the right if inverted, as a share of its length.</param>
    public void GenerateSpline(Vector3 startPos, Vector3 endPos, float cross, bool isInverted)
    {
        var way = endPos - startPos;
        var left = new Vector3(-way.Y, way.X, 0);
        FirstControlPoint.Position = startPos;
        SecondControlPoint?.Position = startPos + way * SecondPosMovementPoint + left * (isInverted ? -cross : cross);
        ThirdControlPoint.Position = endPos;
    }
}
