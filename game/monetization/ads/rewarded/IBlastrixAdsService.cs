namespace Blastrix;

/// <summary>Called exactly once for each request, possibly before the request returns.</summary>
public delegate void OnRewardedBoostFinished(bool success, bool isTicketUsed);

/// <summary>Starts rewarded boosts, paid with a video or a ticket, and keeps their cooldowns. The caller gives the reward.</summary>
public interface IBlastrixAdsService
{
    /// <summary>Spends a ticket without an animation. Returns false if none is held or the placement is on cooldown.</summary>
    bool TryConsumeRemoveAdsTicket(RewardedPlacementType placement);
    /// <summary>Shows a video, even if a ticket is held.</summary>
    void TryShowRewardedAd(RewardedPlacementType placement, OnRewardedBoostFinished? onAdFinished);
    /// <summary>Spends a ticket if one is held, and otherwise shows a video.</summary>
    void TryUseRewardedBoost(RewardedPlacementType placement, OnRewardedBoostFinished? onAdFinished);
    /// <summary>Starts the placement's cooldown, for a reward whose video ran under another name.</summary>
    void RecordUse(RewardedPlacementType placement);
    /// <summary>Whether the placement's cooldown is over.</summary>
    bool IsRewardedBoostAllowed(RewardedPlacementType placement);
    /// <summary>In seconds.</summary>
    float GetRemainingRewardedBoostCooldown(RewardedPlacementType placement);
    RewardedBoostData? GetRewardedBoostData(RewardedPlacementType placement);
    bool HasRemoveAdsTicket { get; }
    /// <summary>Whether a video is loaded or a ticket is held.</summary>
    bool IsRewardedAvailable { get; }
    bool IsRewardedVideoAvailable { get; }
}
