namespace Blastrix;

/// <summary>The blueprints of flying icons and their paths, and the curves that scale an icon from start (0) to end (1).</summary>
public class CurveMotionSetup : DataAsset
{
    public AnimationCurve SmallAtEndScaleCurve = new();
    public AnimationCurve SmallAtBeginAndEndScaleCurve = new();
    public AnimationCurve SmallAtBeginScaleCurve = new();
    public SceneObject CurvedSplineBlueprint = null!;
    public SceneObject UCurvedSplineBlueprint = null!;
    public SceneObject LinearSplineBlueprint = null!;
    [Authored] SceneObject _defaultItemBlueprint = null!;
    [Authored] ItemKeyItemFlowBlueprintPack[] _itemKeyBlueprintSetup = [];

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
    public ItemKeyProvider ItemKey = null!;
    public SceneObject ItemFlowBlueprint = null!;
}
