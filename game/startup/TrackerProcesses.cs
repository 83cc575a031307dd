namespace Blastrix;

/// <summary>Starts recording how players come to the game, if that is enabled.</summary>
public class InitializeAdjustProcess : InitializeProcess
{
    [Authored] string _androidToken = "";
    [Authored] bool _enableForAndroid;

    protected override void OnProcess()
    {
        if (_enableForAndroid) InitAdjust(_androidToken);
        else Log.Info("Adjust not enabled for Android");
        TryNotifyFinished();
    }

    public static void InitAdjust(string adjustAppToken)
    {
        if (adjustAppToken.Length == 0) Log.Error("Adjust token is empty!!!");
        GlobalDataSets.TryGetDataSet<IAnalytics>()?.Write("attribution started");
    }
}

/// <summary>For a scene without the start-up list.</summary>
[Toolkit]
public class AdjustInitializer : Component
{
    [Authored] string _androidAppToken = "";

    protected override void WhenStarted() => InitializeAdjustProcess.InitAdjust(_androidAppToken);
}

/// <summary>Starts recording what could be shared with friends.</summary>
public class InitializeFacebookProcess : InitializeProcess
{
    [Authored] DSVarGetter<bool> _isFacebookInitialized = DSVarGetter<bool>.SingleGlobal();

    protected override void OnProcess()
    {
        Log.Info("Facebook Initializing...");
        _isFacebookInitialized.Get(DSContext)!.Value = true;
        GlobalDataSets.TryGetDataSet<IAnalytics>()?.Write("social started");
        TryNotifyFinished();
    }
}

/// <summary>A placeholder for a third service. There is no implementation, so it is disabled in the start-up list.</summary>
public class InitializeByteBrew : InitializeProcess
{
    protected override void OnProcess() { }
}

/// <summary>Passes the player's consent to the services that report purchases, also when it changes.</summary>
public class SAB_SetDatahashAdvertisingTrackStatus : AmbrelApplicationBehaviour
{
    [Authored] DSVarGetter<bool> _attPassed = DSVarGetter<bool>.SingleGlobal();
    DS_UserConsent_Persistent _userConsentPersistent = null!;
    DS_UserConsent? _userConsent;

    public override void OnApplicationInjected(bool wasInjected)
    {
        base.OnApplicationInjected(wasInjected);
        _userConsentPersistent = DS_UserConsent_Persistent.GlobalSingle;
        _userConsent = DS_UserConsent.GlobalSingle;
        OnAttValueChanged(null, false, _attPassed.Get(null)!.Value);
        _attPassed.onValueChanged += OnAttValueChanged;
        OnUserConsentFlowClosed();
        _userConsent.OnUserConsentFlowClosed += OnUserConsentFlowClosed;
    }

    protected override void WhenDestroyed()
    {
        base.WhenDestroyed();
        if (_userConsent is null) return;
        _attPassed.onValueChanged -= OnAttValueChanged;
        _userConsent.OnUserConsentFlowClosed -= OnUserConsentFlowClosed;
    }

    void OnAttValueChanged(IDataSetContext? context, bool oldValue, bool newValue) =>
        DS_DatahashGlobal.GlobalSingle.AdvertiserTrackingEnabled = newValue ? 1 : 0;

    void OnUserConsentFlowClosed()
    {
        DS_DatahashGlobal.GlobalSingle.ApplicationTrackingEnabled = _userConsentPersistent.AnalyticsConsentGranted ? 1 : 0;
        if (!_userConsentPersistent.AnalyticsConsentGranted) DS_DatahashGlobalPersistent.GlobalSingle.Clear();
    }
}
