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

    /// <summary>Counters that came in for a flight and will leave again.</summary>
    readonly List<IBasicItemDisplay> _visitors = [];

    /// <summary>Brings an item's counter in if it is not on the screen, or keeps it there if an earlier flight has brought it.</summary>
    public void CallCounter(ItemKeyProvider item)
    {
        if (!GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>(out var targets)) return;
        var display = targets.GetFlyActorForItemKey(item);
        if (display is null ? targets.GetFlyTransformForItemKey(item) != targets.DefaultTransform : !_visitors.Contains(display)) return;
        _showCounter.Raise(null, item);
        if (display is not null || targets.GetFlyActorForItemKey(item) is not { } visitor) return;
        _visitors.Add(visitor);
        // This asset outlives the map, and would keep all of it in memory through its counter.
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

/// <summary>An item that flies with an icon blueprint of its own.</summary>
public class ItemKeyItemFlowBlueprintPack
{
    public ItemKeyProvider ItemKey;
    public SceneObject ItemFlowBlueprint;
}
