/*
 * Shows, hides and unloads the banner in response to requests, finished loads and changes of the
 * blocking flags. BaseBannerAdHandler can show the banner once as soon as an ad is loaded, and can
 * try again after a delay. Flag changes call the operator directly, while its own show requests go
 * through the checks of BaseAdHandler. FPSDisableBanner never touches the handler: it writes the
 * application flag in the shared data, and the handler reacts to the change.
 */
namespace Blastrix;

/// <summary>
/// Handles the banner at the bottom of the screen. Its application flag is inverted: setting it shows the banner, and clearing it hides the
/// banner. <see cref="FPSDisableBanner"/> relies on that.
/// </summary>
public class BaseBannerAdHandler : BaseAdHandler
{
    static readonly Wait ForcedShowDelay = Wait.Seconds(5);

    [Authored] bool _tryShowBannerAgain;
    [Authored] bool _showBannerAtEnter;
    /// <summary>
    /// Works once: AtLoadShowImmediately clears it, so later loads do not ask for the banner again.
    /// </summary>
    [Authored] bool _atLoadShowImmediately;
    [Authored] EventField<AdRequestArgs> _requestHide = new();

    public bool BannerIsAllowed
    {
        get => BaseAdHandlingData.IsApplicationBlockedDisplay;
        set => BaseAdHandlingData.IsApplicationBlockedDisplay = value;
    }

    protected override void OnEnter()
    {
        var data = BaseAdHandlingData;
        RegisterToEventField(_requestHide, OnRequestHideAd);
        data.onIsApplicationBlockedDisplayChanged += OnMainBannerEnabledChanged;
        // The lambda holds the same data object that was subscribed to, so the removal does not
        // depend on what the getter returns at exit.
        UntilExit(() => data.onIsApplicationBlockedDisplayChanged -= OnMainBannerEnabledChanged);
        // The event for the user flag is used through the concrete data set, so other
        // implementations get no reaction to that flag.
        if (data is BaseAdHandlingDataSet flags)
        {
            flags.onIsUserBlockedDisplayChanged += OnUserBlockedChanged;
            UntilExit(() => flags.onIsUserBlockedDisplayChanged -= OnUserBlockedChanged);
        }
        // Must come before base.OnEnter, which may start a load whose callback reads this flag.
        if (_showBannerAtEnter) _atLoadShowImmediately = true;

        base.OnEnter();
        Log.Info("NORVANE-Ad: At load show banner immediately = " + _atLoadShowImmediately);
        // Covers an ad that is ready without a further load callback. If OnLoaded has already made
        // the request, the flag is cleared and this does nothing.
        if (IsReady) AtLoadShowImmediately();
        if (!_tryShowBannerAgain) return;
        Log.Info("NORVANE-Ad: Forcing Banner to show in 5 seconds.");
        StartRoutine(TryShowBannerAgain());
    }

    protected override bool CheckShouldShow() => BaseAdHandlingData.IsDisplayAllowed;
    protected override void RegisterCallbacks() => Subscribe(AdNetwork.Current.Banner);
    protected override void UnregisterCallbacks() => Unsubscribe(AdNetwork.Current.Banner);
    protected virtual void OnRequestHideAd(EventArgs senderArgs, AdRequestArgs args) => AdOperator.RequestHide(args, null);

    protected override void OnLoaded(string unit, string networkName)
    {
        base.OnLoaded(unit, networkName);
        AtLoadShowImmediately();
    }

    void AtLoadShowImmediately()
    {
        if (!_atLoadShowImmediately) return;
        // Cleared before the request, so a load callback during it cannot cause a second one.
        _atLoadShowImmediately = false;
        ShowOwnAd("ShowBanner", "ZelkBannerAdHandlerOnEnter", "OnEnter");
        Log.Info("NORVANE-MAX : OnEnter opening banner after load.");
    }

    /// <summary>
    /// Sets the flag first, which by itself makes OnMainBannerEnabledChanged show the banner if the
    /// value changes. The request after the delay is for the case that the operator is still not
    /// showing it.
    /// </summary>
    IEnumerator TryShowBannerAgain()
    {
        BannerIsAllowed = true;
        yield return ForcedShowDelay;
        if (AdOperator.IsShowing) yield break;
        Log.Info("NORVANE-Ad: Forcing Banner to Show.");
        ShowOwnAd("ShowBanner", "BannerAdHandlerOnEnter", "OnEnter");
    }

    /// <summary>
    /// Example: the flag goes from false to true. IsDisplayAllowed is still computed from false, so
    /// if nothing else forbids the banner, it is loaded and shown. Going from true to false, it
    /// still reads as blocked, and the banner is hidden. This is what makes the flag work inverted,
    /// so the handler depends on being called before the new value takes effect.
    /// </summary>
    void OnMainBannerEnabledChanged(IActor? actor, bool old, bool value)
    {
        AdRequestArgs request = new() { Placement = "MainBannerEnabledChange" };
        // IsDisplayAllowed still has its old value.
        if (!BaseAdHandlingData.IsDisplayAllowed)
        {
            HideAndUnload(request);
            return;
        }
        AdOperator.ExecuteLoad();
        AdOperator.RequestShow(request, null);
    }

    void OnUserBlockedChanged(IActor? actor, bool old, bool isBlocked)
    {
        // Reacts only to the flag being set. Clearing it does not bring the banner back.
        if (isBlocked) HideAndUnload(new() { Placement = "AdsRemoved" });
    }

    void HideAndUnload(AdRequestArgs request)
    {
        AdOperator.RequestHide(request, null);
        (AdOperator as INorvaneUnloadableAdOperator)?.ExecuteUnload();
    }
}

/// <summary>Hides the banner while the frame rate is low, and shows it again when the frame rate has recovered.</summary>
public class FPSDisableBanner : MonoStateComponent
{
    /// <summary>
    /// The gap between the two limits stops the banner from flickering. At 40 FPS neither test
    /// below is true and the flag keeps its value; it changes under 30 or over 55. Keep this limit
    /// above the other one, or a rate between them would clear the flag and set it again in the
    /// same check.
    /// </summary>
    [Authored] float _bannerEnableFPS = 55;
    [Authored] float _bannerDisableFPS = 30;
    [Authored] Timer _interval = new();
    [Authored, Resolved] DSVarGetter<float> _latestFPS = new();
    [Authored, Resolved] DSGetter<BaseAdHandlingDataSet> _adData = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        // Makes the first check wait for a full interval after entering.
        _interval.Reset();
        RegisterUpdate(UpdateMode.Update, OnUpdate);
    }

    void OnUpdate()
    {
        if (_interval.Tick()) return;
        _interval.Reset();
        var fps = _latestFPS.Value;
        if (fps < _bannerDisableFPS) _adData.Required.IsApplicationBlockedDisplay = false;
        if (fps > _bannerEnableFPS) _adData.Required.IsApplicationBlockedDisplay = true;
    }
}
