namespace Blastrix;

/// <summary>Base class for behaviours that pause the game while the player's progress is uploaded, and show a panel.</summary>
public abstract class CloudUploadBehaviour : AmbrelApplicationBehaviour
{
    [Authored] EventField<CloudDataSyncRequest> _cloudSyncRequest = new();
    [Authored] GenericKey _uploadingPanel;
    /// <summary>In real seconds. After that the game continues, and the upload finishes in the background.</summary>
    [Authored] float _longestWait = 8;
    int _uploads;

    /// <summary>True while the game waits for the upload.</summary>
    public bool IsUploading { get; private set; }

    protected DS_GameCloudSyncPersistent GameCloudSyncPersistent { get; private set; } = null!;
    protected static bool IsReady => CloudConnection.IsReady;

    public override void OnApplicationPrepare(bool wasPrepared)
    {
        base.OnApplicationPrepare(wasPrepared);
        GameCloudSyncPersistent = DS_GameCloudSyncPersistent.GlobalSingle;
    }

    /// <summary>Lets the game continue.</summary>
    protected abstract void FinishOperation();

    protected void Upload(CloudDataSyncRequest request)
    {
        var upload = ++_uploads;
        IsUploading = true;
        request.OnRequestCompleted += (_, isSucceed) => OnUploadEnded(upload, isSucceed);
        _cloudSyncRequest.TryRaise(null, request);
        if (!IsUploading) return;
        // The player is waiting already, so skip the next ad.
        DS_BlastrixAds.GlobalSingle.IsOneTimeInterstitialBlocked = true;
        GlobalServices.GetService<IGameStateDependentPanelProvideService>()
            .PreparePanel(_uploadingPanel, OnPanelPrepared, null, alsoOpen: true);
        StartRoutine(GoOnWithout(upload));
    }

    void OnUploadEnded(int upload, bool isSucceed)
    {
        if (isSucceed)
        {
            GameCloudSyncPersistent.SyncStageRequesters.Clear();
            GameCloudSyncPersistent.SaveData(null);
        }
        if (upload == _uploads) GoOn();
    }

    IEnumerator GoOnWithout(int upload)
    {
        yield return Wait.RealSeconds(_longestWait);
        if (upload == _uploads) GoOn();
    }

    void GoOn()
    {
        if (!IsUploading) return;
        IsUploading = false;
        FinishOperation();
    }

    void OnPanelPrepared(IActor panel) => StartRoutine(CloseAfterUpload(panel));

    /// <summary>The panel opens a frame after it has been prepared. An upload can end before that.</summary>
    IEnumerator CloseAfterUpload(IActor panel)
    {
        for (var frames = 0; frames < 2 || IsUploading; frames++) yield return null;
        ToggleableRequestProvider.CloseToggleable(panel.ActorID);
    }
}
