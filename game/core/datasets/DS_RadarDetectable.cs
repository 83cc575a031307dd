namespace Blastrix;

/// <summary>Whether a radar has found the object, and how the object answers.</summary>
public class DS_RadarDetectable : DataSet
{
    const float ParticleZ = -0.03f;

    /// <summary>The radar reminds the player of it.</summary>
    public bool IsImportantForRadar;
    /// <summary>Shown for a moment when the radar passes.</summary>
    public SceneObject? RadarDetectionParticle;
    public bool RendererFadeIn;
    public Renderer? Renderer;
    public bool ScaleIn;
    public SceneObject? ScaleInTarget;
    bool _isDetected;
    Material? _rendererMaterialInstance;

    /// <summary>The owner, the old value, the new one.</summary>
    public event Action<IActor?, bool, bool>? onIsDetectedChanged;

    /// <summary>What the renderer wears when it is not fading.</summary>
    public Material? OriginalRendererMaterial { get; set; }

    /// <summary>A pooled copy of the original material to fade, held until <see cref="ReturnMaterialInstance"/>.</summary>
    public Material RendererMaterialInstance =>
        _rendererMaterialInstance ??= BrixMaterialPool.Instance!.GetPooledMaterial(OriginalRendererMaterial!);

    public bool IsDetected
    {
        get => _isDetected;
        set
        {
            var old = _isDetected;
            _isDetected = value;
            if (old != value) onIsDetectedChanged?.Invoke(Actor, old, value);
        }
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        if (RendererFadeIn) OriginalRendererMaterial = Renderer!.SharedMaterial;
    }

    public void ReturnMaterialInstance()
    {
        if (_rendererMaterialInstance.IsAlive()) BrixMaterialPool.Instance!.ReturnPooledMaterial(OriginalRendererMaterial!, _rendererMaterialInstance);
        _rendererMaterialInstance = null;
    }

    /// <summary>Plays the detection particle at the owner, if there is one.</summary>
    public void PlayParticle(IGOPool pool)
    {
        if (RadarDetectionParticle is not null)
            pool.Retrieve(RadarDetectionParticle, Actor!.MovementTransform.Position with { Z = ParticleZ }, Quaternion.Identity);
    }
}

public class MNF_RadarDetectable : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_RadarDetectable> _radarDetectable = new();

    public override void OnInstallManifestData(IActor? actor) => _radarDetectable.InstallField(actor);
}
