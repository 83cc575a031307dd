/*
 * Runs one pocket of drops from pooled spawning to saving. Beginning resolves the datasets and
 * starts a routine that fills SpawnedFluids, where a drop's slot index is also its terrain item ID
 * and its index in the saved arrays. An activation request turns the frozen drops dynamic, nearest
 * first. A drop's collected event empties its slot, marks it in the saved data and starts a
 * delayed save. Stopping takes the remaining drops out and saves if anything was collected since
 * the begin.
 */
namespace Blastrix;

/// <summary>Spawns a pocket's remaining drops frozen, releases them when one is touched, and saves which have been collected.</summary>
public class Actor_FluidGroup : StatelessActor
{
    const float QuietSecondsBeforeSave = 3;
    const int DropsBetweenRests = 10;

    [Authored] DSGetter<DS_FluidGroupControl> _group = new();
    [Authored] DSGetter<DS_FluidGroupControlPersistent> _groupPersistent = new();
    [Authored] DSGetter<IGOPool> _pool = DSGetter<IGOPool>.SingleGlobal();
    float _lastCollectTime;
    bool _delayedSaveRoutineRunning;

    public FluidActor?[] SpawnedFluids { get => Control.SpawnedFluids; set => Control.SpawnedFluids = value; }
    /// <summary>Available after initialization, even before the pocket has been activated.</summary>
    public int DropsLeft => GetDataSet<DS_FluidGroupControlPersistent>().FluidCollected is { Length: > 0 } collected
        ? collected.Count(isCollected => !isCollected)
        : GetDataSet<DS_FluidGroupControl>().FluidDefaultPositions.Length;

    DS_FluidGroupControl Control => _group.Required;
    DS_FluidGroupControlPersistent Saved => _groupPersistent.Required;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        AddTag("FluidGroup");
    }

    protected override void OnBegin()
    {
        base.OnBegin();
        // Control and Saved read through these getters, so they are resolved before the
        // subscription and the spawn routine below.
        _group.GetDataSet(this);
        _groupPersistent.GetDataSet(this);
        _pool.GetDataSet(this);
        _lastCollectTime = 0;
        Control.OnFluidActivationRequested += OnFluidActivationRequested;
        StartRoutine(SpawnRoutine());
        ShowOnMapUntilEmpty();
    }

    protected override void OnStop()
    {
        base.OnStop();
        // TakeOut unsubscribes and clears the slot before the drop stops, so nothing that happens
        // during its stop is recorded as a collection.
        for (var i = 0; i < SpawnedFluids.Length; i++) TakeOut(i).OrNull()?.StopIfNot();
        Control.OnFluidActivationRequested -= OnFluidActivationRequested;
        Control.IsActive = false;
        StopAllRoutines();
        _delayedSaveRoutineRunning = false;
        // Zero means that nothing was collected since OnBegin. Otherwise a delayed save may just
        // have been cancelled with the routines, so its work is done here.
        if (_lastCollectTime != 0) Save();
    }

    IEnumerator SpawnRoutine()
    {
        var count = Control.FluidDefaultPositions.Length;
        // Also true on the first begin, when both arrays are empty. The positions are copied into
        // a new array, so the saved data does not share the authored one.
        if (Saved.FluidPositions.Length != count || Saved.FluidCollected.Length != count)
            (Saved.FluidPositions, Saved.FluidCollected) = ([.. Control.FluidDefaultPositions], new bool[count]);
        if (SpawnedFluids.Length != count) SpawnedFluids = new FluidActor[count];

        for (var i = 0; i < count; i++)
        {
            if (!Saved.FluidCollected[i])
            {
                Spawn(i);
                yield return null;
            }
            // Spawned drops already take a frame apiece; this also spreads out long runs of
            // collected ones. With 25 collected slots it rests at 0, 10 and 20.
            if (i % DropsBetweenRests == 0) yield return null;
        }
    }

    void Spawn(int index)
    {
        var drop = _pool.Required.Retrieve(Control.FluidBlueprint, Control.SpawnParent)!.GetComponent<FluidActor>()!;
        drop.transform.LocalPosition = Saved.FluidPositions[index].XYZ();
        drop.transform.LocalScale = new(Control.FluidSize, Control.FluidSize, 1);
        // State_FluidCollectControl finds the pocket's dataset through this link when the drop is
        // touched.
        drop.UserActor = this;
        drop.InitializeIfNot();
        (drop.TerrainSpawnedItem.ItemKey, drop.TerrainSpawnedItem.ID) = (Control.FluidKey, index);
        // A pocket is activated only once, so a drop that is spawned later must not wait for that.
        drop.SetPhysics(Control.IsActive ? BodyType.Dynamic : BodyType.Static, collides: true);
        // Reset before subscribing. A reused drop still holds true from its last collection, and
        // the handler records a change without looking at the new value.
        drop.Fluid.IsCollected = false;
        drop.Fluid.onIsCollectedChanged += FluidIsCollectedChanged;
        drop.BeginIfNot();
        SpawnedFluids[index] = drop;
    }

    FluidActor? TakeOut(int index)
    {
        var drop = SpawnedFluids[index];
        drop?.Fluid.onIsCollectedChanged -= FluidIsCollectedChanged;
        SpawnedFluids[index] = null;
        return drop;
    }

    void OnFluidActivationRequested(IActor requester)
    {
        // Set before the routine starts, so that further touches make no new request and drops
        // still to be spawned start as dynamic.
        Control.IsActive = true;
        StartRoutine(ActivationRoutine(requester.MovementTransform.Position.XY()));
    }

    IEnumerator ActivationRoutine(Vector2 origin)
    {
        // A snapshot of the filled slots. One is released per frame, so a slot may be emptied
        // before its turn and is checked again in the loop.
        var slots = Enumerable.Range(0, SpawnedFluids.Length).Where(i => SpawnedFluids[i] is not null)
            .OrderBy(i => Vector2.DistanceSquared(origin, SpawnedFluids[i]!.transform.Position.XY())).ToArray();
        foreach (var slot in slots)
        {
            // A drop without a collider is already moving to the collector.
            if (SpawnedFluids[slot]?.PhysicsData is { Collider.enabled: true } physics) physics.Rigidbody!.Type = BodyType.Dynamic;
            yield return null;
        }
    }

    void FluidIsCollectedChanged(IActor? actor, bool isCollected)
    {
        var index = ((FluidActor)actor!).TerrainSpawnedItem.ID;
        TakeOut(index);
        // Marked before the map update, because DropsLeft counts these flags.
        Saved.FluidCollected[index] = true;
        ShowOnMapUntilEmpty();
        _lastCollectTime = Clock.Now;
        if (!_delayedSaveRoutineRunning) StartRoutine(DelayedSaveRoutine());
    }

    void ShowOnMapUntilEmpty() => GetComponent<ACM_MiniMapContent>()?.IsActive = DropsLeft > 0;

    /// <summary>
    /// One routine serves a whole series, as each collection moves _lastCollectTime forward. Drops
    /// collected at 0, 2 and 4 seconds lead to a single save shortly after second 7.
    /// </summary>
    IEnumerator DelayedSaveRoutine()
    {
        _delayedSaveRoutineRunning = true;
        while (Clock.Now - _lastCollectTime <= QuietSecondsBeforeSave) yield return null;
        _delayedSaveRoutineRunning = false;
        Save();
    }

    // Save it with the haul, or a crash would lose the drops that have just left the pocket.
    void Save()
    {
        Saved.SaveData(null);
        if (GlobalDataSets.TryGetDataSet<IInventory>("CollectedItems", out var haul)) haul.SaveData(null);
    }
}
