namespace Blastrix;

/// <summary>Moves with the camera, so that the core looks much further away than it is.</summary>
public class CoreOfEarthVFX : Component
{
    [Authored] float _simulatedDistance = 1000;
    [Authored] float _realDistance = 100;
    Camera? _camera;
    Vector3 _center;

    protected override void WhenCreated() => ResetCenter();
    protected override void WhenEnabled() => _camera = Camera.Main;

    protected override void WhenLateTicked()
    {
        if (!_camera.IsAlive()) return;
        var followed = Vector2.Lerp(_center.XY(), _camera.transform.Position.XY(), 1 - _realDistance / _simulatedDistance);
        transform.Position = followed.XYZ(_center.Z);
    }

    public void ResetCenter() => _center = transform.Position;
}
