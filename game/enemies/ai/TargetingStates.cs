/*
 * Keeps an enemy's targeting data current and passes the closest target to its movement, abilities
 * and aim. State_ActorDetection is the writer: on each frame it settles which actors count as
 * detected, from a timed circle search or from trigger events, and stores the nearest living one
 * in ClosestTarget. The other states read that property, either once on entry or through
 * OnClosestTargetChanged. They are linked only by the DS_ActorTargeting data set, so a state that
 * samples it on entry works with what is stored at that moment.
 */
namespace Blastrix;

/// <summary>Updates the detected actors and the closest target, by searching a circle or from a trigger.</summary>
public class State_ActorDetection : MonoStateComponent
{
    /// <summary>
    /// One buffer for all instances. DetectActors fills, reads and empties it within a single call,
    /// so nothing may keep it for later.
    /// </summary>
    static readonly List<Collider> _results = [];

    [Authored, Resolved] DSGetter<DS_ActorTargeting> _targetingData = new();

    /// <summary>Actors inside the trigger that do not have the right tags at the moment.</summary>
    readonly List<IActor> _insiders = [];
    Transform _sourceTransform = null!;
    float _nextSearchTime;

    DS_ActorTargeting Targeting => _targetingData.Required;
    bool Searches => Targeting.DetectionMode == DS_ActorTargeting.DetectionModes.SphereCast;

    protected override void OnEnter()
    {
        base.OnEnter();
        Targeting.DetectedList.Clear();
        _insiders.Clear();
        _sourceTransform = Actor.MovementTransform;
        // Zero makes the first Tick search at once instead of waiting out an interval from an
        // earlier run.
        _nextSearchTime = 0;
        RegisterUpdate(UpdateMode.Update, Tick);
        if (Searches || Targeting.Detector2D is not { } detector) return;

        detector.GetComponent<CircleCollider>()?.Radius = Targeting.DetectRadius;
        detector.onTriggerEnter += OnTriggerEnter;
        detector.onTriggerExit += OnTriggerExit;
        UntilExit(() =>
        {
            detector.onTriggerEnter -= OnTriggerEnter;
            detector.onTriggerExit -= OnTriggerExit;
        });
    }

    /// <summary>
    /// The owner is never a target. Any one forbidden tag rules an actor out, while the required
    /// tags must all be present.
    /// </summary>
    public bool IsValidTarget(IActor actor) =>
        actor != this.Owner() && !actor.HasAnyTag(Targeting.TargetMustNotHaveTags) && actor.HasAllTags(Targeting.TargetMustHaveTags);

    void Tick()
    {
        if (!IsRunning) return;
        // A living manual target replaces detection entirely. If its tags make it invalid, the
        // closest target becomes null; there is no fallback to the detected actors.
        if (Targeting.ManualFocusTarget is { } focus)
        {
            Targeting.ClosestTarget = IsValidTarget(focus) ? focus : null;
            return;
        }
        if (!Searches) SortInsiders();
        else if (Clock.Now >= _nextSearchTime) DetectActors();
        // Runs even on frames without a search, so the choice follows the movement of the actors
        // found last.
        UpdateClosestTarget();
    }

    void DetectActors()
    {
        // With a frequency of 0.5, a search at 10.0 allows the next one at 10.5.
        _nextSearchTime = Clock.Now + Targeting.SphereCastFrequency;
        Targeting.DetectedList.Clear();
        Physics.OverlapCircle(_sourceTransform.Position.XY(), Targeting.DetectRadius, Targeting.LayerMask, _results);
        // An actor with several colliders appears once for each of them, so the Contains check
        // keeps it single in the list.
        foreach (var collider in _results)
            if (collider.GetComponentInParent<Actor>() is { } actor && IsValidTarget(actor) && !Targeting.DetectedList.Contains(actor))
                Targeting.DetectedList.Add(actor);
        _results.Clear();
    }

    // Tags change while an actor stays inside the trigger.
    void SortInsiders()
    {
        // Demotes actors whose tags no longer fit, then promotes those that fit now. An actor
        // demoted by the first pass fails the same test in the second and stays put.
        Move(Targeting.DetectedList, _insiders, ifValid: false);
        Move(_insiders, Targeting.DetectedList, ifValid: true);

        void Move(List<IActor> from, List<IActor> to, bool ifValid)
        {
            // Runs backwards because RemoveAt shifts only the later items, which have been visited
            // already.
            for (var i = from.Count - 1; i >= 0; i--)
            {
                if (IsValidTarget(from[i]) != ifValid) continue;
                if (!to.Contains(from[i])) to.Add(from[i]);
                from.RemoveAt(i);
            }
        }
    }

