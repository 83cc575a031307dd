/*
 * Runs a chamber's attack until its completion is saved, and shows its progress as a branch state
 * and a minimap icon. State_InterLayerAttackRequestRunner reacts to the unit's presence: it copies
 * the chamber's requests into a queue and starts one attacker at a time, the next when the current
 * one cancels or finishes. It shares progress through IsAttackRunning on the layer data and
 * AttackCompleted on the persistent data, which the other two states read. Complete sets
 * AttackCompleted before it clears IsAttackRunning. In the reverse order, SM_InterLayerAttack
 * would briefly go back to the branch for a waiting attack.
 */
namespace Blastrix;

/// <summary>Runs one state before the chamber's attack, one during it, and one when it is completed or there is none.</summary>
public class SM_InterLayerAttack : BranchMonoStateComponent
{
    [Authored] StateField _attackNotCompleted = new(), _attackRunning = new(), _attackCompletedOrNotExist = new();
    [Authored, Resolved] DSGetter<DS_InterLayer> _interLayer = new();
    [Authored, Resolved] DSGetter<DS_InterLayerPersistent> _interLayerPersistent = new();
    /// <summary>
    /// An empty state to start in, so that none of the three authored branches is picked before
    /// Choose has read the chamber's data.
    /// </summary>
    readonly AmbrelEmptyState _initialState = new(true, "Initial");

    protected override IActorState InitialState => _initialState;

    protected override void OnInitialize(ISOPool? pool)
    {
        _attackNotCompleted.InitializeIfNeedsInitialize(pool);
        _attackRunning.InitializeIfNeedsInitialize(pool);
        _attackCompletedOrNotExist.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var (layer, saved) = (_interLayer.Required, _interLayerPersistent.Required);
        // Called by hand once, because the event reports later changes but not the value at entry.
        Choose(Actor, layer.IsAttackRunning);
        layer.onIsAttackRunningChanged += Choose;
        saved.onAttackCompleted += OnCompleted;
        UntilExit(() =>
        {
            layer.onIsAttackRunningChanged -= Choose;
            saved.onAttackCompleted -= OnCompleted;
        });
    }

    /// <summary>
    /// A running attack takes precedence over the saved flag. If nothing runs, HasAttack true with
    /// AttackCompleted false gives the waiting branch, while a chamber without an attack shares the
    /// branch of a completed one.
    /// </summary>
    void Choose(IActor? chamber, bool isRunning)
    {
        var isWaiting = _interLayer.Required.HasAttack && !_interLayerPersistent.Required.AttackCompleted;
        SwitchStateIfNotEntered((isRunning ? _attackRunning : isWaiting ? _attackNotCompleted : _attackCompletedOrNotExist).State);
    }

    void OnCompleted(IActor chamber) => SwitchStateIfNotEntered(_attackCompletedOrNotExist.State);
}

