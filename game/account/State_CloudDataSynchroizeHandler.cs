using System.Globalization;

namespace Blastrix;

/// <summary>
/// Processes all requests for a cloud sync in sequence, and regularly checks whether another computer has uploaded a newer save. The save
/// files contain the whole save. The tables only copy parts of it for others to read. They are used to restore a player only if the cloud
/// has no files yet, so that an interrupted upload never combines new coins with old ground.
/// </summary>
public class State_CloudDataSynchroizeHandler : State_CloudOperatingBase
{
    const float SecondsBetweenChecks = 60;

    [Authored, Resolved] DSGetter<DS_AuthenticationPersistent> _authPersistentData = DSGetter<DS_AuthenticationPersistent>.SingleGlobal();
    [Authored, Resolved]
    DSGetter<ICoreApplicationPersistentDataSet> _application = DSGetter<ICoreApplicationPersistentDataSet>.SingleGlobal();
    [Authored, Resolved] DSVarGetter<float> _totalReleaseTime = new();
    [Authored] EventField<CloudDataSyncRequest> _syncData = new();
    [Authored] EventField<CloudDatabaseDownloadRequestedData> _fillDownloadRequiredData = new();
    [Authored] EventField<CloudDatabaseDownloadRequestedData> _fillAllDownloadData = new();
    [Authored] EventField<CloudDatabaseUploadRequestedData> _fillUploadRequiredData = new();
    [Authored] EventField<CloudDatabaseUploadRequestedData> _fillAllUploadedData = new();
    [Authored] EventField _requestSignIn = new();
    /// <summary>If true, continues a request that the last session did not finish.</summary>
    [Authored] bool _autoCompleteLastRequest = true;
    readonly Queue<CloudDataSyncRequest> _requests = new();

    static IFirebaseFireStoreService Documents => GlobalServices.GetService<IFirebaseFireStoreService>();
    static IDownloadDatabaseDataService Downloads => GlobalServices.GetService<IDownloadDatabaseDataService>();
    static IFirebaseStorageService Files => GlobalServices.GetService<IFirebaseStorageService>();
    static bool IsSignedIn => GlobalServices.TryGetService<IAuthenticationService>(out var login) && login.IsSignedIn;
    /// <summary>A restart during a run would lose the run.</summary>
    static bool IsDigging => BrixGameStateProvider.GameState is BlastrixGameState.PreRelease or BlastrixGameState.Release;

    public bool IsSynchronizing { get; private set; }

    CloudDataSyncRequest? WaitingSyncRequest
    {
        get => GamePersistentSync.WaitingSyncRequest;
        set => GamePersistentSync.WaitingSyncRequest = value;
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        if (!_authPersistentData.Required.SignInSaveProcessCompleted || !_autoCompleteLastRequest) WaitingSyncRequest = null;
        RegisterToEventField(_syncData, SyncData);
        StartRoutine(KeepInSync(Entry));
        FinishIfNot();
    }

    /// <summary>Repeats a failed request, and otherwise checks for a newer save.</summary>
    IEnumerator KeepInSync(int entry)
    {
        while (true)
        {
            while (IsSynchronizing || IsDigging || !_authPersistentData.Required.SignInSaveProcessCompleted || !CloudConnection.IsReady
                || !IsSignedIn) yield return null;
            if (Entry != entry) yield break;
            if (WaitingSyncRequest is { InValid: false } failed) SyncData(default, Repeat(failed));
            else if (!CloudConnection.IsOnThisComputer) SyncData(default, new() { DownloadDatabaseIfNeeded = true });
            yield return Wait.RealSeconds(SecondsBetweenChecks);
        }
    }

    /// <summary>Without the callbacks, because the sender already knows that the request has failed.</summary>
    static CloudDataSyncRequest Repeat(CloudDataSyncRequest failed) => new()
    {
        DownloadDatabaseIfNeeded = failed.DownloadDatabaseIfNeeded, UploadDatabaseIfNeeded = failed.UploadDatabaseIfNeeded,
        DownloadAllDatabaseData = failed.DownloadAllDatabaseData, UploadAllDatabaseData = failed.UploadAllDatabaseData,
        DownloadSaveFiles = failed.DownloadSaveFiles, UploadSaveFiles = failed.UploadSaveFiles,
    };

    public void SyncData(EventArgs args, CloudDataSyncRequest syncRequest)
    {
        if (!CloudConnection.IsReady || !IsSignedIn || syncRequest.InValid)
        {
            Fail(syncRequest, CloudSyncRequestType.None);
            Guard.Run(syncRequest.TriggerRequestCompleted, this);
            return;
        }
        _requests.Enqueue(syncRequest);
        if (!IsSynchronizing) CarryOut().Forget(this);
    }

