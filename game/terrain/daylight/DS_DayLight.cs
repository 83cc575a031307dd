namespace Blastrix;

/// <summary>The depth down to which there is daylight. Below that, only lamps light the ground.</summary>
public class DS_DayLight : DataSet<DS_DayLight>
{
    public float DayLightReachDepthLimit = 400;

    public bool HasDayLight(float depth) => depth < DayLightReachDepthLimit;
    public bool HasDayLight(IActor actor) => HasDayLight(-actor.MovementTransform.Position.Y);
}

public class MNF_DayLight : MBDataSetManifest
{
    [Authored, Inlined] DSInstaller<DS_DayLight> _dayTimeDataset = new();

    public override void OnInstallManifestData(IActor? actor) => _dayTimeDataset.InstallField(actor);
    protected override IEnumerable<IDataSetInstaller?> GetRemovedGlobalDatasets() => [_dayTimeDataset];
}

/// <summary>Creates the dark versions of materials, which are only visible in the light of lamps.</summary>
public static class DayLightMaterialHelper
{
    const float Dimmed = 0.1f;
    static readonly int _lightEfficiencyId = PropertyId.Of("_LightEfficiency"), _additionalLightsId = PropertyId.Of("_ADDITIONALLIGHTS");

    /// <summary>Returns a dark copy, which the caller owns.</summary>
    public static Material CreateNoDayLightInstance(Material originalMaterial, string colorPropertyName, float lightEfficiency)
    {
        var copy = Objects.Clone(originalMaterial);
        copy.name = originalMaterial.name + "_NoDayLight";
        ApplyNoDayLightMaterialProperties(copy, colorPropertyName, lightEfficiency, originalMaterial);
        return copy;
    }

    public static void ApplyNoDayLightMaterialProperties(Material material, string colorPropertyName, float lightEfficiency,
        Material? originalMaterial)
    {
        material.SetFloat(_lightEfficiencyId, lightEfficiency);
        var color = originalMaterial?.GetColor(PropertyId.Of(colorPropertyName)) ?? Color.White;
        material.SetColor(PropertyId.Of(colorPropertyName), new(color.R * Dimmed, color.G * Dimmed, color.B * Dimmed, color.A));
        material.SetFloat(_additionalLightsId, 1);
    }
}

/// <summary>Gives a renderer the material for daylight or for the dark, depending on its depth.</summary>
[Toolkit]
public class DayLightDependentRenderer : Component
{
    [Authored] Material _hasDayLightMaterial;
    [Authored] Material _hasNoDayLightMaterial;

    protected override void WhenEnabled()
    {
        if (DataSetRegistry<DS_DayLight>.TryGetGlobalData(out var dayLight)) Configure(dayLight);
        else DataSetRegistry<DS_DayLight>.RegisterDataChanged(OnDayLightChanged);
    }

    protected override void WhenDisabled() => DataSetRegistry<DS_DayLight>.UnRegisterDataChanged(OnDayLightChanged);

    void OnDayLightChanged(DataChangeArgs<DS_DayLight> args)
    {
        if (args.NewData is not { } dayLight) return;
        DataSetRegistry<DS_DayLight>.UnRegisterDataChanged(OnDayLightChanged);
        Configure(dayLight);
    }

    void Configure(DS_DayLight dayLight) =>
        GetComponent<Renderer>()!.SharedMaterial = dayLight.HasDayLight(-transform.Position.Y) ? _hasDayLightMaterial
            : _hasNoDayLightMaterial;
}

/// <summary>Runs one state in daylight and another in the dark, depending on the actor's position on entry.</summary>
[Toolkit]
public class SM_DayLight : BranchMonoStateComponent
{
    [Authored] StateField _hasDayLight = new();
    [Authored] StateField _hasNoDayLight = new();
    [Authored] DSGetter<DS_DayLight> _dayTimeDataset = DSGetter<DS_DayLight>.SingleGlobal();

    public bool IsMorning => _dayTimeDataset.GetDataSet(Actor)!.HasDayLight(Actor);
    protected override IActorState InitialState => (IsMorning ? _hasDayLight : _hasNoDayLight).State;

    protected override void OnInitialize(ISOPool? pool)
    {
        _hasDayLight.InitializeIfNeedsInitialize(pool);
        _hasNoDayLight.InitializeIfNeedsInitialize(pool);
    }
}

[Toolkit]
public class State_ActivateSceneObjectsBasedOnDayLight : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_DayLight> _dayLightDataset = DSGetter<DS_DayLight>.SingleGlobal();
    [Authored] SceneObject[] _hasDayLightSceneObjects = [];
    [Authored] SceneObject[] _hasNoDayLightSceneObjects = [];

    protected override void OnEnter()
    {
        base.OnEnter();
        var isDay = _dayLightDataset.Required.HasDayLight(Actor);
        _hasDayLightSceneObjects.SetActiveAll(isDay);
        _hasNoDayLightSceneObjects.SetActiveAll(!isDay);
        FinishIfNot();
    }
}

/// <summary>Shows an effect for daylight or for the dark, depending on the actor's position.</summary>
[Toolkit]
public class State_DayLightPlayParticle : MonoStateComponent
{
    /// <summary>The difference in depth between effects at the same position, so that they do not flicker.</summary>
    const float DepthSpread = 0.05f;

    [Authored] DSGetter<ParticleDataset> _nightVfxData = new();
    [Authored] DSGetter<ParticleDataset> _morningVfxData = new();
    [Authored, Resolved] DSGetter<DS_DayLight> _dayTimeDataset = DSGetter<DS_DayLight>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        var effects = _dayTimeDataset.Required.HasDayLight(Actor) ? _morningVfxData : _nightVfxData;
        var place = Actor.MovementTransform.Position + new Vector3(0, 0, Chance.Range(-DepthSpread, DepthSpread));
        effects.GetDataSet(Actor)!.PlayRandom(1, place, Actor.MovementTransform.Rotation);
        FinishIfNot();
    }
}
