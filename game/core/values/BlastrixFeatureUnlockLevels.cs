namespace Blastrix;

/// <summary>The player level that unlocks each feature.</summary>
public static class BlastrixFeatureUnlockLevels
{
    public static readonly int
        IAPProgressiveRewardUnlockLevel = 2,
        IAPStoreUnlockLevel = 2,
        BattlePass = 3,
        Leaderboard = 3,
        BoostPurchase = 4,
        SpinEvent = 4,
        TimedOffers = 5,
        UpComingMarsPopup = 9;

    public static bool IsUnlocked(int playerLevel, int unlockLevel) => playerLevel >= unlockLevel;

    public static bool IsIAPProgressiveRewardUnlocked(int playerLevel) => IsUnlocked(playerLevel, IAPProgressiveRewardUnlockLevel);
    public static bool PlayerReachedIAPStoreUnlock(int playerLevel) => IsUnlocked(playerLevel, IAPStoreUnlockLevel);
    public static bool IsBattlePassUnlocked(int playerLevel) => IsUnlocked(playerLevel, BattlePass);
    public static bool IsLeaderboardUnlocked(int playerLevel) => IsUnlocked(playerLevel, Leaderboard);
    public static bool IsBoostPurchaseUnlocked(int playerLevel) => IsUnlocked(playerLevel, BoostPurchase);
    public static bool IsSpinEventUnlocked(int playerLevel) => IsUnlocked(playerLevel, SpinEvent);
    public static bool IsTimedOffersUnlocked(int playerLevel) => IsUnlocked(playerLevel, TimedOffers);
    public static bool IsUpComingMarsPopupUnlocked(int playerLevel) => IsUnlocked(playerLevel, UpComingMarsPopup);
}
