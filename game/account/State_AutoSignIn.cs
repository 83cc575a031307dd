namespace Blastrix;

/// <summary>
/// Signs the player in, and syncs this computer with the account once: a new account gets the save of this computer, and the save of an
/// existing account replaces the one here. If the player has already dug here, the player chooses. Later starts only sign in.
/// </summary>
public class State_AutoSignIn : MonoStateComponent
{
    /// <summary>A new game with less digging time is replaced without asking.</summary>
    const float SecondsWorthKeeping = 60;

    [Authored] EventField<CloudDataSyncRequest> _cloudSyncRequest = new();
    [Authored] LoginServiceType _loginServiceType;
    /// <summary>The page for name and password.</summary>
    [Authored] SceneObject? _mailAndPasswordLoginBlueprint;
    [Authored] LoadableReferenceHandlerSceneObject _downloadOrUploadBlueprint = new();
    /// <summary>The panel that is shown during the first download.</summary>
    [Authored] LoadableReferenceHandlerSceneObject _initialAutoSignPanelBlueprint = new();
    [Authored] DSVarGetter<float> _totalReleaseTime = new();
    [Authored] bool _isAutoSignInEnabled = true;
    IAuthenticationService? _authService;
    DS_AuthenticationPersistent? _authPersistentData;
    DS_GameCloudSyncPersistent? _gameCloudSyncPersistent;

    /// <summary>At the first start there is nothing that a download could destroy.</summary>
    bool IsNothingToLose => GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>().ApplicationOpenCount == 1
        && _totalReleaseTime.GetDataSet(Actor) is not { Value: > SecondsWorthKeeping };

    protected override void OnGetData()
    {
        base.OnGetData();
        GlobalServices.TryGetService(out _authService);
        GlobalDataSets.TryGetDataSet(out _authPersistentData);
        GlobalDataSets.TryGetDataSet(out _gameCloudSyncPersistent);
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        var hasAccounts = GlobalServices.TryGetService<BackendChoice>(out _); // there are none in the developers' scenes
        if (!_isAutoSignInEnabled || !hasAccounts || _authService is null || _authPersistentData is null
            || _gameCloudSyncPersistent is null)
        {
            FinishIfNot();
            return;
        }
        if (_authService.IsSignedIn || _authService.IsSigningIn)
        {
            if (_authPersistentData.SignInSaveProcessCompleted) FinishIfNot();
            else if (_authService.IsSignedIn) OnSignedInOrUp(new(isNewUser: false));
            else WaitForSignIn();
        }
        else if (_loginServiceType == LoginServiceType.Email) ShowLoginPage();
        else
        {
            WaitForSignIn();
            _authService.SignIn(_loginServiceType);
        }
    }

    void WaitForSignIn()
    {
        _authService!.OnSigningInEnded += OnSignedInOrUp;
        UntilExit(() => _authService.OnSigningInEnded -= OnSignedInOrUp);
    }

    void ShowLoginPage()
    {
        var page = Objects.Clone(_mailAndPasswordLoginBlueprint!);
        UntilExit(() => Objects.Destroy(page));
        var login = page.GetComponent<IEmailLoginPage>()!;
        login.OnSignInCompleted += () => OnPasswordAccepted(OnSignedIn);
        login.OnSignUpCompleted += () => OnPasswordAccepted(OnSignedUp);
        login.OnClosed += FinishIfNot;
    }

    void OnPasswordAccepted(Action bringTogether)
    {
        // Only the session had ended, for instance because the host has set a new password.
        if (_authPersistentData!.SignInSaveProcessCompleted) FinishIfNot();
        else bringTogether();
    }

    void OnSignedInOrUp(SignInResult result)
    {
        _authService!.OnSigningInEnded -= OnSignedInOrUp;
        if (!result.IsSuccess)
        {
            Log.Warning("#CLOUD: Auto Sign In Failed: " + result.ErrorMessage);
            FinishIfNot();
        }
        else if (result.IsNewUser) OnSignedUp();
        else OnSignedIn();
    }

    void OnSignedUp() => Raise(new() { UploadAllDatabaseData = true, UploadSaveFiles = true }, OnDataUploaded);

    void OnSignedIn() => BringTogether(Entry).Forget(this);