    async Task CarryOut()
    {
        IsSynchronizing = true;
        while (_requests.TryDequeue(out var request))
        {
            WaitingSyncRequest = request;
            try { await SyncDataAsync(request); }
            catch (Exception error)
            {
                Log.Exception(error, this);
                Fail(request, CloudSyncRequestType.None);
            }
            request.IsDatabaseSyncronizationOperating = request.IsSaveFileSyncronizationOperating = false;
            if (request.InValid) NoteSuccess();
            Guard.Run(request.TriggerRequestCompleted, this);
        }
        IsSynchronizing = false;
    }

    void NoteSuccess()
    {
        WaitingSyncRequest = null;
        GameSync.LastProblem = null;
        GamePersistentSync.LastSyncDate = Clock.LocalTime;
        GamePersistentSync.LastSyncPlaytime = (ulong)_application.Required.ApplicationPlayDuration;
        GamePersistentSync.SyncStageRequesters.Clear();
        GamePersistentSync.SaveData(null);
    }

    async Task SyncDataAsync(CloudDataSyncRequest request)
    {
        request.IsDatabaseSyncronizationOperating = true;
        if (!await ReadUpdateTimes())
        {
            // Without the dates, an upload could overwrite a newer save.
            Fail(request, request.UploadSaveFiles || request.UploadDatabaseIfNeeded || request.UploadAllDatabaseData
                ? CloudSyncRequestType.UploadDatabase : CloudSyncRequestType.DownloadDatabase);
            return;
        }

        var save = Compare();
        var replaces = request.UploadAllDatabaseData;
        if (!request.DownloadAllDatabaseData && !request.DownloadSaveFiles && !request.UploadAllDatabaseData
            && !CloudConnection.IsOnThisComputer) Settle(save, request);
        if (request.UploadAllDatabaseData || request.UploadDatabaseIfNeeded) await UploadDatabaseAsync(request);
        await DownloadAsync(request, save);
        if (request.UploadSaveFiles) await UploadSaveFilesAsync(request, replaces);
        if (request.SucceedTypes.Count + request.FailedTypes.Count == 0) Succeed(request, CloudSyncRequestType.None);
    }

    SaveComparison Compare() => new(SyncDataSaveDates, _totalReleaseTime.Value, GamePersistentSync.LastChange);

    /// <summary>
    /// Downloads the cloud's save if it is newer, whatever was requested. Otherwise uploads what has changed here. As long as a newer save
    /// cannot be taken over, nothing is uploaded, because that would replace it.
    /// </summary>
    void Settle(SaveComparison save, CloudDataSyncRequest request)
    {
        if (save.IsConflict)
            GamePersistentSync.LastConflict = new()
            {
                Date = Clock.LocalTime, HasOtherComputerWon = save.IsCloudAhead,
                DugHere = save.DugHere, DugElsewhere = save.DugElsewhere
            };
        if (save.IsCloudAhead)
            (request.UploadDatabaseIfNeeded, request.UploadSaveFiles, request.DownloadDatabaseIfNeeded) = (false, false, true);
        else if (save.HasChangedHere) request.UploadDatabaseIfNeeded = request.UploadSaveFiles = true;
    }

    async Task<bool> ReadUpdateTimes()
    {
        var response = await Documents.GetDocument(DS_SyncDataSaveDates.TableName);
        if (!response.IsSucceed)
        {
            GameSync.LastProblem = response.ErrorMessage;
            return false;
        }
        // These may still be the dates of another account.
        CloudLastDataUpdateDate.Clear();
        foreach (var (key, value) in response.Data!)
            if (key == DS_GameCloudSync.DownloadForcedFieldsKey) ReadForcedFields(value);
            else if (key != DS_GameCloudSync.DownloadForcedTablesKey)
            {
                if (ParseFirebaseLong(Convert.ToString(value, CultureInfo.InvariantCulture), out var ticks) && ticks >= 0
                    && ticks <= DateTime.MaxValue.Ticks)
                    CloudLastDataUpdateDate[key] = new(ticks);
                else Log.Error("#CLOUD : Failed to convert dataset update time for " + key);
            }
        return true;
    }

    void ReadForcedFields(object? value)
    {
        if (value is not Dictionary<string, object?> tables) return;
        ForcedDownloadFields.Clear();
        foreach (var (table, fields) in tables)
            ForcedDownloadFields[table] = fields is List<object?> list
                ? [.. list.Select(field => Convert.ToString(field, CultureInfo.InvariantCulture)!)] : [];
    }

