namespace Blastrix;

/// <summary>Sends the game's log to the server that the player has joined.</summary>
public interface IPlayerLogCloudSyncService : IBindableData, ICastableInterface, INorvaneObject
{
    /// <summary>Returns true once the log has been stored there.</summary>
    /// <param name="reportMessage">Written above the log; null for none.</param>
    Task<bool> UploadLogs(string? reportMessage);
    bool CanUploadLogs();
    /// <summary>Sends the reports that were kept on this computer. Returns true if none is left.</summary>
    Task<bool> SendKeptReports();
}

/// <summary>
/// Uploads the log with a report document, by which the upload can be found. Opens the bug report window when three fingers touch the
/// screen: briefly, or for some seconds. F8 counts as three fingers.
/// </summary>
public class APS_PlayerLogCloudSyncer : ApplicationMonoService<IPlayerLogCloudSyncService>, IPlayerLogCloudSyncService
{
    const Key GestureKey = Key.F8;
    const int GestureFingers = 3;
    const float LongestTap = 0.5f, PauseAfterUpload = 20, PauseBetweenPulses = 0.2f;
    const string ReportTable = "PlayerReport";

    [Authored] EventField _openRequest = new();
    [Authored] float _requiredHoldDuration = 3;
    [Authored] BugReportWindow _bugReportWindow;
    double _threeFingerHoldStartTime, _lastUploadTime;
    bool _isHoldingThreeFingers, _isUploading;

    protected override IPlayerLogCloudSyncService Service => this;

    static IFirebaseStorageService? StorageService => GlobalDataSets.TryGetDataSet<IFirebaseStorageService>();
    static IFirebaseFireStoreService? FirestoreService => GlobalDataSets.TryGetDataSet<IFirebaseFireStoreService>();
    static IAuthenticationService? AuthService => GlobalDataSets.TryGetDataSet<IAuthenticationService>();

    // This computer's own backend has an account and files too, but nobody would read the report there.
    static bool IsOnServer => GlobalServices.TryGetService<BackendChoice>(out var backends) && !backends.IsLocal;

    public override void OnServiceBegin()
    {
        _bugReportWindow.sceneObject.SetActive(false);
        RegisterUpdate(UpdateMode.Update, OnUpdate);
        _openRequest.Register(null, Open);
        // Above the window, where the fingers press nothing.
        for (var i = 0; i < GestureFingers; i++) Touches.Bind(GestureKey, new(0.5f, 1.1f));
        if (AuthService is { } authentication) authentication.OnSigningInEnded += OnSigningInEnded;
        SendKeptReports().Forget(this);
    }

    public override void OnServiceStop()
    {
        UnRegisterUpdate(UpdateMode.Update, OnUpdate);
        _openRequest.Unregister(null, Open);
        Touches.Unbind(GestureKey);
        if (AuthService is { } authentication) authentication.OnSigningInEnded -= OnSigningInEnded;
    }

    public bool CanUploadLogs() =>
        !_isUploading && IsOnServer && StorageService is { IsReady: true } && AuthService is { IsSignedIn: true }
        && FirestoreService is { IsReady: true };

    public async Task<bool> UploadLogs(string? reportMessage)
    {
        LogCollection.PrependMessage(reportMessage);
        if (!CanUploadLogs())
        {
            Log.Warning($"[APS_PlayerLogCloudSyncer] Cannot upload logs. IsUploading: {_isUploading}, StorageReady: {IsOnServer && StorageService is { IsReady: true }}, "
                + $"AuthSignedIn: {AuthService is { IsSignedIn: true }}");
            return false;
        }
        BlastrixHaptic.PlayClick();
        Log.Info("Starting log upload...");
        var report = KeptReport.OfLog(reportMessage);
        var end = LogCollection.End;
        if (!await Upload(report))
        {
            BlastrixHaptic.PlayClick();
            return false;
        }
        if (!await WriteDocument(report)) report.Keep(withLog: false);
        Log.Info("Logs uploaded successfully to " + report.FilePath);
        LogCollection.Clear(upTo: end);
        BlastrixHaptic.PlayClick();
        // Real time, because the run is paused behind the window.
        await Wait.RealSeconds(PauseBetweenPulses);
        BlastrixHaptic.PlayClick();
        return true;
    }

    public async Task<bool> SendKeptReports()
    {
        foreach (var report in KeptReport.All())
        {
            if (!CanUploadLogs()) return false;
            if (report.HasLog && !await Upload(report)) return false;
            // If the document fails, the log is uploaded already and only the document is sent next time.
            report.ForgetLog();
            if (!await WriteDocument(report)) return false;
            report.Forget();
        }
        return true;
    }

    async Task<bool> Upload(KeptReport report)
    {
        _isUploading = true;
        try
        {
            var response = await StorageService!.UploadFile(report.FilePath, report.Log);
            if (!response.IsSuccess) Log.Warning("Log upload failed: " + response.ErrorMessage);
            return response.IsSuccess;
        }
        catch (Exception error)
        {
            Log.Error($"Failed to upload logs: {error}");
            return false;
        }
        finally { (_isUploading, _lastUploadTime) = (false, Clock.RealNowExact); }
    }

    static async Task<bool> WriteDocument(KeptReport report)
    {
        report.Document["AuthenticationID"] = AuthService?.AuthenticationID;
        // All reports of a player share one document, with a field for each.
        var response = await FirestoreService!.SetDocument(ReportTable, new() { [report.Id] = report.Document });
        if (!response.IsSucceeded) Log.Warning("Failed to save log metadata to Firestore: " + response.ErrorMessage);
        return response.IsSucceeded;
    }

    void OnSigningInEnded(SignInResult result)
    {
        if (result.IsSuccess) SendKeptReports().Forget(this);
    }

    void OnUpdate()
    {
        if (_bugReportWindow.sceneObject.ActiveSelf || Clock.RealNowExact - _lastUploadTime < PauseAfterUpload) return;
        var held = Clock.RealNowExact - _threeFingerHoldStartTime;
        if (CountFingers() == GestureFingers)
        {
            if (!_isHoldingThreeFingers) (_isHoldingThreeFingers, _threeFingerHoldStartTime) = (true, Clock.RealNowExact);
            else if (held >= _requiredHoldDuration) Open();
        }
        else if (_isHoldingThreeFingers)
        {
            _isHoldingThreeFingers = false;
            if (held < LongestTap) Open();
        }
    }

    static int CountFingers()
    {
        var count = 0;
        foreach (var touch in Touches.All)
            if (!touch.IsOver && touch.Identity is not (Touches.SteeringKeys or Touches.FireKey)) count++;
        return count;
    }

    void Open(EventArgs args) => Open();

    void Open()
    {
        _isHoldingThreeFingers = false;
        _bugReportWindow.sceneObject.SetActive(true);
    }
}
