namespace Blastrix;

/// <summary>Lets the player choose between the save on this computer and the one in the account. The other one is replaced.</summary>
public interface IDownloadOrUploadDataPage
{
    /// <summary>The argument is false if the download failed.</summary>
    event Action<bool>? OnDataDownloaded;
    event Action<bool>? OnDataUploaded;
}

public class DownloadOrUploadDataPage : Component, IDownloadOrUploadDataPage
{
    const int MaxListings = 2, MaxTransfers = 4;
    static readonly Wait _beforeRetry = Wait.RealSeconds(4); // the page can be open in the pause of a run

    [Authored] EventField<CloudDataSyncRequest> _syncRequest = new();
    [Authored] Button _downloadButton;
    [Authored] Button _uploadButton;
    [Authored] Label _cloudCreateDateText;
    [Authored] SceneObject _downloadingSceneObject;
    [Authored] SceneObject _uploadingSceneObject;
    int _getFileNamesRetryCount, _downloadRetryCount, _uploadRetryCount;

    public event Action<bool>? OnDataDownloaded;
    public event Action<bool>? OnDataUploaded;

    protected override void WhenCreated()
    {
        _downloadButton.Clicked += OnDownloadButtonClicked;
        _uploadButton.Clicked += OnUploadButtonClicked;
        _cloudCreateDateText.Text =
            GlobalServices.GetService<IAuthenticationService>().UserCreationDate.ToLocalTime().ToString("d", Device.Facts.Culture);
    }

    void OnDownloadButtonClicked()
    {
        ShowProgress(_downloadingSceneObject);
        GlobalServices.GetService<IFirebaseStorageService>().GetAllFileNames(OnAllFileNamesReceived).Forget(this);
    }

    void ShowProgress(SceneObject progress)
    {
        _downloadButton.sceneObject.SetActive(false);
        _uploadButton.sceneObject.SetActive(false);
        progress.SetActive(true);
    }

    void OnAllFileNamesReceived(List<string>? fileNames)
    {
        if (!this.IsAlive()) return;
        if (fileNames is null)
        {
            if (++_getFileNamesRetryCount <= MaxListings)
            {
                StartRoutine(TryRoutine(OnDownloadButtonClicked));
                return;
            }
            Log.Warning("Failed to get file names after 3 attempts");
        }
        else Remember([.. fileNames.Where(SaveSummary.IsSaveFile)]);
        DownloadFiles();
    }

    /// <summary>Registers files that do not exist on this computer yet, so that they are downloaded too.</summary>
    static void Remember(List<string> fileNames)
    {
        var sync = DS_GameCloudSyncPersistent.GlobalSingle;
        sync.PlayerSaveFilePathsInCloud = fileNames;
        sync.SaveData(null);
        GlobalDataSets.GetOrAddDataset<DS_CloudSaveFiles>().AddListedFiles(fileNames);
    }

    void DownloadFiles() =>
        _syncRequest.Raise(null, new() { DownloadAllDatabaseData = true, DownloadSaveFiles = true, OnRequestCompleted = DataDownloaded });

    void DataDownloaded(CloudDataSyncRequest request, bool isSuccess) =>
        End(request, ref _downloadRetryCount, "Download", DownloadFiles, OnDataDownloaded);

    void OnUploadButtonClicked() => Upload().Forget(this);

    async Task Upload()
    {
        ShowProgress(_uploadingSceneObject);
        var isDeleted = await GlobalServices.GetService<IFirebaseSaveDeleteService>().DeleteAllSave();
        if (!this.IsAlive()) return;
        if (isDeleted)
            _syncRequest.Raise(null, new() { UploadAllDatabaseData = true, UploadSaveFiles = true, OnRequestCompleted = DataUploaded });
        else Report(OnDataUploaded, false);
    }

    void DataUploaded(CloudDataSyncRequest request, bool isSucceed) =>
        End(request, ref _uploadRetryCount, "Upload", OnUploadButtonClicked, OnDataUploaded);

    void End(CloudDataSyncRequest request, ref int tries, string transfer, Action retry, Action<bool>? listeners)
    {
        if (!this.IsAlive()) return;
        var isSucceed = request.FailedTypes.Count == 0;
        if (!isSucceed && ++tries < MaxTransfers)
        {
            StartRoutine(TryRoutine(retry));
            return;
        }
        if (!isSucceed) Log.Warning($"{transfer} failed after 3 attempts");
        Report(listeners, isSucceed);
    }

    void Report(Action<bool>? listeners, bool isSucceed)
    {
        listeners.InvokeSafe(isSucceed);
        Objects.Destroy(sceneObject);
    }

    static IEnumerator TryRoutine(Action onDelayEnded)
    {
        yield return _beforeRetry;
        onDelayEnded();
    }
}
