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
    const float Reach = 0.1f, Pace = 0.5f;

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
    /// <summary>How close it comes to the place where it wants to stand in the way, and how far that is to the left, where it hides nobody.</summary>
    const float Precision = 0.3f, Aside = 0.6f;

    [Authored, Resolved] DSVarGetter<IActor?> _concern = new();
    /// <summary>The goal follows the actor while this holds.</summary>
    [Authored] NorqTagChecker _isNoticed;
    [Authored] float _reach = 1.2f;
    /// <summary>If set, it stands in the way to the first actor of this group.</summary>
    [Authored] GenericKey? _guardedGroup;
    Steering _steering = null!;
    float _time, _heading;

    protected IActor? Concern => _concern.Value.OrNull();

    protected override void OnEnter()
    {
        base.OnEnter();
        _steering = new(MoveInput, Actor.GetFacingTransform());
        _time = 0;
        UntilExit(_steering.Stop);
        if (_concern.Value.IsAlive()) TargetPoint.Position = _concern.Value.transform.Position;
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    /// <summary>Called in every frame while the actor is noticed and within reach.</summary>
    protected virtual void OnMet(IActor actor) { }

    void OnUpdate()
    {
        var noticed = _isNoticed.ContainsTag(Actor) ? _concern.Value.OrNull() : null;
        if (noticed is not null) TargetPoint.SetPositionAndRotation(noticed.transform.Position, noticed.transform.Rotation);
        var (place, reach) = PlaceToStand();
        if (!_steering.WalkTo(place, reach, pace: 1)) return;
        if (noticed is null)
        {
            // It looks around from where it has come to a stand.
            if (_time == 0) _heading = Actor.GetFacingTransform().EulerAngles.Y;
            _steering.LookAround(_heading, (_time += Clock.Delta) * 3);
            return;
        }
        _time = 0;
        _steering.LookTo(TargetPoint.Position - Actor.GetFacingTransform().Position);
        OnMet(noticed);
    }

    protected virtual (Vector3 Place, float Reach) PlaceToStand()
    {
        var goal = TargetPoint.Position;
        if (_guardedGroup is null || ActorUtility.GetGlobalList(_guardedGroup.ID) is not [var guarded, ..]) return (goal, _reach);
        var way = (guarded.transform.Position - goal).WithY(0);
        // There must be room for it in between.
        return way.Length() <= 2 * _reach ? (goal, _reach) : (goal + Vector3.Normalize(way) * _reach - TargetPoint.Right * Aside, Precision);
    }
}

/// <summary>Looks for an intruder. If he carries loot, it takes that away from him, shows it off, and is content.</summary>
public class State_CatchThief : State_SeekConcern
{
    /// <summary>In units, and in seconds.</summary>
    const float ArmLength = 1, Pride = 2;

    [Authored] GenericKey _lootTag;
    [Authored] SceneObject _trophy;
    /// <summary>Hidden while the trophy is shown.</summary>
    [Authored] SceneObject _signs;
    /// <summary>Shown where the loot was.</summary>
    [Authored] ParticleSystem _burst;
    [Authored] AudioSource _audioSource;
    [Authored] AudioClip _sound;
    /// <summary>For how many seconds the guard will still care.</summary>
    [Authored, Resolved] DSGetter<NumericAttributeDataSet> _interest = new();

    protected override (Vector3 Place, float Reach) PlaceToStand() => Concern?.ContainsTag(_lootTag.ID) == true ? (TargetPoint.Position, ArmLength) : base.PlaceToStand();

    protected override void OnEnter()
    {
        base.OnEnter();
        Show(isTrophy: false);
    }

    protected override void OnMet(IActor actor)
    {
        if (!actor.ContainsTag(_lootTag.ID)) return;
        actor.RemoveTag(_lootTag.ID);
        Show(isTrophy: true);
        _burst.transform.Position = actor.transform.Position + new Vector3(0, 1.5f, 0);
        _burst.Restart();
        _audioSource.PlayOneShot(_sound);
        _interest.Required.Current = Pride;
    }

    void Show(bool isTrophy)
    {
        _trophy.SetActive(isTrophy);
        _signs.SetActive(!isTrophy);
    }
}

/// <summary>Goes to a dummy on the ground, and helps it up after a moment.</summary>
public class State_HelpDummy : State_SeekConcern
{
    /// <summary>In seconds.</summary>
    const float Hesitation = 1.2f;

    float _hesitated;

    protected override void OnEnter()
    {
        base.OnEnter();
        _hesitated = 0;
    }

    protected override void OnMet(IActor actor)
    {
        var life = actor.GetDataSet<ILivingDataSet>();
        if ((_hesitated += Clock.Delta) > Hesitation && life.IsDead) life.ShouldReviveTrigger = true;
    }
}

/// <summary>Hops from fright.</summary>
public class State_Hop : MonoStateComponent
{
    /// <summary>Between the slots that calculate the velocity and that move the actor.</summary>
    [Authored] ConfiguredUpdateField _update = new();
    [Authored, Resolved] DSGetter<MovementDataSet> _movementData = new();
    bool _hasHopped;

    protected override void OnEnter()
    {
        base.OnEnter();
        _hasHopped = false;
        _update.RegisterUpdate(this, OnUpdate);
        UntilExit(() => _update.UnregisterUpdate(this, OnUpdate));
    }

    void OnUpdate()
    {
        if (!_hasHopped) _movementData.Required.DesiredMoveVelocity += Vector3.UnitY;
        _hasHopped = true;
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
