using Backend;

namespace Norvane;

/// <summary>What the game syncs in addition to its data sets, and the running transfers.</summary>
public class DS_GameCloudSync : DataSet
{
    public const string DownloadForcedFieldsKey = "DownloadForcedFields", DownloadForcedTablesKey = "DownloadForcedTables";

    /// <summary>The name under which the date of the last upload of all save files is stored.</summary>
    public const string SaveFilesUpdateTimeKey = "SaveFiles";

    /// <summary>The items whose counts are synced, with their inventories.</summary>
    public SynchronizedItemKeyPack[] SynchronizedItemKeyPacks = [];
    /// <summary>Individual values that are synced with the IDs of their keys.</summary>
    public DSVarGetter<int>[] SyncronizedIntVariables = [];
    public DSVarGetter<float>[] SyncronizedFloatVariables = [];
    public DSVarGetter<string>[] SyncronizedStringVariables = [];
    /// <summary>The two tables, and the names under which their dates are stored.</summary>
    public string InventoryDataSetUpdateTimeKey = "Inventory", InventoryTableName = "Inventory";
    public string VariablesDataSetUpdateTimeKey = "Variables", VariablesTableName = "VariableTable";
    /// <summary>The save files that each download includes, with or without ".save".</summary>
    public List<string> KnownSaveFilesNamesInCloud = [];
    bool _isDictionariesInitialized;
    DownloadedDocuments? _lastDownload;

    public Dictionary<ItemKeyProvider, IInventory> InventoryPair { get; } = [];
    public Dictionary<string, IVar<int>> IntVariablePair { get; } = [];
    public Dictionary<string, IVar<float>> FloatVariablePair { get; } = [];
    public Dictionary<string, IVar<string>> StringVariablePair { get; } = [];
    /// <summary>For each table, the last downloaded document. Data sets that are installed later read their values from it.</summary>
    public Dictionary<string, Dictionary<string, object?>> LastFetchedDatabaseData { get; } = [];
    public Dictionary<CloudSaveFile, byte[]> LastFetchedSaveFileData { get; } = [];

