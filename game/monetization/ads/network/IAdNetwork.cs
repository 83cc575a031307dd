namespace Blastrix;

/// <summary>A source of ads. Its callbacks are raised on the main thread, possibly during the call that triggers them.</summary>
public interface IAdNetwork
{
    event Action<AdNetworkConfiguration>? Initialized;
    bool IsInitialized { get; }
    /// <summary>Whether ads may be personalised; null until the game has set this.</summary>
    bool? HasUserConsent { get; set; }
    IVideoAdFormat Interstitial { get; }
    IVideoAdFormat Rewarded { get; }
    IBannerAdFormat Banner { get; }
    void Initialize(string sdkKey, string userId, bool isVerbose, IReadOnlyList<string> adUnits);
}

/// <summary>The first argument of every callback is the ad unit.</summary>
public interface IAdFormat
{
    event Action<string, AdInfo>? Loaded;
    event Action<string, AdError>? LoadFailed;
    event Action<string, AdInfo>? Clicked;
    /// <summary>Raised once for each time an ad is shown, with what the network pays for it.</summary>
    event Action<string, AdInfo>? RevenuePaid;
}

public interface IVideoAdFormat : IAdFormat
{
    event Action<string, AdInfo>? Displayed;
    event Action<string, AdError, AdInfo>? DisplayFailed;
    /// <summary>Raised before <see cref="Hidden"/> if a rewarded ad was watched to the end.</summary>
    event Action<string, AdReward, AdInfo>? RewardReceived;
    event Action<string, AdInfo>? Hidden;
    bool IsReady(string adUnit);
    void Load(string adUnit);
    /// <summary>
    /// Afterwards, either <see cref="DisplayFailed"/> is raised, or <see cref="Displayed"/> and later <see cref="Hidden"/>.
    /// </summary>
    void Show(string adUnit);
}

public interface IBannerAdFormat : IAdFormat
{
    /// <summary>Creates a hidden banner at the bottom centre of the screen.</summary>
    void Create(string adUnit);
    void Show(string adUnit);
    void Hide(string adUnit);
    void Destroy(string adUnit);
}

public readonly record struct AdNetworkConfiguration(bool ConsentApplies);
/// <summary>The revenue is in US dollars.</summary>
public readonly record struct AdInfo(string NetworkName, string AdUnitIdentifier = "", string Placement = "", double Revenue = 0);
public readonly record struct AdReward(string Label, int Amount);
public enum AdError { NothingToShow = 1, NotLoaded = 2, ScreenBusy = 3 }

/// <summary>The ad network that the game uses. Replace it before the game starts.</summary>
public static class AdNetwork
{
    static AdNetwork() => Statics.OnReset(() => Current = new HouseAdNetwork());

    public static IAdNetwork Current { get; set; } = new HouseAdNetwork();
}
