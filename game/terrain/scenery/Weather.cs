namespace Blastrix;

/// <summary>Keeps a particle system in view, and only emits between two depths: snow, embers, bubbles.</summary>
public class Weather : Component
{
    [Authored] ParticleSystem _particles;
    [Authored] FloatRange _depths;

    protected override void WhenLateTicked()
    {
        if (Camera.Main is not { } camera) return;
        var view = camera.transform.Position.XY();
        _particles.Emits = -view.Y >= _depths.From && -view.Y < _depths.To;
        if (_particles.Emits) transform.Position = view.XYZ(0);
    }
}
