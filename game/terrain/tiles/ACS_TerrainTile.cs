namespace Blastrix;

public interface ITerrainTileService
{
    /// <summary>Creates a cell, or uses the existing one, and adds it to its tile.</summary>
    void InstantiateTerrainCell(TerrainTileInstantiateData instantiateData, int id);
    /// <summary>Destroys the created cells, a few per frame.</summary>
    void ClearTerrainCells();
    void StopClearing();
}

/// <summary>Creates and destroys a tile's cells. Their cuts are kept by the tile.</summary>
public class ACS_TerrainTile : ActorMonoService<ITerrainTileService>, ITerrainTileService
{
    const int MaxClearPerFrame = 5;

    [Authored] DSGetter<DS_TerrainTile> _terrainTile = new();
    [Authored] DSGetter<DS_CommandTile> _commandTile = new();

    DS_TerrainTile _tile = null!;
    DS_CommandTile _store = null!;
    Routine? _clearRoutine;

    protected override bool BeginOnActorInitialize => true;
    protected override ITerrainTileService Service => this;

    public override void OnServiceBegin()
    {
        _tile = _terrainTile.GetDataSet(Actor)!;
        _store = _commandTile.GetDataSet(Actor)!;
        foreach (var data in _tile.CellInstantiateSetup.InstantiateData) DestroyCell(data);
    }

    public override void OnServiceStop() => StopClearing();

    public void InstantiateTerrainCell(TerrainTileInstantiateData instantiateData, int id)
    {
        instantiateData.Instantiate(_tile.CellInstantiateSetup.transform);
        if (instantiateData.ActorInstance is not { } cell) return;
        cell.UserActor = Actor;
        cell.InitializeIfNot();

        var listener = cell.GetDataSet<IGameCommandListener<CutCommandArgs>>();
        listener.CommandListenerID = id;
        AddToCommandTile(listener);
        cell.GetDataSet<DS_Destructible>().KeepDSpriteCacheOnly = _tile.CurrentState == TerrainTileState.KeepDSpriteCacheOnly;
        _tile.TerrainCellDictionary[id] = cell;
        if (!_tile.TerrainCells.Contains(cell)) _tile.TerrainCells.Add(cell);
        cell.BeginIfNot();
        _tile.OnTerrainTileCellAdded?.Invoke(cell, id);
    }

    public void ClearTerrainCells()
    {
        if (Actor.IsBeingDestroyed || !sceneObject.IsActive) return;
        StopClearing();
        _clearRoutine = StartRoutine(Clear());
    }

    public void StopClearing()
    {
        StopRoutine(_clearRoutine);
        _clearRoutine = null;
    }

    IEnumerator Clear()
    {
        var cleared = 0;
        foreach (var data in _tile.CellInstantiateSetup.InstantiateData)
        {
            if (data.Instance is null) continue;
            DestroyCell(data);
            if (++cleared % MaxClearPerFrame == 0) yield return null;
        }
    }

    void DestroyCell(TerrainTileInstantiateData data)
    {
        if (data is { Instance: not null, ActorInstance: { } cell })
        {
            _tile.TerrainCells.Remove(cell);
            if (cell.IsInitialized)
            {
                var listener = cell.GetDataSet<IGameCommandListener<CutCommandArgs>>();
                RemoveFromCommandTile(listener);
                _tile.TerrainCellDictionary.Remove(listener.CommandListenerID);
                _tile.OnTerrainTileCellRemoved?.Invoke(cell, listener.CommandListenerID);
            }
        }
        data.ClearInstance();
    }

    // Read the current cuts, not the saved ones, so that cuts since the last save are included.
    void AddToCommandTile(IGameCommandListener<CutCommandArgs> listener)
    {
        foreach (var (cut, listeners) in _store.GameCommands)
            if (listeners.InActiveListenerIDs.Contains(listener.CommandListenerID)) _store.MoveToActivatedCommand(cut, listener);
    }

    void RemoveFromCommandTile(IGameCommandListener<CutCommandArgs> listener)
    {
        foreach (var (cut, listeners) in _store.GameCommands)
            if (listeners.ActiveListeners.Contains(listener)) _store.MoveToInactivateCommand(cut, listener);
    }
}

/// <summary>Prepares a tile: its placed cells, the ground for its other cells, and the actors that begin after them.</summary>
public class State_TerrainTileInitialize : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TerrainTile> _terrainTile = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        var tile = _terrainTile.Required;
        foreach (var cell in tile.TerrainCells)
        {
            if (!cell.IsAlive()) Log.Error("TerrainCell is null, please check the dataset. Actor : " + Actor, this);
            else InitializeCell(tile, cell);
        }

        var setup = tile.CellInstantiateSetup;
        foreach (var data in setup.InstantiateData)
            OccupiedWorldPositions.Register(setup.AreaOf(data), data.ItemKeyProvider);

        foreach (var actor in tile.ShapeGenerators.Concat(tile.ActorsToBeginAfterActivation))
        {
            actor.UserActor = Actor;
            actor.CategoryID = Actor.CategoryID;
            actor.InitializeIfNot();
            actor.sceneObject.SetActive(false);
        }
        FinishIfNot();
    }

    void InitializeCell(DS_TerrainTile tile, Actor cell)
    {
        cell.InitializeIfNot();
        cell.UserActor = Actor;
        var destructible = cell.GetDataSet<DS_Destructible>();
        destructible.IsActive = false;
        tile.TerrainCellDictionary[cell.GetDataSet<IGameCommandListener<CutCommandArgs>>().CommandListenerID] = cell;
        OccupiedWorldPositions.Register(OccupiedWorldPositions.AreaOf(cell, cell.transform), destructible.ItemKeyProvider);
    }
}
