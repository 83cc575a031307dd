/*
 * Tracks the player's unit in a chamber and runs what depends on it. The first state writes the
 * unit it finds to DS_InterLayer, whose setter also updates IsPlayerInLayer, and the last state
 * reads that flag to start and stop an actor. The state machine between them ignores the unit and
 * follows only the list of locking actors in the same data set.
 */
namespace Blastrix;

/// <summary>Checks on every frame which of the player's units is inside the chamber.</summary>
public class State_InterLayerEnterExitControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_InterLayer> _interLayer = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, Overlap);
        Overlap();
    }

    void Overlap()
    {
        if (!IsRunning) return;
        var layer = _interLayer.Required;
        // The first unit in the list that is inside wins, and null is written only after all have
        // failed. Writing on every frame is harmless, because the setter raises its events only
        // for a different value.
        foreach (var unit in ActorUtility.GetOrCreateActorGroupList(layer.DetectedActorGroupKey.ID).MainList)
        {
            if (!IsInside(unit.MovementTransform, layer.LayerCollider)) continue;
            layer.BlastrixInLayer = unit;
            return;
        }
        layer.BlastrixInLayer = null;
    }

    static bool IsInside(Transform unit, Collider area)
    {
        if (!unit.TryGetComponent<Collider>(out var body)) return area.Contains(unit.Position.XY());
        // Per axis, the distance of the centres minus both half sizes; below 0 the boxes overlap.
        // With half widths of 1 and 10, centres 10.5 apart give -0.5, which is inside, while 11
        // apart give 0, so merely touching is outside. Depth is ignored.
        var gap = Vector3.Abs(body.Bounds.Center - area.Bounds.Center) - body.Bounds.Extents - area.Bounds.Extents;
        return gap is { X: < 0, Y: < 0 };
    }
}

/// <summary>Runs one state while the chamber is locked, and another while it is not.</summary>
public class SM_InterLayer : BranchMonoStateComponent
{
    [Authored] StateField _interLayerCanNotBePassed = new();
    [Authored] StateField _interLayerFreeToPass = new();
    [Authored, Resolved] DSGetter<DS_InterLayer> _interLayer = new();
    readonly AmbrelEmptyState _initialState = new(true, "Initial");

    public SignalingList<IActor, Actor> LockRequestingActors => _interLayer.Required.LockRequestingActors;
    protected override IActorState InitialState => _initialState;

    protected override void OnInitialize(ISOPool? pool)
    {
        _interLayerCanNotBePassed.InitializeIfNeedsInitialize(pool);
        _interLayerFreeToPass.InitializeIfNeedsInitialize(pool);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var locks = LockRequestingActors;
        // The event reports only later changes, so the present state of the list has to be applied
        // first.
        Choose(locks);
        locks.onChange += Choose;
        UntilExit(() => locks.onChange -= Choose);
    }

    /// <summary>
    /// A single lock is enough. Going from 0 to 1 entries switches the state, going from 1 to 2
    /// leaves it running.
    /// </summary>
    void Choose(SignalingList<IActor, Actor> locks) =>
        SwitchStateIfNotEntered((locks.Count == 0 ? _interLayerFreeToPass : _interLayerCanNotBePassed).State);
}

/// <summary>
/// Begins an actor each time the unit enters the chamber during a run, and stops it when the unit leaves or the run ends.
/// </summary>
public class State_RunWhilePlayerInLayer : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_InterLayer> _interLayer = new();
    [Authored] Actor _actorToRun;
    bool _wasInside;

    protected override void OnEnter()
    {
        base.OnEnter();
        // A unit that is already inside on entry thus counts as entering at the first update.
        _wasInside = false;
        RegisterUpdate(UpdateMode.Update, Follow);
        UntilExit(_actorToRun.StopIfNot);
    }

    void Follow()
    {
        var isInside = IsRunning && _interLayer.Required.IsPlayerInLayer && BrixGameStateProvider.IsPlayerReleased;
        // Acts only on a change, so the actor is not started again on each frame, even if it has
        // ended by itself while the unit stays.
        if (isInside == _wasInside) return;
        _wasInside = isInside;
        if (isInside) Actor.StartTransientUsedActor(_actorToRun);
        else _actorToRun.StopIfNot();
    }
}
