/*
 * Keeps the saved objects of a pack usable from its first placement to a reset of the map. One
 * state fills an empty save or prepares a loaded one, the next shifts objects out of hollow
 * ground, and others publish buried objects globally and write changes back. They share the pack
 * and its TerrainSpawnedItemsSave, whose arrays use an object's index as its ID. GenerateSaveData
 * raises onSaveRegenerated and then onSaveDataRegenerated, through which the publishing and moving
 * states repeat their work when the objects are placed again.
 */
namespace Blastrix;

/// <summary>Places the objects of a new pack. VIP objects are placed when the player can detect them.</summary>
[ListedBefore(typeof(State_MoveTerrainSpawnedPackIntoRock), typeof(State_SyncBuriedTerrainSpawnedPackToGlobal),
    typeof(State_RegisterTerrainSpawnedItemsToMinimap), typeof(SM_TerrainSpawnedResourcePack))]
public class State_PopulateTerrainSpawnedPackData : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedItemPack> _mineResourcePackDataset = new();
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedResourcesGlobal> _global = DSGetter<DS_TerrainSpawnedResourcesGlobal>.SingleGlobal();

    public DS_TerrainSpawnedItemPack TerrainSpawnedItemPack => _mineResourcePackDataset.Required;
    public TerrainSpawnedItemsSave TerrainSpawnedItemsSave => TerrainSpawnedItemPack.SpawnedItemsSave;
    DS_TerrainSpawnedResourcesGlobal Global => _global.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        // Added before anything is generated, so that packs filled later take this one's positions
        // into account. A repeated add is ignored.
        Global.FindSpacing.Add(TerrainSpawnedItemPack);
        // Only a pack that is both VIP and buried is held back; others are filled at once.
        if (TerrainSpawnedItemPack is { IsVIPBury: true, IsBuried: true } && !Global.IsVIPBuryEnabled)
            Global.onIsVIPBuryEnabledChanged += OnVIPBuryChanged;
        else GenerateMineIfRequired();
        FinishIfNot();
    }

    protected override void OnExit()
    {
        Global.onIsVIPBuryEnabledChanged -= OnVIPBuryChanged;
        base.OnExit();
    }

    /// <summary>
    /// An empty position array counts as not placed yet. Otherwise positions, health and buried
    /// state are kept, and only the actor array is created, with an empty slot for each object.
    /// </summary>
    public void GenerateMineIfRequired()
    {
        if (TerrainSpawnedItemsSave.Positions.Length == 0) TerrainSpawnedItemPack.GenerateSaveData();
        else TerrainSpawnedItemPack.SpawnedActors = new IActor?[TerrainSpawnedItemsSave.Positions.Length];
    }

    void OnVIPBuryChanged(IActor? actor, bool isEnabled)
    {
        if (!isEnabled) return;
        // A further call would replace the actor array and lose the references to actors spawned
        // since.
        Global.onIsVIPBuryEnabledChanged -= OnVIPBuryChanged;
        GenerateMineIfRequired();
    }
}

/// <summary>
/// Placements ignore caves and bedrock. Moves the objects in them into the nearest wall, or removes them if there is none.
/// </summary>
[ListedBefore(typeof(State_RegisterTerrainSpawnedItemsToMinimap))]
public class State_MoveTerrainSpawnedPackIntoRock : MonoStateComponent
{
    /// <summary>An object is moved up or down by at most this distance, to a square of the wall that has room.</summary>
    const float HighestShift = 12, Square = 2;
    /// <summary>
    /// A square with fewer objects than this ends the search in FindRoom. It is no hard limit: if
    /// all squares in reach are full, the emptiest is used.
    /// </summary>
    const int MaxInSquare = 2;

    [Authored, Resolved] DSGetter<DS_TerrainSpawnedItemPack> _terrainSpawnedItemPack = new();
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedResourcePackActivation> _activation = new();
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedResourcesGlobal> _global = DSGetter<DS_TerrainSpawnedResourcesGlobal>.SingleGlobal();
    [Authored, Resolved(Optional = true)] DSGetter<DS_MapHollows> _hollows = DSGetter<DS_MapHollows>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<Bounds> _worldBounds = DSVarGetter<Bounds>.SingleGlobal();

