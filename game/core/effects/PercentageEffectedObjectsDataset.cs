namespace Blastrix;

/// <summary>One number that drives the look of a group of things on an actor: a flash, a fade, the glow of a hot barrel.</summary>
public class PercentageEffectedObjectsDataset : DataSet
{
    public List<ColoredImagesPack> ColoredImages = [];
    public List<ColoredTextMeshesPack> ColoredTexts = [];
    public List<ColoredMaterialPack> ColoredMaterials = [];
    public List<ColoredSpritePack> SpritePacks = [];
    public List<FloatMaterialPack> FloatMaterialPacks = [];
    public List<FloatAnimatorPack> FloatAnimatorPacks = [];
    public List<RendererMaterialFloatMaterialPack> RendererMaterialFloatPacks = [];
    public List<RendererMaterialColorMaterialPack> RendererMaterialColorPacks = [];
    readonly List<IActivationPercentage> _all = [];
    float _percentage;

    /// <summary>The things keep their authored look until it is first set.</summary>
    public float Percentage
    {
        get => _percentage;
        set
        {
            _percentage = value;
            foreach (var pack in _all) pack.ActivationPercentage = value;
        }
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        _all.AddRange([.. ColoredImages, .. ColoredTexts, .. ColoredMaterials, .. SpritePacks, .. FloatMaterialPacks, .. FloatAnimatorPacks,
            .. RendererMaterialFloatPacks, .. RendererMaterialColorPacks]);
        foreach (var pack in _all) pack.Initialize(context as IActor);
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        foreach (var pack in _all) pack.OnDestroy();
    }
}

public class PercentageEffectedObjectsManifest : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<PercentageEffectedObjectsDataset> _activateColoredUIObjects = new();
    [Authored] bool _isAlsoGlobal;

    public override void OnInstallManifestData(IActor? actor)
    {
        _activateColoredUIObjects.InstallField(actor);
        if (actor is not null && _isAlsoGlobal) GlobalDataSets.SetDataSet(_activateColoredUIObjects.DataSet!);
    }
}

/// <summary>Shows things at one percentage, or lets them run along a curve once.</summary>
public class PercentageEffectedControlState : MonoStateComponent
{
    [Authored, Resolved] DSGetter<PercentageEffectedObjectsDataset> _percentageEffected = new();
    [Authored] bool _animate;
    [Authored] float _value;
    [Authored] AnimationCurve _animationCurve = AnimationCurve.Linear(0, 0, 1, 1);
    [Authored] Timer _durationTimer = new();

    protected override void OnEnter()
    {
        if (_animate)
        {
            _durationTimer.Reset();
            RegisterUpdate(UpdateMode.Update, Animate);
        }
        else _percentageEffected.Required.Percentage = _value;
        base.OnEnter();
    }

    void Animate()
    {
        _durationTimer.Tick();
        _percentageEffected.Required.Percentage = _animationCurve.Evaluate(_durationTimer.Percentage);
        if (!_durationTimer.IsFinished) return;
        UnregisterUpdate(UpdateMode.Update, Animate);
        FinishIfNot();
    }
}
