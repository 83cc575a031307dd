namespace Blastrix;

public enum CurveMotionSplineType { CurvedSpline = 0, UShapedSpline = 1, CurvedIfFlyingUpwardOtherwiseUShaped = 2, Linear = 3 }
public enum CurveMotionScaleType { SmallAtBeginAndEnd = 0, SmallAtEnd = 1, SmallAtBegin = 2, None = 3 }

/// <summary>The side to which an upward flight curves; <see cref="Auto"/> is towards the middle of the screen.</summary>
public enum CurveMotionSplineLeanType { Auto = 0, LeanToRight = 1, LeanToLeft = 2 }

/// <summary>How one flight moves.</summary>
public struct CurveMotionMovementArgs
{
    [RunTime] public Action? OnInitialDelayEnded;
    /// <summary>For a flow, called once for each pack.</summary>
    [RunTime] public Action? OnEnded;
    public Transform? SpawnTransform;
    /// <summary>Defaults to the item's registered fly target.</summary>
    public Transform? OptionalReachedTransform;
    /// <summary>Called for each icon that arrives.</summary>
    [RunTime] public Action<SceneObject>? OnReached;
    /// <summary>In seconds of game time.</summary>
    public float InitialDelay;
    public CurveMotionSplineType SplineType;
    public CurveMotionScaleType ScaleType;
    public CurveMotionSplineLeanType LeanType;
    [Authored] float? _speedMultiplier;
    [Authored] float? _curveCross;

    public float SpeedMultiplier { readonly get => _speedMultiplier ?? 1; set => _speedMultiplier = value; }
    /// <summary>The sideways bulge as a share of the straight distance.</summary>
    public float CurveCross { readonly get => _curveCross ?? 0.2f; set => _curveCross = value; }
}

/// <summary>Whether an icon turns along its path, and an extra angle in degrees.</summary>
public struct CurveMotionOrientatingArgs
{
    public bool OrientateToCurve;
    public float OrientatingOffset;
}

/// <summary>What a flow of icons shows.</summary>
public struct CurveMotionItemFlowArgs
{
    /// <summary>Flown one after another.</summary>
    public ItemKeyProviderCountPack[] GivenItems;
    /// <summary>Number of icons for each pack; the upper bound is exclusive.</summary>
    public Vector2Int SpawnCountRange;
    public Vector2 SpawnPositionRandomnessForAxises;
    public Vector2 DestinationPositionRandomnessForAxises;
    /// <summary>The range of each icon's random rotation, in degrees.</summary>
    public Vector2 RandomRotation;
    /// <summary>Replaces the setup's icon blueprint.</summary>
    public SceneObject? OptionalBlueprint;
    /// <summary>Not used by the flow, which always requests the icon "ItemFlow".</summary>
    public string? OverridenIconGetterRequestID;
    public float? ScaleMultiplier;
}

public struct CurveMotionItemSpawnArgs
{
    public CurveMotionOrientatingArgs OrientatingArgs;
    public CurveMotionMovementArgs MovementArgs;
    public CurveMotionItemFlowArgs ItemFlowArgs;
}

/// <summary>An existing UI object that flies to an item's counter.</summary>
public struct CurveMotionItemMoverArgs
{
    public SceneObject Instance;
    public ItemKeyProvider ItemKey;
    public bool DestroyOrReturnPoolOnMovementComplete;
}

public struct CurveMotionItemMoverArgsPack
{
    public CurveMotionItemMoverArgs MoverArgs;
    public CurveMotionMovementArgs MovementArgs;
    public CurveMotionOrientatingArgs OrientatingArgs;
}
