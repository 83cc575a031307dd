/*
 * Begins a lease, changes the camera and finishes the state at once; the lease is disposed on
 * exit, not at that finish.
 */
namespace Blastrix;

/// <summary>Shows a camera while the bomb is active.</summary>
public class State_BombCamera : MonoStateComponent
{
    [Authored] MovementLease _lease = new();
    [Authored] GenericKey _camera;
    [Authored] bool _followsBomb;

    protected override void OnEnter()
    {
        base.OnEnter();
        _lease.Begin(Actor);
        UntilExit(_lease.Dispose);
        _lease.ChangeCamera(_camera);
        if (_followsBomb) _lease.Follow(Actor.MovementTransform);
        FinishIfNot();
    }
}
