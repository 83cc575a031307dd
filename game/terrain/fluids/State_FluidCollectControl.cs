/*
 * Each update captures dynamic drops near the followed body, pulls the captured ones towards it,
 * and keeps one display above it. A captured drop waits in _fluidCollects until it arrives, when
 * it is paid into the inventory and counted in _displayRequests, or until it stops for another
 * reason and is forgotten. A request is shown once no more of its item has arrived for a while.
 * Exiting gives unfinished drops back to physics.
 */
namespace Blastrix;

/// <summary>
/// Moves the drops around a body into an inventory, activates the pockets that it touches, and shows the collected amount.
/// </summary>
public class State_FluidCollectControl : MonoStateComponent
{
    const float ArrivalDistance = 0.1f, QuietSecondsBeforeDisplay = 1, DisplayHeight = 0.5f;

    static readonly QueryFilter FluidFilter = new(BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Fluid), false);

    readonly record struct FluidCollect(FluidActor Fluid, float CollectStartTime, Vector3 OwnScale);
    record struct DisplaySpawnRequest(ItemKeyProvider ItemKeyProvider, int CollectCount, float UpdateTime);

    [Authored, Resolved] DSGetter<DS_FluidCollectControl> _collectControl = new();
    [Authored, Resolved] DSGetter<BasePhysicsDataSet> _followedBody = new();
    [Authored, Resolved] DSGetter<IInventory> _inventory = new();
    [Authored, Resolved] DSGetter<IGOPool> _pool = DSGetter<IGOPool>.SingleGlobal();
    /// <summary>
    /// Limits one query to ten hits. Captured drops lose their collider, which leaves room for
    /// others in the next update.
    /// </summary>
    readonly Collider[] _fluidColliders = new Collider[10];
    readonly List<FluidCollect> _fluidCollects = [];
    readonly List<DisplaySpawnRequest> _displayRequests = [];
    IActor? _displayInstance;

    public DS_FluidCollectControl CollectControl => _collectControl.Required;

    Vector2 Position => _followedBody.Required.Rigidbody!.Position;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    protected override void OnExit()
    {
        base.OnExit();
        // Drops that have not arrived yet still belong to their pocket.
        foreach (var (drop, _, scale) in _fluidCollects)
        {
            // Drops are pooled, so a handler left here would still be called when the drop stops
            // in a later use.
            drop.onActorStop -= Forget;
            if (!drop.IsAlive()) continue;
            drop.transform.LocalScale = scale;
            drop.SetPhysics(BodyType.Dynamic, collides: true);
        }
        _fluidCollects.Clear();
        _displayInstance.OrNull()?.StopIfNot();
        _displayInstance = null;
    }

    void OnUpdate()
    {
        CaptureDrops();
        PullDrops();
        UpdateDisplay();
    }

    void CaptureDrops()
    {
        var found = Physics.OverlapCircle(Position, CollectControl.OverlapRadius, FluidFilter, _fluidColliders);
        for (var i = 0; i < found; i++)
        {
            if (!InteractionExtension.TryGetActorFrom(_fluidColliders[i], out var actor) || actor is not FluidActor drop) continue;
            var body = drop.PhysicsData.Rigidbody!;
            // The request sets IsActive at once through the group's handler, so further frozen
            // drops in this loop do not ask again.
            if (body.IsStatic && drop.UserActor?.TryGetDataSet<DS_FluidGroupControl>() is { IsActive: false } group)
                group.RequestActivation(drop);
            // Reads the type again, since a drop of a newly activated pocket may still be static.
            // It is then captured in a later update, after the group has released it.
            if (!drop.IsRunning || body.Type != BodyType.Dynamic) continue;

            // Without its collider the drop is not found by the next query, so it cannot be added
            // twice, and the group's activation routine skips it.
            drop.SetPhysics(BodyType.Static, collides: false);
            drop.onActorStop += Forget;
            _fluidCollects.Add(new(drop, Clock.Now, drop.transform.LocalScale));
        }
    }

    // Also called when its pocket stops it. The drop will be spawned again with the pocket, so it must not be paid too.
    void Forget(IActor drop)
    {
        drop.onActorStop -= Forget;
        _fluidCollects.RemoveAll(collect => ReferenceEquals(collect.Fluid, drop));
    }

    void PullDrops()
    {
        var (control, goal) = (CollectControl, Position);
        // Runs backwards because Collect stops the drop, and Forget then removes its entry from
        // this list. Only entries already visited move.
        for (var i = _fluidCollects.Count - 1; i >= 0; i--)
        {
            var (drop, startTime, _) = _fluidCollects[i];
            var (moved, gap) = (drop.transform, goal - drop.transform.Position.XY());
            var distance = gap.Length();
            if (distance < ArrivalDistance)
            {
                Collect(drop);
                continue;
            }
            // Capped so that the drop does not overshoot: at distance 0.3, speed 20 and a frame of
            // 0.02 seconds, 0.4 becomes 0.3. The arrival check above also keeps a zero distance
            // out of the division below.
            var step = MathF.Min(distance, control.DistanceSuckingSpeedCurve.Evaluate(distance) * Clock.Delta);
            moved.Position = (moved.Position.XY() + gap / distance * step).XYZ();
            // Grows from 0 to 1: with a duration of 0.2, it is 0.25 after 0.05 seconds. From 1 on,
            // the scale follows the curve directly.
            var share = ((Clock.Now - startTime) / control.ScaleLerpDuration).Clamp01();
            moved.LocalScale = Vector3.Lerp(moved.LocalScale, new(control.DistanceScaleCurve.Evaluate(distance)), share);
        }
    }

    void Collect(FluidActor drop)
    {
        var item = drop.TerrainSpawnedItem.ItemKey;
        // Raises the event by which the group empties the slot, marks the drop as collected and
        // schedules a save. The item was read first, and the stop comes last because it returns
        // the drop to its pool.
        drop.Fluid.IsCollected = true;
        _inventory.Required.AddItem(item, 1, saveImmediately: false);

        // Merges by item and restarts the quiet time. Drops at 0, 0.5 and 0.9 seconds become one
        // display of 3, due after second 1.9.
        var index = _displayRequests.FindIndex(request => request.ItemKeyProvider == item);
        if (index < 0) _displayRequests.Add(new(item, 1, Clock.Now));
        else _displayRequests[index] = new(item, _displayRequests[index].CollectCount + 1, Clock.Now);
        drop.StopIfNot();
    }

    void UpdateDisplay()
    {
        if (_displayInstance is not { IsRunning: true }) _displayInstance = ShowNextDisplay();
        // Written in each update, because the display is parented to the actor's transform and
        // would otherwise turn with it.
        _displayInstance?.MovementTransform.SetPositionAndRotation((Position + new Vector2(0, DisplayHeight)).XYZ(), Quaternion.Identity);
        _displayInstance?.MovementTransform.DrawnRotation = Quaternion.Identity;
    }

    IActor? ShowNextDisplay()
    {
        var index = _displayRequests.FindIndex(static request => Clock.Now - request.UpdateTime > QuietSecondsBeforeDisplay);
        if (index < 0) return null;

        var display = _pool.Required.Retrieve(CollectControl.DisplayBlueprint, Actor.MovementTransform)!.GetComponent<IActor>()!;
        display.UserActor = Actor;
        display.InitializeIfNot();
        // Filled between initialization and begin, since the display's OnBegin reads the item and
        // the count.
        var shown = display.GetDataSet<DS_FluidCollectDisplay>();
        (shown.CollectedFluid, shown.CollectCount, _) = _displayRequests[index];
        // Drops that arrive from now on start a new count for a later display.
        _displayRequests.RemoveAt(index);
        display.BeginIfNot();
        return display;
    }
}

public class DS_FluidCollectControl : DataSet
{
    public float OverlapRadius = 0.5f;
    /// <summary>In units per second, by the drop's distance.</summary>
    public AnimationCurve DistanceSuckingSpeedCurve;
    public AnimationCurve DistanceScaleCurve;
    public float ScaleLerpDuration = 0.2f;
    public SceneObject DisplayBlueprint;
}

public class MNF_FluidCollectControl : TemplateSingleDataManifest<DS_FluidCollectControl>;
