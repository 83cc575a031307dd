namespace Blastrix;

/// <summary>Requests a pipe ride between two sections, which are identified by their items.</summary>
public readonly record struct TravelRequestArgs(ItemKeyProvider FromPlatform, ItemKeyProvider ToPlatform);

/// <summary>The route of a pipe ride, with its visuals and sounds.</summary>
public class DS_SectionTravel : DataSet
{
    /// <summary>The maximum distance between two points of the visible pipe.</summary>
    const float LineStep = 0.4f;
    const float DownwardMargin = 20;

    public Spline Spline;
    /// <summary>The lengths of the straight parts at both ends.</summary>
    public float EnterPointsDistance, ExitPointsDistance;
    /// <summary>Multiplied by the strength of a bend, this is its distance from the previous bend.</summary>
    public float CurvePointsDistance = 1;
    /// <summary>Range of the distance of a bend from the straight line.</summary>
    public Vector2 CurveStrengthRange = Vector2.One;
    public float MoveSpeed = 20;
    public AudioSource MovementStartSound;
    public SpriteRenderer DarkenLayer;
    public LineRenderer PipeLineRenderer, PipeLineRendererShadow;
    /// <summary>Follows the unit through the pipe.</summary>
    public Light Light;
    public Color DarkenOverlayColor;
    public ParticleSystem ThrowingParticle;
    public TimelineDirector? SuckingFeedback, ExitFeedback;
    public GenericKey SuckingCameraKey, PipeMovingCameraKey;
    /// <summary>The panel during the ride, and the HUD that it replaces.</summary>
    public GenericKey TravelingPanelKey, GameFocusedKey;

    /// <summary>Creates a winding route between the two ends, and the background behind it.</summary>
    public void BuildRoute(ITravelPipeController from, ITravelPipeController to)
    {
        Spline.SetPositions(ControlPoints(from.PipeStartPoint, to.ExitPoint).Select(point => point.XYZ(Spline.transform.Position.Z)));
        var points = new Vector3[(int)(Spline.Length / LineStep) + 2];
        for (var i = 0; i < points.Length; i++) points[i] = Spline.PointAt(i / (points.Length - 1f));
        PipeLineRenderer.SetPoints(points);
        PipeLineRendererShadow.SetPoints(points);
        ThrowingParticle.transform.SetPositionAndRotation(to.ExitPoint.Position, to.ExitPoint.Rotation);

        var (start, end) = (from.EnterPoint.Position.Y, to.ExitPoint.Position.Y);
        var (top, bottom) = start > end ? (start + DownwardMargin, end - DownwardMargin) : (end, start);
        DarkenLayer.SetSizeConsideringSprite(top - bottom, isWorldSize: false);
        DarkenLayer.transform.Position = new(0, (top + bottom) / 2, -0.01f);
    }

    public void ShowRoute(bool isShown)
    {
        foreach (var part in new Component[] { Spline, PipeLineRenderer, PipeLineRendererShadow, DarkenLayer, Light })
            part.sceneObject.SetActive(isShown);
    }

    IEnumerable<Vector2> ControlPoints(Transform entrance, Transform exit)
    {
        var (start, end) = (entrance.Position.XY(), exit.Position.XY());
        yield return start;
        yield return start + entrance.Up.XY() * EnterPointsDistance;

        var along = Vector2.Normalize(end - start);
        var side = new Vector2(-along.Y, along.X);
        var limit = Vector2.Distance(start, end) - ExitPointsDistance - CurvePointsDistance * CurveStrengthRange.Y;
        for (var distance = EnterPointsDistance; distance < limit; side = -side)
        {
            var strength = Chance.Range(CurveStrengthRange.X, CurveStrengthRange.Y);
            distance += strength * CurvePointsDistance;
            yield return start + along * distance + side * strength;
        }

        yield return end - exit.Up.XY() * ExitPointsDistance;
        yield return end;
    }
}

public class MNF_SectionTravel : TemplateSingleDataManifest<DS_SectionTravel>;
