namespace Blastrix;

/// <summary>Walks and turns a guard.</summary>
public class GuardLegs : Component
{
    /// <summary>Units and degrees per second.</summary>
    const float WalkSpeed = 1.3f, TurnSpeed = 200;

    [Authored] AnimationPlayer _player;
    [Authored] AnimationClip _standing;
    [Authored] AnimationClip _walking;
    AnimationClip? _playing;

    protected override void WhenStarted() => Play(_standing);

    /// <summary>Continues towards a place. Returns true if it is within reach.</summary>
    public bool WalkTo(Vector3 place, float reach)
    {
        var way = place.WithY(0) - transform.Position.WithY(0);
        if (way.Length() <= reach)
        {
            Play(_standing);
            return true;
        }
        Play(_walking);
        if (TurnTo(way)) transform.Position += Vector3.Normalize(way) * Math.Min(way.Length(), WalkSpeed * Clock.Delta);
        return false;
    }

    /// <summary>Continues to turn into a horizontal direction. Returns true if it has almost reached it.</summary>
    public bool TurnTo(Vector3 direction)
    {
        var goal = float.RadiansToDegrees(MathF.Atan2(direction.X, direction.Z));
        var heading = transform.EulerAngles.Y;
        var left = MathF.IEEERemainder(goal - heading, 360);
        var step = TurnSpeed * Clock.Delta;
        transform.EulerAngles = new(0, heading + Math.Clamp(left, -step, step), 0);
        return MathF.Abs(left) < 20;
    }

    void Play(AnimationClip clip)
    {
        if (clip == _playing) return;
        _playing = clip;
        _player.Play(clip, fade: 0.2f);
    }
}

/// <summary>Stands at its post, and looks to the left and to the right.</summary>
public class State_KeepWatch : MonoStateComponent
{
    /// <summary>In degrees, and the seconds for there and back.</summary>
    const float Sweep = 32, Period = 9;

    [Authored] GuardLegs _legs;
    Vector3? _post;
    float _heading, _time;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_post is null) (_post, _heading) = (_legs.transform.Position, _legs.transform.EulerAngles.Y);
        _time = 0;
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate()
    {
        if (!_legs.WalkTo(_post!.Value, 0.05f)) return;
        _time += Clock.Delta;
        var (x, z) = MathF.SinCos(float.DegreesToRadians(_heading + Sweep * MathF.Sin(_time * MathF.Tau / Period)));
        _legs.TurnTo(new(x, 0, z));
    }
}

/// <summary>Keeps an eye on an intruder.</summary>
public class State_WatchIntruder : MonoStateComponent
{
    [Authored] GuardLegs _legs;
    [Authored] SightCone _cone;
    [Authored, Resolved] DSVarGetter<IActor?> _concern = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _cone.IsAlarmed = true;
        UntilExit(() => _cone.IsAlarmed = false);
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate()
    {
        if (_concern.Value.IsAlive()) _legs.TurnTo(_concern.Value.transform.Position - _legs.transform.Position);
    }
}

/// <summary>Goes to a dummy on the ground, and helps it up.</summary>
public class State_HelpDummy : MonoStateComponent
{
    const float Reach = 1.1f;

    [Authored] GuardLegs _legs;
    [Authored, Resolved] DSVarGetter<IActor?> _concern = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate()
    {
        if (!_concern.Value.IsAlive() || !_concern.Value.TryGetDataSet<ILivingDataSet>(out var life)) return;
        if (_legs.WalkTo(_concern.Value.transform.Position, Reach) && life.IsDead) life.ShouldReviveTrigger = true;
    }
}
