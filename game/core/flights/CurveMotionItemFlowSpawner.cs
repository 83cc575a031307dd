/*
 * Runs a flow of icons as one routine that waits out the delay and then handles the packs in turn.
 * For a pack it builds a fan of splines, starts a second routine that moves the icons, and adds
 * new icons to the list which both routines share; the pack is over when that list is empty. A
 * separate list holds the unfinished icons of the whole spawner, so that they can be cleared from
 * outside. Configure must have supplied the setup before a flow starts.
 */
namespace Blastrix;

/// <summary>Shows a gain as icons that fan out and land one after another on the item's counter, which counts up.</summary>
public class CurveMotionItemFlowSpawner : CurveMotionSpawner
{
    public const string FlyingItemsSpawnPointTag = "FlyingItemsSpawnPoint";
    const string IconRequestID = "ItemFlow";
    /// <summary>
    /// Larger flows share these paths: 10 icons use 7 splines, 3 icons use 3.
    /// </summary>
    const int MaxSplines = 7;
    /// <summary>How much more each path of the fan curves than the one before.</summary>
    const float FanStep = 0.01f;
    /// <summary>Limits the curve in canvas units, so that a long path across a wide window stays inside it.</summary>
    const float MaxBulge = 600;

    /// <summary>Range of the pause between two icons, in seconds at speed 1.</summary>
    public static readonly Vector2 SpawnCooldownRange = new(0.01f, 0.025f);

    /// <summary>
    /// An icon is listed from its creation until it arrives or is discarded, so being listed means
    /// that it still has to be cleaned up.
    /// </summary>
    readonly List<SceneObject> _spawnedItems = [];

    /// <summary>Flies the packs one after another. Stopping the routine returns its icons and splines to their pools.</summary>
    public IEnumerator SpawnFlowingItemsRoutine(CurveMotionItemSpawnArgs args, Component routineOwner, DS_Canvas? canvas, Camera? camera)
    {
        var movement = args.MovementArgs;
        var packs = args.ItemFlowArgs.GivenItems ?? [];
        // The inventory already contains the gain. Keep showing the old amount, or the counter would jump ahead and back.
        if (packs.Length > 0 && movement.SpawnTransform.IsAlive())
        {
            CallCounter(packs[0].ItemKey, movement);
            // The duration of 0 makes no count-up yet. The delay outlasts the initial wait by 0.2
            // seconds, which leaves time for FlyPack to make its own call.
            CountUp(FindTarget(packs[0].ItemKey, movement).Display, packs[0], 0, movement.InitialDelay + 0.2f);
        }

        yield return Wait.Seconds(movement.InitialDelay);
        movement.OnInitialDelayEnded.InvokeSafe();
        // The start or the canvas may have been destroyed during the delay, so test them only now.
        if (!movement.SpawnTransform.IsAlive() || canvas is null || !canvas.CanvasRect.IsAlive())
        {
            movement.OnEnded.InvokeSafe();
            yield break;
        }

        var parent = FindSpawnParent(canvas.CanvasRect);
        // Taken once, so later packs still have a start if the spawn transform moves or is
        // destroyed in the meantime.
        var origin = GetCanvasTransformedPosition(movement.SpawnTransform, canvas, camera);
        for (var i = 0; i < packs.Length; i++)
        {
            var pack = packs[i];
            if (parent.IsAlive())
            {
                // The first pack's counter was already called before the delay.
                if (i > 0) CallCounter(pack.ItemKey, movement);
                var target = FindTarget(pack.ItemKey, movement);
                var end = GetCanvasTransformedPosition(target.Transform, canvas, camera);
                // If this iterator is disposed in mid-flight, the loop disposes FlyPack's iterator
                // too, and its finally block cleans up.
                foreach (var wait in FlyPack(pack, args, routineOwner, parent, origin, end, target)) yield return wait;
            }
            movement.OnEnded.InvokeSafe();
        }
    }

    /// <summary>Removes every icon that has not arrived yet.</summary>
    public void ClearInstances()
    {
        foreach (var icon in _spawnedItems) CurveMotionItemMovement.Discard(icon);
        _spawnedItems.Clear();
    }

    static Transform FindSpawnParent(Transform canvas)
    {
        // Without a tagged child the canvas itself is the parent; of several tagged children the
        // last one wins.
        var parent = canvas;
        foreach (var child in canvas.Children)
            if (child.sceneObject.Tag == FlyingItemsSpawnPointTag) parent = child;
        return parent;
    }

