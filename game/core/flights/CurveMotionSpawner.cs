namespace Blastrix;

public enum CurveMotionTransformPositioning { World = 0, ScreenSpaceOverlay = 1 }

/// <summary>
/// Base class of flows and single flights: converts positions to the canvas, finds an item's counter, and sets the speed.
/// </summary>
public abstract class CurveMotionSpawner
{
    /// <summary>In canvas units. A path of this length takes one second.</summary>
    const float OneSecondLength = 850;
    /// <summary>Caps the speed of a flight that starts at its target.</summary>
    const float ShortestLength = 50;

    protected CurveMotionSetup _curveMotionSetup = null!;

    public CurveMotionItemMovement CurveMotionItemMovement { get; } = new();

    /// <summary>Null lets the canvas use its own camera.</summary>
    public static Camera? UICamera => GlobalDataSets.TryGetDataSet<EnCameraDataset>(out var cameras) ? cameras.GamePlayUICamera : null;

    public void Configure(CurveMotionSetup setup) => _curveMotionSetup = setup;

    /// <summary>In spline lengths per second. Longer paths take longer, but less than proportionally.</summary>
    public static float GetSplineSpeed(Spline spline) => MathF.Pow(OneSecondLength / Math.Max(spline.Length, ShortestLength), 0.4f);
    public static float GetMovementDuration(Spline spline) => 1 / GetSplineSpeed(spline);

    public static CurveMotionTransformPositioning GetPositioningType(Transform transform, out Canvas? canvas)
    {
        canvas = transform is RectTransform && Canvas.Above(transform)?.Top is { IsInWorld: false } top ? top : null;
        return canvas is null ? CurveMotionTransformPositioning.World : CurveMotionTransformPositioning.ScreenSpaceOverlay;
    }

    /// <summary>Returns the canvas position of a transform of the UI or the world; the middle of the screen for null.</summary>
    public static Vector3 GetCanvasTransformedPosition(Transform? transform, DS_Canvas canvasDataset, Camera? camera)
    {
        if (!transform.IsAlive()) return Screen.Center.XYZ();
        if (GetPositioningType(transform, out var canvas) == CurveMotionTransformPositioning.World)
            return canvasDataset.GetWorldToCanvasOrientatedWorldPosition(transform.Position, camera);
        var share = canvas!.Rect.InverseTransformPoint(transform.Position).XY() / canvas.Rect.Rect.Size + new Vector2(0.5f);
        return canvasDataset.GetScreenToCanvasOrientatedWorldPosition(share * Screen.Size, camera);
    }

    /// <summary>Returns the item's counter on screen, or the start itself if there is no registry of targets.</summary>
    public static Transform? GetMovementPositionInWorldSpace(
        ItemKeyProvider item, Transform? spawnPositionTransform, out IBasicItemDisplay? basicItemDisplay)
    {
        basicItemDisplay = null;
        if (!GlobalDataSets.TryGetDataSet<DS_ItemFlyTransforms>(out var targets)) return spawnPositionTransform;
        basicItemDisplay = targets.GetFlyActorForItemKey(item);
        return basicItemDisplay?.MovementTarget ?? targets.GetFlyTransformForItemKey(item);
    }

    protected void CallCounter(ItemKeyProvider item, in CurveMotionMovementArgs movement)
    {
        if (!movement.OptionalReachedTransform.IsAlive()) _curveMotionSetup.CallCounter(item);
    }

    protected static FlightTarget FindTarget(ItemKeyProvider item, in CurveMotionMovementArgs movement)
    {
        if (movement.OptionalReachedTransform.OrNull() is { } given) return new(given, given.GetComponent<IBasicItemDisplay>());
        var registered = GetMovementPositionInWorldSpace(item, movement.SpawnTransform, out var display);
        return new(registered.OrNull(), display.IsAlive() ? display : null);
    }

    /// <summary>Takes a path from the pool and places it at the start. The control points are set later.</summary>
    protected UICurvedSplineGenerator RetrieveSpline(CurveMotionSplineType type, Transform parent, Vector3 start, Vector3 end)
    {
        var path = DefaultPoolProvider.Retrieve(_curveMotionSetup.GetSplineBlueprint(type, end - start))!.transform;
        path.SetParent(parent);
        path.ResetLocalPosRot();
        path.LocalScale = Vector3.One;
        path.Position = start;
        return path.GetComponent<UICurvedSplineGenerator>()!;
    }

    protected static CurveMotionSpawnedItemInfo Launch(Transform icon, ItemKeyProvider item, Spline spline, FlightTarget target,
        float speedMultiplier, CurveMotionOrientatingArgs orientating) => new()
        {
            Transform = icon,
            ItemKey = item,
            FollowedSpline = spline,
            Speed = speedMultiplier * GetSplineSpeed(spline),
            TargetAnimator = target.Animator,
            TargetItemDisplay = target.Display,
            OrientateToCurve = orientating.OrientateToCurve,
            OrientatingOffset = orientating.OrientatingOffset,
            Progress01 = 1,
            TotalItems = 1,
        };

    /// <summary>Where a flight ends, and the counter that reacts there.</summary>
    protected readonly record struct FlightTarget(Transform? Transform, IBasicItemDisplay? Display)
    {
        public Animator? Animator { get; } = Display is not null ? Display.Animator : Transform?.GetComponent<Animator>();
    }
}
