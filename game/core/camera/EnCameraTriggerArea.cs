/*
 * Activates when something enters a 2D or 3D trigger area, at once or after a delay, and reverts
 * this on exit or when disabled. Activation can raise a camera request, raise a follow target
 * request and add a camera directly to the global dataset, each behind its own switch.
 * IsCameraActivated links the two halves: it blocks a second activation, and nothing is reverted
 * unless it is set.
 */
namespace Blastrix;

/// <summary>Changes the camera while an actor is inside an area.</summary>
public class EnCameraTriggerArea : Component
{
    [Authored] bool _changeCameraWithEvent = true;
    [Authored] EventField<CameraChangeArgs> _cameraChangeEvent = new();
    [Authored] CameraChangeArgs _changeArgs = new();
    [Authored] EventField<string> _endCameraEvent = new();
    [Authored] bool _changeCameraDirect;
    [Authored] float _cameraChangeDelay;
    [Authored] RigCamera? _camera;
    [Authored] bool _revertCameraOnExit = true;
    [Authored] bool _changeFollowTarget;
    [Authored] EventField<FollowTargetChangeArgs> _changeFollow = new();
    [Authored] FollowTargetChangeArgs _followArgs;
    [Authored] bool _revertTargetOnExit = true;
    [Authored] EventField _returnDefaultTarget = new();
    [Authored] TriggerArea2D? _triggerArea2D;
    [Authored] TriggerArea3D? _triggerArea3D;
    EnCameraDataset? _cameraDataset;

    public bool IsCameraActivated { get; private set; }

    protected override void WhenEnabled()
    {
        if (_triggerArea2D.IsAlive())
        {
            // Treats what is already inside as entering now, because its enter event may have been
            // raised before this component subscribed.
            foreach (var (collider, actor) in _triggerArea2D.TriggeredActors) TriggerEnter2D(collider, actor);
            _triggerArea2D.onTriggerEnterEvent += TriggerEnter2D;
            _triggerArea2D.onTriggerExitEvent += TriggerExit2D;
        }
        if (_triggerArea3D.IsAlive())
        {
            foreach (var (collider, actor) in _triggerArea3D.TriggeredActors) TriggerEnter3D(collider, actor);
            _triggerArea3D.onTriggerEnterEvent += TriggerEnter3D;
            _triggerArea3D.onTriggerExitEvent += TriggerExit3D;
        }
    }

    protected override void WhenDisabled()
    {
        if (_triggerArea2D is not null)
        {
            _triggerArea2D.onTriggerEnterEvent -= TriggerEnter2D;
            _triggerArea2D.onTriggerExitEvent -= TriggerExit2D;
        }
        if (_triggerArea3D is not null)
        {
            _triggerArea3D.onTriggerEnterEvent -= TriggerEnter3D;
            _triggerArea3D.onTriggerExitEvent -= TriggerExit3D;
        }
        // Disabling counts as leaving, since no exit event reaches this component any more.
        DeactivateCamera();
    }

    public void TriggerEnter2D(Collider collider, IActor? actor) => Enter();
    public void TriggerEnter3D(Collider3D collider, IActor? actor) => Enter();
    public void TriggerExit2D(Collider collider, IActor? actor) => DeactivateCamera();
    public void TriggerExit3D(Collider3D collider, IActor? actor) => DeactivateCamera();

    public void ActivateCamera()
    {
        if (IsCameraActivated) return;
        IsCameraActivated = true;
        if (_changeCameraWithEvent) _cameraChangeEvent.Raise(null, _changeArgs);
        if (_changeFollowTarget) _changeFollow.Raise(null, _followArgs);
        if (!_changeCameraDirect) return;
        // Kept for the exit, so that the camera is removed from the dataset it was added to, even
        // if the global one has been replaced by then.
        _cameraDataset = GlobalDataSets.GetDataSet<EnCameraDataset>();
        _cameraDataset.AddCamera(_camera!.name, _camera, true);
    }

    /// <summary>Also cancels a delayed activation.</summary>
    public void DeactivateCamera()
    {
        // Comes before the check because IsCameraActivated is still false during the delay. With a
        // delay of 2 seconds, an exit after 1 second thus leaves the camera as it was.
        StopAllRoutines();
        if (!IsCameraActivated) return;
        IsCameraActivated = false;
        if (_changeCameraWithEvent && _revertCameraOnExit) _endCameraEvent.Raise(null, _changeArgs.CameraKey);
        if (_changeFollowTarget && _revertTargetOnExit) _returnDefaultTarget.Raise(null);
        if (_changeCameraDirect && _revertCameraOnExit) _cameraDataset?.RemoveCamera(_camera!.name);
    }

    void Enter()
    {
        // Several entries during the delay start several routines. The first to finish activates,
        // and the others return at the check in ActivateCamera.
        if (_cameraChangeDelay > 0) StartRoutine(ActivateLater());
        else ActivateCamera();
    }

    IEnumerator ActivateLater()
    {
        yield return Wait.Seconds(_cameraChangeDelay);
        ActivateCamera();
    }
}
