/*
 * Waits out the delay, then moves the given object along a single spline while a second routine
 * does the actual movement. Both routines share a list with one entry, and the flight is over when
 * the entry is gone, be it by arrival or because the object or its path was destroyed. The spline
 * belongs to the flight and is discarded with it; the object belongs to the caller.
 */
namespace Blastrix;

/// <summary>Flies one existing UI object to its item's counter. The counter reacts, but does not count up.</summary>
public class CurveMotionItemMover : CurveMotionSpawner
{
    public IEnumerator MoveItemRoutine(CurveMotionItemMoverArgsPack args, Component routineOwner, DS_Canvas? canvas, Camera? camera)
    {
        var movement = args.MovementArgs;
        yield return Wait.Seconds(movement.InitialDelay);
        movement.OnInitialDelayEnded.InvokeSafe();
        if (args.MoverArgs.Instance.IsAlive() && canvas is not null && canvas.CanvasRect.IsAlive())
            foreach (var wait in Fly(args, routineOwner, canvas, camera)) yield return wait;
        // Also runs if the flight was skipped or broken off, so a caller waiting for the end is
        // still notified.
        movement.OnEnded.InvokeSafe();
    }

    IEnumerable<Wait> Fly(CurveMotionItemMoverArgsPack args, Component routineOwner, DS_Canvas canvas, Camera? camera)
    {
        var (mover, movement, icon) = (args.MoverArgs, args.MovementArgs, args.MoverArgs.Instance.transform);
        // Must come before the search for the target, because it may bring in the counter that the
        // search then finds.
        CallCounter(mover.ItemKey, movement);
        var target = FindTarget(mover.ItemKey, movement);
        var start = GetCanvasTransformedPosition(movement.SpawnTransform, canvas, camera);
        var end = GetCanvasTransformedPosition(target.Transform, canvas, camera);
        var path = RetrieveSpline(movement.SplineType, canvas.CanvasRect, start, end);
        path.GenerateSpline(start, end, movement.CurveCross, isInverted: start.X <= Screen.Center.X);
        icon.Position = start;

        var inFlight = new List<CurveMotionSpawnedItemInfo>(1);
        var moving = routineOwner.StartRoutine(CurveMotionItemMovement.MovementRoutine(
            inFlight, [], movement.OnReached, movement.ScaleType, _curveMotionSetup, null, mover.DestroyOrReturnPoolOnMovementComplete));
        try
        {
            yield return Wait.Frame;
            yield return Wait.Frame;
            if (!icon.IsAlive() || !path.IsAlive()) yield break;
            var flight = Launch(icon, mover.ItemKey, path.TrackSpline, target, movement.SpeedMultiplier, args.OrientatingArgs);
            // Launch leaves the scale at 0, which would hide the object. The movement multiplies
            // this value by the scale curve, so the object keeps its own size.
            inFlight.Add(flight with { Scale = icon.LocalScale.X });
            while (inFlight.Count > 0) yield return Wait.Frame;
        }
        finally
        {
            routineOwner.StopRoutine(moving);
            // If the routine is stopped early, only the path goes; the object stays where it is.
            CurveMotionItemMovement.Discard(path.sceneObject);
        }
    }
}
