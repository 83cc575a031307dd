namespace Blastrix;

/// <summary>
/// Adapts an object to the quality setting each time it is enabled. Without a settings service the quality counts as low.
/// </summary>
public abstract class HighQualityOwner : Component
{
    IBlastrixSettingsService? _settingsService;

    protected override void WhenEnabled()
    {
        if (_settingsService is null) GlobalServices.TryGetService(out _settingsService);
        Apply(_settingsService is { IsHighQuality: true });
    }

    protected abstract void Apply(bool isHighQuality);
}

/// <summary>Lets particle systems emit only in high quality.</summary>
public class HighQualityParticleOwner : HighQualityOwner
{
    [Authored] ParticleSystem[] _particles = [];

    protected override void Apply(bool isHighQuality)
    {
        foreach (var particles in _particles)
        {
            particles.Emits = isHighQuality;
            if (!isHighQuality && particles.IsPlaying) particles.Stop();
        }
    }
}

/// <summary>Hides renderers in low quality, or gives them a cheaper material.</summary>
public class HighQualityRendererOwner : HighQualityOwner
{
    [Authored] bool _disableRenderersOnLowQuality = true;
    [Authored] Material? _highQualityMaterial;
    [Authored] Material? _lowQualityMaterial;
    [Authored] Renderer[] _renderers = [];

    protected override void Apply(bool isHighQuality)
    {
        foreach (var renderer in _renderers)
            if (_disableRenderersOnLowQuality) renderer.enabled = isHighQuality;
            else renderer.SharedMaterial = isHighQuality ? _highQualityMaterial : _lowQualityMaterial;
    }
}
