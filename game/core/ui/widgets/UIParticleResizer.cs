namespace Blastrix;

/// <summary>Scales the particle effects below it with the height of its rectangle.</summary>
[Toolkit]
public class UIParticleResizer : Component
{
    /// <summary>The size at which the effects have their reference scales.</summary>
    public Vector2 ReferenceRectSize = new(100);
    [Authored] List<ParticleSystemData> _particleSystemDataList = [];

    Vector2 Size => ((RectTransform)transform).Size;

    protected override void WhenEnabled() => ScaleParticleSystem();
    protected override void WhenStarted() => ScaleParticleSystem();

    /// <summary>Takes the current size and scales as the reference.</summary>
    public void FillParticleSystemDataList()
    {
        ReferenceRectSize = Size;
        _particleSystemDataList = [.. sceneObject.GetComponentsInChildren<CanvasParticles>(includeInactive: true)
            .Select(particle => new ParticleSystemData { Particle = particle, ReferenceScale = particle.transform.LocalScale })];
    }

    public void ScaleParticleSystem()
    {
        if (ReferenceRectSize.Y <= 0) return;
        foreach (var data in _particleSystemDataList)
            data.Particle.transform.LocalScale = data.ReferenceScale * (Size.Y / ReferenceRectSize.Y);
    }

    public class ParticleSystemData
    {
        public CanvasParticles Particle;
        public Vector3 ReferenceScale = Vector3.One;
    }
}
