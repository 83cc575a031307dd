namespace Blastrix;

/// <summary>Dresses ore as its kind looks, by day or in the dark. A kind without a picture of its own shows its icon.</summary>
public class State_MineResourceMaterialControl : MonoStateComponent
{
    static readonly int BaseMap = PropertyId.Of("_BaseMap");

    [Authored] DSGetter<DS_MineResource> _mineResourse = new();
    [Authored] DSGetter<DS_TerrainSpawned> _terrainSpawned = new();
    [Authored] DSGetter<DS_RadarDetectable> _radarDetectable = new();
    [Authored] DSGetter<DS_DayLight> _dayLight = DSGetter<DS_DayLight>.SingleGlobal();
    readonly IconRequester_Sprite _iconRequester;

    public State_MineResourceMaterialControl() => _iconRequester = new("Default", 0, OnSpriteReceived);

    public Material? StableMaterial { get => _mineResourse.Data!.StableMaterial; set => _mineResourse.Data!.StableMaterial = value; }
    public Material? BrokenMaterial { get => _mineResourse.Data!.BrokenMaterial; set => _mineResourse.Data!.BrokenMaterial = value; }
    public Renderer Renderer => _mineResourse.Data!.StableRenderer;

    protected override void OnGetData()
    {
        base.OnGetData();
        _mineResourse.GetDataSet(Actor);
        _terrainSpawned.GetDataSet(Actor);
        _radarDetectable.GetDataSet(Actor);
        _dayLight.GetDataSet(Actor);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var item = _terrainSpawned.Data!.ItemKey;
        var kind = item.GetDataSet<DS_MineResourceItem>();
        var hasDayLight = _dayLight.Data!.HasDayLight(Actor);
        StableMaterial = kind.GetStableMaterial(hasDayLight);
        BrokenMaterial = kind.GetBrokenMaterial(hasDayLight);
        Renderer.SharedMaterial = StableMaterial;
        if (_radarDetectable.Data!.RendererFadeIn) _radarDetectable.Data.OriginalRendererMaterial = StableMaterial;
        _iconRequester.Request(item);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        _iconRequester.Release();
        base.OnExit();
    }

    void OnSpriteReceived(Sprite? sprite)
    {
        Fill(StableMaterial, sprite);
        Fill(BrokenMaterial, sprite);
    }

    static void Fill(Material? material, Sprite? sprite)
    {
        if (material.IsAlive() && material.GetTexture(BaseMap) is null) material.SetTexture(BaseMap, sprite?.Texture);
    }
}
