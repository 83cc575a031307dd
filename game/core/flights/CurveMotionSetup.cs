namespace Blastrix;

/// <summary>The blueprints of flying icons and their paths, and the curves that scale an icon from start (0) to end (1).</summary>
public class CurveMotionSetup : DataAsset
{
    public AnimationCurve SmallAtEndScaleCurve = new();
    public AnimationCurve SmallAtBeginAndEndScaleCurve = new();
    public AnimationCurve SmallAtBeginScaleCurve = new();
    public SceneObject CurvedSplineBlueprint;
    public SceneObject UCurvedSplineBlueprint;
    public SceneObject LinearSplineBlueprint;
    [Authored] EventField<ItemKeyProvider> _showCounter = new();
    [Authored] SceneObject _defaultItemBlueprint;
    [Authored] ItemKeyItemFlowBlueprintPack[] _itemKeyBlueprintSetup = [];

    /// <summary>Counters that were brought in for a flight and have to leave again.</summary>
    readonly List<IBasicItemDisplay> _visitors = [];

    /// <summary>Shows an item's counter if it is hidden, or keeps it if an earlier flight has brought it in.</summary>
    public void CallCounter(ItemKeyProvider item)
    {
        if (!GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>(out var targets)) return;
        var display = targets.GetFlyActorForItemKey(item);
        if (display is null ? targets.GetFlyTransformForItemKey(item) != targets.DefaultTransform : !_visitors.Contains(display)) return;
        _showCounter.Raise(null, item);
        if (display is not null || targets.GetFlyActorForItemKey(item) is not { } visitor) return;
        _visitors.Add(visitor);
        // This asset outlives the map, and the reference would keep the whole map in memory.
        if (visitor is EngineObject counter) counter.Gone += _ => _visitors.Remove(visitor);
    }

    public SceneObject GetItemFlowBlueprint(ItemKeyProvider itemKey) =>
        Array.Find(_itemKeyBlueprintSetup, pack => pack.ItemKey == itemKey)?.ItemFlowBlueprint ?? _defaultItemBlueprint;

    public SceneObject GetSplineBlueprint(CurveMotionSplineType splineType, Vector3 flyDirection) => splineType switch
    {
        CurveMotionSplineType.UShapedSpline => UCurvedSplineBlueprint,
        CurveMotionSplineType.CurvedIfFlyingUpwardOtherwiseUShaped when flyDirection.Y <= 0 => UCurvedSplineBlueprint,
        CurveMotionSplineType.Linear => LinearSplineBlueprint,
        _ => CurvedSplineBlueprint,
    };

    /// <summary>Null for icons that keep their size.</summary>
    public AnimationCurve? GetScaleCurve(CurveMotionScaleType scaleType) => scaleType switch
    {
        CurveMotionScaleType.SmallAtBeginAndEnd => SmallAtBeginAndEndScaleCurve,
        CurveMotionScaleType.SmallAtEnd => SmallAtEndScaleCurve,
        CurveMotionScaleType.SmallAtBegin => SmallAtBeginScaleCurve,
        _ => null,
    };
}

/// <summary>The icon blueprint of one item, in place of the default one.</summary>
public class ItemKeyItemFlowBlueprintPack
{
    public ItemKeyProvider ItemKey;
    public SceneObject ItemFlowBlueprint;
}
