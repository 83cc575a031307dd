/*
 * Carries a tile's cuts between the live command store and the save data. On entry, the sync state
 * fills the store from the saved map; later the save state copies the store back through TakeFrom,
 * and the reset state empties both. The store's HasChanged flag connects them: it tells the save
 * state that there is something to write, and TakeFrom clears it. Cells are known by number,
 * because a created cell need not exist while its cuts are loaded or saved.
 */
namespace Blastrix;

/// <summary>The saved cuts of a tile, each with the numbers of the affected cells. Saving always uses the tile's current state.</summary>
public class TerrainSaveDataset : DS_CloudSaveFileContent, ISaveSnapshot
{
    public int TotalCommandCount;
    public Dictionary<CutCommandArgs, List<int>> CutCommandListenerIndexMap = [];
    /// <summary>The format of the first versions. It is converted once after loading, then null.</summary>
    public TerrainSaveData? TerrainSaveData;

    protected override void OnInitializeInstanceData(IDataSetContext context)
    {
        base.OnInitializeInstanceData(context);
        if (TerrainSaveData is not { } old) return;

        CutCommandListenerIndexMap.Clear();
        // Equal cuts are merged into one entry. Cuts A, A, B with IDs 3, 7, 3 become A with 3 and
        // 7, and B with 3, while the total stays 3. Zip ends with the shorter array, so an
        // unpaired entry is dropped.
        foreach (var (cut, id) in old.CutCommandArgsArray.Zip(old.CutCommandListenerIDs))
        {
            if (!CutCommandListenerIndexMap.TryGetValue(cut, out var ids)) CutCommandListenerIndexMap.Add(cut, ids = []);
            ids.Add(id);
        }
        TotalCommandCount = old.CutCommandArgsArray.Length;
        // Cleared before saving, so that the old format is not written again and the next load
        // skips the conversion. Without persistence, only the data in memory is converted.
        TerrainSaveData = null;
        Log.Info("Terrain save data fixed null values in dictionary, context : " + context);
        if (IsPersistent) SaveData(null);
    }

    // A shallow copy is enough: after loading and conversion, the dictionary is never changed, only replaced.
    public object TakeSnapshot() => MemberwiseClone();

    /// <summary>Copies the current cuts of the tile.</summary>
    public void TakeFrom(DS_CommandTile store)
    {
        // Filled separately and then assigned, because an earlier snapshot still shares the
        // previous dictionary.
        var map = new Dictionary<CutCommandArgs, List<int>>(store.GameCommands.Count);
        foreach (var (cut, listeners) in store.GameCommands)
        {
            // A cut's cells are listed partly as live listeners and partly as bare numbers.
            // Listeners 200 and 201 with the inactive number 4 are saved as 200, 201, 4; without
            // the second list, cuts of cells that do not exist now would be lost.
            var ids = new List<int>(listeners.ActiveListeners.Count + listeners.InActiveListenerIDs.Count);
            foreach (var cell in listeners.ActiveListeners) ids.Add(cell.CommandListenerID);
            ids.AddRange(listeners.InActiveListenerIDs);
            map.Add(cut, ids);
        }
        CutCommandListenerIndexMap = map;
        TotalCommandCount = store.TotalCutCommandCount;
        // The flag is cleared before anything is written, so the caller must save afterwards.
        store.HasChanged = false;
    }
}

[Serializable]
public class TerrainSaveData
{
    /// <summary>
    /// Parallel to the array of IDs: a cut that affects several cells is repeated once for each.
    /// </summary>
    public CutCommandArgs[] CutCommandArgsArray = [];
    public int[] CutCommandListenerIDs = [];
}

/// <summary>The tile's number on its map.</summary>
public class TerrainIDDataset : IntVar;

public class TerrainSaveDataManifest : MBDataSetManifest
{
    [Authored] DSInstaller<TerrainSaveDataset> _terrainSave = new();
    [Authored] DSInstaller<TerrainIDDataset> _terrainID = new();

    /// <summary>
    /// The names and IDs of the tile's predefined shapes are built from this number, so changing it
    /// changes them too.
    /// </summary>
    public int TerrainID => _terrainID.DataSet!.Value;

    public override void OnInstallManifestData(IActor? actor)
    {
        _terrainSave.InstallField(actor);
        _terrainID.InstallField(actor);
    }
}

