namespace Blastrix;

/// <summary>The buttons of the account card: sign in, save now, and restart when a sign-in needs it.</summary>
public class State_SettingsPanelCloudSync : MonoStateComponent
{
    /// <summary>How long the first sync after a sign-in may take before the sign-in button returns.</summary>
    const float FirstSyncSeconds = 5;

    [Authored] AsyncEventField<CloudDataSyncRequest> _cloudSyncWithPanelRequest = new();
    [Authored] EventField _requestSignIn = new();
    [Authored] Button _signInButton;
    [Authored] Button _uploadDataButton;
    [Authored] SceneObject _loginInActivePanel;
    [Authored] SceneObject _loginInSucceedPanel;
    [Authored] SceneObject _loginInFailedPanel;
    [Authored] SceneObject _uploadFailedPanel;
    [Authored] SceneObject _restartPanel;
    [Authored] Button _restartAppButton;
    [Authored] Label _loginInFailedReasonText;
    /// <summary>They close the message about a failure.</summary>
    [Authored] Button[] _backButtons = [];
    IAuthenticationService _authenticationService = null!;
    DS_AuthenticationPersistent _authenticationPersistent = null!;
    (bool IsSignedIn, bool IsSigningIn, bool IsSyncing, bool IsCompleted, bool IsReachable) _shown;
    /// <summary>When the player was last signed out or synced.</summary>
    float _unsyncedSince;

    static bool IsReachable => CloudConnection.IsOnThisComputer || Device.IsReachable;

    protected override void OnGetData()
    {
        base.OnGetData();
        _authenticationService = GlobalServices.GetService<IAuthenticationService>();
        _authenticationPersistent = GlobalDataSets.GetDataSet<DS_AuthenticationPersistent>();
    }

    protected override void OnEnter()
    {
        base.OnEnter();
        _unsyncedSince = Clock.RealNow;
        HidePanels();
        _restartPanel.SetActive(false);
        foreach (var button in _backButtons) Bind(button, HidePanels);
        Bind(_signInButton, OnSignInClicked);
        Bind(_uploadDataButton, OnUploadButtonClicked);
        ShowButtons();
        // The player may sign in to a server on top of the open settings, and the connection can change. So check each frame.
        RegisterUpdate(UpdateMode.Update, () => { if (_shown != ReadStatus()) ShowButtons(); });
    }

    protected override void OnExit()
    {
        base.OnExit();
        HidePanels();
    }

    void Bind(Button button, Action onClicked)
    {
        button.Clicked += onClicked;
        UntilExit(() => button.Clicked -= onClicked);
    }

    void HidePanels()
    {
        foreach (var panel in (SceneObject[])[_loginInActivePanel, _loginInSucceedPanel, _loginInFailedPanel, _uploadFailedPanel])
            panel.SetActive(false);
    }

    /// <summary>If the player is signed in but the saves have not been synced yet, the sign-in button continues with that.</summary>
    void ShowButtons()
    {
        _shown = ReadStatus();
        var canUpload = _shown is { IsSignedIn: true, IsCompleted: true };
        Show(_uploadDataButton, canUpload && _shown.IsReachable);
        Show(_signInButton, !canUpload && _shown is { IsSigningIn: false, IsSyncing: false, IsReachable: true });
    }

    (bool, bool, bool, bool, bool) ReadStatus()
    {
        var (isSignedIn, isCompleted) = (_authenticationService.IsSignedIn, _authenticationPersistent.SignInSaveProcessCompleted);
        var isUnsynced = isSignedIn && !isCompleted;
        if (!isUnsynced) _unsyncedSince = Clock.RealNow;
        return (isSignedIn, _authenticationService.IsSigningIn, isUnsynced && Clock.RealNow - _unsyncedSince < FirstSyncSeconds,
            isCompleted, IsReachable);
    }

    static void Show(Button button, bool isShown)
    {
        button.sceneObject.SetActive(isShown);
        button.IsInteractable = true;
    }

    void OnSignInClicked()
    {
        if (!CloudConnection.IsOnThisComputer || _authenticationService.IsSignedIn)
        {
            _requestSignIn.Raise(Actor);
            return;
        }
        _signInButton.IsInteractable = false;
        _authenticationService.OnSigningInEnded += OnSigningInEnded;
        _loginInActivePanel.SetActive(true);
        _authenticationService.SignIn(LoginServiceType.MobilePlatform);
    }

    void OnSigningInEnded(SignInResult result)
    {
        _authenticationService.OnSigningInEnded -= OnSigningInEnded;
        if (IsRunning) ShowResult(result, Entry).Forget(this);
    }

    async Task ShowResult(SignInResult result, int entry)
    {
        _loginInActivePanel.SetActive(false);
        if (!result.IsSuccess)
        {
            _loginInFailedPanel.SetActive(true);
            _loginInFailedReasonText.Text = result.ErrorMessage!;
            return;
        }
        _loginInSucceedPanel.SetActive(true);
        if (result.IsNewUser)
        {
            await Wait.RealSeconds(1); // the run is paused behind the panel
            if (Entry == entry) StartRoutine(Sync(new() { UploadAllDatabaseData = true, UploadSaveFiles = true }, _ => OfferRestart()));
        }
        else OfferRestart();
    }

    void OfferRestart()
    {
        _restartPanel.SetActive(true);
        _restartAppButton.Clicked += OnRestartAppClicked;
        UntilExit(() => _restartAppButton.Clicked -= OnRestartAppClicked);
    }

    void OnUploadButtonClicked()
    {
        _uploadDataButton.IsInteractable = false;
        StartRoutine(Sync(new() { UploadDatabaseIfNeeded = true, UploadSaveFiles = true }, OnUserUploadEnded));
    }

    /// <summary>Waits for a running sync before it starts.</summary>
    IEnumerator Sync(CloudDataSyncRequest request, Action<CloudDataSyncRequest> onEnded)
    {
        var entry = Entry;
        request.OnRequestCompleted = OnUploadEnded;
        while (!_cloudSyncWithPanelRequest.TryStartSequencedEvent(null, OnEventEnded, request)) yield return null;

        void OnEventEnded(IEventContext? context, CloudDataSyncRequest ended)
        {
            if (Entry == entry) onEnded(ended);
        }
    }

    void OnUserUploadEnded(CloudDataSyncRequest request)
    {
        _uploadDataButton.IsInteractable = true;
        if (request.SucceedTypes.Count == 0 && request.FailedTypes.Count > 0) _uploadFailedPanel.SetActive(true);
    }

    void OnUploadEnded(CloudDataSyncRequest request, bool isSuccess)
    {
        if (!isSuccess) return;
        _authenticationPersistent.SignInSaveProcessCompleted = true;
        _authenticationPersistent.SaveData(null);
    }

    void OnRestartAppClicked()
    {
        _restartAppButton.Clicked -= OnRestartAppClicked;
        RestartApp().Forget(this);
    }

    static async Task RestartApp()
    {
        await Wait.RealSeconds(0.2f);
        App.Restart();
    }
}
