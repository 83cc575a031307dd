/*
 * Turns changes of a tile's state into routines that build its ground up or take it down. Activate
 * runs the stages in order: Begin shows the objects and starts or creates the cells, then the
 * stored cuts are applied once the command store is unblocked, and the shape generators begin
 * last. A change to NotActive stops this work and clears the created cells, while a switch between
 * Active and KeepDSpriteCacheOnly keeps the cells and changes only their flag and the dependent
 * actors. The nested routines and their working flags are kept on the tile and the store, where
 * StopWork resets them.
 */
namespace Blastrix;

/// <summary>
/// Activates and deactivates a tile's contents: its objects, its cells, their cuts, and finally the actors that need finished ground. The
/// work is spread over frames, so that entering the next tile does not cause a delay.
/// </summary>
public class State_TerrainTileActivateControl : MonoStateComponent
{
    /// <summary>
    /// The number of items handled between two yields. With 6 cells made per frame, 20 created
    /// cells take four frames, with pauses after numbers 5, 11 and 17.
    /// </summary>
    const int ShownPerFrame = 21, BegunPerFrame = 51, MadePerFrame = 6, PackedPerFrame = 6;

    [Authored, Resolved] DSGetter<DS_TerrainTile> _terrainTileDataset = new();
    [Authored, Resolved] DSGetter<DS_CommandTile> _commandTileDataset = new();
    /// <summary>The tiles that are being activated; others wait for them.</summary>
    [Authored] DSGetter<SignalingListMainBehaviourDataset> _activatingTerrains = DSGetter<SignalingListMainBehaviourDataset>.SingleGlobal();
    [Authored] EventField _reApplyCommands = new();

    DS_TerrainTile _tile = null!;
    DS_CommandTile _store = null!;
    ITerrainTileService _terrainTileService = null!;
    Routine? _activationRoutine, _packingRoutine;

    bool ShouldActivateTiles => _tile.CurrentState != TerrainTileState.NotActive;
    bool KeepDSpriteCacheOnly => _tile.CurrentState == TerrainTileState.KeepDSpriteCacheOnly;
    SignalingList<IActor, Actor> Activating => _activatingTerrains.GetDataSet(Actor)!.SignalingList;

