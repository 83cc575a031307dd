namespace Norvane;

/// <summary>
/// Lists a synced record for the cloud sync. The record receives what was downloaded before it existed, as soon as the sync is installed.
/// </summary>
sealed class SyncRegistration(ICloudDatabaseSynced record, Func<Dictionary<string, ISyncVar>> variables)
{
    public void Begin()
    {
        GlobalDataSets.GetOrAddDataset<ListDataSet<ICloudDatabaseSynced>>().Add(record);
        if (GlobalDataSets.TryGetDataSet<DS_GameCloudSync>(out var sync)) sync.GiveFetchedTo(record, variables());
        else DataSetRegistry<DS_GameCloudSync>.RegisterDataChanged(OnSyncChanged);
    }

    public void End()
    {
        if (GlobalDataSets.TryGetDataSet<ListDataSet<ICloudDatabaseSynced>>(out var records)) records.Remove(record);
        DataSetRegistry<DS_GameCloudSync>.UnRegisterDataChanged(OnSyncChanged);
    }

    void OnSyncChanged(DataChangeArgs<DS_GameCloudSync> args)
    {
        if (args.NewData is not { } sync) return;
        DataSetRegistry<DS_GameCloudSync>.UnRegisterDataChanged(OnSyncChanged);
        sync.GiveFetchedTo(record, variables());
    }
}
