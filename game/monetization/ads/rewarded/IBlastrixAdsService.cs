namespace Blastrix;

/// <summary>Called exactly once for each request, possibly before the request returns.</summary>
public delegate void OnRewardedBoostFinished(bool success, bool isTicketUsed);

/// <summary>Handles rewarded boosts, which cost an ad or a ticket, and their cooldowns. The caller gives the reward.</summary>
public interface IBlastrixAdsService
{
    /// <summary>Uses a ticket without an animation. Returns false if the player has none or the placement has a cooldown.</summary>
    bool TryConsumeRemoveAdsTicket(RewardedPlacementType placement);
    /// <summary>Shows an ad, even if the player has a ticket.</summary>
    void TryShowRewardedAd(RewardedPlacementType placement, OnRewardedBoostFinished? onAdFinished);
    /// <summary>Uses a ticket if the player has one, and otherwise shows an ad.</summary>
    void TryUseRewardedBoost(RewardedPlacementType placement, OnRewardedBoostFinished? onAdFinished);
    /// <summary>Starts the placement's cooldown, for a reward whose ad was shown under another name.</summary>
    void RecordUse(RewardedPlacementType placement);
    /// <summary>Whether the placement's cooldown is over.</summary>
    bool IsRewardedBoostAllowed(RewardedPlacementType placement);
    /// <summary>In seconds.</summary>
    float GetRemainingRewardedBoostCooldown(RewardedPlacementType placement);
    RewardedBoostData? GetRewardedBoostData(RewardedPlacementType placement);
    bool HasRemoveAdsTicket { get; }
    /// <summary>Whether an ad is loaded or the player has a ticket.</summary>
    bool IsRewardedAvailable { get; }
    bool IsRewardedVideoAvailable { get; }
}
