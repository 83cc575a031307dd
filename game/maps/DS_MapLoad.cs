namespace Blastrix;

/// <summary>The map that is asked for and the one that is played. Nearly everything in a run reads the latter's <see cref="DS_MapItem"/> here.</summary>
public class DS_MapLoad : DataSet<DS_MapLoad>
{
    [Authored] ItemKeyProvider? _requestedMap;
    [Authored] ItemKeyProvider? _activeMap;
    IDataSetContext? _activeMapContext;
    DS_MapItem? _activeMapItem;

    /// <summary>The old map and the new one.</summary>
    public event Action<ItemKeyProvider?, ItemKeyProvider?>? onRequestedMapChanged;
    public event Action<ItemKeyProvider?, ItemKeyProvider?>? onActiveMapChanged;

    /// <summary>The map whose scene is on its way in, while the old one still counts as active.</summary>
    public ItemKeyProvider? LoadingMap { get; set; }

    /// <summary>The map that objects of the newest scene belong to, also while it is still loading.</summary>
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

    /// <summary>Before the first map is active, the one that is asked for.</summary>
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

/// <summary>The maps that the player has been to, on any device.</summary>
public class DS_MapLoadPersistent : DS_CloudDatabaseSynced
{
    /// <summary>The key of the last regular map.</summary>
    [CloudSyncedVariable] public StringSyncVar LastMapKey = new();
    /// <summary>Short names, in the order of the first visits.</summary>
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

/// <summary>Asks for another map.</summary>
public class MapRequestArgs
{
    public ItemKeyProvider RequestedMap;

    public MapRequestArgs() { }
    public MapRequestArgs(ItemKeyProvider requestedMap) => RequestedMap = requestedMap;
}

/// <summary>Who comes first when another map is requested. Higher values run earlier.</summary>
public static class MapRequestKnowPriorities
{
    public const int MenuPanel = 3;
    public const int MenuReleasePanel = 2;
    public const int LoadingPanel = 1;
    public const int Load = 0;
}

/// <summary>Installs all that the game knows about its maps as a whole.</summary>
public class SOManifest_BlastrixMap : SODataSetManifest
{
    [Authored] DSInstaller<DS_MapLoad> _mapLoad = new();
    [Authored] DSInstaller<DS_MapLoadPersistent> _mapLoadPersistent = new();
    [Authored] DSInstaller<DS_MapLogic> _mapLogic = new();
    [Authored] DSInstaller<DS_MapDiscoveryRewardsPersistent> _mapDiscoveryRewards = new();
    [Authored] ItemRepresentationList? _mapList;

    // What the player has done begins empty and is filled from the save and the cloud.
    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        _mapLoadPersistent.DataSet = new();
        _mapDiscoveryRewards.DataSet = new();
        return [_mapLoad, _mapLoadPersistent, _mapLogic, _mapDiscoveryRewards];
    }
}