    IEnumerable<Wait> FlyPack(ItemKeyProviderCountPack pack, CurveMotionItemSpawnArgs args, Component routineOwner, Transform parent,
        Vector3 origin, Vector3 end, FlightTarget target)
    {
        var (movement, flow, speed) = (args.MovementArgs, args.ItemFlowArgs, args.MovementArgs.SpeedMultiplier);
        // A count of 0 or less is allowed: one spline is still made, no icon is spawned, and the
        // pack ends after its first frame.
        var count = Chance.Range(flow.SpawnCountRange.X, flow.SpawnCountRange.Y);
        var blueprint = flow.OptionalBlueprint.OrNull() ?? _curveMotionSetup.GetItemFlowBlueprint(pack.ItemKey);
        var inFlight = new List<CurveMotionSpawnedItemInfo>(Math.Max(count, 0));
        var splines = MakeFan(Math.Clamp(count, 1, MaxSplines), args, parent, origin, end);
        // Draws one pause per path and reuses them for all icons. At speed 2 they last 0.005 to
        // 0.0125 seconds.
        var pauses = Array.ConvertAll(splines, _ => Wait.Seconds(Chance.Range(SpawnCooldownRange.X, SpawnCooldownRange.Y) / speed));
        // Starts with an empty list and keeps running, so icons begin to move as soon as they are
        // added below.
        var moving = routineOwner.StartRoutine(
            CurveMotionItemMovement.MovementRoutine(inFlight, [], movement.OnReached, movement.ScaleType, _curveMotionSetup,
                _spawnedItems, true));
        try
        {
            yield return Wait.Frame;
            if (!parent.IsAlive()) yield break;
            CountUp(target.Display, pack, GetMovementDuration(splines[0]) / speed,
                (SpawnCooldownRange.X + SpawnCooldownRange.Y) * count / speed);

            for (var i = 0; i < count && parent.IsAlive(); i++)
            {
                var spline = splines[Chance.Range(0, splines.Length)];
                var icon = SpawnIcon(blueprint, pack.ItemKey, parent, spline.transform.Position, flow.RandomRotation);
                // Five icons get a progress of 0, 0.25, 0.5, 0.75 and 1. A single icon gets 1,
                // which avoids dividing by zero.
                inFlight.Add(Launch(icon, pack.ItemKey, spline, target, speed, args.OrientatingArgs) with
                {
                    Scale = Chance.Range(0.7f, 1.2f) * (flow.ScaleMultiplier ?? 1),
                    Progress01 = count > 1 ? i / (count - 1f) : 1,
                    TotalItems = count,
                });
                yield return pauses[Chance.Range(0, pauses.Length)];
            }
            while (inFlight.Count > 0) yield return Wait.Frame;
        }
        finally
        {
            // Stop the movement first, so that it no longer touches icons and splines that go back
            // to their pools.
            routineOwner.StopRoutine(moving);
            // Remove succeeds only for icons that are still listed, so one that ClearInstances has
            // discarded is not returned to its pool twice.
            foreach (var icon in inFlight)
                if (_spawnedItems.Remove(icon.Transform.sceneObject)) CurveMotionItemMovement.Discard(icon.Transform.sceneObject);
            // If a listener stops the flow from within the movement loop, the empty list tells
            // that loop to break off.
            inFlight.Clear();
            foreach (var spline in splines) CurveMotionItemMovement.Discard(spline.sceneObject);
        }
    }

    Spline[] MakeFan(int count, in CurveMotionItemSpawnArgs args, Transform parent, Vector3 origin, Vector3 end)
    {
        var (movement, flow) = (args.MovementArgs, args.ItemFlowArgs);
        // A start in the left half of the screen leans like LeanToRight, one in the right half
        // like LeanToLeft.
        var isInverted = movement.LeanType == CurveMotionSplineLeanType.Auto
            ? origin.X < Screen.Center.X
            : movement.LeanType == CurveMotionSplineLeanType.LeanToRight;

        // The curve is a share of the distance: 0.2 over 2000 units bulges by 400 and stays, but
        // over 4000 units it is cut to 600 / 4000 = 0.15. The lower bound of 1 covers a start that
        // lies on its target.
        var cross = Math.Min(movement.CurveCross, MaxBulge / Math.Max(1, Vector3.Distance(origin, end)));
        var splines = new Spline[count];
        for (var i = 0; i < count; i++)
        {
            // Centred on zero: seven paths run from -3.5 to 3.5, which changes the curve by -0.035
            // to 0.035. A single path gets no offset.
            var fan = count > 1 ? count * (i / (count - 1f) - 0.5f) : 0;
            var path = RetrieveSpline(movement.SplineType, parent, origin, end);
            path.transform.LocalPosition += Scatter(flow.SpawnPositionRandomnessForAxises);
            var landing = end + Scatter(flow.DestinationPositionRandomnessForAxises);
            path.GenerateSpline(path.transform.Position, landing, fan * FanStep + cross, isInverted);
            splines[i] = path.TrackSpline;
        }
        return splines;
    }

    static Vector3 Scatter(Vector2 most) => new(Chance.Range(-most.X, most.X), Chance.Range(-most.Y, most.Y), 0);

    static void CountUp(IBasicItemDisplay? display, ItemKeyProviderCountPack pack, float duration, float delay)
    {
        if (!display.IsAlive() || display is Component { IsActiveAndEnabled: false }) return;
        // With 120 owned after a gain of 20, the counter runs from 100 to 120.
        var owned = display.Inventory.GetItemCount(pack.ItemKey.Key);
        display.SetItemCountAnimated(pack.ItemKey, owned - pack.Count, owned, duration, delay);
    }

    Transform SpawnIcon(SceneObject blueprint, ItemKeyProvider item, Transform parent, Vector3 position, Vector2 rotationRange)
    {
        // Discard makes the same distinction: pool members are returned, clones are destroyed.
        var icon = blueprint.HasComponent<GOPoolMember>()
            ? DefaultPoolProvider.GetGOPool()!.Retrieve(blueprint, parent)!
            : Objects.Clone(blueprint, parent);
        _spawnedItems.Add(icon);
        var look = icon.GetComponent<Mono_ItemIcon>()!;
        // The icon is pooled: without this it would show the last item until the new sprite is loaded.
        look.OnIconReceived(null);
        if (item.TryGetDataSet<DS_ItemIconGetter>(out var sprites)) look.Configure(IconRequestID, sprites, 1);
        icon.transform.SetPositionAndRotation(position, Rotations.FromEuler(new(0, 0, Chance.Range(rotationRange.X, rotationRange.Y))));
        // Stays invisible until the movement routine places and scales it for the first time.
        icon.transform.LocalScale = Vector3.Zero;
        return icon.transform;
    }
}
