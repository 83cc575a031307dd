/*
 * Looks up the kind of the ore and whether its actor has daylight, then writes the matching
 * materials and value class to the piece's data and its renderer. The icon is requested last and
 * arrives in OnSpriteReceived, which sets the sprite and fills materials that have no base
 * texture. OnExit releases the request.
 */
namespace Blastrix;

/// <summary>
/// Gives a piece of ore the look of its kind, for daylight or for the dark. All kinds share one pool, so a piece may have been another kind
/// before.
/// </summary>
public class State_MineResourceMaterialControl : MonoStateComponent
{
    static readonly int BaseMap = PropertyId.Of("_BaseMap");

    [Authored, Resolved] DSGetter<DS_MineResource> _mineResourse = new();
    [Authored, Resolved] DSGetter<DS_TerrainSpawned> _terrainSpawned = new();
    [Authored, Resolved] DSGetter<DS_RadarDetectable> _radarDetectable = new();
    [Authored, Resolved] DSGetter<DS_DayLight> _dayLight = DSGetter<DS_DayLight>.SingleGlobal();
    readonly IconRequester_Sprite _iconRequester;

    public State_MineResourceMaterialControl() => _iconRequester = new("Default", 0, OnSpriteReceived);

    public Material? StableMaterial { get => _mineResourse.Required.StableMaterial; set => _mineResourse.Required.StableMaterial = value; }
    public Material? BrokenMaterial { get => _mineResourse.Required.BrokenMaterial; set => _mineResourse.Required.BrokenMaterial = value; }
    public Renderer Renderer => _mineResourse.Required.StableRenderer;

    protected override void OnEnter()
    {
        base.OnEnter();
        var item = _terrainSpawned.Required.ItemKey;
        var kind = item.GetDataSet<DS_MineResourceItem>();
        var hasDayLight = _dayLight.Required.HasDayLight(Actor);
        StableMaterial = kind.GetStableMaterial(hasDayLight);
        BrokenMaterial = kind.GetBrokenMaterial(hasDayLight);
        // State_MineResourceParticleAndRadar chooses the glow by this value, so it must be
        // replaced along with the look.
        _mineResourse.Required.ValueClass = kind.ValueClass;
        Renderer.SharedMaterial = StableMaterial;
        // In daylight, unlit ore stands out from the shaded rock.
        Renderer.IsLit = !hasDayLight;
        // A pooled piece may still hold the material of its former kind here.
        if (_radarDetectable.Required.RendererFadeIn) _radarDetectable.Required.OriginalRendererMaterial = StableMaterial;
        // Must come after the materials are set, because the callback reads them and would
        // otherwise fill those of the former kind if it came at once.
        _iconRequester.Request(item);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        _iconRequester.Release();
        base.OnExit();
    }

    /// <summary>
    /// A sprite renderer needs the sprite itself, while other renderers get the picture only
    /// through the texture of their material.
    /// </summary>
    void OnSpriteReceived(Sprite? sprite)
    {
        if (Renderer is SpriteRenderer look) look.Sprite = sprite;
        Fill(StableMaterial, sprite);
        Fill(BrokenMaterial, sprite);
    }

    static void Fill(Material? material, Sprite? sprite)
    {
        // Pieces of one kind share the material, so a texture that is already there is kept. A
        // null sprite leaves the texture null, and a later call can still fill it.
        if (material.IsAlive() && material.GetTexture(BaseMap) is null) material.SetTexture(BaseMap, sprite?.Texture);
    }
}
