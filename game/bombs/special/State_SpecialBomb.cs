namespace Blastrix;

/// <summary>
/// The base of bombs that work through the unit over time: drills, lasers, worms. All they change on the unit goes through
/// <see cref="Lease"/>; that, their routines and their tasks end together, whether they finish, lose control or are stopped.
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
    /// <summary>The launcher that fired the bomb.</summary>
    protected DS_BlastrixUsableItemLauncher Launcher => Actor.UserActor!.GetDataSet<DS_BlastrixUsableItemLauncher>();
    /// <summary>Cancelled when the bomb's work ends. Tasks take it once, at their start.</summary>
    protected CancellationToken Token => _cancellationTokenSource?.Token ?? new(canceled: true);

    protected override void OnEnter()
    {
        _lease.Begin(Actor);
        _cancellationTokenSource = _cancellationTokenSource.RefreshToken();
        UntilExit(EndWork);
        base.OnEnter();
    }

    /// <summary>Takes over the unit's movement. If that is refused, the state finishes and the caller must return.</summary>
    protected bool TakeControl()
    {
        if (_lease.TryTakeControl(OnControlLost)) return true;
        Finish();
        return false;
    }

    /// <summary>Called when a stronger module takes the unit, or the unit stops.</summary>
    protected virtual void OnControlLost() => Finish();

    /// <summary>Stops all routines and tasks, gives the unit back and finishes the state.</summary>
    /// <param name="checkoutReason">Also ends the bomb's run, so that the unit can fire at once.</param>
    protected void Finish(string? checkoutReason = null)
    {
        EndWork();
        if (checkoutReason is not null) Actor.CheckoutFinished(checkoutReason);
        FinishIfNot();
    }

    /// <summary>Keeps the bomb, and with it its effects, at the unit until the work ends.</summary>
    protected void FollowUnit()
    {
        MoveToUnit();
        // After the physics step and all routines, or the effects would trail a frame behind.
        RegisterUpdate(UpdateMode.LateUpdate, MoveToUnit);
        _lease.OnEnd(() => UnregisterUpdate(UpdateMode.LateUpdate, MoveToUnit));
    }

    protected void MoveToUnit() => Actor.MovementTransform.Position = UnitBody.Position.XYZ();

    /// <summary>Takes the bomb's default sub-bomb from the pool, not yet begun. The blueprint needs a sub-bomb spawner.</summary>
    protected IActor SpawnSubBomb(Vector3 position, Quaternion rotation, bool useStackedAttributes) =>
        _subBombSpawnerService.Required.SpawnSubBomb(position, rotation, useStackedAttributes);

    /// <summary>Sets off a placed sub-bomb that waits for a signal.</summary>
    protected void SetOff(IActor subBomb) => _explodeBombSignal.Raise(subBomb, Bomb.GetBombProperties(BlastrixPower));

    /// <summary>Plays a timeline, and stops it when the work ends if it is still playing.</summary>
    protected void PlayUntilEnd(BrixTimelineDataset timeline)
    {
        timeline.Play();
        _lease.OnEnd(timeline.StopIfNot);
    }

    /// <summary>Plays the launcher's timeline until the work ends, and returns it; null if the bomb's user has none.</summary>
    protected BrixTimelineDataset? PlayLauncherTimeline()
    {
        // The unit's own timeline is its way home.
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
