namespace Blastrix;

/// <summary>Starts the ad network, and then informs it about each change of the player's consent.</summary>
public class InitializeMAXProcess : InitializeProcess
{
    [Authored] DSGetter<DS_UserConsent> _userConsent = DSGetter<DS_UserConsent>.SingleGlobal();
    [Authored] DSGetter<DS_UserConsent_Persistent> _userConsentPersistent = DSGetter<DS_UserConsent_Persistent>.SingleGlobal();
    [Authored] bool _verboseLogsEnabled;
    [Authored] GenericKey? _androidRewardedAdUnit, _androidInterstitialAdUnit, _androidBannerAdUnit;
    [Authored] GenericKey? _iosRewardedAdUnit, _iosInterstitialAdUnit, _iosBannerAdUnit;
    [Authored] GenericKey _maxSdkKey;
    [Authored] EventField _maxInitializedEvent = new();

    static IAdNetwork Network => AdNetwork.Current;

    protected override void OnProcess()
    {
        _userConsent.GetDataSet(null);
        _userConsentPersistent.GetDataSet(null);
        if (!Network.IsInitialized)
        {
            BeginInitializeMax();
            return;
        }
        Log.Info("NORVANE-MAX : MAX was already initialized! continuing without our initialization then...");
        Finish();
    }

    void BeginInitializeMax()
    {
        GenericKey?[] adUnits =
            [_androidRewardedAdUnit, _iosRewardedAdUnit, _androidInterstitialAdUnit, _iosInterstitialAdUnit, _androidBannerAdUnit,
                _iosBannerAdUnit];
        Log.Info("Initializing Zelk MAX");
        Network.Initialized += OnSDKInitialized;
        Network.Initialize(_maxSdkKey.ID, Device.Facts.InstallationId, _verboseLogsEnabled,
            [.. adUnits.OfType<GenericKey>().Select(unit => unit.ID)]);
    }

    void OnSDKInitialized(AdNetworkConfiguration configuration)
    {
        Network.Initialized -= OnSDKInitialized;
        Log.Info("NORVANE-MAX : MAX INIT PROCESS COMPLETED");
        if (Network.IsInitialized) ExecuteConsentFlow(configuration);
        Finish();
    }

    void ExecuteConsentFlow(AdNetworkConfiguration configuration)
    {
        Log.Info("NORVANE-MAX : EXECUTING CONSENT FLOW");
        Log.Info("NORVANE-MAX : CONSENT REQUIRED");
        _userConsent.Required.UserConsentRequired = configuration.ConsentApplies;
        Log.Info("NORVANE-MAX : CONSENT APPLIES " + configuration.ConsentApplies);
        if (!configuration.ConsentApplies)
        {
            Network.HasUserConsent = true;
            return;
        }
        _userConsent.Required.OnUserConsentFlowClosed += OnUserConsentFlowClosed;
        if (_userConsentPersistent.Required.UserConsentFlowShown) OnUserConsentFlowClosed();
    }

    void OnUserConsentFlowClosed() => Network.HasUserConsent = _userConsentPersistent.Required.AdvertisingConsentGranted;

    void Finish()
    {
        TryNotifyFinished();
        _maxInitializedEvent.Raise(null);
    }
}
