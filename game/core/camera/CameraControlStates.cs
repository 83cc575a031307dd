/*
 * Drives the cameras through two shared values: the active camera key in EnCameraDataset and the
 * global follow target. Events set these values, at once or through a timed routine, and the
 * change callbacks then adjust the cameras. The switch state gives the active camera
 * ActivePriority and the one before it 0. The follow state writes the target into the active
 * camera, and does so again when the key changes.
 */
namespace Blastrix;

/// <summary>Switches to the requested camera, and back to the default one when its time is up.</summary>
public class EnCameraSwitchControlState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<EnCameraDataset> _cameraDataset = DSGetter<EnCameraDataset>.SingleGlobal();
    [Authored] EventField<CameraChangeArgs> _switchCameraEvent = new();
    [Authored] EventField<string> _endCameraEvent = new();
    [Authored] EventField _returnDefaultCameraEvent = new();
    EnCameraDataset _cameras = null!;
    Routine? _cameraRoutine;

    protected override void OnGetData()
    {
        base.OnGetData();
        _cameras = _cameraDataset.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        // The callback below reports later changes only, so the priorities are first brought in
        // line with the current key.
        foreach (var (key, camera) in _cameras.CameraDictionary)
            camera.Priority = key == _cameras.ActiveCameraKey ? EnCameraDataset.ActivePriority : 0;
        _cameras.onActiveCameraKeyChanged += OnActiveCameraKeyChanged;
        UntilExit(() => _cameras.onActiveCameraKeyChanged -= OnActiveCameraKeyChanged);
        RegisterToEventField(_switchCameraEvent, OnSwitchRequested);
        RegisterToEventField(_endCameraEvent, OnEndRequested);
        RegisterToEventField(_returnDefaultCameraEvent, _ => ReturnToDefault());
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Drops a pending switch or return. The active key stays as it is.
        StopRoutine(_cameraRoutine);
    }

    void OnActiveCameraKeyChanged(IActor? owner, string? old, string? now)
    {
        // The old camera is lowered first, so if both keys find the same camera, it ends up
        // active. A key without a camera is skipped.
        _cameras.FindCamera(old)?.Priority = 0;
        _cameras.FindCamera(now)?.Priority = EnCameraDataset.ActivePriority;
    }

    void OnSwitchRequested(EventArgs _, CameraChangeArgs args)
    {
        if (string.IsNullOrEmpty(args.CameraKey) && args.CameraGenericKey.IsAlive()) args.CameraKey = args.CameraGenericKey.ID;
        // An unknown key is ignored and leaves a running routine alone, which is why this check
        // comes before StopRoutine.
        if (_cameras.FindCamera(args.CameraKey) is null) return;
        StopRoutine(_cameraRoutine);
        if (args.HasDuration || args.Delay > float.Epsilon) _cameraRoutine = StartRoutine(Show(args.CameraKey, args.Delay, args.Duration));
        else _cameras.ActiveCameraKey = args.CameraKey;
    }

    void OnEndRequested(EventArgs _, string key)
    {
        // The comparison keeps a late request to end one camera from cutting short another that
        // has taken over.
        if (key == _cameras.ActiveCameraKey) ReturnToDefault();
    }

    void ReturnToDefault()
    {
        // Must be stopped first, or a switch still waiting for its delay would replace the default
        // camera afterwards.
        StopRoutine(_cameraRoutine);
        _cameras.ActiveCameraKey = _cameras.DefaultCameraKey!.ID;
    }

    IEnumerator Show(string key, float delay, float duration)
    {
        if (delay > float.Epsilon) yield return Wait.Seconds(delay);
        _cameras.ActiveCameraKey = key;
        // Without a duration the camera stays. A delay of 1 and a duration of 3 show it from
        // second 1 to second 4.
        if (duration <= float.Epsilon) yield break;
        yield return Wait.Seconds(duration);
        // Sets the key directly, since ReturnToDefault would stop the very routine that runs here.
        _cameras.ActiveCameraKey = _cameras.DefaultCameraKey!.ID;
    }
}

/// <summary>Makes the active camera follow the requested target, and the default one again when its time is up.</summary>
public class EnCameraFollowState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<EnCameraDataset> _cameraDataset = DSGetter<EnCameraDataset>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<Transform?> _cameraFollowTarget = DSVarGetter<Transform?>.SingleGlobal();
    [Authored] EventField<FollowTargetChangeArgs> _targetChange = new();
    [Authored] EventField<Transform> _endFollowing = new();
    [Authored] EventField _returnDefaultTarget = new();
    EnCameraDataset _cameras = null!;
    Routine? _routine;

    protected override void OnGetData()
    {
        base.OnGetData();
        _cameras = _cameraDataset.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        FollowDefault();
        // OnTargetChanged is not subscribed yet, so the target set above must be written to the
        // camera here.
        Follow(_cameraFollowTarget.Value);
        RegisterToEventField(_targetChange, OnTargetRequested);
        RegisterToEventField(_returnDefaultTarget, _ => { StopRoutine(_routine); FollowDefault(); });
        RegisterToEventField(_endFollowing, OnEndRequested);
        _cameras.onActiveCameraKeyChanged += OnActiveCameraKeyChanged;
        UntilExit(() => _cameras.onActiveCameraKeyChanged -= OnActiveCameraKeyChanged);
        _cameraFollowTarget.onValueChanged += OnTargetChanged;
        UntilExit(() => _cameraFollowTarget.onValueChanged -= OnTargetChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        StopRoutine(_routine);
    }

    void OnTargetChanged(IDataSetContext? context, Transform? old, Transform? now) => Follow(now);
    /// <summary>
    /// The newly active camera may still hold an older target, so it gets the current one.
    /// </summary>
    void OnActiveCameraKeyChanged(IActor? owner, string? old, string? now) => Follow(_cameraFollowTarget.Value);

    void OnTargetRequested(EventArgs _, FollowTargetChangeArgs args)
    {
        StopRoutine(_routine);
        if (args.Duration > 0 || args.Delay > 0) _routine = StartRoutine(Follow(args));
        else _cameraFollowTarget.Value = args.TargetTransform;
    }

    void OnEndRequested(EventArgs _, Transform target)
    {
        // Leaves the target alone if another one has replaced it since.
        if (_cameraFollowTarget.Value == target) FollowDefault();
    }

    void FollowDefault() => _cameraFollowTarget.Value = _cameras.DefaultFollowedTransform;

    void Follow(Transform? target)
    {
        // Without an active camera nothing is written, but the shared value keeps the target for
        // the next key change. A null target clears both fields.
        if (_cameras.ActiveCamera is not { } camera) return;
        camera.Follow = target;
        camera.LookAt = target;
    }

    IEnumerator Follow(FollowTargetChangeArgs args)
    {
        // A delay of 0 skips this loop. The duration counts from the change of target, not from
        // the request: a delay of 0.5 and a duration of 2 lead back to the default after 2.5.
        for (var end = Clock.Now + args.Delay; Clock.Now < end;) yield return null;
        _cameraFollowTarget.Value = args.TargetTransform;
        if (!args.HasDuration) yield break;
        for (var end = Clock.Now + args.Duration; Clock.Now < end;) yield return null;
        FollowDefault();
    }
}
