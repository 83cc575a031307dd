/*
 * Each pass walks through the group and compares the answer of IsInside with the set of detected
 * actors; Enter and Leave raise events only where the two differ. The area's rectangle is cached
 * and worked out again when the object moves or changes scale. Disabling the area reports an exit
 * for each actor still inside, so listeners can pair enters with exits. SM_ActorDetectionArea
 * turns the change between empty and occupied into a switch between two states.
 */
namespace Blastrix;

/// <summary>
/// Tracks which members of a global group are inside it. It polls every few frames instead of using triggers, so it also finds actors
/// without a collider and stays cheap.
/// </summary>
public class ActorDetectingArea : Component
{
    public enum RunFrequency { HighFrequency = 0, MidFrequency = 1, LowFrequency = 2 }

    /// <summary>
    /// Compared with squared distances, so it stands for a shift of 0.00001 units.
    /// </summary>
    const float SameWithin = 1e-10f;

    [Authored] GenericKey _detectedActorGroupKey;
    [Authored] RunFrequency _runFrequency = RunFrequency.MidFrequency;
    [Authored] bool _useCustomDetectionArea;
    /// <summary>Relative to the object.</summary>
    [Authored] Rect _customDetectionArea = new(-0.5f, -0.5f, 1, 1);
    Collider? _detectionCollider;
    /// <summary>
    /// In world space. It decides when a custom area is set or there is no collider of its own.
    /// </summary>
    Rect _detectionArea;
    Vector2 _lastPosition, _lastScale;
    int _interval, _nextPass;

    public event Action<bool, IActor>? onHasAnyDetectedActorChanged;
    public event Action<IActor, Collider?>? onActorEnter;
    public event Action<IActor, Collider?>? onActorExit;

    /// <summary>The detected actors with the collider at which each can be hit; null for actors without a collider.</summary>
    public Dictionary<IActor, Collider?> DetectedColliderCache { get; } = [];
    public HashSet<IActor> DetectedActors { get; } = [];
    public bool HasAnyDetectedActor => DetectedActors.Count > 0;

    /// <summary>A change takes effect when the area is next enabled.</summary>
    public RunFrequency RunFrequencySetting { get => _runFrequency; set => _runFrequency = value; }

    public void SetCustomDetectionArea(Rect area)
    {
        _customDetectionArea = area;
        _useCustomDetectionArea = true;
    }

    /// <summary>
    /// A custom area takes precedence over the collider. Without either, the rectangle from
    /// UpdateArea is used.
    /// </summary>
    public bool Contains(Vector2 point) =>
        !_useCustomDetectionArea && _detectionCollider.IsAlive() ? _detectionCollider.Contains(point) : _detectionArea.Contains(point);

    protected override void WhenCreated() => _detectionCollider = GetComponent<Collider>();

    protected override void WhenEnabled()
    {
        _interval = _runFrequency switch
        {
            RunFrequency.HighFrequency => 1,
            RunFrequency.MidFrequency => 10,
            RunFrequency.LowFrequency => 60,
            _ => 5,
        };
        // Enabled at frame 100 with MidFrequency, the area detects at 100, then at 110, 120 and so
        // on.
        _nextPass = Clock.Frame + _interval;
        Detect();
    }

    protected override void WhenTicked()
    {
        if (Clock.Frame < _nextPass) return;
        _nextPass = Clock.Frame + _interval;
        Detect();
    }

    protected override void WhenDisabled()
    {
        IActor? last = null;
        // Goes through a copy, because a listener may change the set, which would break a loop
        // over the set itself.
        foreach (var actor in DetectedActors.ToArray())
        {
            last = actor;
            onActorExit?.Invoke(actor, ColliderOf(actor));
        }
        // Cleared only after the exit events, so during them HasAnyDetectedActor is still true.
        // The event for the empty area follows and names the last actor reported.
        DetectedActors.Clear();
        if (last is not null) onHasAnyDetectedActorChanged?.Invoke(false, last);
    }

    void Detect()
    {
        // Fetched by key in each pass, which also creates the list if no actor has joined the
        // group yet.
        var group = ActorUtility.GetOrCreateActorGroupList(_detectedActorGroupKey.ID);
        UpdateArea();
        // A listener can switch the area off, or change the group.
        for (var i = 0; i < group.Count && IsActiveAndEnabled; i++)
        {
            var actor = group[i];
            if (IsInside(actor)) Enter(actor);
            else Leave(actor);
        }
    }

