namespace Norvane;

/// <summary>The saved state of the cloud sync: what still has to be uploaded, and when the last sync happened.</summary>
[LocalSave]
public class DS_GameCloudSyncPersistent : DataSet<DS_GameCloudSyncPersistent>
{
    /// <summary>The items and variables that have changed since their last upload.</summary>
    public List<string> UploadRequiredItemKeyList = [], UploadRequiredVariableList = [];
    public List<string> PlayerSaveFilePathsInCloud = [];
    /// <summary>Kept until all of its stages have succeeded.</summary>
    public CloudDataSyncRequest? WaitingSyncRequest;
    public DateTime LastSyncDate;
    /// <summary>The accumulated play time at the last sync, in seconds.</summary>
    public ulong LastSyncPlaytime;
    /// <summary>The features that want the next upload to happen, however recent the last one is.</summary>
    public List<string> SyncStageRequesters = [];
    public bool IsSignedInUserAutoDownloadTriggered;
    /// <summary>Set until the first start after a download.</summary>
    public DownloadedDocuments? LastDownload;

    /// <summary>Null until two computers have both gone on from the same save.</summary>
    public SyncConflict? LastConflict;

    public void AddCloudFilePath(string filePath) => AddAndSave(PlayerSaveFilePathsInCloud, filePath);
    public void RequestUpload(string requester) => AddAndSave(SyncStageRequesters, requester);

    void AddAndSave(List<string> list, string entry)
    {
        if (list.Contains(entry)) return;
        list.Add(entry);
        SaveData(null);
    }
}

/// <summary>Two computers had both gone on from the same save. The one on which the player has dug longer since then won.</summary>
[Serializable]
public sealed class SyncConflict
{
    /// <summary>In local time.</summary>
    public DateTime Date;
    public bool HasOtherComputerWon;
    /// <summary>In seconds, since the save that both came from.</summary>
    public float DugHere, DugElsewhere;
}