    void UpdateClosestTarget()
    {
        IActor? closest = null;
        // Infinity lets the first living actor win. Squared distances give the same order as real
        // ones, and on a tie the earlier actor stays.
        var least = float.PositiveInfinity;
        foreach (var actor in Targeting.DetectedList)
        {
            if (!actor.IsAlive()) continue;
            var distance = Vector3.DistanceSquared(actor.MovementTransform.Position, _sourceTransform.Position);
            if (distance < least) (closest, least) = (actor, distance);
        }
        Targeting.ClosestTarget = closest;
    }

    void OnTriggerEnter(Collider other)
    {
        if (other.IsTrigger || other.GetComponentInParent<Actor>() is not { } actor || actor == this.Owner()) return;
        // The tags at this moment only pick the starting list; SortInsiders moves the actor when
        // they change.
        var list = IsValidTarget(actor) ? Targeting.DetectedList : _insiders;
        if (!list.Contains(actor)) list.Add(actor);
    }

    void OnTriggerExit(Collider other)
    {
        if (other.IsTrigger || other.GetComponentInParent<Actor>() is not { } actor) return;
        _insiders.Remove(actor);
        Targeting.DetectedList.Remove(actor);
        // Cleared here so that listeners learn of the loss now, not at the next Tick.
        if (Targeting.ClosestTarget == actor) Targeting.ClosestTarget = null;
    }
}

/// <summary>Turns the body to face the actor that was the closest target on entry. It finishes at once if there is none.</summary>
public class State_RotateTowardsTarget : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ActorTargeting> _targetingData = new();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsData = new();
    /// <summary>Degrees per second.</summary>
    [Authored] float _rotationSpeed;
    [Authored] bool _instant;
    [Authored] List<GenericKey> _shouldNotHaveKeys = [];

    Transform? _lastFoundTarget;

    protected override void OnEnter()
    {
        base.OnEnter();
        _lastFoundTarget = _targetingData.Required.ClosestTarget?.MovementTransform;
        if (_lastFoundTarget is null) FinishIfNot();
        else RegisterUpdate(UpdateMode.FixedUpdate, Turn);
    }

    void Turn()
    {
        var physics = _physicsData.Required;
        // Checked on every step, so a forbidden tag only pauses the turn, which resumes when the
        // tag is gone.
        if (!_lastFoundTarget.IsAlive() || physics.Actor!.HasAnyTag(_shouldNotHaveKeys)) return;
        // No turn is larger than 180 degrees, so the instant mode needs one step. Otherwise 90
        // degrees per second over 0.02 seconds gives 1.8 degrees.
        physics.Rigidbody!.transform.TurnTowards(_lastFoundTarget.Position.X, _instant ? 180 : _rotationSpeed * Clock.Delta);
    }
}

/// <summary>Passes the closest target on to the enemy's abilities.</summary>
public class State_SetAbilityControllerTarget : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_ActorTargeting> _targetingData = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var targeting = _targetingData.Required;
        var service = targeting.Actor!.GetService<IAbilityControllerService>();
        // The event reports only changes, so the target that is already set has to be passed by
        // hand first.
        service.SetTarget(targeting.ClosestTarget);
        targeting.OnClosestTargetChanged += service.SetTarget;
        UntilExit(() => targeting.OnClosestTargetChanged -= service.SetTarget);
    }
}

/// <summary>Points the enemy's aim at the closest target, or clears it, and can switch the aiming off until the exit.</summary>
public class State_SetAimControllerTarget : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _physicsData = new();
    [Authored, Resolved] DSGetter<DS_ActorTargeting> _targetingData = new();
    [Authored] bool _setToNull;
    [Authored] bool _returnDefaultOnExit;
    [Authored] bool _disable;
    /// <summary>The target to return to on exit.</summary>
    [Authored] Transform? _oldTarget;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_physicsData.Required.Actor!.sceneObject.GetComponentInChildren<AimControl>() is not { } aim) return;
        // Read once: the aim stays on this transform even if the closest target changes later.
        aim.Target = _setToNull ? null : _targetingData.Required.ClosestTarget?.MovementTransform;
        if (_disable) aim.Ik?.enabled = false;
        UntilExit(() =>
        {
            // This target comes from content and is not the one the aim had before entry. Without
            // the flag, the aim keeps the target set on entry.
            if (_returnDefaultOnExit) aim.Target = _oldTarget;
            if (_disable) aim.Ik?.enabled = true;
        });
    }
}