    protected override void OnEnter()
    {
        base.OnEnter();
        var pack = _terrainSpawnedItemPack.Required;
        MoveIntoRock(pack);
        // Delegates run in the order of subscription, so entering before the minimap state also
        // means that regenerated objects are moved before their minimap entries are created.
        pack.onSaveDataRegenerated += MoveIntoRock;
        UntilExit(() => pack.onSaveDataRegenerated -= MoveIntoRock);
    }

    void MoveIntoRock(DS_TerrainSpawnedItemPack pack)
    {
        if (_hollows.Data is { } hollows) MoveIntoRock(pack, hollows);
        // Needed even without caves, and only after the move, because the activation distance must
        // reach the final positions.
        _activation.Required.Cover(pack);
    }

    void MoveIntoRock(DS_TerrainSpawnedItemPack pack, DS_MapHollows hollows)
    {
        var (world, placement, spacing) = (_worldBounds.Value, pack.TerrainSpawnedItemPlacement, _global.Required.FindSpacing);
        // Extends the pack's band by the highest shift at both ends: a start of -100 and a range
        // of 40 give heights from -152 to -88.
        var area = new Rect(world.Min.X, placement.StartDepth - placement.Range - HighestShift,
            world.Size.X, placement.Range + 2 * HighestShift);
        // This and the ore spacing go through all packs, so they are built only when the first
        // object has to move. CountBySquare reuses its dictionary, so the counts must not be kept
        // beyond this method.
        var crowd = new Lazy<Dictionary<Vector2Int, int>>(() => spacing.CountBySquare(Square, area.Y, area.Max.Y));
        var ore = new Lazy<OreSpacing>(() => spacing.OreIn(area, hollows));
        var record = pack.SpawnedItemsSave;
        for (var id = 0; id < record.Positions.Length; id++)
        {
            var isRevealed = pack.IsImportantBury && !pack.IsIDBuried(id); // it lies free, where the sonar has shown it
            if (isRevealed || hollows.IsRockLeft(record.Positions[id])) continue;
            // Finds take the wall position as it is, while ore is also settled beside other ore.
            // Without rock in reach, the health becomes 0 and the record stays, which preserves
            // the indexes of the other objects.
            if (FindRoom(hollows, record.Positions[id], crowd.Value) is { } wall)
                record.Move(id, pack.IsOfFinds ? wall : ore.Value.Settle(wall));
            else if (record.Healths[id] > 0) record.SetHealthAtIndex(id, 0);
        }
    }

    /// <summary>
    /// Finds a position in the rock beside the point, or slightly above or below it if the wall is full. Otherwise the narrow rock below an
    /// arena would contain the ore of the whole width of the map.
    /// </summary>
    static Vector2? FindRoom(DS_MapHollows hollows, Vector2 point, Dictionary<Vector2Int, int> crowd)
    {
        Vector2? emptiest = null;
        // Keeps the search going as long as no rock has been found. If none is found at any
        // height, the result is null.
        var fewest = int.MaxValue;
        // The point's own height is tried once, then each step of 2 below and above it. Counts of
        // 3 at the point, 2 below and 1 above select the position above, raise its count to 2 and
        // end the search. On a tie, the position tried first wins, which is the nearer height and
        // then the lower side.
        for (var shift = 0f; shift <= HighestShift && fewest >= MaxInSquare; shift += Square)
            for (var side = shift == 0 ? 1 : -1; side <= 1; side += 2)
            {
                if (!hollows.TryFindRockBeside(point with { Y = point.Y + side * shift }, out var inRock)) continue;
                var count = crowd.GetValueOrDefault(FindSpacing.SquareOf(inRock, Square));
                if (count < fewest) (emptiest, fewest) = (inRock, count);
            }
        // Counts the object at once, so that the next one sees it. Otherwise, the contents of a
        // whole cave could go to the same square.
        if (emptiest is { } found) crowd[FindSpacing.SquareOf(found, Square)] = fewest + 1;
        return emptiest;
    }
}

