namespace Blastrix;

/// <summary>
/// Moves the camera close to the unit for a dialogue during a run. Without this, it would zoom out because the unit is resting. Does
/// nothing if a special camera is active, as in a boss fight.
/// </summary>
public class State_TalkCamera : MonoStateComponent
{
    [Authored, Resolved(Optional = true)] DSGetter<EnCameraDataset> _cameraDataset = DSGetter<EnCameraDataset>.SingleGlobal();
    [Authored] EventField<CameraChangeArgs> _changeCamera = new();
    [Authored] EventField<string> _endCamera = new();
    [Authored] GenericKey _talkCamera;
    [Authored] GenericKey[] _replacedCameras = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        var active = _cameraDataset.Data?.ActiveCameraKey;
        if (!Array.Exists(_replacedCameras, camera => camera.ID == active)) return;
        _changeCamera.Raise(Actor, new() { CameraGenericKey = _talkCamera });
        UntilExit(() => _endCamera.Raise(Actor, _talkCamera.ID));
    }
}
