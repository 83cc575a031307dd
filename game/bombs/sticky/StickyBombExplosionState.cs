/*
 * Runs the flight as one routine: a short delay without checks, then rock checks at intervals
 * until one hits or the flight timer ends, then a full stop and the explosion. The timers and the
 * stuck flag live in DS_StickyBomb, where the countdown display reads them, so entry resets the
 * timers and exit clears the flag.
 */
namespace Blastrix;

/// <summary>
/// Lets the bomb fly until it touches rock, where it stops and explodes. If it touches none, it explodes after some time.
/// </summary>
public class StickyBombExplosionState : State_BombExplosionControlBase
{
    static readonly int _rock = BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.ForeGround);

    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsDataset = new();
    [Authored, Resolved] DSGetter<DS_StickyBomb> _stickyBomb = new();
    /// <summary>
    /// Two slots are enough, since only a count above zero matters.
    /// </summary>
    readonly Collider[] _colliders = new Collider[2];

    public DS_StickyBomb StickyBomb => _stickyBomb.Required;

    protected override void OnEnter()
    {
        var entry = Entry;
        base.OnEnter();
        // The base can explode and finish on entry. If that ended this run, the routine must not
        // start.
        if (entry != Entry) return;
        StickyBomb.ExplosionTimer.Reset();
        StickyBomb.ExplodeDelayTimer.Reset();
        StopRoutine(_routine);
        _routine = StartRoutine(FlyAndStick());
    }

    protected override void OnExit()
    {
        base.OnExit();
        StickyBomb.IsStuck = false;
    }

    IEnumerator FlyAndStick()
    {
        var body = _physicsDataset.Required.Rigidbody!;
        body.Type = BodyType.Dynamic;
        if (StickyBomb.UseColliderValuesForOverlap) TakeColliderShape();
        while (StickyBomb.ExplodeDelayTimer.IsRunning)
        {
            StickyBomb.ExplodeDelayTimer.Tick();
            yield return Wait.Frame;
        }

        // The flight timer ticks only from here on, so with the defaults of 0.1 and 2 a bomb can
        // fly for about 2.1 seconds.
        var (untilTouch, untilEnd) = (new Timer(StickyBomb.OverlapDelay), StickyBomb.ExplosionTimer);
        while (true)
        {
            if (untilTouch.IsRunning && untilEnd.IsRunning)
            {
                untilTouch.Tick();
                untilEnd.Tick();
            }
            else
            {
                untilTouch.Reset();
                if (TouchesRock() || untilEnd.IsFinished) break;
            }
            yield return Wait.Frame;
        }

        body.Velocity = default;
        body.AngularVelocity = 0;
        body.Type = BodyType.Kinematic;
        // If Explode ends this run before it returns, OnExit has already cleared IsStuck, and
        // setting it now would carry it into the next throw.
        var entry = Entry;
        Explode();
        if (entry == Entry) StickyBomb.IsStuck = true;
    }

    /// <summary>
    /// Scales the collider's size, not the last result, so repeated throws do not enlarge the
    /// shape. A box wins over a circle.
    /// </summary>
    void TakeColliderShape()
    {
        var (physics, sticky) = (_physicsDataset.Required, StickyBomb);
        if (physics.BoxCollider is { } box)
            (sticky.OverlapSphere, sticky.OverlapBoxSize) = (false, box.Size * sticky.ColliderOverlapMultiplier);
        else if (physics.CircleCollider is { } circle)
            (sticky.OverlapSphere, sticky.OverlapRadius) = (true, circle.Radius * sticky.ColliderOverlapMultiplier);
    }

    bool TouchesRock()
    {
        var (place, sticky) = (Actor.MovementTransform, StickyBomb);
        return (sticky.OverlapSphere
            ? Physics.OverlapCircle(place.Position.XY(), sticky.OverlapRadius, _rock, _colliders)
            : Physics.OverlapBox(place.Position.XY(), sticky.OverlapBoxSize, place.Angle, _rock, _colliders)) > 0;
    }
}
