namespace Blastrix;

/// <summary>Lets an actor think with another mind.</summary>
public class State_ChangeMind : MonoStateComponent
{
    [Authored] SceneObject _mind;
    [Authored, Resolved] DSVarGetter<SceneObject?> _current = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _current.Value = _mind;
    }
}

/// <summary>Where a guard on patrol stops.</summary>
public struct PatrolStop()
{
    public Vector2 Place;
    /// <summary>In degrees.</summary>
    public float Heading;
    public float Seconds = 6;
}

/// <summary>Walks from stop to stop, and looks around at each. It begins with the nearest one.</summary>
public class State_Patrol : TarvosSplineMoveMind
{
    const float Reach = 0.1f, Pace = 0.8f;

    [Authored] List<PatrolStop> _stops = [];
    Steering _steering = null!;
    int _next;
    float _time;

    protected override void OnEnter()
    {
        base.OnEnter();
        var body = Actor.GetFacingTransform();
        _steering = new(MoveInput, body);
        _next = _stops.IndexOf(_stops.MinBy(stop => Vector2.Distance(stop.Place, new(body.Position.X, body.Position.Z))));
        _time = 0;
        UntilExit(_steering.Stop);
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate()
    {
        var stop = _stops[_next];
        if (!_steering.WalkTo(new(stop.Place.X, 0, stop.Place.Y), Reach, Pace)) return;
        _steering.LookAround(stop.Heading, _time);
        if ((_time += Clock.Delta) < stop.Seconds) return;
        _next = (_next + 1) % _stops.Count;
        _time = 0;
    }
}

/// <summary>Goes to where the user last noticed the actor that concerns it, and looks for it there.</summary>
public class State_SeekConcern : TarvosPathfindingMoveMind
{
    [Authored, Resolved] DSVarGetter<IActor?> _concern = new();
    /// <summary>The destination follows the actor while this check succeeds.</summary>
    [Authored] NorqTagChecker _isNoticed;
    [Authored] float _reach = 1.2f;
    Steering _steering = null!;
    float _time, _heading;

    protected override void OnEnter()
    {
        base.OnEnter();
        _steering = new(MoveInput, Actor.GetFacingTransform());
        _time = 0;
        UntilExit(_steering.Stop);
        if (_concern.Value.IsAlive()) TargetPoint.Position = _concern.Value.transform.Position;
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate()
    {
        var isNoticed = _isNoticed.ContainsTag(Actor) && _concern.Value.IsAlive();
        if (isNoticed) TargetPoint.Position = _concern.Value!.transform.Position;
        if (!_steering.WalkTo(TargetPoint.Position, _reach, pace: 1)) return;
        if (isNoticed)
        {
            _time = 0;
            _steering.LookTo(TargetPoint.Position - Actor.GetFacingTransform().Position);
            return;
        }
        // Look around from the direction in which the guard has stopped.
        if (_time == 0) _heading = Actor.GetFacingTransform().EulerAngles.Y;
        _steering.LookAround(_heading, (_time += Clock.Delta) * 3);
    }
}

/// <summary>Colours the cone of an alarmed guard.</summary>
public class State_AlarmSight : MonoStateComponent
{
    [Authored] SightCone _cone;

    protected override void OnEnter()
    {
        base.OnEnter();
        _cone.IsAlarmed = true;
        UntilExit(() => _cone.IsAlarmed = false);
    }
}