    async Task BringTogether(int entry)
    {
        try
        {
            if (_gameCloudSyncPersistent!.IsSignedInUserAutoDownloadTriggered) await Download(entry);
            // Only this computer writes to its own account, so the save here is always newer.
            else if (CloudConnection.IsOnThisComputer) OnSignedUp();
            else
            {
                var files = await GlobalServices.GetService<IFirebaseStorageService>().GetAllFileNames();
                if (Entry != entry) return;
                files?.RemoveAll(name => !SaveSummary.IsSaveFile(name)); // such as bug reports
                // The account's first upload was interrupted, or never started.
                if (files is { Count: 0 }) OnSignedUp();
                else if (files is null) OnDataDownloaded(false);
                else if (IsNothingToLose) await Download(entry);
                else await LetPlayerChoose(entry);
            }
        }
        catch (Exception error)
        {
            Log.Exception(new InvalidOperationException("#CLOUD: Auto Sign In Failed to load DownloadOrUploadDataPage blueprint", error),
                this);
            if (Entry == entry) FinishIfNot();
        }
    }

    async Task Download(int entry)
    {
        _gameCloudSyncPersistent!.IsSignedInUserAutoDownloadTriggered = true;
        _gameCloudSyncPersistent.SaveData(null);
        Raise(new() { DownloadAllDatabaseData = true, DownloadSaveFiles = true }, OnDataDownloaded);
        if (IsOver(entry)) return;
        try { await ShowWaitingPanel(entry); }
        catch (Exception error) { Log.Exception(error, this); }
    }

    /// <summary>Shows the panel until the download ends.</summary>
    async Task ShowWaitingPanel(int entry)
    {
        SceneObject? shown = null;
        try
        {
            var blueprint = await _initialAutoSignPanelBlueprint.RequestAsset(this, null);
            await Wait.Frame;
            if (IsOver(entry)) return;
            shown = Objects.Clone(blueprint!);
            var panel = shown.GetComponent<Actor>()!;
            panel.InitializeIfNot();
            panel.BeginIfNot();
            await Wait.Frame;
            var toggleable = panel.GetDataSet<DS_IToggleable>();
            toggleable.OpenIfNot(default);
            while (!IsOver(entry)) await Wait.Frame;
            toggleable.CloseIfNot(default);
            while (toggleable.IsClosing) await Wait.Frame;
            panel.StopIfNot();
        }
        finally
        {
            if (shown.IsAlive()) Objects.Destroy(shown);
            _initialAutoSignPanelBlueprint.RequestRelease(this, null);
        }
    }

    async Task LetPlayerChoose(int entry)
    {
        var blueprint = await _downloadOrUploadBlueprint.RequestAsset(this, null);
        UntilExit(() => _downloadOrUploadBlueprint.RequestRelease(this, null));
        // At the start, the page would vanish with the first scene.
        while (Entry == entry && BrixGameStateProvider.GameState == BlastrixGameState.None) await Wait.Frame;
        if (Entry != entry) return;
        var page = Objects.Clone(blueprint!);
        UntilExit(() => Objects.Destroy(page));
        var choice = page.GetComponent<IDownloadOrUploadDataPage>()!;
        choice.OnDataDownloaded += OnDataDownloaded;
        choice.OnDataUploaded += OnDataUploaded;
    }

    bool IsOver(int entry) => Entry != entry || IsFinished;

    void Raise(CloudDataSyncRequest request, Action<bool> onCompleted)
    {
        // By the end of a long transfer, the player may have moved to another account, which has not been synced yet.
        var entry = Entry;
        request.OnRequestCompleted = (completed, _) => { if (Entry == entry) onCompleted(completed.FailedTypes.Count == 0); };
        _cloudSyncRequest.Raise(Actor, request);
    }

    void OnDataDownloaded(bool isSucceed)
    {
        _gameCloudSyncPersistent!.IsSignedInUserAutoDownloadTriggered = false;
        End(isSucceed, "Download");
    }

    void OnDataUploaded(bool isSucceed) => End(isSucceed, "Upload");

    /// <summary>After a failure, the next entry tries again.</summary>
    void End(bool isSucceed, string transfer)
    {
        if (isSucceed)
        {
            Log.Info($"#CLOUD: Auto Sign In Data {transfer}ed");
            _authPersistentData!.SignInSaveProcessCompleted = true;
            _authPersistentData.SaveData(null);
        }
        else Log.Warning($"#CLOUD: Auto Sign In Data {transfer} Failed");
        FinishIfNot();
    }
}
