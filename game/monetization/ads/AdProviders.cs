/*
 * Bridges static calls and event fields for ads, by means of three persistent singletons.
 * AdRequestProvider turns static calls into raised request events, AdEventProvider turns raised
 * events into static C# events, and AdStatusProvider reads the ready and display flags from the
 * data sets and passes on changes of readiness. Without an instance, a request through an event
 * field is dropped and a status reads as false. The static events can be subscribed to before an
 * instance exists, but stay silent until it has registered.
 */
namespace Blastrix;

/// <summary>Raises ad requests for code that has no event fields.</summary>
[Toolkit]
public class AdRequestProvider : PersistentSingleton<AdRequestProvider>
{
    [Authored] EventField<AdRequestArgs> _tryShowBanner = new();
    [Authored] EventField<AdRequestArgs> _tryHideBanner = new();
    [Authored] EventField<AdRequestArgs> _tryShowInter = new();
    [Authored] EventField<AdRequestArgs> _tryShowRewarded = new();

    /// <summary>
    /// Without an instance the request is lost without a message, and the caller gets no result
    /// either way.
    /// </summary>
    public static void TryShowBanner(AdRequestArgs args) => instance?._tryShowBanner.Raise(null, args);
    public static void TryHideBanner(AdRequestArgs args) => instance?._tryHideBanner.Raise(null, args);
    public static void TryShowInter(AdRequestArgs args) => instance?._tryShowInter.Raise(null, args);
    public static void TryShowRewarded(AdRequestArgs args) => instance?._tryShowRewarded.Raise(null, args);
    /// <summary>
    /// Takes another way than the overload above: it uses neither the instance nor _tryShowRewarded
    /// of this class, and hands the callback on unchanged.
    /// </summary>
    public static void TryShowRewarded(string placement, Action<bool>? onAfterRewarded) =>
        EnRewardedVideoProvider.TryShowRewarded(placement, onAfterRewarded);
}

/// <summary>Provides the events of full-screen ads as normal callbacks.</summary>
public class AdEventProvider : PersistentSingleton<AdEventProvider>
{
    [Authored] EventField<AdEventArgs> _interstitialHidden = new();
    [Authored] EventField<AdEventArgs> _interstitialDisplayed = new();
    [Authored] EventField<AdEventArgs> _rewardedHidden = new();
    [Authored] EventField<AdEventArgs> _rewardedDisplayed = new();

    /// <summary>
    /// The events are static and outlive the instance, so their subscribers are dropped at the
    /// reset of statics and not in OnInstanceDestroyed.
    /// </summary>
    static AdEventProvider() =>
        Statics.OnReset(() => onInterstitialHidden = onInterstitialDisplayed = onRewardedHidden = onRewardedDisplayed = null);

    public static event Action<AdEventArgs>? onInterstitialHidden;
    public static event Action<AdEventArgs>? onInterstitialDisplayed;
    public static event Action<AdEventArgs>? onRewardedHidden;
    public static event Action<AdEventArgs>? onRewardedDisplayed;

    protected override void OnInitialize()
    {
        base.OnInitialize();
        _interstitialHidden.Register(null, OnInterstitialHidden);
        _interstitialDisplayed.Register(null, OnInterstitialDisplayed);
        _rewardedHidden.Register(null, OnRewardedHidden);
        _rewardedDisplayed.Register(null, OnRewardedDisplayed);
    }

    /// <summary>
    /// Mirrors OnInitialize: an event that is added there needs its line here, with the same null
    /// and the same method.
    /// </summary>
    protected override void OnInstanceDestroyed()
    {
        base.OnInstanceDestroyed();
        _interstitialHidden.Unregister(null, OnInterstitialHidden);
        _interstitialDisplayed.Unregister(null, OnInterstitialDisplayed);
        _rewardedHidden.Unregister(null, OnRewardedHidden);
        _rewardedDisplayed.Unregister(null, OnRewardedDisplayed);
    }

    static void OnInterstitialHidden(EventArgs args, AdEventArgs ad) => onInterstitialHidden?.Invoke(ad);
    static void OnInterstitialDisplayed(EventArgs args, AdEventArgs ad) => onInterstitialDisplayed?.Invoke(ad);
    static void OnRewardedHidden(EventArgs args, AdEventArgs ad) => onRewardedHidden?.Invoke(ad);
    static void OnRewardedDisplayed(EventArgs args, AdEventArgs ad) => onRewardedDisplayed?.Invoke(ad);
}

/// <summary>Provides whether a full-screen ad is ready or playing.</summary>
public class AdStatusProvider : InjectionPersistentSingleton<AdStatusProvider>
{
    [Authored] DSGetter<IVideoAdHandlingData> _interstitialData = new();
    [Authored] DSGetter<IVideoAdHandlingData> _rewardedData = new();

    static AdStatusProvider() => Statics.OnReset(() => onIsRewardedReadyChanged = onIsInterstitialReadyChanged = null);

    /// <summary>Raised with the old and the new value.</summary>
    public static event Action<bool, bool>? onIsRewardedReadyChanged;
    public static event Action<bool, bool>? onIsInterstitialReadyChanged;

    /// <summary>
    /// False has two meanings: no interstitial is on display, or the status cannot be read because
    /// Injected is null.
    /// </summary>
    public static bool IsInterstitialPlaying => Injected?._interstitialData.Required.IsBeingDisplayed ?? false;
    public static bool IsInterstitialReady => Injected?._interstitialData.Required.IsReady ?? false;
    public static bool IsRewardedPlaying => Injected?._rewardedData.Required.IsBeingDisplayed ?? false;
    public static bool IsRewardedReady => Injected?._rewardedData.Required.IsReady ?? false;

    /// <summary>
    /// Each read without an injected instance logs an error and yields null, which the properties
    /// above turn into false. Code that polls them should therefore start after the injection.
    /// </summary>
    static AdStatusProvider? Injected
    {
        get
        {
            if (instance is { IsInjected: true } provider) return provider;
            Log.Error("Invalid info may be sent!");
            return null;
        }
    }

    /// <summary>
    /// Both data sets must be available by now: if GetDataSet returned null, subscribing to its
    /// event would throw.
    /// </summary>
    protected override void OnInitializeInjected()
    {
        _interstitialData.GetDataSet(null)!.onIsReadyChanged += OnInterstitialReadyChanged;
        _rewardedData.GetDataSet(null)!.onIsReadyChanged += OnRewardedReadyChanged;
    }

    protected override void OnInstanceDestroyedInjected()
    {
        _interstitialData.Required.onIsReadyChanged -= OnInterstitialReadyChanged;
        _rewardedData.Required.onIsReadyChanged -= OnRewardedReadyChanged;
    }

    /// <summary>
    /// The actor is left out, since the static event carries just the two values.
    /// </summary>
    static void OnInterstitialReadyChanged(IActor? actor, bool old, bool value) => onIsInterstitialReadyChanged?.Invoke(old, value);
    static void OnRewardedReadyChanged(IActor? actor, bool old, bool value) => onIsRewardedReadyChanged?.Invoke(old, value);
}
