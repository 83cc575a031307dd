namespace Blastrix;

static class RewardedPlayCommands
{
    /// <summary>Changes the variant of rewarded buttons, like the remote value at the start.</summary>
    [PlayCommand("rewarded-buttons")]
    static void SetVariant(RewardedVideoABType variant) => DS_BlastrixAds.GlobalSingle.RewardedVideoType = variant;
}