/// <summary>
/// Locks the chamber and runs its attack actors in sequence while the unit is inside. After the last one, the attack stays completed. If
/// the unit leaves before that, the attack starts again on the next entry.
/// </summary>
public class State_InterLayerAttackRequestRunner : InterLayerPresenceFollower
{
    [Authored, Resolved] DSGetter<DS_InterLayerPersistent> _interLayerPersistent = new();
    [Authored, Resolved] DSGetter<ActorUserDataSet> _actorUserDataSet = new();
    [Authored] EventField<IActor> _attackCompleted = new();
    /// <summary>Cancels the running attack actor and unlocks the chamber, without completing the attack.</summary>
    [Authored] EventField _forceRemoveAttackRequest = new();
    readonly Queue<InterLayerRunPack> _attackRequestingActorsQueue = [];
    readonly List<IActor> _runningActors = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_forceRemoveAttackRequest, OnForceRelease);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Takes the same path as the unit leaving: stops the attackers, clears the running flag
        // and removes this actor's lock.
        Evaluate(isInside: false);
    }

    protected override void WhenQuitting()
    {
        if (IsRunning) StopRun();
    }

    protected override void Evaluate(bool isInside)
    {
        // A completed attack is not started again, whether the unit enters now or was inside when
        // this state was entered.
        if (!isInside || _interLayerPersistent.Required.AttackCompleted)
        {
            StopRun();
            InterLayer.LockRequestingActors.Remove(Actor);
            return;
        }
        _attackRequestingActorsQueue.Clear();
        // Set before StartNext, because an empty request list completes the attack at once and
        // clears the flag there. Set afterwards, it would stay true.
        InterLayer.IsAttackRunning = true;
        foreach (var pack in InterLayer.AttackRequestingActors) _attackRequestingActorsQueue.Enqueue(pack);
        StartNext();
    }

    /// <summary>
    /// Starts one request, or completes the attack when the queue is empty. With two requests it
    /// runs three times: from Evaluate, after the first attacker and after the second, when it
    /// finds nothing left and calls Complete.
    /// </summary>
    void StartNext()
    {
        if (!_attackRequestingActorsQueue.TryDequeue(out var pack))
        {
            Complete();
            return;
        }
        // Locked here and not in Evaluate, so that a chamber without requests completes without
        // being locked.
        InterLayer.LockRequestingActors.Add(Actor);
        // Watch is passed as onBeforeStart, so the handlers are attached by the time the attacker
        // can end.
        _actorUserDataSet.Required.RequestStartAnActor(new AURequestStartSendArgs
        {
            RequestID = pack.RequestID, Blueprint = pack.SceneObject, DoNotParentToUser = true, onBeforeStart = Watch,
            UserToUsedRelations = pack.UserToUsedRelations, UsedToUserRelations = pack.UsedToUserRelations,
        });
    }

    void Complete()
    {
        _interLayerPersistent.Required.SetAttackCompleted();
        InterLayer.IsAttackRunning = false;
        InterLayer.LockRequestingActors.Remove(Actor);
        // Raised last, so that listeners find the attack completed, no longer running, and this
        // actor's lock removed.
        _attackCompleted.Raise(Actor, Actor);
    }

    void Watch(IActor attacker)
    {
        attacker.onActorCancelOrFinish += OnAttackerEnded;
        attacker.onActorStop += OnAttackerStopped;
        _runningActors.Add(attacker);
    }

    void Unwatch(IActor attacker)
    {
        attacker.onActorCancelOrFinish -= OnAttackerEnded;
        attacker.onActorStop -= OnAttackerStopped;
    }

    /// <summary>
    /// A cancelled attacker moves the sequence on just like a finished one.
    /// </summary>
    void OnAttackerEnded(UsableActorEventArgs args)
    {
        // Detached first, so that one attacker cannot advance the queue twice.
        Unwatch(args.Instance);
        StartNext();
    }

    void OnAttackerStopped(IActor attacker) => _runningActors.Remove(attacker);

    void OnForceRelease(EventArgs _)
    {
        if (_runningActors is [.., var attacker])
        {
            // Detached before the cancel, which would otherwise reach OnAttackerEnded, start the
            // next attacker and lock the chamber again.
            Unwatch(attacker);
            attacker.CheckoutCancelled("ForceReleaseRequested");
        }
        InterLayer.LockRequestingActors.Remove(Actor);
    }

    void StopRun()
    {
        while (_runningActors is [.., var attacker])
        {
            // Removed and detached before it is stopped. The loop therefore gets shorter whatever
            // stopping does, and the stop cannot start the next attacker.
            _runningActors.RemoveAt(_runningActors.Count - 1);
            Unwatch(attacker);
            if (attacker.IsAlive()) Guard.Run(attacker.StopIfNot, this);
        }
        InterLayer.IsAttackRunning = false;
    }
}

/// <summary>Shows the chamber on the minimap, with a different icon after its attack is completed.</summary>
public class State_InterLayerAttackMiniMapRequest : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_MiniMapGlobal> _miniMapGlobal = DSGetter<DS_MiniMapGlobal>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_InterLayerPersistent> _interLayerPersistent = new();
    [Authored] SceneObject _attackCompletedMiniMapBlueprint, _attackNotCompletedMiniMapBlueprint;
    /// <summary>Relative to this object.</summary>
    [Authored] Rect _bounds;
    MiniMapContent? _miniMapContent;

    protected override void OnEnter()
    {
        base.OnEnter();
        var (map, saved) = (_miniMapGlobal.Required, _interLayerPersistent.Required);
        // Both corners are taken to world space, and the size is their difference. For bounds from
        // (-5, -3) to (5, 3) on an unscaled, unrotated object at (100, 20), min is (95, 17) and
        // the size is (10, 6).
        var (min, max) = (transform.TransformPoint(_bounds.Min.XYZ()).XY(), transform.TransformPoint(_bounds.Max.XYZ()).XY());
        var icon = saved.AttackCompleted ? _attackCompletedMiniMapBlueprint : _attackNotCompletedMiniMapBlueprint;
        _miniMapContent = map.AddMiniMapContent<MiniMapContent>(Actor, icon, new(new Rect(min, max - min)));
        _miniMapContent.InGamePanelDisplayPriority = 1;
        saved.onAttackCompleted += OnCompleted;
        UntilExit(() =>
        {
            saved.onAttackCompleted -= OnCompleted;
            map.RemoveMiniMapContent<MiniMapContent>(Actor);
        });
    }

    /// <summary>
    /// Subscribed after OnEnter has stored the content and unsubscribed on exit, so the field is
    /// not null here.
    /// </summary>
    void OnCompleted(IActor chamber) => _miniMapContent!.MiniMapPanelBlueprint = _attackCompletedMiniMapBlueprint;
}