/// <summary>Publishes the remaining buried objects of this pack.</summary>
public class State_SyncBuriedTerrainSpawnedPackToGlobal : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedItemPack> _terrainSpawnedItemPack = new();
    [Authored, Resolved]
    DSGetter<DS_TerrainSpawnedResourcesGlobal> _terrainSpawnedResourceGlobal = DSGetter<DS_TerrainSpawnedResourcesGlobal>.SingleGlobal();

    public DS_TerrainSpawnedItemPack TerrainSpawnedItemPack => _terrainSpawnedItemPack.Required;
    public TerrainSpawnedItemsSave SpawnedItemsSave => TerrainSpawnedItemPack.SpawnedItemsSave;
    public DS_TerrainSpawnedResourcesGlobal TerrainSpawnedGlobal => _terrainSpawnedResourceGlobal.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        // A pack without positions publishes nothing here; PublishAnew does so once its data is
        // generated.
        Publish();
        SpawnedItemsSave.onSaveRegenerated += PublishAnew;
        UntilExit(() => SpawnedItemsSave.onSaveRegenerated -= PublishAnew);
    }

    protected override void OnExit()
    {
        TerrainSpawnedGlobal.ClearBuriedMinesForItemPack(TerrainSpawnedItemPack);
        base.OnExit();
    }

    void PublishAnew()
    {
        // Publish only adds, so the indexes of the previous objects must be cleared first.
        TerrainSpawnedGlobal.ClearBuriedMinesForItemPack(TerrainSpawnedItemPack);
        Publish();
    }

    void Publish()
    {
        for (var i = 0; i < SpawnedItemsSave.Positions.Length; i++)
            if (TerrainSpawnedItemPack.IsIDBuried(i) && SpawnedItemsSave.Healths[i] > 0)
                TerrainSpawnedGlobal.AddBuriedMineIndex(TerrainSpawnedItemPack, i);
    }
}

/// <summary>Saves changes to the objects of the pack.</summary>
public class State_SyncMineResourceSave : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedItemPack> _mineResourcePackDataset = new();
    [Authored] EventField<int, float> _mineHealthChanged = new();
    [Authored] EventField<IsBuriedSyncArgs> _detectedChanged = new();

    /// <summary>
    /// Read from the pack at each event, so changes go to its current save even if that was
    /// replaced after entering.
    /// </summary>
    TerrainSpawnedItemsSave Record => _mineResourcePackDataset.Required.SpawnedItemsSave;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_mineHealthChanged, MineHealthChanged);
        RegisterToEventField(_detectedChanged, DetectedChanged);
    }

    public void MineHealthChanged(EventArgs args, int id, float health) => Record.SetHealthAtIndex(id, health);

    public void DetectedChanged(EventArgs args, IsBuriedSyncArgs change) => Record.SetBuried(change.ID, change.IsBuried);
}

/// <summary>After a reset of the map, places all objects again, at new positions.</summary>
public class State_ResetTerrainSpawnedPackOnRequest : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedItemPack> _mineResourcePackDataset = new();
    [Authored] EventField<ResetMapRequestArgs> _resetMapEventSignal = new();

    public DS_TerrainSpawnedItemPack TerrainSpawnedItems => _mineResourcePackDataset.Required;
    public TerrainSpawnedItemsSave SaveData => TerrainSpawnedItems.SpawnedItemsSave;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_resetMapEventSignal, (_, _) => ResetData());
    }

    public void ResetData()
    {
        // A VIP pack that is not available yet has saved data, but no array of actors.
        var actors = TerrainSpawnedItems.SpawnedActors;
        for (var i = 0; i < actors.Length; i++)
        {
            // Actors must be stopped before GenerateSaveData, which replaces the array and with it
            // these references. The slot of an object that is not spawned is null.
            actors[i]?.StopIfNot();
            actors[i] = null;
        }
        // Reports full health for the old indexes through SetHealthAtIndex, which GenerateSaveData
        // does not call when it replaces the arrays.
        for (var i = 0; i < SaveData.Positions.Length; i++) SaveData.SetHealthAtIndex(i, 1);
        // The old positions must still be in the save at this point, because the first of them
        // goes into the key for the new ones.
        TerrainSpawnedItems.GenerateSaveData();
    }
}
