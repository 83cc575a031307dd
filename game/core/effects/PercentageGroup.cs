/*
 * Passes one percentage on to several kinds of packs, which turn it into colours or numbers for
 * their objects. Initialisation collects the packs and prepares them; from then on, setting the
 * percentage forwards it to them, and removing the data lets them clean up. The manifest installs
 * such a group on an actor and can also publish it globally.
 */
namespace Blastrix;

/// <summary>Objects whose look follows one percentage.</summary>
public abstract class PercentageGroup(float percentage) : DataSet
{
    public List<ColoredImagesPack> ColoredImages = [];
    public List<ColoredTextMeshesPack> ColoredTexts = [];
    public List<ColoredMaterialPack> ColoredMaterials = [];
    public List<ColoredSpritePack> SpritePacks = [];
    public List<FloatMaterialPack> FloatMaterialPacks = [];
    /// <summary>
    /// Filled from Packs at initialisation. It is empty before that, so setting the percentage then
    /// only stores the number.
    /// </summary>
    readonly List<IActivationPercentage> _all = [];

    /// <summary>The objects keep their authored look until this is first set.</summary>
    public float Percentage
    {
        get => percentage;
        set
        {
            percentage = value;
            foreach (var pack in _all) pack.ActivationPercentage = value;
        }
    }

    protected virtual IEnumerable<IActivationPercentage> Packs =>
        [.. ColoredImages, .. ColoredTexts, .. ColoredMaterials, .. SpritePacks, .. FloatMaterialPacks];

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _all.AddRange(Packs);
        // A context that is not an actor reaches the packs as null.
        foreach (var pack in _all) pack.Initialize(context as IActor);
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        foreach (var pack in _all) pack.OnDestroy();
    }
}

public abstract class PercentageGroupManifest<T> : MBDataSetManifest where T : PercentageGroup, new()
{
    [Authored, Inlined] DSInstaller<T> _activateColoredUIObjects = new();
    [Authored] bool _isAlsoGlobal;

    public override void OnInstallManifestData(IActor? actor)
    {
        _activateColoredUIObjects.InstallField(actor);
        // Without an actor the group is not made global, even if the flag is set.
        if (actor is not null && _isAlsoGlobal) GlobalDataSets.SetDataSet(_activateColoredUIObjects.DataSet!);
    }
}
