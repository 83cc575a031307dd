namespace Blastrix;

/// <summary>Gives a canvas in the world the main camera, unless it has one.</summary>
public class SetWorldCanvasCameraState : MonoStateComponent
{
    [Authored] Canvas _canvas;

    protected override void OnEnter()
    {
        if (!_canvas.Camera.IsAlive()) _canvas.Camera = Camera.Main;
    }
}
