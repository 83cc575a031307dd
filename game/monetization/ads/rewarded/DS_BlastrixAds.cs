namespace Blastrix;

/// <summary>What a button does that offers a reward for a video.</summary>
public enum RewardedVideoABType
{
    /// <summary>It starts the video, or spends a ticket.</summary>
    RegularVideoOrTicket = 0,
    /// <summary>It lets the player choose.</summary>
    VideoOrTicketPopup = 1,
}

/// <summary>The table of rewarded boosts, and the flags that the game's ad control shares.</summary>
public class DS_BlastrixAds : DataSet<DS_BlastrixAds>
{
    static bool _isRewardedBoostAvailable;

    public RewardedBoostData[] RewardedBoosts = [];
    public RewardedVideoABType RewardedVideoType;
    bool _isOneTimeInterstitialBlocked;

    static DS_BlastrixAds() => Statics.OnReset(() => (_isRewardedBoostAvailable, onRewardedBoostAvailableChanged) = (false, null));

    public static event Action<bool>? onRewardedBoostAvailableChanged;
    public event Action<bool>? onIsOneTimeInterstitialBlockedChanged;

    /// <summary>Whether a video is loaded or a ticket is held.</summary>
    public static bool IsRewardedBoostAvailable
    {
        get => _isRewardedBoostAvailable;
        set => Change(ref _isRewardedBoostAvailable, value, onRewardedBoostAvailableChanged);
    }

    /// <summary>Set it to skip the interstitial after the next run.</summary>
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

    public RewardedBoostPersistentData GetLastRewardedAdsData(RewardedPlacementType placementType) => GetLastRewardedAdsData(placementType.ToString());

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
        foreach (var boost in _blastrixAds.DataSet!.RewardedBoosts) boost.IntroducePersistentData(saved.GetLastRewardedAdsData(boost.PlacementType));
    }
}