    /// <summary>Parses a whole number in any notation, such as "6.4E+17".</summary>
    public static bool ParseFirebaseLong(string? firebaseNumber, out long longValue)
    {
        if (long.TryParse(firebaseNumber, CultureInfo.InvariantCulture, out longValue)) return true;
        if (decimal.TryParse(firebaseNumber, NumberStyles.Float, CultureInfo.InvariantCulture, out var number)
            && Math.Round(number, MidpointRounding.AwayFromZero) is >= long.MinValue and <= long.MaxValue and var whole)
        {
            longValue = (long)whole;
            return true;
        }
        Log.Warning("#CLOUD: Failed to parse firebase long number: " + firebaseNumber);
        return false;
    }

    async Task UploadDatabaseAsync(CloudDataSyncRequest request)
    {
        var upload = new UploadDatabaseDataToCloudRequest();
        (request.UploadAllDatabaseData ? _fillAllUploadedData : _fillUploadRequiredData).Raise(Actor, upload.UploadedData);
        if (upload.UploadedData.UpdatedTables.Count > 0)
        {
            await GlobalServices.GetService<IUploadDatabaseDataService>().UploadData(upload);
            if (!upload.IsSucceed)
            {
                Fail(request, CloudSyncRequestType.UploadDatabase);
                return;
            }
            Succeed(request, CloudSyncRequestType.UploadDatabase);
        }
        request.UploadAllDatabaseData = request.UploadDatabaseIfNeeded = false;
    }

    /// <summary>Downloads everything that is newer, and restarts the game with it. If any part fails, nothing changes.</summary>
    async Task DownloadAsync(CloudDataSyncRequest request, SaveComparison save)
    {
        var isWanted = request.DownloadAllDatabaseData || request.DownloadSaveFiles;
        var needsFiles = !request.UploadSaveFiles && (request.DownloadSaveFiles
            || request.DownloadDatabaseIfNeeded && save.IsCloudAhead && !save.IsJustFetched && !CloudConnection.IsOnThisComputer);
        var (download, documents) = (new CloudDownload(), new CloudDatabaseDataDownloadRequest());
        List<CloudSyncRequestType> arrived = [], failed = [];
        if (request.DownloadAllDatabaseData || request.DownloadDatabaseIfNeeded)
        {
            var isWhole = needsFiles && save.IsInCloud || await DownloadDatabaseAsync(request, save, documents, download);
            if (!isWhole) failed.Add(CloudSyncRequestType.DownloadDatabase);
            else if (!download.IsEmpty || request.DownloadAllDatabaseData) arrived.Add(CloudSyncRequestType.DownloadDatabase);
        }
        (request.IsDatabaseSyncronizationOperating, request.IsSaveFileSyncronizationOperating) = (false, true);
        if (needsFiles) (await DownloadSaveFilesAsync(download) ? arrived : failed).Add(CloudSyncRequestType.DownloadSaveFiles);

        // If the player has requested the download, the run may be lost.
        if (!isWanted && failed.Count == 0 && await HasLess(download, save) && !IsDigging) LetPlayerChoose();
        else if (failed.Count == 0 && (download.IsEmpty || (!IsDigging || isWanted) && TryApply(download, save)))
        {
            request.DownloadAllDatabaseData = request.DownloadDatabaseIfNeeded = request.DownloadSaveFiles = false;
            // Not awaited, because the game may be about to restart.
            Downloads.ForgetForcedFields(documents.DownloadedData).Forget(this);
            arrived.ForEach(type => Succeed(request, type));
        }
        else failed.Union(arrived).ToList().ForEach(type => Fail(request, type));
    }

    /// <summary>Returns whether the player would lose progress with the downloaded save.</summary>
    static async Task<bool> HasLess(CloudDownload download, SaveComparison save)
    {
        if (download.Files.Count == 0 || download.Check() != DownloadRefusal.None || await SaveSummary.ReadHere() is not { } here)
            return false;
        var other = await SaveSummary.Read(download.Files.Select(file => (file.Key, file.Value)));
        return other.HasLessThan(here) || save.IsReplaced && other.Coins < here.Coins;
    }

    /// <summary>Shows both saves, as after a sign-in. Until the player has chosen one, nothing is synced.</summary>
    void LetPlayerChoose()
    {
        (WaitingSyncRequest, GamePersistentSync.LastConflict, GamePersistentSync.IsSignedInUserAutoDownloadTriggered) = (null, null, false);
        _authPersistentData.Required.SignInSaveProcessCompleted = false;
        _authPersistentData.Required.SaveData(null);
        _requestSignIn.Raise(Actor);
    }