    public bool IsDownloadingDatasets { get; set; }
    public bool UploadingDatasets { get; set; }
    public bool IsSynchronizingData => IsDownloadingDatasets || UploadingDatasets;
    public bool IsDownloadingSaveFiles { get; set; }
    public bool IsUploadingSaveFiles { get; set; }
    /// <summary>True if any transfer has succeeded since the start of the game.</summary>
    public bool DatasetsEverSynchronizedInSession { get; set; }
    /// <summary>
    /// The reason why the last sync has failed, as text for the player; null if it was successful. A failed sync is repeated.
    /// </summary>
    public string? LastProblem { get; set; }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        ForgetPairs();
        LastFetchedDatabaseData.Clear();
        _lastDownload = null;
        IsDownloadingDatasets = UploadingDatasets = DatasetsEverSynchronizedInSession = false;
    }

    /// <summary>Call it after a restart for a download: data sets that are installed from now on read their values from it.</summary>
    internal void Continue(DownloadedDocuments download)
    {
        _lastDownload = download;
        foreach (var (table, json) in download.Documents) LastFetchedDatabaseData[table] = DocumentJson.Read(json);
    }

    internal void GiveFetchedTo(ICloudDatabaseSynced synced, Dictionary<string, ISyncVar> variables)
    {
        var fields = LastFetchedDatabaseData.GetValueOrDefault(synced.TableName);
        if (_lastDownload is { } download)
        {
            if (download.TakenBy.Contains(synced.DataSetName)) return;
            download.TakenBy.Add(synced.DataSetName);
            if (download.HasFiles)
            {
                // The save files already contain its values.
                foreach (var variable in variables.Values) variable.IsDirty = false;
                synced.LocalUpdatedDate = synced.CloudUpdatedDate;
            }
            fields = SelectNewer(download, synced.TableName, synced.CloudUpdatedDate, synced.LocalUpdatedDate);
        }
        if (fields is not null) synced.OnVariablesFetched(fields);
    }

    /// <summary>
    /// Returns the downloaded fields of the inventory or variable table, once. Returns null if the save already contains them.
    /// </summary>
    public Dictionary<string, object?>? TakeDownloaded(string tableName)
    {
        var name = tableName == InventoryTableName ? InventoryDataSetUpdateTimeKey : VariablesDataSetUpdateTimeKey;
        if (_lastDownload is not { } download || download.TakenBy.Contains(name)) return null;
        download.TakenBy.Add(name);
        return SelectNewer(download, tableName, SyncDates.Read(SyncDates.Cloud, name), SyncDates.Read(SyncDates.Local, name));
    }

    /// <summary>Returns the fields that replace the values here: all if they are newer, otherwise those that the cloud forces.</summary>
    Dictionary<string, object?>? SelectNewer(DownloadedDocuments download, string tableName, DateTime cloud, DateTime local)
    {
        if (!LastFetchedDatabaseData.TryGetValue(tableName, out var fields)) return null;
        // All save files were uploaded at the same moment, so only documents that were sent later are newer.
        if (cloud.IsNewerThan(download.HasFiles ? SyncDates.Cloud.GetValueOrDefault(SaveFilesUpdateTimeKey) : local)) return fields;
        if (!download.ForcedFields.TryGetValue(tableName, out var forced)) return null;
        // Counts as a change of this save, so that the next upload brings it to the other computers.
        DS_GameCloudSyncPersistent.GlobalSingle.LastChange = Clock.UtcTime;
        return forced.Count == 0 ? fields : fields.Where(field => forced.Contains(field.Key)).ToDictionary();
    }

    public override void OnRemoveData(IDataSetContext? context)
    {
        base.OnRemoveData(context);
        ForgetPairs();
    }

    void ForgetPairs()
    {
        _isDictionariesInitialized = false;
        InventoryPair.Clear();
        IntVariablePair.Clear();
        FloatVariablePair.Clear();
        StringVariablePair.Clear();
    }

    /// <summary>Finds the inventories and variables once. Those that cannot be found are logged and not synced.</summary>
    public void InitializeDictionary()
    {
        if (_isDictionariesInitialized) return;
        _isDictionariesInitialized = true;
        foreach (var pack in SynchronizedItemKeyPacks)
            Guard.Run(() =>
            {
                var inventory = pack.Inventory.GetDataSet(Actor)!;
                foreach (var item in pack.ItemKeys.Concat(pack.ItemKeyReps.SelectMany(list => list.KeyDictionary.Values)))
                    if (!InventoryPair.TryAdd(item, inventory))
                        Log.Error($"The item {item.name} is synced twice. Remove it from one of the packs.");
            });
        FindVariables(SyncronizedIntVariables, IntVariablePair);
        FindVariables(SyncronizedFloatVariables, FloatVariablePair);
        FindVariables(SyncronizedStringVariables, StringVariablePair);
    }

    void FindVariables<T>(DSVarGetter<T>[] getters, Dictionary<string, IVar<T>> found)
    {
        foreach (var getter in getters) Guard.Run(() => found.Add(getter.DictionaryKey!.ID, getter.GetDataSet(Actor)!));
    }
}

/// <summary>Synced items of one inventory.</summary>
[Serializable]
public class SynchronizedItemKeyPack
{
    public DSGetter<IInventory> Inventory = new();
    public ItemKeyProvider[] ItemKeys = [];
    /// <summary>All items of these lists are synced too.</summary>
    public ItemRepresentationList[] ItemKeyReps = [];
}

/// <summary>Installs the data of the cloud sync. Must be installed before the first synced data set.</summary>
public class SOManifest_GameCloudSync : SODataSetManifest
{
    [Authored] DSInstaller<DS_GameCloudSync> _gameSync = new();
    [Authored] DSInstaller<DS_GameCloudSyncPersistent> _gameSyncPersistent = new();
    [Authored] DSInstaller<DS_SyncDataSaveDates> _syncDataSaveDates = new();
    [Authored] DSInstaller<DS_CloudSaveFiles> _saveFiles = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        // After a restart within the same process, the asset must not contain data of the last game.
        _gameSyncPersistent.DataSet = new();
        _syncDataSaveDates.DataSet = new();
        return [_gameSync, _gameSyncPersistent, _syncDataSaveDates, _saveFiles];
    }

    protected override void OnAfterInstallData(IDataSetContext? context)
    {
        base.OnAfterInstallData(context);
        _gameSyncPersistent.DataSet = DS_GameCloudSyncPersistent.GlobalSingle;
        _syncDataSaveDates.DataSet = GlobalDataSets.GetDataSet<DS_SyncDataSaveDates>();
        // It is only needed for one start, and everything that read it was saved with it.
        if (_gameSyncPersistent.DataSet.LastDownload is { TakenBy.Count: > 0 }) _gameSyncPersistent.DataSet.LastDownload = null;
        if (_gameSyncPersistent.DataSet.LastDownload is { } download) GlobalDataSets.GetDataSet<DS_GameCloudSync>().Continue(download);
    }
}
