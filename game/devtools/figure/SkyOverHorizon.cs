namespace Blastrix;

/// <summary>Fills the background of its camera with a sky that is brightest at the horizon.</summary>
public class SkyOverHorizon : Component
{
    [Authored] Material _sky;
    /// <summary>The height of the sky's gradient, as a share of the picture's.</summary>
    [Authored] float _height = 0.6f;

    Camera _camera = null!;

    protected override void WhenEnabled()
    {
        _camera = GetComponent<Camera>()!;
        Surroundings.Skybox = _sky;
    }

    protected override void WhenLateTicked()
    {
        var far = transform.Position + (transform.Forward with { Y = 0 }) * 1000;
        _sky.SetVector("_Horizon", new(_camera.WorldToViewportPoint(far).Y, 1 / _height, 0, 0));
    }
}