/// <summary>Restores the tile's cuts from earlier runs.</summary>
public class State_InitialSyncSaveDataWithCommandTile : MonoStateComponent
{
    [Authored, Resolved] DSGetter<TerrainSaveDataset> _terrainSave = new();
    [Authored, Resolved] DSGetter<DS_TerrainTile> _terrainTile = new();
    [Authored, Resolved] DSGetter<DS_CommandTile> _commandTile = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var saved = _terrainSave.Required;
        var tile = _terrainTile.Required;
        var store = _commandTile.Required;
        var madeCells = tile.CellInstantiateSetup.InstantiateData.Count;
        var isFixed = false;
        // The store is filled from the save alone, so entering again does not add the cuts twice.
        store.Clear();
        foreach (var (cut, ids) in saved.CutCommandListenerIndexMap)
            foreach (var id in ids)
            {
                // Existing cells are found by number; numbers in the range of created cells are
                // kept for later. With 30 created cells, ID 203 is looked up as a placed cell, ID
                // 12 is stored as a number if its cell does not exist, and an unknown ID 45 is
                // dropped.
                if (tile.TerrainCellDictionary.TryGetValue(id, out var cell))
                    store.AddCommand(cut, cell.GetDataSet<IGameCommandListener<CutCommandArgs>>());
                else if (id < madeCells) store.AddCommand(cut, id);
                else
                {
                    HDebug.Log("#TERRAIN-TILE | ID " + id + " not found, fix array triggered");
                    isFixed = true;
                }
            }
        // Loading does not count as a change; only dropped IDs do. They are then written back at
        // once, so that the next load does not meet them again.
        store.HasChanged = isFixed;
        if (isFixed)
        {
            saved.TakeFrom(store);
            saved.SaveData(null);
            HDebug.Log("#TERRAIN-TILE | Save data fixed, old command listeners removed");
        }
        FinishIfNot();
    }

    protected override void OnExit()
    {
        base.OnExit();
        foreach (var cell in _terrainTile.GetDataSet(Actor)!.TerrainCells) cell.StopIfNot();
    }
}

/// <summary>
/// Saves the tile's cuts when the player comes home, when the map is reset, and whenever an inventory is saved. Collected ore and the hole
/// it was in must be saved together or not at all.
/// </summary>
public class State_TerrainTileSaveControl : MonoStateComponent
{
    [Authored] DSGetter<TerrainSaveDataset> _terrainSave = new();
    [Authored] DSGetter<DS_TerrainTile> _terrainTile = new();
    [Authored, Resolved] DSGetter<DS_CommandTile> _commandTile = new();
    [Authored] AsyncEventField _onPlayerRebased = new();
    [Authored] EventField<ResetMapRequestArgs> _onResetMap = new();

    DS_CommandTile _store = null!;

    protected override void OnGetData() => _store = _commandTile.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        _onPlayerRebased.TryRegisterEvent(Actor, OnPlayerRebased, PreBaseBlackScreenPriorities.SaveData, name);
        RegisterToEventField(_onResetMap, OnReset);
        InventoryData.onBeforeSave += SaveIfChanged;
        // Without this removal, the event would go on calling the state after its exit.
        UntilExit(() => InventoryData.onBeforeSave -= SaveIfChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        _onPlayerRebased.TryUnregisterEvent(Actor);
    }

    void OnPlayerRebased(IEventContext? context)
    {
        // Save everything that the run has changed. The first changed tile does this for all of them.
        if (_store.HasChanged) GlobalEvents.SaveAllGlobalPersistentData();
        // Reached with or without a save, because the asynchronous event is told here that this
        // handler has finished.
        _onPlayerRebased.FinishOperation();
    }

    void OnReset(EventArgs args, ResetMapRequestArgs reset) => SaveIfChanged();

    /// <summary>
    /// Several triggers may call this in succession: the first call that saves clears the flag, and
    /// the next ones return until there is a new cut. If the data is not persistent, the flag stays
    /// set.
    /// </summary>
    void SaveIfChanged()
    {
        var saved = _terrainSave.GetDataSet(Actor)!;
        if (!_store.HasChanged || !saved.IsPersistent) return;
        saved.TakeFrom(_store);
        saved.SaveData(Actor.CategoryID);
        // The shapes are saved along with the cuts, so that both describe the same ground.
        foreach (var shape in _terrainTile.GetDataSet(Actor)!.ShapeGenerators) shape.SaveContextData();
    }
}

/// <summary>Removes all holes of the tile.</summary>
public class State_ResetTerrainTile : MonoStateComponent
{
    [Authored] DSGetter<TerrainSaveDataset> _terrainSave = new();
    [Authored] DSGetter<DS_TerrainTile> _terrainTile = new();
    [Authored] DSGetter<DS_CommandTile> _commandTile = new();
    [Authored] EventField _onResetTerrainTile = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_onResetTerrainTile, ResetMap);
    }

    void ResetMap(EventArgs args)
    {
        var tile = _terrainTile.GetDataSet(Actor)!;
        var store = _commandTile.GetDataSet(Actor)!;
        // A tile in use may still be applying cuts, and that routine must end before the store it
        // works from is emptied.
        if (tile.CurrentState != TerrainTileState.NotActive)
        {
            StopRoutine(store.CommandApplyRoutine);
            store.IsCommandRoutineWorking = false;
        }
        store.Clear();
        foreach (var cell in tile.TerrainCells) cell.GetDataSet<DS_Destructible>().IsActive = false;
        foreach (var shape in tile.ShapeGenerators)
        {
            // Shapes without persistent data have no saved flag to reset.
            if (!shape.TryGetDataSet<DS_TerrainPredefinedShapeActorPersistent>(out var generated)) continue;
            generated.IsGenerated = false;
            generated.SaveData(null);
        }
        // Copied after the store is cleared, so the saved map becomes empty as well. This also
        // resets HasChanged, and the next line does the saving.
        _terrainSave.GetDataSet(Actor)!.TakeFrom(store);
        Actor.SaveContextData();
    }
}
