namespace Blastrix;

/// <summary>Whether a radar has found the object, and how the object shows it.</summary>
public class DS_RadarDetectable : DataSet
{
    const float ParticleZ = -0.03f;

    /// <summary>If true, the radar points it out to the player.</summary>
    public bool IsImportantForRadar;
    /// <summary>Played when the radar passes.</summary>
    public SceneObject? RadarDetectionParticle;
    public bool RendererFadeIn;
    public Renderer? Renderer;
    public bool ScaleIn;
    public SceneObject? ScaleInTarget;
    bool _isDetected;
    Material? _rendererMaterialInstance;

    /// <summary>Arguments: owner, old value, new value.</summary>
    public event Action<IActor?, bool, bool>? onIsDetectedChanged;

    /// <summary>The shared material, which the renderer uses while it is not fading.</summary>
    public Material? OriginalRendererMaterial { get; set; }

    /// <summary>A pooled copy of the original material for fading. Call <see cref="ReturnMaterialInstance"/> afterwards.</summary>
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
        if (_rendererMaterialInstance.IsAlive())
            BrixMaterialPool.Instance!.ReturnPooledMaterial(OriginalRendererMaterial!, _rendererMaterialInstance);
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
