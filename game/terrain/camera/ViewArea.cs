namespace Blastrix;

/// <summary>Activates a room's own camera while the unit is inside.</summary>
public class ViewArea : TriggerArea2D
{
    [Authored] SceneObject _camera;

    protected override void WhenDisabled() => _camera.SetActive(false);

    protected override void OnEnterPassed(Collider other, IActor? actor)
    {
        base.OnEnterPassed(other, actor);
        _camera.SetActive(true);
    }

    protected override void OnExitPassed(Collider other, IActor? actor)
    {
        base.OnExitPassed(other, actor);
        _camera.SetActive(TriggeredActors.Count > 0);
    }
}
