/*
 * Moves save files between the game and the player's cloud storage, with one service for each
 * direction. A transfer starts through an event or a direct call, and the request object carries
 * both the wanted files and the results. The public method checks sign-in and storage, sets a busy
 * flag, and leaves the transfer to Send or Fetch, which sort the files by their responses. Files
 * left without a result are then marked as failed, the completion callback runs, and the flag is
 * cleared. Exceptions from the transfer are logged, so callers must read the result lists to learn
 * how it went.
 */
namespace Norvane;

public interface IUploadSaveFileService
{
    /// <summary>
    /// Covers the storage only. Upload also checks the sign-in, so it can refuse a request while
    /// this is true; the files are then listed as failed.
    /// </summary>
    bool IsReady { get; }
    /// <summary>Completes when every file has been uploaded or has failed. The request contains the results.</summary>
    Task Upload(CloudSaveFileUploadRequest uploadRequest);
}

public interface IDownloadSaveFileService
{
    bool IsReady { get; }
    /// <summary>
    /// Completes when every file has arrived, is missing or has failed. The request contains the files, which have not been applied yet.
    /// </summary>
    Task Download(CloudSaveFileDownloadRequest cloudSaveFileDownloadRequest);
}

/// <summary>Saves the game and uploads its files to the player's cloud folder.</summary>
public class APS_UploadSaveFiles : APS_CloudOperatingBase<IUploadSaveFileService>, IUploadSaveFileService
{
    [Authored] DSGetter<DS_GameCloudSync> _gameSync = DSGetter<DS_GameCloudSync>.SingleGlobal();
    [Authored] DSGetter<DS_GameCloudSyncPersistent> _gameSyncPersistent = DSGetter<DS_GameCloudSyncPersistent>.SingleGlobal();
    [Authored] EventField<CloudSaveFileUploadRequest> _uploadRequest = new();
    /// <summary>Raised for each file, uploaded or failed.</summary>
    [Authored] EventField<CloudSaveFileUploadedResponse> _dataUploaded = new();

    public bool IsReady => Storage is { IsReady: true };
    protected override string OperationName => "UPLOAD SAVE FILES";
    protected override IUploadSaveFileService Service => this;

    public override void OnServiceBegin()
    {
        base.OnServiceBegin();
        // Both data sets are fetched before the handler is registered, because an upload reads
        // them through Required.
        _gameSync.GetDataSet(null);
        _gameSyncPersistent.GetDataSet(null);
        _uploadRequest.Register(null, UploadSaveFiles);
    }

    /// <summary>
    /// Stops further events from starting uploads. One that is already running is not cancelled.
    /// </summary>
    public override void OnServiceStop() => _uploadRequest.Unregister(null, UploadSaveFiles);

    /// <summary>
    /// The event does not wait for the upload. Whoever raises it learns of the end through
    /// onUploadCompleted.
    /// </summary>
    void UploadSaveFiles(EventArgs args, CloudSaveFileUploadRequest request) => Upload(request).Forget(this);

    public async Task Upload(CloudSaveFileUploadRequest uploadRequest)
    {
        // This is the list that Send edits, so the check for leftovers below covers files that
        // Send has added and leaves out those it has removed.
        var files = uploadRequest.UploadRequestedFiles;
        // Decided once and kept, so that a refused call does not clear the busy flag of an upload
        // that is still running.
        var isRefused = !IsSigningInOrSignedIn || !IsReady;
        if (!isRefused)
        {
            _gameSync.Required.IsUploadingSaveFiles = true;
            try { await Send(uploadRequest); }
            catch (Exception error) { Log.Error("#CLOUD Exception during upload: " + error); }
        }
        // Gives a result to files that have none, after a refusal, an exception or unreadable
        // contents. With A, B and C requested, A uploaded and B failed, only C is added.
        uploadRequest.UploadFailedFiles.AddRange(files.Except(uploadRequest.UploadedData.Keys).Except(uploadRequest.UploadFailedFiles)
            .ToArray());
        // The busy flag is still set while the callback runs.
        uploadRequest.onUploadCompleted.InvokeSafe();
        if (!isRefused) _gameSync.Required.IsUploadingSaveFiles = false;
    }

