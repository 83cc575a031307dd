/*
 * Gives the debug page an object whose methods raise load, show and hide requests for ads and
 * switch the application's block on interstitials. On entering, the state hands its settings
 * object to DebugPage; from then on the methods act without the state, by raising event fields
 * with a null actor or by setting a flag in the interstitial data.
 */
namespace Blastrix;

/// <summary>Adds the ad options to the debug page.</summary>
public class BaseAdDebugConsoleState : MonoStateComponent
{
    [Authored] DebugConsoleAdSettings _settings = new();

    protected override void OnEnter()
    {
        base.OnEnter();
        DebugPage.Add(_settings);
    }
}

public class DebugConsoleAdSettings
{
    [Authored] EventField<AdRequestArgs> _showInterstitialRequest = new();
    [Authored] EventField<AdRequestArgs> _showRewardedRequest = new();
    [Authored] EventField<AdRequestArgs> _showBannerRequest = new();
    [Authored] EventField<AdRequestArgs> _hideBannerRequest = new();
    [Authored] EventField _requestLoadInterstitial = new();
    [Authored] EventField _requestLoadRewarded = new();
    [Authored] EventField _requestLoadBanner = new();
    [Authored] DSGetter<IBaseAdHandlingData> _interstitialAdHandling = new();

    static AdRequestArgs Request => new() { Placement = "DebugConsole", RequestTag = "DEBUGCONSOLE" };
    IBaseAdHandlingData InterstitialAdHandling => _interstitialAdHandling.GetDataSet(null)!;

    /// <summary>
    /// Nothing here checks whether an ad is loaded already; that is left to the code that handles
    /// the request.
    /// </summary>
    [DebugGroup("Ads")]
    public void LoadRewardedIfNot() => _requestLoadRewarded.Raise(null);
    public void ShowRewarded() => _showRewardedRequest.Raise(null, Request);
    public void LoadInterstitialIfNot() => _requestLoadInterstitial.Raise(null);
    public void ShowInterstitial() => _showInterstitialRequest.Raise(null, new() { Placement = "Debug" });
    public void LoadBannerIfNot() => _requestLoadBanner.Raise(null);
    public void ShowBanner() => _showBannerRequest.Raise(null, Request);
    public void HideBanner() => _hideBannerRequest.Raise(null, Request);

    // The names refer to the blocking flag: "enable" blocks interstitials.
    public void EnableInterstitial() => InterstitialAdHandling.IsApplicationBlockedDisplay = true;
    /// <summary>
    /// Clears the application's flag alone, so interstitials stay disallowed while the user or rule
    /// flag is set.
    /// </summary>
    public void DisableInterstitial() => InterstitialAdHandling.IsApplicationBlockedDisplay = false;
}
