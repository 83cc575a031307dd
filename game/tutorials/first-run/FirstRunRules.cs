namespace Blastrix;

/// <summary>Base class for states that change a rule of the game until the first tutorials are completed.</summary>
public abstract class FirstRunRule : FirstRunState
{
    bool _isInForce;

    protected override void OnEnter()
    {
        base.OnEnter();
        if (Stage == InitialTutorialStage.Completed) return;
        _isInForce = true;
        Impose();
        WatchStage(stage =>
        {
            if (stage == InitialTutorialStage.Completed) LiftIfInForce();
        });
    }

    protected override void OnExit()
    {
        LiftIfInForce();
        base.OnExit();
    }

    protected abstract void Impose();
    protected abstract void Lift();

    void LiftIfInForce()
    {
        if (_isInForce) Lift();
        _isInForce = false;
    }
}

/// <summary>Blocks experience, so that no level-up interrupts the tutorials.</summary>
public class State_BlockExpWhileInitialTutorialActive : FirstRunRule
{
    [Authored, Resolved] DSGetter<DS_PlayerExpGlobal> _playerExpGlobal = DSGetter<DS_PlayerExpGlobal>.SingleGlobal();

    protected override void Impose() => _playerExpGlobal.Required.IsExpGainBlocked = true;
    protected override void Lift() => _playerExpGlobal.Required.IsExpGainBlocked = false;
}

/// <summary>Keeps the energy as it is.</summary>
public class State_BlockFuelConsumptionWhileInitialTutorialActive : FirstRunRule
{
    [Authored] DSGetter<IAttributeModificationHandler> _fuelHandler = new();
    [Authored] EventField<AttributeModificationArgs> _handleEvent = new();
    bool _isFuelConsumptionBlocked;

    protected override void Impose() => BrixGameStateProvider.onPlayerReleasedChanged += SetBlocked;

    protected override void Lift()
    {
        BrixGameStateProvider.onPlayerReleasedChanged -= SetBlocked;
        SetBlocked(false);
    }

    void SetBlocked(bool isBlocked)
    {
        if (_isFuelConsumptionBlocked == isBlocked) return;
        _isFuelConsumptionBlocked = isBlocked;
        if (isBlocked)
        {
            _fuelHandler.GetDataSet(Actor)!.AttributeModifierActors.Add(Actor);
            _handleEvent.Register(Actor, OnModification);
        }
        else
        {
            _fuelHandler.Required.AttributeModifierActors.Remove(Actor);
            _handleEvent.Unregister(Actor, OnModification);
        }
    }

    void OnModification(EventArgs args, AttributeModificationArgs request) => request.ModifyValue(0, Actor);
}

/// <summary>Shows an object that explains one of these rules.</summary>
public class State_ShowWhileInitialTutorialActive : FirstRunRule
{
    [Authored] SceneObject _shown;

    protected override void Impose() => _shown.SetActive(true);
    protected override void Lift() => Hide(_shown);
}

/// <summary>Makes some cells of a tile immune to blasts, to keep a new player near the surface.</summary>
public class State_FirstCellsDestructionWhileInitialTutorialActive : FirstRunRule
{
    [Authored, Resolved] DSGetter<DS_TerrainTile> _terrainTileDataset = new();
    [Authored] int[] _destructionBlockedCellIDs = [];

    DS_TerrainTile Tile => _terrainTileDataset.Required;

    protected override void Impose()
    {
        SetBlocked(true);
        Tile.OnTerrainTileCellAdded += OnCellAdded;
    }

    protected override void Lift()
    {
        Tile.OnTerrainTileCellAdded -= OnCellAdded;
        SetBlocked(false);
    }

    void OnCellAdded(IActor cell, int id)
    {
        if (_destructionBlockedCellIDs.Contains(id)) cell.GetDataSet<DS_Destructible>().BlockDestruction = true;
    }

    void SetBlocked(bool isBlocked)
    {
        foreach (var id in _destructionBlockedCellIDs)
            if (Tile.TerrainCellDictionary.TryGetValue(id, out var cell) && cell.IsAlive()
                && cell.TryGetDataSet<DS_Destructible>(out var rock))
                rock.BlockDestruction = isBlocked;
    }
}
