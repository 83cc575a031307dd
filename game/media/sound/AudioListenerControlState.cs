namespace Blastrix;

/// <summary>Keeps the audio listener at the camera's follow target, so that zooming out does not change the volume.</summary>
public class AudioListenerControlState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<AudioListenerDataset> _listenerDataset = new();
    [Authored, Resolved] DSVarGetter<Transform> _cameraFollowTarget = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.LateUpdate, Follow);
        UntilExit(() => UnregisterUpdate(UpdateMode.LateUpdate, Follow));
    }

    void Follow()
    {
        if (_cameraFollowTarget.Value.OrNull() is { } target) _listenerDataset.Required.AudioListener!.transform.Position = target.Position;
    }
}
