namespace Blastrix;

/// <summary>A skin's model for panels, made of images in an intact or a broken pose.</summary>
public class DS_BlastrixSkinUIModel : DataSet
{
    /// <summary>The width of a model for which the particles have their original size.</summary>
    const float FullWidth = 340;

    public SceneObject? DestroyImages;
    public SceneObject RevengeShotgun;
    public ClipTransition IdleAnimation = new();
    /// <summary>Only visible in the broken pose.</summary>
    public SceneObject[] FixRequiredSceneObjects = [];
    public SceneObject[] FixRequiredParticles = [];
    public BlastrixSkinUIModelPart[] ModelParts = [];
    public SceneObject? DropShadowImage;
    bool _isFixRequired;

    public Image[] AllImages { get; private set; } = [];

    public bool IsFixRequired
    {
        get => _isFixRequired;
        set
        {
            foreach (var damage in FixRequiredSceneObjects) damage.SetActive(value);
            foreach (var part in ModelParts) part.Pose(value);
            var size = MathF.Sin(((RectTransform)Actor!.transform).Rect.Width / FullWidth * MathF.PI / 2);
            foreach (var particles in FixRequiredParticles) particles.transform.LocalScale = new(size, size, 1);
            _isFixRequired = value;
        }
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        AllImages = [.. Actor!.transform.GetComponentsInChildren<Image>(true)];
        foreach (var part in ModelParts) part.Pose(_isFixRequired);
    }
}

/// <summary>One image of a model with its two poses. Rotations are in degrees.</summary>
public class BlastrixSkinUIModelPart
{
    public RectTransform Part;
    public Vector2 StableMaxAnchor, StableMinAnchor;
    public float StableRotation;
    public Vector2 FixReqiredMaxAnchor, FixReqiredMinAnchor;
    public float FixRequiredRotation;

    public void Pose(bool isBroken)
    {
        Part.SetAnchors(isBroken ? FixReqiredMinAnchor : StableMinAnchor, isBroken ? FixReqiredMaxAnchor : StableMaxAnchor);
        Part.SetOffsets(Vector2.Zero, Vector2.Zero);
        Part.LocalRotation = Rotations.AboutZ(isBroken ? FixRequiredRotation : StableRotation);
    }
}

public class MNF_BlastrixSkinUIModel : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_BlastrixSkinUIModel> _shellVisualParts = new();

    public override void OnInstallManifestData(IActor? actor) => _shellVisualParts.InstallField(actor);
}
