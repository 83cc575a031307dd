/*
 * Registers a platform with the global minimap while its state is active, and sets up the icon
 * that stands for it. The state hands over world bounds and the platform's key, and recalculates a
 * tag whenever the selected base changes. The icon compares its content's ID with the selected
 * platform, but only once, when it begins.
 */
namespace Blastrix;

/// <summary>Shows a platform on the minimap, and also in the depth strip until it has been the base.</summary>
public class State_RebasePlatformMiniMapRequest : State_RebasePlatformBase
{
    [Authored, Resolved] DSGetter<DS_MiniMapGlobal> _miniMapGlobal = DSGetter<DS_MiniMapGlobal>.SingleGlobal();
    /// <summary>Relative to the platform.</summary>
    [Authored] Rect _bounds;
    [Authored] SceneObject _miniMapContentBlueprint;
    [Authored] SceneObject? _stripBlueprint;
    MiniMapContent? _miniMapContent;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Only two opposite corners are converted, so the rectangle fits a platform that is not
        // rotated. Local corners (-2, -1) and (2, 1) on an unscaled platform at (10, 5) give a
        // minimum of (8, 4) and a size of (4, 2).
        var (min, max) = (Actor.transform.TransformPoint(_bounds.Min.XYZ()).XY(), Actor.transform.TransformPoint(_bounds.Max.XYZ()).XY());
        _miniMapContent = _miniMapGlobal.Required.AddMiniMapContent<MiniMapContent>(Actor, _miniMapContentBlueprint,
            new(new Rect(min, max - min)), PlatformKey.Key, customInGamePanelDisplay: _stripBlueprint);
        UpdateTag();
        _selectedPlatform.onValueChanged += OnSelectedBaseChanged;
    }

    protected override void OnExit()
    {
        base.OnExit();
        _selectedPlatform.onValueChanged -= OnSelectedBaseChanged;
        _miniMapGlobal.Required.RemoveMiniMapContent<MiniMapContent>(Actor);
        _miniMapContent = null;
    }

    void OnSelectedBaseChanged(IDataSetContext? context, string old, string selected) => UpdateTag();

    /// <summary>
    /// Does nothing while no content is registered. Being the base or having an explored section is
    /// enough to clear the tag.
    /// </summary>
    void UpdateTag() => _miniMapContent?.Tag =
        IsSelectedPlatform || GlobalDataSets.GetDataSet<DS_TerrainSectionsGlobalPersistent>().IsTerrainSectionExplored(PlatformKey)
            ? MiniMapContentTag.None
            : MiniMapContentTag.SonarDetectable;
}

/// <summary>A platform's icon on the minimap: the base, a former base, or a ruin.</summary>
public class Actor_RebasePlatformMiniMapContent : MiniMapIconActor
{
    [Authored] DSVarGetter<string> _selectedPlatform = new();
    [Authored] SceneObject _selectedBase, _deactiveBase, _unDiscoveredBase;
    /// <summary>Gets the width of the platform.</summary>
    [Authored] RectTransform? _sizeImage;

    public string ItemKey => _miniMapContent.Value.ContentID!;

    protected override void OnBegin()
    {
        base.OnBegin();
        var isBase = _selectedPlatform.Get(this)!.Value == ItemKey;
        // A key that cannot be resolved to an item counts as unexplored.
        var isExplored = HInventoryExtensions.TryGetItemKeyProviderFromItemKey(ItemKey, out var section)
            && GlobalDataSets.GetDataSet<DS_TerrainSectionsGlobalPersistent>().IsTerrainSectionExplored(section);
        // Exactly one of the three objects ends up active. The base wins over the explored state,
        // so an explored base shows only the first.
        _selectedBase.SetActive(isBase);
        _deactiveBase.SetActive(!isBase && isExplored);
        _unDiscoveredBase.SetActive(!isBase && !isExplored);
        // World width times the panel's horizontal factor: 6 units at a factor of 10 give 60.
        _sizeImage?.SetSize(0, _miniMapContent.Value.Positioning.WorldBounds.Width * DS_MiniMapGlobal.MinimapPanelUIUnitMultiplier.X);
    }
}
