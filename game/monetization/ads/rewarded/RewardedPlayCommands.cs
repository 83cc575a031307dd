namespace Blastrix;

static class RewardedPlayCommands
{
    /// <summary>Switches the variant of rewarded buttons, as the remote value does at the start.</summary>
    [PlayCommand("rewarded-buttons")]
    static void SetVariant(RewardedVideoABType variant) => DS_BlastrixAds.GlobalSingle.RewardedVideoType = variant;
}
