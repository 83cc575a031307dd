namespace Blastrix;

/// <summary>Places the objects of a new pack. VIP objects are placed when the player can detect them.</summary>
[ListedBefore(
    typeof(State_SyncBuriedTerrainSpawnedPackToGlobal), typeof(State_RegisterTerrainSpawnedItemsToMinimap), typeof(SM_TerrainSpawnedResourcePack))]
public class State_PopulateTerrainSpawnedPackData : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedItemPack> _mineResourcePackDataset = new();
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedResourcePackActivation> _playerDistanceDataset = new();
    [Authored, Resolved] DSGetter<DS_TerrainSpawnedResourcesGlobal> _global = DSGetter<DS_TerrainSpawnedResourcesGlobal>.SingleGlobal();

    public DS_TerrainSpawnedItemPack TerrainSpawnedItemPack => _mineResourcePackDataset.Required;
    public DS_TerrainSpawnedResourcePackActivation PlayerDistanceDataset => _playerDistanceDataset.Required;
    public TerrainSpawnedItemsSave TerrainSpawnedItemsSave => TerrainSpawnedItemPack.SpawnedItemsSave;
    DS_TerrainSpawnedResourcesGlobal Global => _global.Required;

    protected override void OnEnter()
    {
        base.OnEnter();
        Global.FindSpacing.Add(TerrainSpawnedItemPack);
        if (TerrainSpawnedItemPack is { IsVIPBury: true, IsBuried: true } && !Global.IsVIPBuryEnabled)
            Global.onIsVIPBuryEnabledChanged += OnVIPBuryChanged;
        else GenerateMineIfRequired();
        PlayerDistanceDataset.Cover(TerrainSpawnedItemPack);
        FinishIfNot();
    }

    protected override void OnExit()
    {
        Global.onIsVIPBuryEnabledChanged -= OnVIPBuryChanged;
        base.OnExit();
    }

    public void GenerateMineIfRequired()
    {
        if (TerrainSpawnedItemsSave.Positions.Length == 0) TerrainSpawnedItemPack.GenerateSaveData();
        else TerrainSpawnedItemPack.SpawnedActors = new IActor?[TerrainSpawnedItemsSave.Positions.Length];
    }

    void OnVIPBuryChanged(IActor? actor, bool isEnabled)
    {
        if (!isEnabled) return;
        Global.onIsVIPBuryEnabledChanged -= OnVIPBuryChanged;
        GenerateMineIfRequired();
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
            actors[i]?.StopIfNot();
            actors[i] = null;
        }
        for (var i = 0; i < SaveData.Positions.Length; i++) SaveData.SetHealthAtIndex(i, 1);
        TerrainSpawnedItems.GenerateSaveData();
    }
}
