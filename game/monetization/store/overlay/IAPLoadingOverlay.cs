namespace Blastrix;

/// <summary>Covers the game during a purchase, and then until its changes have been uploaded.</summary>
public class IAPLoadingOverlay : AmbrelGameModeBehaviour
{
    const string SyncStage = "IAP";
    const float FadeSeconds = 0.2f;
    /// <summary>An upload that is still running after this time continues without blocking the player.</summary>
    static readonly Wait _longestUpload = Wait.RealSeconds(7);

    [Authored] EventField<CloudDataSyncRequest> _cloudSyncRequest = new();
    [Authored] CanvasGroup _canvasGroup;
    [Authored] Canvas _canvas;
    [Authored] SceneObject _container;
    [Authored] SceneObject _cloudSyncContainer;
    [Authored] SceneObject _iapLoadingContainer;
    IAuthenticationService? _authService;
    IFirebaseFireStoreService? _fireStoreService;
    IFirebaseStorageService? _storageService;
    IAPControlService? _iapService;
    DS_AuthenticationPersistent _authPersistentData = null!;
    DS_GameCloudSyncPersistent _gameCloudSyncPersistent = null!;
    bool _isActive;
    Routine? _uploadWait;

    public bool IsActive
    {
        get => _isActive;
        set
        {
            if (_isActive == value) return;
            _isActive = value;
            StopRoutine(_uploadWait);
            Tweens.Kill(_canvasGroup);
            _cloudSyncContainer.SetActive(false);
            if (value) Show();
            else if (_canvas.enabled) _canvasGroup.FadeTo(0, FadeSeconds).InRealTime().Then(CanvasAnimationEnded);
            else CanvasAnimationEnded();
        }
    }

    bool CanUpload => _authService is { IsSignedIn: true } && _authPersistentData.SignInSaveProcessCompleted
        && _fireStoreService is { IsReady: true } && _storageService is { IsReady: true };

    public override void OnGameModeStart(bool wasRunning)
    {
        base.OnGameModeStart(wasRunning);
        _gameCloudSyncPersistent = DS_GameCloudSyncPersistent.GlobalSingle;
        _authPersistentData = GlobalDataSets.GetDataSet<DS_AuthenticationPersistent>();
        GlobalServices.TryGetService(out _authService);
        GlobalServices.TryGetService(out _fireStoreService);
        GlobalServices.TryGetService(out _storageService);
        Unsubscribe();
        _iapService = GlobalDataSets.GetDataSet<IAPControlService>();
        _iapService.OnPurchaseStarted += OnIAPRequested;
        _iapService.OnUniquePurchaseCompleted += OnPurchaseCompleted;
        _iapService.PurchaseFailed += PurchaseFailed;
    }

    protected override void OnValidDestroy()
    {
        base.OnValidDestroy();
        Unsubscribe();
    }

    // When the player returns to the window, it must not be blocked.
    protected override void WhenFocused(bool focused)
    {
        if (focused) IsActive = false;
    }

    void Unsubscribe()
    {
        _iapService?.OnPurchaseStarted -= OnIAPRequested;
        _iapService?.OnUniquePurchaseCompleted -= OnPurchaseCompleted;
        _iapService?.PurchaseFailed -= PurchaseFailed;
    }

    void Show()
    {
        _canvas.enabled = true;
        _container.SetActive(true);
        _canvasGroup.FadeTo(1, FadeSeconds).InRealTime();
        _iapLoadingContainer.SetActive(true);
    }

    void CanvasAnimationEnded()
    {
        _canvasGroup.Alpha = 0;
        _canvas.enabled = false;
        _container.SetActive(false);
    }

    void OnIAPRequested(IAPRequestArgs request)
    {
        if (!_gameCloudSyncPersistent.SyncStageRequesters.Contains(SyncStage)) _gameCloudSyncPersistent.SyncStageRequesters.Add(SyncStage);
        IsActive = true;
    }

    void PurchaseFailed(ItemKeyProvider product) => IsActive = false;

    void OnPurchaseCompleted(IAPCompleteArgs purchase)
    {
        if (!IsActive) return;
        if (!CanUpload)
        {
            IsActive = false;
            return;
        }
        _cloudSyncContainer.SetActive(true);
        _iapLoadingContainer.SetActive(false);
        _uploadWait = StartRoutine(GiveUpWaiting());
        _cloudSyncRequest.Raise(null, new() { UploadDatabaseIfNeeded = true, UploadSaveFiles = true, OnRequestCompleted = OnUploadEnded });
    }

    IEnumerator GiveUpWaiting()
    {
        yield return _longestUpload;
        IsActive = false;
    }

    void OnUploadEnded(CloudDataSyncRequest request, bool isSucceed)
    {
        if (isSucceed)
        {
            _gameCloudSyncPersistent.SyncStageRequesters.Clear();
            _gameCloudSyncPersistent.SaveData(null);
        }
        if (this.IsAlive()) IsActive = false;
    }
}
