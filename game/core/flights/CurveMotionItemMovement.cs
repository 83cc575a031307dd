namespace Blastrix;

/// <summary>Moves icons along their splines and notifies their counters when they arrive.</summary>
public class CurveMotionItemMovement
{
    public static readonly int PunchHash = Animator.IdOf("Punch");

    public event Action<CurveMotionSpawnedItemInfo>? OnItemMovementStarted;
    public event Action<CurveMotionSpawnedItemInfo>? OnItemReached;

    /// <summary>Moves all listed icons once per frame and removes those that arrive. It runs until its owner stops it.</summary>
    /// <param name="instancesList">A list of the owner, from which arrived icons are also removed.</param>
    public IEnumerator MovementRoutine(List<CurveMotionSpawnedItemInfo> spawnedItemInfos, List<CurveMotionTrackSplineInfo> trackSplineInfos,
        Action<SceneObject>? onReached, CurveMotionScaleType scaleType, CurveMotionSetup curveMotionSetup, List<SceneObject>? instancesList,
        bool destroyOrReturnPoolOnMovementComplete)
    {
        var scaleCurve = curveMotionSetup.GetScaleCurve(scaleType);
        while (true)
        {
            for (var i = 0; i < spawnedItemInfos.Count; i++)
            {
                var icon = spawnedItemInfos[i];
                // Both are destroyed with the canvas if the map changes during the flight.
                var isIntact = icon.Transform.IsAlive() && icon.FollowedSpline.IsAlive();
                if (isIntact)
                {
                    if (icon.Movement == 0) OnItemMovementStarted.InvokeSafe(icon);
                    Place(icon, scaleCurve);
                    icon.Movement += icon.Speed * Clock.PanelDelta;
                    // A listener may have stopped the flight.
                    if (i >= spawnedItemInfos.Count) break;
                    spawnedItemInfos[i] = icon;
                    if (icon.Movement < 1) continue;
                }

                spawnedItemInfos.RemoveAt(i--);
                instancesList?.Remove(icon.Transform.sceneObject);
                if (destroyOrReturnPoolOnMovementComplete) Discard(icon.Transform.sceneObject);
                if (isIntact) Arrive(icon, onReached);
            }
            foreach (var tracked in trackSplineInfos) tracked.SplineGenerator.ThirdControlPoint.Position = tracked.TargetTransform.Position;
            yield return Wait.Frame;
        }
    }

    /// <summary>Returns the object to its pool, or destroys it if it has none.</summary>
    public static void Discard(SceneObject instance)
    {
        if (!instance.IsAlive()) return;
        if (instance.TryGetComponent<GOPoolMember>(out var member) && member.IsRegistered) member.ReturnToPool();
        else Objects.Destroy(instance);
    }

    static void Place(in CurveMotionSpawnedItemInfo icon, AnimationCurve? scaleCurve)
    {
        icon.Transform.Position = icon.FollowedSpline.PointAt(icon.Movement);
        if (icon.OrientateToCurve)
        {
            var tangent = icon.FollowedSpline.LocalTangentAt(icon.Movement);
            var degrees = icon.OrientatingOffset + float.RadiansToDegrees(MathF.Atan2(tangent.Y, tangent.X));
            icon.Transform.Rotation = Rotations.FromEuler(new(0, 0, degrees));
        }
        icon.Transform.LocalScale = new(icon.Scale * (scaleCurve?.Evaluate(icon.Movement) ?? 1));
    }

    // Catch errors of listeners: they would end the routine and leave the other icons in mid-air.
    void Arrive(in CurveMotionSpawnedItemInfo icon, Action<SceneObject>? onReached)
    {
        if (icon.TargetAnimator.IsAlive()) icon.TargetAnimator.SetTrigger(PunchHash);
        if (icon.TargetItemDisplay.IsAlive()) icon.TargetItemDisplay.FlyingItemReached();
        onReached.InvokeSafe(icon.Transform.sceneObject);
        OnItemReached.InvokeSafe(icon);
    }
}

/// <summary>One icon in flight.</summary>
public struct CurveMotionSpawnedItemInfo
{
    public Transform Transform;
    public Spline FollowedSpline;
    public Animator? TargetAnimator;
    public IBasicItemDisplay? TargetItemDisplay;
    /// <summary>Position on the spline, from 0 to 1.</summary>
    public float Movement;
    public float Scale;
    /// <summary>In spline lengths per second.</summary>
    public float Speed;
    public bool OrientateToCurve;
    public float OrientatingOffset;
    public ItemKeyProvider ItemKey;
    /// <summary>Its place in the flow, from 0 for the first icon to 1 for the last.</summary>
    public float Progress01;
    public float TotalItems;
}

/// <summary>A spline whose end follows a moving target.</summary>
public record struct CurveMotionTrackSplineInfo(UICurvedSplineGenerator SplineGenerator, Transform TargetTransform);
