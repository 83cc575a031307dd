namespace Norvane;

/// <summary>A stage of a sync.</summary>
public enum CloudSyncRequestType { None = 0, DownloadDatabase = 1, UploadDatabase = 2, DownloadSaveFiles = 3, UploadSaveFiles = 4 }

/// <summary>
/// What a sync is to transfer, and how its stages went. An all-data flag wins over its if-needed flag. Each flag is cleared when its stage
/// succeeds, so a saved request goes on where it was cut off.
/// </summary>
public class CloudDataSyncRequest
{
    /// <summary>Called for each stage that has failed or succeeded.</summary>
    [RunTime] public Action<CloudDataSyncRequestResult>? OnFailSignalReceived, OnSuccessSignalReceived;
    /// <summary>Called once at the end. The flag is true if no stage has failed.</summary>
    [RunTime] public Action<CloudDataSyncRequest, bool>? OnRequestCompleted;
    public bool DownloadDatabaseIfNeeded, UploadDatabaseIfNeeded;
    public bool DownloadAllDatabaseData, UploadAllDatabaseData;
    public bool DownloadSaveFiles, UploadSaveFiles;
    [RunTime] public bool IsDatabaseSyncronizationOperating, IsSaveFileSyncronizationOperating;
    public List<CloudSyncRequestType> SucceedTypes = [], FailedTypes = [];

    /// <summary>Whether there is nothing to do, or nothing left.</summary>
    public bool InValid => !(DownloadDatabaseIfNeeded || UploadDatabaseIfNeeded || DownloadAllDatabaseData || UploadAllDatabaseData || DownloadSaveFiles || UploadSaveFiles);

    public void TriggerSuccessSignal(CloudDataSyncRequestResult result) => Signal(result, SucceedTypes, OnSuccessSignalReceived);
    public void TriggerFailSignal(CloudDataSyncRequestResult result) => Signal(result, FailedTypes, OnFailSignalReceived);

    public void TriggerRequestCompleted()
    {
        Log.Info("#CLOUD: Request Completed ");
        OnRequestCompleted?.Invoke(this, FailedTypes.Count == 0);
    }

    void Signal(CloudDataSyncRequestResult result, List<CloudSyncRequestType> types, Action<CloudDataSyncRequestResult>? listeners)
    {
        result.Request = this;
        types.Add(result.RespondedBy);
        listeners?.Invoke(result);
    }
}

public record struct CloudDataSyncRequestResult(CloudSyncRequestType RespondedBy)
{
    /// <summary>Filled in by the request when it signals.</summary>
    public CloudDataSyncRequest? Request { get; set; }
}