    protected override void OnGetData()
    {
        _tile = _terrainTileDataset.Required;
        _store = _commandTileDataset.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _terrainTileService = Actor.GetDataSet<ITerrainTileService>();
        // The state may have been set before this subscription, and no event would report it, so
        // the current value is checked here.
        if (ShouldActivateTiles) ActivateTiles();
        _tile.onCurrentStateChanged += CurrentStateChanged;
        UntilExit(() => _tile.onCurrentStateChanged -= CurrentStateChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        DeactivateTiles();
    }

    /// <summary>
    /// A change between the two states other than NotActive does not restart a running activation.
    /// Begin reads the state again for each placed cell, and Activate reads it before it starts the
    /// generators.
    /// </summary>
    void CurrentStateChanged(IActor actor, TerrainTileState old, TerrainTileState state)
    {
        if (state == TerrainTileState.NotActive) DeactivateTiles();
        else if (old == TerrainTileState.NotActive) ActivateTiles();
        else if (KeepDSpriteCacheOnly)
        {
            this.StartCleanRoutine(PackCells(), ref _packingRoutine);
            StopAll(_tile.ShapeGenerators, _tile.ActorsToBeginAfterActivation);
        }
        else
        {
            // Packing must stop first, or it would set the flag again on cells that this loop has
            // just cleared.
            StopRoutine(_packingRoutine);
            foreach (var cell in _tile.TerrainCells) cell.GetDataSet<DS_Destructible>().KeepDSpriteCacheOnly = false;
            BeginAll(_tile.ActorsToBeginAfterActivation, _tile.ShapeGenerators);
        }
    }

    IEnumerator PackCells()
    {
        var packed = 0;
        // The copy allows cells to be added or removed during a yield; enumerating a changed list
        // would throw.
        foreach (var cell in _tile.TerrainCells.ToArray())
        {
            cell.GetDataSet<DS_Destructible>().KeepDSpriteCacheOnly = true;
            if (++packed % PackedPerFrame == 0) yield return null;
        }
    }

    void ActivateTiles()
    {
        // Keep the cells that have not been destroyed yet.
        _terrainTileService.StopClearing();
        StopWork();
        _activationRoutine = StartRoutine(Activate());
        // This also runs for re-apply requests while the tile is active, so the old registration
        // is removed before a new one is made.
        UnRegisterFromEventField(_reApplyCommands, OnReApplyCommands);
        RegisterToEventField(_reApplyCommands, OnReApplyCommands);
    }

    void DeactivateTiles()
    {
        UnRegisterFromEventField(_reApplyCommands, OnReApplyCommands);
        StopWork();
        StopRoutine(_packingRoutine);
        // An activation that is stopped halfway does not reach its own Remove, and waiting tiles
        // would be held up by the entry.
        Activating.Remove(Actor);
        StopAll(_tile.ShapeGenerators, _tile.ActorsToBeginAfterActivation);
        foreach (var cell in _tile.TerrainCells) cell.StopIfNot();
        _terrainTileService.ClearTerrainCells();
    }

    void OnReApplyCommands(EventArgs args) => ActivateTiles();

    /// <summary>
    /// The outer routine is stopped before the ones it waits for, so it cannot go on to the next
    /// stage. Stopped routines do not reach the lines that reset the flags, so that is done here.
    /// </summary>
    void StopWork()
    {
        StopRoutine(_activationRoutine);
        StopRoutine(_tile.BeginRoutine);
        StopRoutine(_store.CommandApplyRoutine);
        _tile.IsBeginRoutineWorking = _store.IsCommandRoutineWorking = false;
    }

    IEnumerator Activate()
    {
        // A restarted activation can find the tile still listed from the run that was stopped.
        if (!Activating.Contains(Actor)) Activating.Add(Actor);
        _tile.IsBeginRoutineWorking = true;
        yield return _tile.BeginRoutine = StartRoutine(Begin());
        _tile.IsBeginRoutineWorking = false;

        // Waits at least one frame, then until no ride blocks the store.
        do yield return null;
        while (_store.CommandsBlocked);
        _store.IsCommandRoutineWorking = true;
        yield return null;
        yield return _store.CommandApplyRoutine = StartRoutine(_store.ApplyCommands());
        _store.IsCommandRoutineWorking = false;

        if (!KeepDSpriteCacheOnly) BeginAll(_tile.ShapeGenerators);
        Activating.Remove(Actor);
    }

    IEnumerator Begin()
    {
        if (_tile.TileLimitParent is { } walls)
            foreach (var wall in walls.Children) wall.sceneObject.SetActive(true);

        var shown = 0;
        foreach (var hidden in _tile.ActivationTransforms.Concat(_tile.ActorsToBeginAfterActivation.Select(actor => actor.transform)))
        {
            hidden.sceneObject.SetActive(true);
            if (++shown % ShownPerFrame == 0) yield return null;
        }

        var begun = 0;
        foreach (var cell in _tile.TerrainCells.ToArray())
        {
            // The flag comes before the start, so that a cell of a hidden tile does not begin as a
            // visible one.
            cell.GetDataSet<DS_Destructible>().KeepDSpriteCacheOnly = KeepDSpriteCacheOnly;
            cell.BeginIfNot();
            if (++begun % BegunPerFrame == 0) yield return null;
        }

        var cells = _tile.CellInstantiateSetup.InstantiateData;
        for (var id = 0; id < cells.Count; id++)
        {
            // The index is the number that saved cuts refer to, so reordering the entries would
            // move old cuts to other cells.
            _terrainTileService.InstantiateTerrainCell(cells[id], id);
            if ((id + 1) % MadePerFrame == 0) yield return null;
        }

        if (!KeepDSpriteCacheOnly) BeginAll(_tile.ActorsToBeginAfterActivation);
    }

    static void BeginAll(params ReadOnlySpan<Actor[]> groups)
    {
        foreach (var group in groups)
            foreach (var actor in group)
            {
                actor.sceneObject.SetActive(true);
                actor.BeginIfNot();
            }
    }

    static void StopAll(params ReadOnlySpan<Actor[]> groups)
    {
        foreach (var group in groups)
            foreach (var actor in group)
            {
                actor.StopIfNot();
                actor.sceneObject.SetActive(false);
            }
    }
}
