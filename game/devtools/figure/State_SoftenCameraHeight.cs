namespace Blastrix;

/// <summary>
/// Lets the camera rise and fall more slowly than the actor, so that jumps can be seen. It must follow the state that moves the camera.
/// </summary>
public class State_SoftenCameraHeight : MonoStateComponent
{
    /// <summary>In seconds and in units.</summary>
    const float Lag = 0.3f, Farthest = 0.8f;

    [Authored] ConfiguredUpdateField _cameraUpdate = new();
    [Authored, Resolved] DSVarGetter<Transform> _camera = new();
    float _height;

    protected override void OnEnter()
    {
        base.OnEnter();
        _height = Actor.GetFinalMoveTransform().Position.Y;
        _cameraUpdate.RegisterUpdate(this, OnUpdate);
        UntilExit(() => _cameraUpdate.UnregisterUpdate(this, OnUpdate));
    }

    void OnUpdate()
    {
        var height = Actor.GetFinalMoveTransform().Position.Y;
        _height = Math.Clamp(float.Lerp(height, _height, MathF.Exp(-Clock.Delta / Lag)), height - Farthest, height + Farthest);
        _camera.Value.Position += new Vector3(0, _height - height, 0);
    }
}
