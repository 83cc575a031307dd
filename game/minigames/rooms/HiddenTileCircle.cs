/*
 * Builds a ring from a radius and a solid share, and breaks it into pieces that fly off. Shape
 * keeps the curve, the drawn line and the collider in step, at initialization and whenever Radius
 * is set. While DestructionEnabled is on, an explosion signal makes OnExplosionReceived divide the
 * spline into stretches; Throw clones a piece for each, lets it copy its stretch and pushes it.
 * The pieces then live without the ring and destroy themselves.
 */
namespace Blastrix;

/// <summary>A ring with a gap. Once its destruction is enabled, a blast shatters it along its own curve.</summary>
public class HiddenTileCircle : Actor
{
    const float PiecesPerUnit = 0.5f, Impulse = 10, Torque = 40;

    [Authored] EventField<ExplosionSignalArgs> _explosionReceived = new();
    /// <summary>The share of the circle that is solid. The gap is at the top.</summary>
    [Authored] float _fill = 0.9f;
    [Authored] float _radius = 3;
    [Authored] SceneObject _destructionPieceBlueprint;
    [Authored] SplineCircle _curvyCircle;
    [Authored] SplineLine _rasterizedPath;
    [Authored] SplineEdgeColliderGenerator _edgeColliderGenerator;

    Spline _spline = null!;
    Quaternion _initialRotation;

    public float FromFill => 1 - _fill;

    public float Radius
    {
        get => _radius;
        set
        {
            _radius = value;
            Shape();
        }
    }

    public bool DestructionEnabled
    {
        get;
        set
        {
            field = value;
            var layer = value ? BrixLayersHelper.KnownLayers.ExplosionEffected : BrixLayersHelper.KnownLayers.Environment;
            // Both objects must change layer together. OnExplosionReceived still checks the flag
            // itself, so a signal that arrives while it is off does nothing.
            sceneObject.Layer = _edgeColliderGenerator.sceneObject.Layer = (int)layer;
        }
    }

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _spline = GetComponentInChildren<Spline>(true)!;
        _initialRotation = transform.Rotation;
        Shape();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        transform.Rotation = _initialRotation;
        DestructionEnabled = false;
        sceneObject.SetActive(true);
        _explosionReceived.Register(this, OnExplosionReceived);
    }

    protected override void OnStop()
    {
        base.OnStop();
        _explosionReceived.Unregister(this, OnExplosionReceived);
    }

    void Shape()
    {
        // Turns the start back by half the gap to centre it on the top. With a fill of 0.9 the gap
        // is 0.1 of the circle, or 36 degrees: the curve starts at 72, and the drawn part begins
        // 36 degrees further on.
        _curvyCircle.SetShape(_radius, startAngle: 90 - 180 * FromFill);
        _rasterizedPath.Draw(new(FromFill, 1));
        _edgeColliderGenerator.Range = _rasterizedPath.Range;
        _edgeColliderGenerator.GenerateEdgeCollider();
    }

    void OnExplosionReceived(EventArgs args, ExplosionSignalArgs explosion)
    {
        if (!DestructionEnabled) return;
        // A spline shorter than 2 units gives no pieces, and the ring just stops.
        var count = (_spline.Length * PiecesPerUnit).FloorToInt();
        var (step, end) = (1f / count, 0f);
        for (var i = 0; i < count; i++)
        {
            // Starts lie on an even grid while ends wander, so neighbours may overlap or leave a
            // crack. With 10 pieces the step is 0.1; if two ends fall at 0.07 and 0.14, the third
            // could be 0.21, but its piece starts at 0.2, so it is raised to 0.233 to keep a third
            // of a step.
            var (start, next) = (i * step, end + step * Chance.Range(0.7f, 1.3f));
            end = next >= start + step / 3 ? MathF.Min(next, 1) : start + step / 3;
            Throw(start, end, explosion.Position.XY());
        }
        StopIfNot();
    }

    void Throw(float start, float end, Vector2 blast)
    {
        var piece = Objects.Clone(_destructionPieceBlueprint, transform.Position, transform.Rotation);
        // Set comes before the push, because ClosestPoint below needs the collider that Set
        // shapes.
        piece.GetComponent<HiddenTileCirclePiece>()!.Set(_spline, start, end);
        var body = piece.GetComponent<Body>()!;
        body.AddForce(Impulse * blast.DirectionTo(piece.GetComponent<Collider>()!.ClosestPoint(blast)) + Vector2.UnitY, ForceMode.Impulse);
        body.AddTorque(Torque * NorqEasing.EaseInOutQuad(-1, 1, Chance.Range(-1, 1)));
    }
}

/// <summary>A piece of a broken ring. It spins for a moment, then shrinks.</summary>
public class HiddenTileCirclePiece : Component
{
    const float Step = 0.2f, ShrinkSeconds = 0.5f;

    /// <summary>Gives the piece the shape and position of a part of the track, in shares of its length.</summary>
    public void Set(Spline track, float start, float end)
    {
        // The piece moves first, because the points below are made local to its new position.
        transform.Position = track.PointAt((start + end) / 2);
        List<Vector3> points = [];
        // The end itself is left out. A stretch from 1.8 to 2.7 gives points at 1.8, 2.0, 2.2, 2.4
        // and 2.6.
        for (var distance = track.Length * start; distance < track.Length * end; distance += Step)
            points.Add(transform.InverseTransformPoint(track.PointAtDistance(distance)));
        foreach (var line in GetComponents<LineRenderer>()) line.SetPoints([.. points]);
        GetComponent<EdgeCollider>()!.Points = [.. points.Select(point => point.XY())];
        StartRoutine(Vanish());
    }

    IEnumerator Vanish()
    {
        yield return Wait.Seconds(Chance.Range(2, 2.5f));
        transform.ScaleTo(0, ShrinkSeconds);
        yield return Wait.Seconds(ShrinkSeconds);
        Objects.Destroy(sceneObject);
    }
}
