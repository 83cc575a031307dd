namespace Norvane;

/// <summary>What the running game syncs besides its data sets, and which transfers are running.</summary>
public class DS_GameCloudSync : DataSet
{
    public const string DownloadForcedFieldsKey = "DownloadForcedFields", DownloadForcedTablesKey = "DownloadForcedTables";

    /// <summary>The items whose counts are synced, with their inventories.</summary>
    public SynchronizedItemKeyPack[] SynchronizedItemKeyPacks = [];
    /// <summary>Single values that are synced under the IDs of their keys.</summary>
    public DSVarGetter<int>[] SyncronizedIntVariables = [];
    public DSVarGetter<float>[] SyncronizedFloatVariables = [];
    public DSVarGetter<string>[] SyncronizedStringVariables = [];
    /// <summary>The names under which the dates of the two tables are kept, and the tables.</summary>
    public string InventoryDataSetUpdateTimeKey = "Inventory", InventoryTableName = "Inventory";
    public string VariablesDataSetUpdateTimeKey = "Variables", VariablesTableName = "VariableTable";
    /// <summary>The save files that each download asks for, with or without ".save".</summary>
    public List<string> KnownSaveFilesNamesInCloud = [];
    bool _isDictionariesInitialized;

    public Dictionary<ItemKeyProvider, IInventory> InventoryPair { get; } = [];
    public Dictionary<string, IVar<int>> IntVariablePair { get; } = [];
    public Dictionary<string, IVar<float>> FloatVariablePair { get; } = [];
    public Dictionary<string, IVar<string>> StringVariablePair { get; } = [];
    /// <summary>For each table, the document that was downloaded last. Data sets that are installed later take their values from it.</summary>
    public Dictionary<string, Dictionary<string, object?>> LastFetchedDatabaseData { get; } = [];
    public Dictionary<CloudSaveFile, byte[]> LastFetchedSaveFileData { get; } = [];

    public bool IsDownloadingDatasets { get; set; }
    public bool UploadingDatasets { get; set; }
    public bool IsSynchronizingData => IsDownloadingDatasets || UploadingDatasets;
    public bool IsDownloadingSaveFiles { get; set; }
    public bool IsUploadingSaveFiles { get; set; }
    /// <summary>Whether any transfer has succeeded since the game was started.</summary>
    public bool DatasetsEverSynchronizedInSession { get; set; }

    protected override void OnInitializeData(IDataSetContext? context)
    {
        base.OnInitializeData(context);
        ForgetPairs();
        LastFetchedDatabaseData.Clear();
        IsDownloadingDatasets = UploadingDatasets = DatasetsEverSynchronizedInSession = false;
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

    /// <summary>Finds the inventories and variables, once. What cannot be found is logged and not synced.</summary>
    public void InitializeDictionary()
    {
        if (_isDictionariesInitialized) return;
        _isDictionariesInitialized = true;
        foreach (var pack in SynchronizedItemKeyPacks)
            Guard.Run(() =>
            {
                var inventory = pack.Inventory.GetDataSet(Actor)!;
                foreach (var item in pack.ItemKeys.Concat(pack.ItemKeyReps.SelectMany(list => list.KeyDictionary.Values)))
                    if (!InventoryPair.TryAdd(item, inventory)) Log.Error($"The item {item.name} is synced twice. Remove it from one of the packs.");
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

/// <summary>Items of one inventory that are synced.</summary>
[Serializable]
public class SynchronizedItemKeyPack
{
    public DSGetter<IInventory> Inventory = new();
    public ItemKeyProvider[] ItemKeys = [];
    /// <summary>All items of these lists are synced, too.</summary>
    public ItemRepresentationList[] ItemKeyReps = [];
}

/// <summary>Installs the state of the cloud sync. It has to be there before the first synced data set.</summary>
public class SOManifest_GameCloudSync : SODataSetManifest
{
    [Authored] DSInstaller<DS_GameCloudSync> _gameSync = new();
    [Authored] DSInstaller<DS_GameCloudSyncPersistent> _gameSyncPersistent = new();
    [Authored] DSInstaller<DS_SyncDataSaveDates> _syncDataSaveDates = new();
    [Authored] DSInstaller<DS_CloudSaveFiles> _saveFiles = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        // A restart within the same process must not find what the last game has left in the asset.
        _gameSyncPersistent.DataSet = new();
        _syncDataSaveDates.DataSet = new();
        return [_gameSync, _gameSyncPersistent, _syncDataSaveDates, _saveFiles];
    }

    protected override void OnAfterInstallData(IDataSetContext? context)
    {
        base.OnAfterInstallData(context);
        _gameSyncPersistent.DataSet = GlobalDataSets.GetDataSet<DS_GameCloudSyncPersistent>();
        _syncDataSaveDates.DataSet = GlobalDataSets.GetDataSet<DS_SyncDataSaveDates>();
    }
}
