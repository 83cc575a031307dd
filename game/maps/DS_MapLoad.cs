namespace Blastrix;

/// <summary>The requested map and the active one. Most code of a run reads the active map's <see cref="DS_MapItem"/> here.</summary>
public class DS_MapLoad : DataSet<DS_MapLoad>
{
    [Authored] ItemKeyProvider? _requestedMap;
    [Authored] ItemKeyProvider? _activeMap;
    IDataSetContext? _activeMapContext;
    DS_MapItem? _activeMapItem;

    /// <summary>Arguments: old map, new map.</summary>
    public event Action<ItemKeyProvider?, ItemKeyProvider?>? onRequestedMapChanged;
    public event Action<ItemKeyProvider?, ItemKeyProvider?>? onActiveMapChanged;

    /// <summary>The map whose scene is being loaded while the old one is still active.</summary>
    public ItemKeyProvider? LoadingMap { get; set; }

    /// <summary>The map to which the objects of the newest scene belong, even while it is still being loaded.</summary>
    public ItemKeyProvider? CurrentMap => LoadingMap ?? ActiveMap ?? RequestedMap;

    public ItemKeyProvider? RequestedMap
    {
        get => _requestedMap;
        set
        {
            if (_requestedMap == value) return;
            var old = _requestedMap;
            _requestedMap = value;
            Log.Info("RequestedMap changed");
            onRequestedMapChanged?.Invoke(old, value);
        }
    }

    public ItemKeyProvider? ActiveMap
    {
        get => _activeMap;
        set
        {
            var old = _activeMap;
            _activeMap = value;
            (_activeMapContext, _activeMapItem) = (null, null);
            if (old != value) onActiveMapChanged?.Invoke(old, value);
        }
    }

    /// <summary>The requested map until the first one is active.</summary>
    public IDataSetContext? ActiveMapContext
    {
        get => _activeMapContext ??= (_activeMap ?? _requestedMap)?.GetDefaultKeeperItemContext();
        set => _activeMapContext = value;
    }

    public DS_MapItem? ActiveMapItem
    {
        get => _activeMapItem ??= ActiveMapContext?.GetDataSet<DS_MapItem>();
        set => _activeMapItem = value;
    }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        onRequestedMapChanged = onActiveMapChanged = null;
        _activeMapContext = null;
    }

    public float PrestigeMultiplier(int prestigeLevel) => BrixMapStaticContent.PrestigeMultipliers[prestigeLevel];
}

/// <summary>The maps that the player has visited, on any device.</summary>
public class DS_MapLoadPersistent : DS_CloudDatabaseSynced
{
    /// <summary>The key of the last regular map, which excludes event maps.</summary>
    [CloudSyncedVariable] public StringSyncVar LastMapKey = new();
    /// <summary>Minimized keys, in the order of the first visits.</summary>
    [CloudSyncedVariable] public StringListSyncVar EverVisitedMaps = new();

    public override string TableName => "Environment";

    public void AddToVisitedMap(ItemKeyProvider mapKey)
    {
        if (!EverVisitedMap(mapKey)) EverVisitedMaps.Add(mapKey.MinimizedKey);
    }

    public bool EverVisitedMap(ItemKeyProvider mapKey) => EverVisitedMaps.Contains(mapKey.MinimizedKey);

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        Log.Info("DS_MapLoadPersistent initialized.");
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        Log.Info("DS_MapLoadPersistent removed.");
    }
}

/// <summary>A request to change the map.</summary>
public class MapRequestArgs
{
    public ItemKeyProvider RequestedMap;

    public MapRequestArgs() { }
    public MapRequestArgs(ItemKeyProvider requestedMap) => RequestedMap = requestedMap;
}

/// <summary>The order of listeners when a map is requested. Higher values run earlier.</summary>
public static class MapRequestKnowPriorities
{
    public const int MenuPanel = 3;
    public const int MenuReleasePanel = 2;
    public const int LoadingPanel = 1;
    public const int Load = 0;
}

/// <summary>Installs the global data of the maps.</summary>
public class SOManifest_BlastrixMap : SODataSetManifest
{
    [Authored] DSInstaller<DS_MapLoad> _mapLoad = new();
    [Authored] DSInstaller<DS_MapLoadPersistent> _mapLoadPersistent = new();
    [Authored] DSInstaller<DS_MapLogic> _mapLogic = new();
    [Authored] DSInstaller<DS_MapDiscoveryRewardsPersistent> _mapDiscoveryRewards = new();
    [Authored] ItemRepresentationList? _mapList;

    // The player's data starts empty and is filled from the save and the cloud.
    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        _mapLoadPersistent.DataSet = new();
        _mapDiscoveryRewards.DataSet = new();
        return [_mapLoad, _mapLoadPersistent, _mapLogic, _mapDiscoveryRewards];
    }

    protected override void OnAfterInstallData(IDataSetContext? context)
    {
        base.OnAfterInstallData(context);
        // Downloaded documents are only read in this start. Records that a map's card creates later would miss the stars collected
        // elsewhere.
        var rewards = GlobalDataSets.GetDataSet<DS_MapDiscoveryRewardsPersistent>();
        if (GlobalDataSets.TryGetDataSet<DS_GameCloudSync>()?.LastFetchedDatabaseData.ContainsKey(rewards.TableName) != true) return;
        var maps = DS_MapLogic.GlobalSingle;
        foreach (var map in maps.RegularMaps.KeyDictionary.Values.Concat(maps.DLCMaps.KeyDictionary.Values))
            rewards.GetOrCreateMapSave(map.MinimizedKey);
    }
}