    async Task Send(CloudSaveFileUploadRequest request)
    {
        // Returning without results is enough here, as Upload then marks the requested files as
        // failed.
        if (await GlobalDataSets.GetOrAddDataset<DS_CloudSaveFiles>().ReadAll() is not { } contents) return;
        var files = request.UploadRequestedFiles;
        // Files without contents must go first, or the lookup in contents below would throw and
        // the whole upload would fail.
        files.RemoveAll(file => !contents.ContainsKey(file));
        // Saving may have created files. The main file already lists them, so without them the save in the cloud would be incomplete.
        if (files.Exists(file => file.CloudFilePath == SaveRoster.MainFile)) files.AddRange(contents.Keys.Except(files).ToArray());
        // The paths must be unique, or ToDictionary throws before anything is sent.
        var responses = await Storage!.UploadTogether(files.ToDictionary(file => file.CloudFilePath, file => contents[file]));
        // Files and responses are paired by position, so the responses must come in the order of
        // the files. If there are fewer responses, the remaining files get no event here and
        // Upload marks them as failed.
        foreach (var (file, response) in files.Zip(responses))
        {
            if (response.IsSuccess)
            {
                _gameSync.Required.DatasetsEverSynchronizedInSession = true;
                _gameSyncPersistent.Required.AddCloudFilePath(file.CloudFilePath);
                request.UploadedData[file] = contents[file];
            }
            else
            {
                request.UploadFailedFiles.Add(file);
                // Holds one message only, so of several failures the last one remains.
                _gameSync.Required.LastProblem = response.ErrorMessage;
            }
            _dataUploaded.TryRaise(null, new(file, response.File, response.ErrorMessage));
        }
    }
}

/// <summary>Downloads files from the player's cloud folder.</summary>
public class ApsDownloadSaveFileService : APS_CloudOperatingBase<IDownloadSaveFileService>, IDownloadSaveFileService
{
    [Authored] DSGetter<DS_GameCloudSync> _gameSync = DSGetter<DS_GameCloudSync>.SingleGlobal();
    [Authored] DSGetter<DS_GameCloudSyncPersistent> _gameSyncPersistent = DSGetter<DS_GameCloudSyncPersistent>.SingleGlobal();
    [Authored] EventField<CloudSaveFileDownloadRequest> _downloadRequest = new();
    /// <summary>Raised for each file, whether it has arrived, is missing or has failed.</summary>
    [Authored] EventField<CloudSaveFileDownloadedResponse> _dataDownloaded = new();

    public bool IsReady => Storage is { IsReady: true };
    protected override string OperationName => "DOWNLOAD SAVE FILES";
    protected override IDownloadSaveFileService Service => this;

    public override void OnServiceBegin()
    {
        base.OnServiceBegin();
        _gameSync.GetDataSet(null);
        _gameSyncPersistent.GetDataSet(null);
        _downloadRequest.Register(null, DownloadSaveFiles);
    }

    public override void OnServiceStop() => _downloadRequest.Unregister(null, DownloadSaveFiles);

    void DownloadSaveFiles(EventArgs args, CloudSaveFileDownloadRequest request) => Download(request).Forget(this);

    public async Task Download(CloudSaveFileDownloadRequest cloudSaveFileDownloadRequest)
    {
        var request = cloudSaveFileDownloadRequest;
        // As in Upload, kept in a variable so that only the call that sets the busy flag clears
        // it.
        var isRefused = !IsSigningInOrSignedIn || !IsReady;
        if (!isRefused)
        {
            _gameSync.Required.IsDownloadingSaveFiles = true;
            try { await Fetch(request); }
            catch (Exception error) { Log.Exception(error, this); }
        }
        // Files that are missing in the cloud have a result already and are not failures. The
        // others without one are added here, for instance after a refusal or an exception.
        request.DownloadFailedFiles.AddRange(request.DownloadRequestedFiles.Except(request.DownloadedData.Keys)
            .Except(request.MissingCloudSaveFiles).Except(request.DownloadFailedFiles).ToArray());
        request.onDownloadCompleted.InvokeSafe();
        if (!isRefused) _gameSync.Required.IsDownloadingSaveFiles = false;
    }

    async Task Fetch(CloudSaveFileDownloadRequest request)
    {
        var sync = _gameSync.Required;
        // Leaves only the files of this download in the shared data set. A refused request does
        // not get here, so the earlier files remain.
        sync.LastFetchedSaveFileData.Clear();
        var files = request.DownloadRequestedFiles;
        // Paired by position, so the responses must follow the order of the requested files.
        foreach (var (file, response) in files.Zip(await Storage!.DownloadTogether(files.ConvertAll(file => file.CloudFilePath))))
        {
            // Checked before success, so an absent file is never stored as data, and it leaves
            // LastProblem as it was.
            if (response.DownloadResultedInAbsenceOfFileInCloud) request.MissingCloudSaveFiles.Add(file);
            else if (response.IsSuccess)
            {
                // Both dictionaries refer to the same array, so changing the bytes in one changes
                // them in the other.
                sync.LastFetchedSaveFileData[file] = request.DownloadedData[file] = response.File!;
                _gameSyncPersistent.Required.AddCloudFilePath(file.CloudFilePath);
            }
            else
            {
                request.DownloadFailedFiles.Add(file);
                sync.LastProblem = response.DownloadFailedMessage;
            }
            // Once true, it stays true when later files fail.
            sync.DatasetsEverSynchronizedInSession |= response.IsSuccess;
            _dataDownloaded.TryRaise(null, new(file, response.File, response.DownloadFailedMessage));
        }
    }
}
