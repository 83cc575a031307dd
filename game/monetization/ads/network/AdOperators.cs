namespace Blastrix;

/// <summary>Base class for operators that forward a handler's calls to a full-screen format of the ad network.</summary>
public abstract class VideoAdOperator : INorvaneAdOperator
{
    bool _isShowing;

    public string AdUnit { get; set; } = "";
    public IBaseAdHandlingData BaseAdHandling { get; set; } = null!;
    public bool IsShowing => _isShowing;
    protected abstract IVideoAdFormat Format { get; }
    protected abstract string FormatName { get; }

    public void Initialize()
    {
        Format.Displayed += OnDisplayed;
        Format.Hidden += OnHidden;
    }

    public void Finish()
    {
        Format.Displayed -= OnDisplayed;
        Format.Hidden -= OnHidden;
    }

    public bool GetIsReadyFromSDK() => Format.IsReady(AdUnit);
    public void RequestShow(AdRequestArgs args, Dictionary<string, object>? additionalData) => Format.Show(AdUnit);
    public void RequestHide(AdRequestArgs args, Dictionary<string, object>? additionalData) { }

    public void ExecuteLoad()
    {
        if (GetIsReadyFromSDK())
        {
            Log.Info($"NORVANE-MAX : Trying to load {FormatName} ad that was already loaded!");
            return;
        }
        Format.Load(AdUnit);
        BaseAdHandling.IsReady = GetIsReadyFromSDK();
    }

    void OnDisplayed(string adUnit, AdInfo ad) => _isShowing = true;
    void OnHidden(string adUnit, AdInfo ad) => _isShowing = false;
}

public class DirectMaxInterstitialOperator : VideoAdOperator
{
    protected override IVideoAdFormat Format => AdNetwork.Current.Interstitial;
    protected override string FormatName => "interstitial";
}

public class DirectMaxRewardedOperator : VideoAdOperator
{
    protected override IVideoAdFormat Format => AdNetwork.Current.Rewarded;
    protected override string FormatName => "rewarded";
}

/// <summary>Forwards the banner handler's calls to the ad network. A banner counts as ready when it has been created.</summary>
public class DirectMaxBannerOperator : INorvaneAdOperator, INorvaneUnloadableAdOperator
{
    bool _bannerCreated, _isShowing;

    public string AdUnit { get; set; } = "";
    public IBaseAdHandlingData BaseAdHandling { get; set; } = null!;
    public bool IsShowing => _isShowing;

    public void Initialize() { }
    public void Finish() { }
    public bool GetIsReadyFromSDK() => true;

    public void ExecuteLoad()
    {
        if (_bannerCreated)
        {
            Log.Info("NORVANE-MAX : Trying to create banner that was already created!");
            return;
        }
        _bannerCreated = true;
        AdNetwork.Current.Banner.Create(AdUnit);
        BaseAdHandling.IsReady = true;
    }

    public void RequestShow(AdRequestArgs args, Dictionary<string, object>? additionalData)
    {
        AdNetwork.Current.Banner.Show(AdUnit);
        _isShowing = true;
    }

    public void RequestHide(AdRequestArgs args, Dictionary<string, object>? additionalData)
    {
        AdNetwork.Current.Banner.Hide(AdUnit);
        _isShowing = false;
    }

    public void ExecuteUnload()
    {
        AdNetwork.Current.Banner.Destroy(AdUnit);
        _bannerCreated = false;
    }
}
