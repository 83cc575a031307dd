namespace Blastrix;

/// <summary>Places the control points of one flight path.</summary>
public class UICurvedSplineGenerator : Component
{
    public Transform FirstControlPoint;
    /// <summary>Null for a straight path.</summary>
    public Transform? SecondControlPoint;
    public Transform ThirdControlPoint;
    public Spline TrackSpline;
    /// <summary>Where along the straight line the middle point sits, as a share of it.</summary>
    public float SecondPosMovementPoint = 0.2f;

    /// <param name="cross">The bulge to the left of the way, or to the right if inverted, as a share of its length.</param>
    public void GenerateSpline(Vector3 startPos, Vector3 endPos, float cross, bool isInverted)
    {
        var way = endPos - startPos;
        var left = new Vector3(-way.Y, way.X, 0);
        FirstControlPoint.Position = startPos;
        SecondControlPoint?.Position = startPos + way * SecondPosMovementPoint + left * (isInverted ? -cross : cross);
        ThirdControlPoint.Position = endPos;
    }
}
