namespace Blastrix;

/// <summary>Requests the last regular map at the start of the game, and records later changes.</summary>
public class State_BrixSyncLoadMap : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_MapLoad> _mapLoad = DSGetter<DS_MapLoad>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_MapLoadPersistent> _mapLoadPersistent = DSGetter<DS_MapLoadPersistent>.SingleGlobal();
    [Authored, Resolved] DSGetter<DS_MapLogic> _mapLogic = DSGetter<DS_MapLogic>.SingleGlobal();
    [Authored] DSGetter<InventoryRepresentationKeeper> _repKeeper = DSGetter<InventoryRepresentationKeeper>.SingleGlobal();
    [Authored] ItemKeyProvider _defaultMapKey;
    DS_MapLoad _load = null!;
    DS_MapLoadPersistent _history = null!;

    protected override void OnGetData()
    {
        _load = _mapLoad.Required;
        _history = _mapLoadPersistent.Required;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _load.RequestedMap = LastRegularMap();
        _history.AddToVisitedMap(_load.RequestedMap);
        foreach (var pair in _mapLogic.Required.RegularMaps.Pairs) UnlockIfVisited(pair.KeyProvider!);
        FinishIfNot();
        _load.onActiveMapChanged += OnActiveMapChanged;
        UntilExit(() => _load.onActiveMapChanged -= OnActiveMapChanged);
    }

    // An event may be over, and a map may have been removed from the game.
    ItemKeyProvider LastRegularMap()
    {
        var last = _history.LastMapKey.Value;
        if (string.IsNullOrEmpty(last))
        {
            _history.LastMapKey.Value = _defaultMapKey.Key;
            return _defaultMapKey;
        }
        if (_repKeeper.GetDataSet(Actor)!.KnownItemKeys.TryGetValue(last, out var map) && IsRegular(map)) return map;

        _history.LastMapKey.Value = _defaultMapKey.Key;
        _history.SaveData(null);
        return _defaultMapKey;
    }

    /// <summary>Unlocks a map that was unlocked on another device.</summary>
    void UnlockIfVisited(ItemKeyProvider map)
    {
        if (!_history.EverVisitedMap(map) || !map.TryGetDataSet<DS_LockedItem>(out var locked) || locked.IsUnlocked) return;
        locked.Lock!.Unlock();
        Log.Info($"Unlocking map {map.name} because it was previously visited.");
    }

    void OnActiveMapChanged(ItemKeyProvider? old, ItemKeyProvider? map)
    {
        if (map is null || !IsRegular(map)) return;
        _history.LastMapKey.Value = map.Key;
        _history.SaveData(null);
    }

    static bool IsRegular(ItemKeyProvider map) => map.TryGetDataSet<DS_MapItem>(out var item) && item.MapType == MapType.RegularMap;
}

/// <summary>
/// Handles a request for another map, after the menu has closed and the loading screen is visible: ends the level, so that the next one
/// loads.
/// </summary>
public class State_MapRequestControl : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_MapLoad> _mapLoad = DSGetter<DS_MapLoad>.SingleGlobal();
    [Authored] AsyncEventField<MapRequestArgs> _changeMapRequest = new();
    [Authored] EventField _stopGameModeRequest = new();
    [Authored] EventField _endGameModeRequest = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        _changeMapRequest.TryRegisterEvent(Actor, MapLoadRequested, MapRequestKnowPriorities.Load, nameof(State_MapRequestControl));
    }

    protected override void OnExit()
    {
        base.OnExit();
        _changeMapRequest.TryUnregisterEvent(Actor);
        StopAllRoutines();
    }

    void MapLoadRequested(IEventContext? context, MapRequestArgs args)
    {
        _mapLoad.Required.RequestedMap = args.RequestedMap;
        StartRoutine(RequestMapLoad());
    }

    IEnumerator RequestMapLoad()
    {
        if (!GameModeStatusProvider.IsGameModeStopped)
        {
            _stopGameModeRequest.Raise(Actor);
            yield return null;
        }
        if (!GameModeStatusProvider.IsGameModeEnded) _endGameModeRequest.Raise(Actor);
        _changeMapRequest.FinishOperation();
    }
}

