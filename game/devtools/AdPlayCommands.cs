namespace Blastrix;

static class AdPlayCommands
{
    /// <summary>Starts a rewarded boost like its button, but without paying the reward.</summary>
    [PlayCommand("clip")]
    static void Clip(string placement) =>
        GlobalServices.GetService<IBlastrixAdsService>().TryShowRewardedAd(Enum.Parse<RewardedPlacementType>(placement), null);

    /// <summary>Ends all waiting times, so that the next way home shows an interstitial.</summary>
    [PlayCommand("interstitial-due")]
    static void MakeInterstitialDue()
    {
        var config = GlobalDataSets.GetDataSet<IBaseInterstitialConfigData>();
        (config.NoInterElapsed, config.AfterRVNoInterElapsed) = (config.MinInterstitialInterval, config.AfterRVNoInterDuration);
        config.InterstitialBeginLevel = 0;
        BrixStaticContent.ForcedInterstitialPlayTime = 0;
        // The question whether the player likes the game would come first, and block it.
        DS_RateUSGlobalPersistent.GlobalSingle.RateClicked = true;
    }
}
