namespace Norvane;

/// <summary>Selects the synced data sets for an upload, and their values.</summary>
public class State_FillUploadRequiredDatasets : State_CloudOperatingBase
{
    [Authored] EventField<CloudDatabaseUploadRequestedData> _fillUploadRequiredDatasets = new();
    [Authored] EventField<CloudDatabaseUploadRequestedData> _fillForcedUploadDatasets = new();
    [Authored] EventField<CloudDatabaseSpecifiedUploadRequest> _fillUploadSpecifiedData = new();
    [Authored] EventField<DatabaseDataUploadedResponse> _dataUploadedToCloud = new();

    static List<ICloudDatabaseSynced> Synced => GlobalDataSets.GetOrAddDataset<ListDataSet<ICloudDatabaseSynced>>().List;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_fillUploadRequiredDatasets, FillUploadRequiredDatasets);
        RegisterToEventField(_fillForcedUploadDatasets, FillWithAllSyncData);
        RegisterToEventField(_fillUploadSpecifiedData, FillWithSpecifiedData);
        RegisterToEventField(_dataUploadedToCloud, OnDataUploadedToCloud);
        FinishIfNot();
    }

    void FillUploadRequiredDatasets(EventArgs args, CloudDatabaseUploadRequestedData uploaded) =>
        FillWithChanged(Synced, uploaded, isForced: false);

    void FillWithAllSyncData(EventArgs args, CloudDatabaseUploadRequestedData uploaded)
    {
        foreach (var synced in Synced) TryAdd(synced, synced.GetAllDataForInitialPush(), uploaded);
    }

    void FillWithSpecifiedData(EventArgs args, CloudDatabaseSpecifiedUploadRequest request) =>
        FillWithChanged(request.DataToUpload, request.FilledUploadData, request.ForceFullUpload);

    static void FillWithChanged(List<ICloudDatabaseSynced> candidates, CloudDatabaseUploadRequestedData uploaded, bool isForced)
    {
        var due = candidates.Distinct().Where(synced => isForced || synced.IsNewerHere()).ToArray();
        var (whole, changed) = (due.Where(synced => isForced || !synced.IsKnownToCloud()).ToArray(),
            due.Where(synced => !isForced && synced.IsKnownToCloud()).ToArray());
        foreach (var synced in whole)
            if (!TryAdd(synced, synced.GetAllDataForInitialPush(), uploaded)) DeclareInStep(synced);
        foreach (var synced in changed)
            if (!TryAdd(synced, synced.GetPushedData(), uploaded)) DeclareInStep(synced);
    }

    /// <summary>For data sets without anything to upload. If only the cloud's date was new, it would seem to have newer values.</summary>
    static void DeclareInStep(ICloudDatabaseSynced synced)
    {
        synced.DeclareCloudDataIsUpdated();
        synced.DeclareLocalDataIsUpdated();
    }

    static bool TryAdd(ICloudDatabaseSynced synced, IEnumerable<(string Name, object? Value)> values,
        CloudDatabaseUploadRequestedData uploaded)
    {
        var fields = values.ToArray();
        // The date of an empty data set counts too: the table may hold records of it that another computer doesn't have yet.
        if (!uploaded.UpdatedDataSets.Contains(synced.DataSetName)) uploaded.UpdatedDataSets.Add(synced.DataSetName);
        if (fields.Length == 0) return false;
        var table = uploaded.GetOrCreateTable(synced.TableName);
        if (!table.UpdatedData.Contains(synced)) table.UpdatedData.Add(synced);
        foreach (var (name, value) in fields)
            if (!table.UpdatedFields.TryAdd(name, value))
                Log.Error($"#CLOUD | The table {synced.TableName} already has a field {name}. Give the one in {synced.DataSetName} another name.");
        return true;
    }

    void OnDataUploadedToCloud(EventArgs args, DatabaseDataUploadedResponse response)
    {
        // If a data set shares the table but still has to be downloaded, keep its date, or it would never be downloaded.
        foreach (var synced in Synced)
            if (synced.TableName == response.DocumentId && !synced.IsNewerInCloud()) synced.DeclareLocalDataIsUpdated();
        SyncDataSaveDates.SaveData(null);
    }
}

/// <summary>
/// Selects the tables of synced data sets for a download. The game restarts with them, and each data set reads its values when it is
/// installed.
/// </summary>
public class State_CloudSyncDatasDownloadHandler : State_CloudOperatingBase
{
    [Authored] EventField<CloudDatabaseDownloadRequestedData> _fillDownloadRequiredDatasets = new();
    [Authored] EventField<CloudDatabaseDownloadRequestedData> _fillFullDownloadedDatasets = new();

    static List<ICloudDatabaseSynced> Synced => GlobalDataSets.GetOrAddDataset<ListDataSet<ICloudDatabaseSynced>>().List;

    protected override void OnEnter()
    {
        base.OnEnter();
        RegisterToEventField(_fillDownloadRequiredDatasets, FillDownloadRequiredDatasets);
        RegisterToEventField(_fillFullDownloadedDatasets, FillWithAllSyncData);
        FinishIfNot();
    }

    void FillDownloadRequiredDatasets(EventArgs args, CloudDatabaseDownloadRequestedData request)
    {
        foreach (var synced in Synced)
            if (synced.IsNewerInCloud()) request.AddTableToDownload(synced.TableName);
    }

    void FillWithAllSyncData(EventArgs args, CloudDatabaseDownloadRequestedData request)
    {
        foreach (var synced in Synced) request.AddTableToDownload(synced.TableName);
    }
}
