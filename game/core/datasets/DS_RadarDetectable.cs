namespace Blastrix;

/// <summary>Whether a radar has found the object, and how the object answers.</summary>
public class DS_RadarDetectable : DataSet
{
    /// <summary>The radar reminds the player of it.</summary>
    public bool IsImportantForRadar;
    /// <summary>Shown for a moment when the radar passes.</summary>
    public SceneObject? RadarDetectionParticle;
    public bool RendererFadeIn;
    public Renderer? Renderer;
    public bool ScaleIn;
    public SceneObject? ScaleInTarget;
    bool _isDetected;

    /// <summary>The owner, the old value, the new one.</summary>
    public event Action<IActor?, bool, bool>? onIsDetectedChanged;

    /// <summary>What the renderer wears when it is not fading.</summary>
    public Material? OriginalRendererMaterial { get; set; }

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
}

public class MNF_RadarDetectable : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_RadarDetectable> _radarDetectable = new();

    public override void OnInstallManifestData(IActor? actor) => _radarDetectable.InstallField(actor);
}
