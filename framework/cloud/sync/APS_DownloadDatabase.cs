namespace Norvane;

public interface IDownloadDatabaseDataService
{
    bool IsReady { get; }
    /// <summary>
    /// Completes when every table has arrived or failed. The request contains the results, which have not been applied yet.
    /// </summary>
    Task DownloadData(CloudDatabaseDataDownloadRequest cloudDatabaseDataDownloadRequest);
    /// <summary>Removes the tables from the list of forced downloads, here and in the cloud. Call it when they have been applied.</summary>
    Task ForgetForcedFields(List<DatabaseDataReceivedResponse> applied);
}

/// <summary>Downloads tables from the player's documents.</summary>
public class APS_DownloadDatabase : APS_CloudOperatingBase<IDownloadDatabaseDataService>, IDownloadDatabaseDataService
{
    [Authored] DSGetter<DS_GameCloudSync> _gameSync = DSGetter<DS_GameCloudSync>.SingleGlobal();
    [Authored] EventField<CloudDatabaseDataDownloadRequest> _downloadDatasets = new();
    /// <summary>Raised for each table that has arrived.</summary>
    [Authored] EventField<DatabaseDataReceivedResponse> _dataDownloaded = new();

    public bool IsReady => Firestore is { IsReady: true };
    protected override string OperationName => "DOWNLOAD DATABASE";
    protected override IDownloadDatabaseDataService Service => this;

    public override void OnServiceBegin()
    {
        base.OnServiceBegin();
        _gameSync.GetDataSet(null);
        _downloadDatasets.Register(null, DownloadDatasets);
    }

    public override void OnServiceStop() => _downloadDatasets.Unregister(null, DownloadDatasets);

    void DownloadDatasets(EventArgs args, CloudDatabaseDataDownloadRequest request) => DownloadData(request).Forget(this);

    public async Task DownloadData(CloudDatabaseDataDownloadRequest cloudDatabaseDataDownloadRequest)
    {
        var request = cloudDatabaseDataDownloadRequest;
        if (!IsSigningInOrSignedIn || !IsReady)
        {
            request.ErrorMessage = "You are not signed in.";
            request.onDownloadCompleted.InvokeSafe();
            return;
        }

        _gameSync.Required.IsDownloadingDatasets = true;
        try { await Download(request); }
        catch (Exception error)
        {
            Log.Exception(error, this);
            request.ErrorMessage = error.Message;
        }
        request.onDownloadCompleted.InvokeSafe();
        _gameSync.Required.IsDownloadingDatasets = false;
    }

    async Task Download(CloudDatabaseDataDownloadRequest request)
    {
        var documents = Firestore!;
        foreach (var response in await Task.WhenAll(request.DownloadedRequestedData.DatabaseTablesToDownload.Select(table =>
            documents.GetDocument(table.Key, null, table.Value))))
        {
            if (!response.IsSucceed)
            {
                Log.Warning("#CLOUD | Error downloading data: " + response.ErrorMessage);
                _gameSync.Required.LastProblem = response.ErrorMessage;
                continue;
            }
            request.DownloadedData.Add(response);
            _gameSync.Required.DatasetsEverSynchronizedInSession = true;
            _dataDownloaded.TryRaise(null, response);
        }
    }

    public async Task ForgetForcedFields(List<DatabaseDataReceivedResponse> applied)
    {
        var tables = applied.Select(response => response.DocumentId).Where(DownloadForcedFields.ContainsKey).ToArray();
        if (tables.Length == 0) return;
        var left = DownloadForcedFields.Where(table => !tables.Contains(table.Key))
            .ToDictionary(table => table.Key, object? (table) => table.Value);
        // Update instead of Set: it replaces the map, while Set would keep the old entries.
        if ((await Firestore!.UpdateDocument(DS_SyncDataSaveDates.TableName, new()
        {
            [DS_GameCloudSync.DownloadForcedFieldsKey] = left
        })).IsSucceeded)
            foreach (var table in tables) DownloadForcedFields.Remove(table);
    }
}
