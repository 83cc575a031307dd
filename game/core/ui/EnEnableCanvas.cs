/*
 * Sets a canvas's enabled flag to the configured value on entry and can disable it on exit; if
 * none is assigned, it uses the canvas on its actor.
 */
namespace Blastrix;

[Toolkit]
public class EnEnableCanvas : MonoStateComponent
{
    [Authored] Canvas? _canvas;
    [Authored] bool _activate;
    [Authored] bool _deactivateOnExit;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!_canvas.IsAlive()) _canvas = Actor.GetComponent<Canvas>()!;
        _canvas.enabled = _activate;
    }

    protected override void OnExit()
    {
        base.OnExit();
        if (_deactivateOnExit) _canvas!.enabled = false;
    }
}
