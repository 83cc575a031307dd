namespace Blastrix;

/// <summary>Base class for states that raise a camera request on entry, on exit, or both.</summary>
public abstract class CameraRequestState<TArgs> : MonoStateComponent where TArgs : new()
{
    [Authored] EventField<TArgs> _cameraEvent = new();
    [Authored] protected TArgs _eventArgs = new();
    [Authored] protected bool _onEnter = true;
    [Authored] bool _onExit;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_onEnter) _cameraEvent.Raise(Actor, _eventArgs);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        if (_onExit) _cameraEvent.Raise(Actor, _eventArgs);
        base.OnExit();
    }
}

/// <summary>Requests a camera change.</summary>
public class EnCameraEventState : CameraRequestState<CameraChangeArgs>;

/// <summary>Makes the cameras follow a target while the state runs, or from its entry or exit on.</summary>
[Toolkit]
public class State_En_CameraFollowTargetEvent : CameraRequestState<FollowTargetChangeArgs>
{
    [Authored] EventField<Transform> _endFollowing = new();
    [Authored] bool _returnDefaultOnExit;

    protected override void OnExit()
    {
        base.OnExit();
        // Ends the request only if the cameras still follow this target.
        if (_onEnter && _returnDefaultOnExit) _endFollowing.Raise(Actor, _eventArgs.TargetTransform!);
    }
}

/// <summary>Moves a camera along its path to the end, from its current position on it.</summary>
[Toolkit]
public class State_En_PlayDollyAndSetFTarget : MonoStateComponent
{
    [Authored] EventField _playEvent = new();
    [Authored] RigCamera _cameraRigWithDollyTarget;
    [Authored] NorqEasing.Ease _ease = NorqEasing.Ease.Linear;
    [Authored] float _playDelay;
    /// <summary>Seconds for the whole path. A shorter rest takes proportionally less.</summary>
    [Authored] float _playDuration;
    [Authored] bool _resetPositionOnStart;
    [Authored] bool _playOnEnter;
    [Authored] bool _playOnEvent;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (_playOnEnter) StartRoutine(Run());
        else if (_playOnEvent) RegisterToEventField(_playEvent, _ => StartRoutine(Run()));
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopAllRoutines();
    }

    IEnumerator Run()
    {
        var camera = _cameraRigWithDollyTarget;
        if (_resetPositionOnStart) camera.PathPosition = 0;
        yield return Wait.Seconds(_playDelay);
        var initial = camera.PathPosition;
        var easing = NorqEasing.GetEasingFunction(_ease)!;
        for (var timer = new Timer(_playDuration * (1 - initial)); timer.IsRunning; timer.Tick())
        {
            camera.PathPosition = easing(initial, 1, timer.Percentage);
            yield return null;
        }
    }
}
