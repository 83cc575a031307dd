namespace Blastrix;

/// <summary>The visuals of one laser beam, placed by the bomb that fires it.</summary>
public class LaserBeamVFX : Component
{
    public LineRenderer LineRenderer;
    /// <summary>Shown at the beam's tip.</summary>
    public SceneObject HitEffect;
}
