/*
 * Passes requests to the unit's IBlastrixMovementController when a state is entered or left, and
 * keeps no record of what was granted. Taking over is paired: the actor that asks on entering also
 * gives control back on exiting. Freezing is not: the freeze and the unfreeze state each send
 * their request on entering, on exiting or both, as their flags say, and only the ID links them.
 */
namespace Blastrix;

/// <summary>Gives its actor control of the unit until the state exits, unless another module has a higher priority.</summary>
[Toolkit]
public class State_TakeOverBlastrixMovement : MonoStateComponent
{
    [Authored, Resolved(Optional = true)] DSGetter<IBlastrixMovementController> _movement = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        // The controller is optional here, so without one both requests are skipped, and a refusal
        // is not acted on.
        _movement.Data?.TryRequestTakeControl(Actor);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        _movement.Data?.RequestReleaseControl(Actor);
    }
}

/// <summary>Freezes the unit until a <see cref="State_UnFreezeMovement"/> with the same ID releases it.</summary>
public class State_FreezeMovement : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IBlastrixMovementController> _movement = new();
    [Authored] string _freezeRequestID = "";
    [Authored] bool _resetVelocity;
    [Authored] bool _freezeOnEnter = true;
    [Authored] bool _freezeOnExit;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_freezeOnEnter) _movement.Required.RequestFreezeMovement(_freezeRequestID, _resetVelocity);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_freezeOnExit) _movement.Required.RequestFreezeMovement(_freezeRequestID, _resetVelocity);
    }
}

/// <summary>
/// Lifts the freeze that was requested under the same ID; leaving State_FreezeMovement does not do
/// this.
/// </summary>
public class State_UnFreezeMovement : MonoStateComponent
{
    [Authored, Resolved] DSGetter<IBlastrixMovementController> _movement = new();
    [Authored] string _freezeRequestID = "";
    [Authored] bool _unFreezeOnEnter = true;
    [Authored] bool _unFreezeOnExit;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_unFreezeOnEnter) _movement.Required.RequestUnFreezeMovement(_freezeRequestID);
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_unFreezeOnExit) _movement.Required.RequestUnFreezeMovement(_freezeRequestID);
    }
}
