namespace Blastrix;

/// <summary>
/// Uploads the player's progress on the way home, while the screen is dark, if enough time was played since the last upload.
/// </summary>
public class SAB_UploadDataOnRebase : CloudUploadBehaviour
{
    [Authored] AsyncEventField _fullyBlackScreen = new();
    [Authored] int _minimumTimeSpanInMinutes = 60;
    DS_AuthenticationPersistent _authPersistentData = null!;

    static ulong PlayTime => (ulong)GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().ApplicationPlayDuration;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        _authPersistentData = GlobalDataSets.GetDataSet<DS_AuthenticationPersistent>();
        _fullyBlackScreen.TryRegisterEvent(null, OnFullyBlackScreen, PreBaseBlackScreenPriorities.SaveData, "UploadDataOnAsyncEvent");
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        _fullyBlackScreen.TryUnregisterEvent(null);
    }

    void OnFullyBlackScreen(IEventContext? context)
    {
        if (IsReady && _authPersistentData.SignInSaveProcessCompleted && IsDue())
            Upload(new() { UploadDatabaseIfNeeded = true, UploadSaveFiles = true });
        else FinishOperation();
    }

    /// <summary>If the play time is lower than at the last sync, this is another save, which has to be uploaded too.</summary>
    bool IsDue() => GameCloudSyncPersistent.SyncStageRequesters.Count > 0 || PlayTime < GameCloudSyncPersistent.LastSyncPlaytime
        || PlayTime - GameCloudSyncPersistent.LastSyncPlaytime >= (ulong)_minimumTimeSpanInMinutes * 60;

    protected override void FinishOperation() => _fullyBlackScreen.FinishOperation();
}
