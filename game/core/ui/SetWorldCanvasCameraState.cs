namespace Blastrix;

/// <summary>Sets the camera of a world-space canvas to the main one if it has none.</summary>
[Toolkit]
public class SetWorldCanvasCameraState : MonoStateComponent
{
    [Authored] Canvas _canvas;

    protected override void OnEnter()
    {
        if (!_canvas.Camera.IsAlive()) _canvas.Camera = Camera.Main;
    }
}