    bool TryApply(CloudDownload download, SaveComparison save)
    {
        // After the restart there is nothing left to do for a waiting request.
        var (waiting, fetched) = (WaitingSyncRequest, save.Fetched);
        (WaitingSyncRequest, save.Fetched) = (null, Clock.UtcTime);
        if (download.WriteAndRestart()) return true;
        (WaitingSyncRequest, save.Fetched) = (waiting, fetched);
        if (download.Refusal == DownloadRefusal.CutOff) save.NoteCutOff();
        GameSync.LastProblem = download.Refusal switch
        {
            DownloadRefusal.CutOff => "Your other computer hasn't sent all of its save yet.",
            DownloadRefusal.LaterVersion => "Your account's save needs a newer version of the game.",
            _ => "The save could not be written to the disk.",
        };
        return false;
    }

    async Task<bool> DownloadDatabaseAsync(CloudDataSyncRequest request, SaveComparison save, CloudDatabaseDataDownloadRequest documents,
        CloudDownload into)
    {
        FillDownload(documents.DownloadedRequestedData, request, save);
        if (documents.DownloadedRequestedData.DatabaseTablesToDownload.Count == 0) return true;
        await Downloads.DownloadData(documents);
        foreach (var table in documents.DownloadedData)
            if (table.Data!.Count > 0) into.Add(table.DocumentId, table.Data, ForcedDownloadFields.GetValueOrDefault(table.DocumentId));
        return documents.IsSucceeded;
    }

    void FillDownload(CloudDatabaseDownloadRequestedData requested, CloudDataSyncRequest request, SaveComparison save)
    {
        if (request.DownloadAllDatabaseData)
        {
            // Without local dates, all of it counts as newer.
            LocalLastDataUpdateDate.Clear();
            _fillAllDownloadData.Raise(Actor, requested);
            return;
        }
        if (CloudConnection.IsOnThisComputer || save.IsJustFetched) return;
        if (!save.IsInCloud) _fillDownloadRequiredData.Raise(Actor, requested);
        foreach (var (table, fields) in ForcedDownloadFields) requested.AddTableToDownload(table, fields);
    }

    async Task UploadSaveFilesAsync(CloudDataSyncRequest request, bool replaces)
    {
        var files = GlobalDataSets.GetOrAddDataset<DS_CloudSaveFiles>();
        files.AddListedFiles(SaveStore.Local.FilesEndingIn(SaveStore.Extension));
        var save = Compare();
        var lastChange = GamePersistentSync.LastChange;
        var dates = save.BeginUpload(replaces);
        var upload = new CloudSaveFileUploadRequest { UploadRequestedFiles = [.. files.SaveFiles] };
        await GlobalServices.GetService<IUploadSaveFileService>().Upload(upload);
        if (upload.UploadFailedFiles.Count > 0 || !(await Documents.SetDocument(DS_SyncDataSaveDates.TableName, dates)).IsSucceeded)
        {
            Fail(request, CloudSyncRequestType.UploadSaveFiles);
            return;
        }
        save.EndUpload(dates);
        if (GamePersistentSync.LastChange == lastChange) GamePersistentSync.LastChange = default;
        request.UploadSaveFiles = false;
        Succeed(request, CloudSyncRequestType.UploadSaveFiles);
    }

    async Task<bool> DownloadSaveFilesAsync(CloudDownload into)
    {
        var files = GlobalDataSets.GetOrAddDataset<DS_CloudSaveFiles>();
        // The folder also holds bug reports.
        files.AddListedFiles((await Files.GetAllFileNames())?.Where(name => name.EndsWith(SaveStore.Extension, StringComparison.Ordinal))
            ?? GameSync.KnownSaveFilesNamesInCloud.Select(name => name.Replace(SaveStore.Extension, "") + SaveStore.Extension)
            .Union(GamePersistentSync.PlayerSaveFilePathsInCloud));
        var download = new CloudSaveFileDownloadRequest { DownloadRequestedFiles = [.. files.SaveFiles] };
        await GlobalServices.GetService<IDownloadSaveFileService>().Download(download);
        foreach (var (file, content) in download.DownloadedData) into.Add(file, content);
        return download.DownloadFailedFiles.Count == 0;
    }

    void Succeed(CloudDataSyncRequest request, CloudSyncRequestType type) => Guard.Run(() => request.TriggerSuccessSignal(new(type)), this);
    void Fail(CloudDataSyncRequest request, CloudSyncRequestType type) => Guard.Run(() => request.TriggerFailSignal(new(type)), this);
}
