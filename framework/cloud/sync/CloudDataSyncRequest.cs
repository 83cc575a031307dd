namespace Norvane;

/// <summary>A stage of a sync.</summary>
public enum CloudSyncRequestType { None = 0, DownloadDatabase = 1, UploadDatabase = 2, DownloadSaveFiles = 3, UploadSaveFiles = 4 }

/// <summary>
/// Defines what a sync transfers, and contains the results. The flags for all data take precedence over those for changed data. Each flag
/// is cleared when its stage has succeeded, so a saved request continues where it was interrupted.
/// </summary>
public class CloudDataSyncRequest
{
    /// <summary>Called for each failed or successful stage.</summary>
    [RunTime] public Action<CloudDataSyncRequestResult>? OnFailSignalReceived, OnSuccessSignalReceived;
    /// <summary>Called once at the end, with true if no stage has failed.</summary>
    [RunTime] public Action<CloudDataSyncRequest, bool>? OnRequestCompleted;
    public bool DownloadDatabaseIfNeeded, UploadDatabaseIfNeeded;
    public bool DownloadAllDatabaseData, UploadAllDatabaseData;
    public bool DownloadSaveFiles, UploadSaveFiles;
    [RunTime] public bool IsDatabaseSyncronizationOperating, IsSaveFileSyncronizationOperating;
    public List<CloudSyncRequestType> SucceedTypes = [], FailedTypes = [];

    /// <summary>True if there is nothing to do, or nothing left.</summary>
    public bool InValid =>
        !(DownloadDatabaseIfNeeded || UploadDatabaseIfNeeded || DownloadAllDatabaseData || UploadAllDatabaseData || DownloadSaveFiles
            || UploadSaveFiles);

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
    /// <summary>Set by the request when it calls back.</summary>
    public CloudDataSyncRequest? Request { get; set; }
}
