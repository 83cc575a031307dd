namespace Blastrix;

/// <summary>What happens when a rewarded button is clicked.</summary>
public enum RewardedVideoABType
{
    /// <summary>Shows the ad, or uses a ticket.</summary>
    RegularVideoOrTicket = 0,
    /// <summary>Lets the player choose in a popup.</summary>
    VideoOrTicketPopup = 1,
}

/// <summary>The settings of all rewarded boosts, and the flags for showing ads.</summary>
public class DS_BlastrixAds : DataSet<DS_BlastrixAds>
{
    static bool _isRewardedBoostAvailable;

    public RewardedBoostData[] RewardedBoosts = [];
    public RewardedVideoABType RewardedVideoType;
    bool _isOneTimeInterstitialBlocked;

    static DS_BlastrixAds() => Statics.OnReset(() => (_isRewardedBoostAvailable, onRewardedBoostAvailableChanged) = (false, null));

    public static event Action<bool>? onRewardedBoostAvailableChanged;
    public event Action<bool>? onIsOneTimeInterstitialBlockedChanged;

    /// <summary>Whether an ad is loaded or the player has a ticket.</summary>
    public static bool IsRewardedBoostAvailable
    {
        get => _isRewardedBoostAvailable;
        set => Change(ref _isRewardedBoostAvailable, value, onRewardedBoostAvailableChanged);
    }

    /// <summary>Set this to skip the interstitial after the next run.</summary>
    public bool IsOneTimeInterstitialBlocked
    {
        get => _isOneTimeInterstitialBlocked;
        set => Change(ref _isOneTimeInterstitialBlocked, value, onIsOneTimeInterstitialBlockedChanged);
    }

    public RewardedBoostData? GetRewardedBoostData(RewardedPlacementType placementType)
    {
        foreach (var boost in RewardedBoosts)
            if (boost.PlacementType == placementType) return boost;
        return null;
    }
}

/// <summary>The last use of each placement, by the placement's name.</summary>
public class DS_BlastrixAdsPersistent : DataSet<DS_BlastrixAdsPersistent>
{
    public Dictionary<string, RewardedBoostPersistentData> LastRewardedAdsDateTimes = [];

    public RewardedBoostPersistentData GetLastRewardedAdsData(RewardedPlacementType placementType) =>
        GetLastRewardedAdsData(placementType.ToString());

    public RewardedBoostPersistentData GetLastRewardedAdsData(string placementKey) =>
        LastRewardedAdsDateTimes.GetValueOrDefault(placementKey) ?? (LastRewardedAdsDateTimes[placementKey] = new());
}

public class SOManifest_BlastrixAds : SODataSetManifest
{
    [Authored] DSInstaller<DS_BlastrixAds> _blastrixAds = new();
    [Authored] DSInstaller<DS_BlastrixAdsPersistent> _blastrixAdsPersistent = new();

    public override IEnumerable<IDataSetInstaller> GetInstallers()
    {
        _blastrixAdsPersistent.DataSet = new();
        return [_blastrixAds, _blastrixAdsPersistent];
    }

    protected override void OnAfterInstallData(IDataSetContext? context)
    {
        base.OnAfterInstallData(context);
        var saved = DS_BlastrixAdsPersistent.GlobalSingle;
        foreach (var boost in _blastrixAds.DataSet!.RewardedBoosts)
            boost.IntroducePersistentData(saved.GetLastRewardedAdsData(boost.PlacementType));
    }
}
