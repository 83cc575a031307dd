namespace Blastrix;

/// <summary>Pushes the bodies inside it along a spline: a conveyor belt, a current, a wind.</summary>
public class SplineForceActor : CoreActor
{
    [Authored] DS_ForceOverSpline _spline = new();

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(_spline);
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _spline.EnterFilter.Register(OnEnter);
        _spline.ExitFilter.Register(OnExit);
        StaticUpdater.onFixedUpdate += _spline.ApplyForces;
    }

    protected override void OnStop()
    {
        base.OnStop();
        _spline.EnterFilter.Unregister(OnEnter);
        _spline.ExitFilter.Unregister(OnExit);
        StaticUpdater.onFixedUpdate -= _spline.ApplyForces;
        // Their exit event is no longer received, so they would be pushed from anywhere after the next begin.
        _spline.EffectedActors.Clear();
    }

    void OnEnter(Collider collider, IActor? actor)
    {
        if (actor?.MovementTransform.GetComponent<Body>() is { } body) _spline.EffectedActors.TryAdd(actor, body);
    }

    void OnExit(Collider collider, IActor? actor)
    {
        if (actor is not null) _spline.EffectedActors.Remove(actor);
    }
}

public class DS_ForceOverSpline : DataSet
{
    public Trigger2DFilter EnterFilter, ExitFilter;
    public Spline Spline;
    public ForceMode ForceMode;
    public float Force;

    public Dictionary<IActor, Body> EffectedActors { get; } = [];

    public void ApplyForces()
    {
        foreach (var body in EffectedActors.Values)
            if (body.IsAlive()) body.AddForce(Spline.TangentAt(Spline.NearestShare(body.Position.XYZ())).XY() * Force, ForceMode);
    }
}
