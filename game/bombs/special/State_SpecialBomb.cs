namespace Blastrix;

/// <summary>
/// Base class for bombs that act through the unit over time: drills, lasers, worms. All changes to the unit go through <see cref="Lease"/>.
/// The lease, the routines and the tasks all end when the bomb finishes, loses control or is stopped.
/// </summary>
public abstract class State_SpecialBomb : State_BombExplosionControlBase
{
    [Authored] MovementLease _lease = new();
    [Authored, Resolved] DSGetter<DS_InputDataset> _inputDataset = new(DataSetInstallType.Single, DataSetAddressType.FinalUser);
    [Authored, Resolved(Optional = true)] DSGetter<ISubBombSpawnerService> _subBombSpawnerService = new();
    [Authored] EventField<BombProperties> _explodeBombSignal = new();
    CancellationTokenSource? _cancellationTokenSource;

    protected MovementLease Lease => _lease;
    protected Body UnitBody => _lease.Body;
    protected float UnitRadius => _lease.Physics.CircleCollider!.Radius;
    protected DS_InputDataset UnitInput => _inputDataset.Required;
    /// <summary>
    /// A frozen unit cannot be thrown. Rock that it sticks to releases it only two frames after the shot, so a bomb must wait before a
    /// jump.
    /// </summary>
    protected bool IsUnitFrozen => _lease.Movement.IsMovementFrozen;
    /// <summary>The launcher that fired the bomb.</summary>
    protected DS_BlastrixUsableItemLauncher Launcher => Actor.UserActor!.GetDataSet<DS_BlastrixUsableItemLauncher>();
    /// <summary>Cancelled when the bomb's work ends. A task must read it once, at its start.</summary>
    protected CancellationToken Token => _cancellationTokenSource?.Token ?? new(canceled: true);

    protected override void OnEnter()
    {
        _lease.Begin(Actor);
        _cancellationTokenSource = _cancellationTokenSource.RefreshToken();
        UntilExit(EndWork);
        base.OnEnter();
    }

    /// <summary>
    /// Takes control of the unit's movement. If that is refused, finishes the state and returns false; the caller must then return.
    /// </summary>
    protected bool TakeControl()
    {
        if (_lease.TryTakeControl(OnControlLost)) return true;
        Finish();
        return false;
    }

    /// <summary>Called when a module with a higher priority takes control of the unit, or the unit stops.</summary>
    protected virtual void OnControlLost() => Finish();

    /// <summary>Stops all routines and tasks, releases the unit and finishes the state.</summary>
    /// <param name="checkoutReason">If set, also finishes the bomb's actor, so that the unit can fire again at once.</param>
    protected void Finish(string? checkoutReason = null)
    {
        EndWork();
        if (checkoutReason is not null) Actor.CheckoutFinished(checkoutReason);
        FinishIfNot();
    }

    /// <summary>Keeps the bomb and its effects at the unit's position until the work ends.</summary>
    protected void FollowUnit()
    {
        MoveToUnit();
        // Move it after the physics step and all routines, or the effects would lag a frame behind.
        RegisterUpdate(UpdateMode.LateUpdate, MoveToUnit);
        _lease.OnEnd(() => UnregisterUpdate(UpdateMode.LateUpdate, MoveToUnit));
    }

    protected void MoveToUnit() => Actor.MovementTransform.Position = UnitBody.Position.XYZ();

    /// <summary>Takes the bomb's default sub-bomb from the pool; it has not begun yet. The blueprint needs a sub-bomb spawner.</summary>
    protected IActor SpawnSubBomb(Vector3 position, Quaternion rotation, bool useStackedAttributes) =>
        _subBombSpawnerService.Required.SpawnSubBomb(position, rotation, useStackedAttributes);

    /// <summary>Explodes a sub-bomb that waits for its signal.</summary>
    protected void SetOff(IActor subBomb) => _explodeBombSignal.Raise(subBomb, Bomb.GetBombProperties(BlastrixPower));

    /// <summary>Plays a timeline, and stops it when the work ends if it is still playing.</summary>
    protected void PlayUntilEnd(BrixTimelineDataset timeline)
    {
        timeline.Play();
        _lease.OnEnd(timeline.StopIfNot);
    }

    /// <summary>Plays the launcher's timeline until the work ends, and returns it; null if there is none.</summary>
    protected BrixTimelineDataset? PlayLauncherTimeline()
    {
        // The timeline of the unit itself is not a launcher's: it is the unit's way home.
        if (Actor.UserActor == Actor.FinalUser || Actor.UserActor!.TryGetDataSet<BrixTimelineDataset>() is not { } timeline) return null;
        PlayUntilEnd(timeline);
        return timeline;
    }

    void EndWork()
    {
        StopAllRoutines();
        _cancellationTokenSource = _cancellationTokenSource.CancelAndDispose();
        _lease.Dispose();
    }
}