/// <summary>Loads the scene of the requested map and makes it the active one.</summary>
public class State_BrixLoadMap : MonoStateComponent
{
    /// <summary>
    /// Textures that were on screen shortly before the change are mostly HUD and menu and are kept. The others belong to the old map.
    /// </summary>
    const float SecondsBeforeChange = 30;

    [Authored] EventField _whileLoading = new();
    [Authored] DSGetter<MainLoadDataSet> _loadData = DSGetter<MainLoadDataSet>.SingleGlobal();
    [Authored] DSGetter<DS_MapLoad> _mapLoad = DSGetter<DS_MapLoad>.SingleGlobal();
    [Authored] DSGetter<DS_MapLoadPersistent> _mapLoadPersistent = DSGetter<DS_MapLoadPersistent>.SingleGlobal();
    [Authored] bool _loadSceneAsync = true;
    bool _hasLoadedMap;

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(Load(_loadData.GetDataSet(Actor)!, _mapLoad.GetDataSet(Actor)!, _mapLoadPersistent.GetDataSet(Actor)!));
    }

    IEnumerator Load(MainLoadDataSet data, DS_MapLoad maps, DS_MapLoadPersistent history)
    {
        var map = maps.RequestedMap!;
        var scene = map.GetDataSet<DS_MapItem>().SceneAssetName;
        Log.Info("Game Mode Level Load Started. Requested Map: " + map.name);
        var start = Clock.RealNow;
        data.LoadProgress = 0;

        // Set it first: objects that are created with the scene already belong to this map.
        maps.LoadingMap = map;
        var load = Scenes.Load(scene);
        while (!load.IsDone)
        {
            if (_loadSceneAsync)
            {
                data.LoadProgress = load.Progress;
                if (_whileLoading.HasEventKey) _whileLoading.Raise(Actor);
            }
            yield return null;
        }
        data.LoadProgress = 1;
        data.LoadedScene = scene;
        maps.ActiveMap = map;
        maps.LoadingMap = null;
        history.AddToVisitedMap(map);
        data.IsSceneLoaded = true;
        if (_hasLoadedMap) RenewPools();
        Assets.FreeUnused(picturesKept: SecondsBeforeChange);
        _hasLoadedMap = true;
        Log.Info("Game Mode Level Loaded in " + (Clock.RealNow - start) + " seconds.");
        yield return null;
        yield return null;
        FinishIfNot();
    }

    /// <summary>
    /// Idle objects of the old pool can still refer to their last target or attacker, which would keep the whole old map in memory.
    /// </summary>
    void RenewPools()
    {
        GlobalDataSets.GetDataSet<IGOPool>().DeleteAllInactive();
        Actor.sceneObject.GetComponentInChildren<MainPools>()?.Fill();
    }
}

/// <summary>Starts a level as soon as the loading screen has gone.</summary>
public class State_BrixGameModeStarter : MonoStateComponent
{
    [Authored, Resolved] DSGetter<DS_MapLogic> _mapLogic = DSGetter<DS_MapLogic>.SingleGlobal();
    [Authored] EventField _requestGameModeStartEvent = new();
    [Authored] EventField _gameModeInitializedSignal = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        StartRoutine(DelayedGameModeStartEvent());
        RegisterToEventField(_gameModeInitializedSignal, OnGameModeInitialized);
    }

    void OnGameModeInitialized(EventArgs args) => StartRoutine(DelayedGameModeStartEvent());

    IEnumerator DelayedGameModeStartEvent()
    {
        yield return null;
        yield return null;
        while (_mapLogic.Required.MapLoadingActive) yield return null;
        _requestGameModeStartEvent.Raise(Actor);
    }
}
