namespace Blastrix;

/// <summary>
/// Brings a tile's contents up and down: its objects, its cells, their cuts, and last what begins when the ground is ready.
/// The work is spread over frames, so that walking into the next tile is not felt.
/// </summary>
public class State_TerrainTileActivateControl : MonoStateComponent
{
    const int ShownPerFrame = 21, BegunPerFrame = 51, MadePerFrame = 6, PackedPerFrame = 6;

    [Authored, Resolved] DSGetter<DS_TerrainTile> _terrainTileDataset = new();
    [Authored, Resolved] DSGetter<DS_CommandTile> _commandTileDataset = new();
    /// <summary>The tiles that are coming up now; others wait for them.</summary>
    [Authored] DSGetter<SignalingListMainBehaviourDataset> _activatingTerrains = DSGetter<SignalingListMainBehaviourDataset>.SingleGlobal();
    [Authored] EventField _reApplyCommands = new();

    DS_TerrainTile tile;
    DS_CommandTile store;
    ITerrainTileService terrainTileService;
    Routine? activationRoutine, packingRoutine;

    bool ShouldActivateTiles => tile.CurrentState != TerrainTileState.NotActive;
    bool KeepDSpriteCacheOnly => tile.CurrentState == TerrainTileState.KeepDSpriteCacheOnly;
    SignalingList<IActor, Actor> Activating => _activatingTerrains.GetDataSet(Actor)!.SignalingList;

    protected override void OnGetData()
    {
        tile = _terrainTileDataset.Required;
        store = _commandTileDataset.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        terrainTileService = Actor.GetDataSet<ITerrainTileService>();
        if (ShouldActivateTiles) ActivateTiles();
        tile.onCurrentStateChanged += CurrentStateChanged;
        UntilExit(() => tile.onCurrentStateChanged -= CurrentStateChanged);
    }

    protected override void OnExit()
    {
        base.OnExit();
        DeactivateTiles();
    }

    void CurrentStateChanged(IActor actor, TerrainTileState old, TerrainTileState state)
    {
        if (state == TerrainTileState.NotActive) DeactivateTiles();
        else if (old == TerrainTileState.NotActive) ActivateTiles();
        else if (KeepDSpriteCacheOnly)
        {
            this.StartCleanRoutine(PackCells(), ref packingRoutine);
            StopAll(tile.ShapeGenerators, tile.ActorsToBeginAfterActivation);
        }
        else
        {
            StopRoutine(packingRoutine);
            foreach (var cell in tile.TerrainCells) cell.GetDataSet<DS_Destructible>().KeepDSpriteCacheOnly = false;
            BeginAll(tile.ActorsToBeginAfterActivation, tile.ShapeGenerators);
        }
    }

    IEnumerator PackCells()
    {
        var packed = 0;
        foreach (var cell in tile.TerrainCells.ToArray())
        {
            cell.GetDataSet<DS_Destructible>().KeepDSpriteCacheOnly = true;
            if (++packed % PackedPerFrame == 0) yield return null;
        }
    }

    void ActivateTiles()
    {
        // What a clearing has not reached yet can live on.
        terrainTileService.StopClearing();
        StopWork();
        activationRoutine = StartRoutine(Activate());
        UnRegisterFromEventField(_reApplyCommands, OnReApplyCommands);
        RegisterToEventField(_reApplyCommands, OnReApplyCommands);
    }

    void DeactivateTiles()
    {
        UnRegisterFromEventField(_reApplyCommands, OnReApplyCommands);
        StopWork();
        StopRoutine(packingRoutine);
        Activating.Remove(Actor);
        StopAll(tile.ShapeGenerators, tile.ActorsToBeginAfterActivation);
        foreach (var cell in tile.TerrainCells) cell.StopIfNot();
        terrainTileService.ClearTerrainCells();
    }

    void OnReApplyCommands(EventArgs args) => ActivateTiles();

    void StopWork()
    {
        StopRoutine(activationRoutine);
        StopRoutine(tile.BeginRoutine);
        StopRoutine(store.CommandApplyRoutine);
        tile.IsBeginRoutineWorking = store.IsCommandRoutineWorking = false;
    }

    IEnumerator Activate()
    {
        if (!Activating.Contains(Actor)) Activating.Add(Actor);
        tile.IsBeginRoutineWorking = true;
        yield return tile.BeginRoutine = StartRoutine(Begin());
        tile.IsBeginRoutineWorking = false;

        do yield return null;
        while (store.CommandsBlocked);
        store.IsCommandRoutineWorking = true;
        yield return null;
        yield return store.CommandApplyRoutine = StartRoutine(store.ApplyCommands());
        store.IsCommandRoutineWorking = false;

        if (!KeepDSpriteCacheOnly) BeginAll(tile.ShapeGenerators);
        Activating.Remove(Actor);
    }

    IEnumerator Begin()
    {
        if (tile.TileLimitParent is { } walls)
            foreach (var wall in walls.Children) wall.sceneObject.SetActive(true);

        var shown = 0;
        foreach (var hidden in tile.ActivationTransforms.Concat(tile.ActorsToBeginAfterActivation.Select(actor => actor.transform)))
        {
            hidden.sceneObject.SetActive(true);
            if (++shown % ShownPerFrame == 0) yield return null;
        }

        var begun = 0;
        foreach (var cell in tile.TerrainCells.ToArray())
        {
            cell.GetDataSet<DS_Destructible>().KeepDSpriteCacheOnly = KeepDSpriteCacheOnly;
            cell.BeginIfNot();
            if (++begun % BegunPerFrame == 0) yield return null;
        }

        var cells = tile.CellInstantiateSetup.InstantiateData;
        for (var id = 0; id < cells.Count; id++)
        {
            terrainTileService.InstantiateTerrainCell(cells[id], id);
            if ((id + 1) % MadePerFrame == 0) yield return null;
        }

        if (!KeepDSpriteCacheOnly) BeginAll(tile.ActorsToBeginAfterActivation);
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
