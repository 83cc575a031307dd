/*
 * Connects states and triggers to the cameras. Three of the classes only raise an event field with
 * authored arguments and leave the change to its listeners, while the fourth moves its cameras
 * directly. None of them undoes its change on exit.
 */
namespace Blastrix;

/// <summary>Requests a camera on an event.</summary>
[Toolkit]
public class SwitchCameraOnEventState : MonoStateComponent
{
    [Authored] EventField _event = new();
    [Authored] EventField<CameraChangeArgs> _switchEvent = new();
    [Authored] CameraChangeArgs _cameraChangeArgs = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        // The state's own actor is passed as the sender, and the argument of the incoming event is
        // ignored.
        RegisterToEventField(_event, _ => _switchEvent.Raise(Actor, _cameraChangeArgs));
    }
}

/// <summary>Moves cameras to the unit's x position before they are shown.</summary>
[Toolkit]
public class State_MoveCameraXPositionsToPlayer : MonoStateComponent
{
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _playerPhysics = new();
    [Authored] RigCamera[] _cameraList = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        // Read once on entry, so the cameras do not follow the unit afterwards. Their Y and Z stay
        // as authored.
        var x = _playerPhysics.Required.Rigidbody!.Position.X;
        foreach (var camera in _cameraList) camera.transform.Position = camera.transform.Position with { X = x };
    }
}

/// <summary>Requests a camera when an actor enters.</summary>
[Toolkit]
public class IPT2D_ChangeCameraEvent : BaseTrigger2DResponseClass
{
    [Authored] EventField<CameraChangeArgs> _changeCamera = new();
    [Authored] CameraChangeArgs _cameraChangeArgs = new();

    public override void OnResponse(Collider other, IActor? actor) => _changeCamera.Raise(actor, _cameraChangeArgs);
}

/// <summary>Changes the cameras' follow target when an actor enters.</summary>
[Toolkit]
public class IPT2D_ChangeCameraFollowTarget : BaseTrigger2DResponseClass
{
    [Authored] EventField<FollowTargetChangeArgs> _changeFollowTarget = new();
    [Authored] FollowTargetChangeArgs _followTargetChangeArgs;

    /// <summary>
    /// The actor can be null and is passed on as it is.
    /// </summary>
    public override void OnResponse(Collider other, IActor? actor) => _changeFollowTarget.Raise(actor, _followTargetChangeArgs);
}
