namespace Norvane;

public interface IUploadDatabaseDataService
{
    bool IsReady { get; }
    /// <summary>Completes when every table has been written or has failed. The request contains the tables that were written.</summary>
    Task UploadData(UploadDatabaseDataToCloudRequest uploadDatasetRequest);
}

/// <summary>Writes tables to the player's documents, and records when each data set was written.</summary>
public class APS_UploadDatabaseData : APS_CloudOperatingBase<IUploadDatabaseDataService>, IUploadDatabaseDataService
{
    const string UpdateTimeField = "UpdateTime";

    [Authored] DSGetter<DS_GameCloudSync> _gameSync = DSGetter<DS_GameCloudSync>.SingleGlobal();
    [Authored] EventField<UploadDatabaseDataToCloudRequest> _uploadDataRequest = new();
    /// <summary>Raised for each table that was written.</summary>
    [Authored] EventField<DatabaseDataUploadedResponse> _dataUploadedToCloudResponse = new();

    public bool IsReady => Firestore is { IsReady: true };
    protected override string OperationName => "UPLOAD DATABASE";
    protected override IUploadDatabaseDataService Service => this;

    public override void OnServiceBegin()
    {
        base.OnServiceBegin();
        _gameSync.GetDataSet(null);
        _uploadDataRequest.Register(null, UploadRequested);
    }

    public override void OnServiceStop() => _uploadDataRequest.Unregister(null, UploadRequested);

    void UploadRequested(EventArgs args, UploadDatabaseDataToCloudRequest request) => UploadData(request).Forget(this);

    public async Task UploadData(UploadDatabaseDataToCloudRequest uploadDatasetRequest)
    {
        var data = uploadDatasetRequest.UploadedData;
        var isRefused = !IsSigningInOrSignedIn || !IsReady || data.UpdatedTables.Count + data.UpdatedDataSets.Count == 0;
        if (!isRefused)
        {
            _gameSync.Required.UploadingDatasets = true;
            try { await Upload(uploadDatasetRequest); }
            catch (Exception error) { Log.Exception(error, this); }
        }
        uploadDatasetRequest.OnDataUploadCompleted.InvokeSafe();
        if (!isRefused) _gameSync.Required.UploadingDatasets = false;
    }

    async Task Upload(UploadDatabaseDataToCloudRequest request)
    {
        var tables = request.UploadedData.UpdatedTables;
        var documents = Firestore!;
        var responses = await Task.WhenAll(tables.Select(table =>
            documents.SetDocument(table.UpdatedTable, new(table.UpdatedFields) { [UpdateTimeField] = Clock.UtcTime.Ticks })));

        // Other computers only download a new value if its date has changed. So it only counts as uploaded if its date was written too.
        var failed = tables.Where((_, i) => !responses[i].IsSucceeded).SelectMany(NamesIn).ToHashSet();
        var written = request.UploadedData.UpdatedDataSets.Where(name => !failed.Contains(name)).ToArray();
        var dating = await documents.SetDocument(DS_SyncDataSaveDates.TableName,
            written.ToDictionary(name => name, _ => (object?)Clock.UtcTime.Ticks));
        _gameSync.Required.LastProblem = responses.Append(dating).FirstOrDefault(response => !response.IsSucceeded).ErrorMessage
            ?? _gameSync.Required.LastProblem;
        if (!dating.IsSucceeded) return;
        foreach (var name in written) CloudLastDataUpdateDate[name] = LocalLastDataUpdateDate[name] = Clock.UtcTime;

        foreach (var response in responses)
        {
            if (!response.IsSucceeded) continue;
            foreach (var synced in tables.Find(table => table.UpdatedTable == response.DocumentId)!.UpdatedData)
                synced.OnVariablesUploaded(response.Data!);
            request.UploadCompletedData.Add(response);
            _gameSync.Required.DatasetsEverSynchronizedInSession = true;
            _dataUploadedToCloudResponse.TryRaise(null, response);
        }
    }

    /// <summary>Returns the names under which the dates of the table's content are stored.</summary>
    IEnumerable<string> NamesIn(CloudUploadedDatabaseTableData table)
    {
        var sync = _gameSync.Required;
        var names = table.UpdatedData.Select(synced => synced.DataSetName);
        if (table.UpdatedTable == sync.InventoryTableName) return names.Append(sync.InventoryDataSetUpdateTimeKey);
        return table.UpdatedTable == sync.VariablesTableName ? names.Append(sync.VariablesDataSetUpdateTimeKey) : names;
    }
}
