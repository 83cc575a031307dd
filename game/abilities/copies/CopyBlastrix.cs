/*
 * Pulls a physics actor towards a followed unit's position plus Offset, with a force that depends
 * on the distance. StartFollow needs an initialized copy; it drops the previous unit, subscribes
 * to the new one and starts the Follow and ShowTrail routines. Item counts stay in step through
 * onItemChanged, whereas attributes are copied once per StartFollow. Bomb uses arrive in
 * OnBlastrixUsed, and Repeat throws them again after a delay. StopListening undoes the
 * subscriptions, both before a new follow and on stop.
 */
namespace Blastrix;

/// <summary>A copy that flies beside a unit, mirrors its inventory and attributes, and repeats its bombs a moment later.</summary>
public class CopyBlastrix : CoreActor
{
    const int MinDelayFrames = 10, MaxDelayFrames = 29;

    [Authored] Actor _skinActor;
    [Authored] TrailRenderer _trailRenderer;
    /// <summary>The force as a share of the maximum, over the distance as a share of <see cref="_maxDistance"/>.</summary>
    [Authored] AnimationCurve _forceOverDistanceCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] float _maxDistance = 10;
    [Authored] float _maxForce = 10;
    [Authored] Actor? _followedTransform;
    [Authored] Vector2 _offset;
    /// <summary>Extra upward force while the copy has to rise.</summary>
    [Authored] float _negativeGravityForce = 1;
    [Authored] float _trailDuration = 0.5f;
    /// <summary>The items whose counts it mirrors.</summary>
    [Authored] ItemRepresentationList _bombItemRepresentations;
    [Authored] ItemKeyProvider[] _usageAllowedBombs = [];
    [Authored] DSGetter<INumericAttribute>[] _copiedAttributes = [];
    /// <summary>If true, follows <see cref="_followedTransform"/> as soon as it begins.</summary>
    [Authored] bool _autoStart;
    /// <summary>
    /// This and the next two fields are set in OnInitialize and must not be used earlier.
    /// </summary>
    DS_InputDataset _inputDataset = null!;
    DS_Blastrix _blastrix = null!;
    IInventory _selfInventory = null!;
    /// <summary>
    /// The followed data sets are null if nothing is followed or the unit lacks them; the copy then
    /// flies without mirroring that part.
    /// </summary>
    DS_InputDataset? _followedInputDataset;
    DS_Blastrix? _followedBlastrix;
    IInventory? _followedInventory;
    Routine? _followRoutine, _trailRoutine;

    /// <summary>The target position relative to the followed unit.</summary>
    public Vector2 Offset { get => _offset; set => _offset = value; }
    public Body Body { get; private set; } = null!;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        SetDataSet(new DS_BlastrixMovementModule { FuelConsumption = 0, ModulePriority = MovementModulePriority.Ability });
        Body = GetDataSet<BasePhysicsDataSet>().Rigidbody!;
        _inputDataset = GetDataSet<DS_InputDataset>();
        _blastrix = GetDataSet<DS_Blastrix>();
        _selfInventory = GetDataSet<IInventory>();
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        _skinActor.InitializeIfNot();
        _skinActor.UserActor = this;
        _skinActor.BeginIfNot();
        if (_autoStart && _followedTransform.IsAlive()) StartFollow(_followedTransform);
    }

    protected override void OnStop()
    {
        base.OnStop();
        // Also cancels bombs that are still waiting in Repeat.
        StopAllRoutines();
        _skinActor.StopIfNot();
        StopListening();
    }

    public void StartFollow(Actor followedActor)
    {
        _followedTransform = followedActor;
        GetDataSet<IBlastrixMovementController>().TryRequestTakeControl(this);
        // Must run before the fields below are replaced, or the handlers would stay on the
        // previous unit and its bombs would be repeated too.
        StopListening();
        _followedInputDataset = followedActor.TryGetDataSet<DS_InputDataset>();
        _followedBlastrix = followedActor.TryGetDataSet<DS_Blastrix>();
        _followedBlastrix?.onBlastrixUsedUsableItem += OnBlastrixUsed;
        MirrorInventory(followedActor.TryGetDataSet<IInventory>());
        CopyAttributes(followedActor);
        RefreshFollow();
    }

    /// <summary>
    /// Restarts the flight and the trail but leaves the subscriptions, items and attributes alone.
    /// The old routines are stopped first, because two running Follow loops would apply the force
    /// twice.
    /// </summary>
    public void RefreshFollow()
    {
        StopRoutine(_followRoutine);
        StopRoutine(_trailRoutine);
        _followRoutine = StartRoutine(Follow());
        _trailRoutine = StartRoutine(ShowTrail());
    }

    void StopListening()
    {
        _followedBlastrix?.onBlastrixUsedUsableItem -= OnBlastrixUsed;
        _followedInventory?.onItemChanged -= OnItemChangedInFollowed;
        (_followedBlastrix, _followedInventory) = (null, null);
    }

    void MirrorInventory(IInventory? followed)
    {
        // Starts from an empty inventory, so nothing remains from a previous unit. If the new one
        // has no inventory, it stays empty.
        _selfInventory.RemoveAll(saveImmediately: true);
        if (followed is null) return;
        // Takes over the present counts through the same handler that later receives the changes.
        foreach (var key in _bombItemRepresentations.KeyDictionary.Keys) OnItemChangedInFollowed(key, followed.GetItemCount(key));
        _followedInventory = followed;
        followed.onItemChanged += OnItemChangedInFollowed;
    }

    void OnItemChangedInFollowed(string key, int count)
    {
        // Changes to items outside the list are ignored.
        if (_bombItemRepresentations.KeyDictionary.ContainsKey(key)) _selfInventory.SetItemCount(key, count, saveImmediately: false);
    }

    void CopyAttributes(Actor followed)
    {
        foreach (var getter in _copiedAttributes)
        {
            if (!getter.TryGetDataSet(followed)) continue;
            // The getter has just been resolved for the followed unit. Keep its attribute in a
            // local before the same getter is asked for the copy's own.
            var original = getter.Required;
            // The limits are assigned before the value they bound, so no value is written while
            // the old limits still apply.
            var own = getter.GetDataSet(this)!;
            (own.BaseMin, own.BaseMax, own.Base) = (original.BaseMin, original.BaseMax, original.Base);
            (own.CurrentMin, own.CurrentMax, own.Current) = (original.CurrentMin, original.CurrentMax, original.Current);
        }
    }

    IEnumerator Follow()
    {
        while (_followedTransform.IsAlive())
        {
            var (position, place) = (MovementTransform.Position.XY(), _followedTransform.MovementTransform.Position.XY() + _offset);
            // At a distance of 5 with a maximum of 10 the share is 0.5, and the default linear
            // curve then gives half of _maxForce. The share is not capped, so it exceeds 1 beyond
            // the maximum distance.
            var (direction, share) = (position.DirectionTo(place), Vector2.Distance(position, place) / _maxDistance);
            var force = direction * _forceOverDistanceCurve.Evaluate(share) * _maxForce;
            // Grows with the steepness of the climb and adds nothing when the target is level or
            // below.
            force.Y += MathF.Max(0, direction.Y) * _negativeGravityForce;

            // While the player steers one of the unit's bombs, the copy steers its own in the same way.
            var steering = _followedBlastrix?.ActiveUsableInstance is null ? default : _followedInputDataset?.InputDirection ?? default;
            // Writes the input that a player would otherwise give. Without steering, the direction
            // points to the target place.
            _inputDataset.HasInput = true;
            (_inputDataset.InputDirection, _inputDataset.Input) = (steering != default ? steering : direction, share);
            _inputDataset.HasDirectionalInput = true;
            Body.AddForce(force);
            yield return Wait.Step;
        }
    }

    IEnumerator ShowTrail()
    {
        _trailRenderer.IsEmitting = true;
        yield return Wait.Seconds(_trailDuration);
        _trailRenderer.IsEmitting = false;
    }

    /// <summary>
    /// Each use gets its own routine, so several repeats can wait at once.
    /// </summary>
    void OnBlastrixUsed(BlastrixUseBombRequestArgs use) => StartRoutine(Repeat(use));

    IEnumerator Repeat(BlastrixUseBombRequestArgs use)
    {
        // The delay is drawn anew for each bomb, so several copies of one unit seldom throw in the
        // same frame.
        for (var frames = Chance.Range(MinDelayFrames, MaxDelayFrames + 1); frames > 0; frames--) yield return Wait.Frame;
        if (!TryGetService<IBlastrixExplosionController>(out var explosions)) yield break;
        // Selection and direction are mirrored before the check below, so they also change for a
        // bomb that the copy may not throw. The direction is the followed unit's at this moment,
        // not at the original use.
        _blastrix.SelectedBombKey = use.UsedBombItemKeyProvider;
        if (_followedInputDataset is not null) _inputDataset.InputDirection = _followedInputDataset.InputDirection;
        if (!_usageAllowedBombs.Contains(use.UsedBombItemKeyProvider)) yield break;
        // The request is copied with this actor as requester. References to the original unit are
        // cleared, as is its callback, which would otherwise run a second time.
        explosions.TryExplode(
            use with { Requester = this, ByPassCooldown = true, CustomUser = null, OnBeforeBegin = null, UsingBlastrix = null }, out _);
    }
}