    void Enter(IActor actor)
    {
        // Add returns false for an actor that is already inside, so a stay raises one enter event,
        // however many passes it lasts.
        if (!DetectedActors.Add(actor)) return;
        onActorEnter?.Invoke(actor, ColliderOf(actor));
        // A count of 1 right after adding means that the area was empty before. Listeners get the
        // actor's own event first, then this one.
        if (DetectedActors.Count == 1) onHasAnyDetectedActorChanged?.Invoke(true, actor);
    }

    void Leave(IActor actor)
    {
        if (!DetectedActors.Remove(actor)) return;
        onActorExit?.Invoke(actor, ColliderOf(actor));
        if (DetectedActors.Count == 0) onHasAnyDetectedActorChanged?.Invoke(false, actor);
    }

    /// <summary>
    /// Looks for the component once per actor and stores a null result too, so actors without a
    /// collider are not searched again in each pass. The stored collider may have been destroyed
    /// since, hence the check on return.
    /// </summary>
    Collider? ColliderOf(IActor actor)
    {
        if (!DetectedColliderCache.TryGetValue(actor, out var collider))
            DetectedColliderCache[actor] = collider = actor.MovementTransform.sceneObject.GetComponent<Collider>();
        return collider.OrNull();
    }

    /// <summary>
    /// An actor is hidden while at least one requester is listed in its physics data. Otherwise the
    /// test depends on what exists: two colliders must touch and both be enabled; a collider
    /// against the rectangle needs only overlapping bounds; an actor without a collider counts by
    /// its position alone.
    /// </summary>
    bool IsInside(IActor actor)
    {
        if (actor.TryGetDataSet<BasePhysicsDataSet>(out var physics) && physics.ActorDetectingAreaInvisibleRequesters.Count > 0)
            return false;
        // Null makes the test below use the rectangle, so a custom area also overrides a collider
        // on this object.
        var own = _useCustomDetectionArea ? null : _detectionCollider.OrNull();
        if (ColliderOf(actor) is { } other)
            return own is null ? _detectionArea.Overlaps(other.Bounds.ToRect())
                : own.IsActiveAndEnabled && other.IsActiveAndEnabled && own.Touches(other);
        return Contains(actor.MovementTransform.Position.XY());
    }

    void UpdateArea()
    {
        var (position, scale) = (transform.Position.XY(), transform.LocalScale.XY());
        if (Vector2.DistanceSquared(position, _lastPosition) < SameWithin && Vector2.DistanceSquared(scale, _lastScale) < SameWithin)
            return;
        (_lastPosition, _lastScale) = (position, scale);
        // The custom rectangle is shifted by the position but neither scaled nor rotated: at (10,
        // 5), the default one starts at (9.5, 4.5) and keeps its size of 1 by 1.
        _detectionArea = _useCustomDetectionArea ? new(position + _customDetectionArea.Min, _customDetectionArea.Size)
            : _detectionCollider.IsAlive() ? _detectionCollider.Bounds.ToRect()
            : RectUtility.PointRect(position, transform.WorldScale.XY());
    }
}

/// <summary>Runs one state while there is an actor in the area, and another one while it is empty.</summary>
public class SM_ActorDetectionArea : BranchMonoStateComponent
{
    [Authored] StateField _hasAnyActorInAreaState = new();
    [Authored] StateField _noActorInAreaState = new();
    [Authored] ActorDetectingArea _actorDetectingArea;

    /// <summary>
    /// Asks the area directly, because its event reports only changes and would say nothing about
    /// actors that were inside before this state was entered.
    /// </summary>
    protected override IActorState InitialState => StateFor(_actorDetectingArea.HasAnyDetectedActor);

    protected override void OnInitialize(ISOPool? pool)
    {
        _hasAnyActorInAreaState.InitializeIfNeedsInitialize(pool);
        _noActorInAreaState.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _actorDetectingArea.onHasAnyDetectedActorChanged += OnChanged;
        UntilExit(() => _actorDetectingArea.onHasAnyDetectedActorChanged -= OnChanged);
    }

    /// <summary>
    /// The actor does not matter here, only whether the area is occupied. If the matching state is
    /// already entered, it is left running.
    /// </summary>
    void OnChanged(bool hasAny, IActor actor) => SwitchStateIfNotEntered(StateFor(hasAny));

    IActorState StateFor(bool hasAny) => (hasAny ? _hasAnyActorInAreaState : _noActorInAreaState).State;
}
