namespace Blastrix;

/// <summary>The player's experience and level. Levels start at 0; the display adds one.</summary>
public interface IPlayerExpService
{
    int PlayerLevel { get; }
    long TotalExpCount { get; }
    int ExpCountInLevel { get; }
    int TotalExpRequirementToNextLevel { get; }
    /// <summary>True until the collected rewards have been shown.</summary>
    bool IsCollectingLevelUpRewards { get; }

    event Action<(List<ItemKeyProvider> UnlockedItems, Dictionary<ItemKeyProvider, int> Rewards)>? OnLevelUpRewardsCollected;
    /// <summary>Raised with the old and the new level.</summary>
    event Action<int, int>? OnLevelChanged;
    event Action<int>? OnExpGained;
    /// <summary>Raised with the old and the new count.</summary>
    event Action<int, int>? OnExpCountInLevelChanged;

    /// <summary>Ignored while <see cref="DS_PlayerExpGlobal.IsExpGainBlocked"/> is set.</summary>
    void AddExp(int exp);
    /// <summary>Pays the rewards of all uncollected levels and shows them.</summary>
    Task CollectLevelUpRewards();
    /// <summary>Returns the rewards of a level without paying them.</summary>
    (List<ItemKeyProvider>? UnlockedItems, Dictionary<ItemKeyProvider, int> Rewards) GetLevelUpRewards(int level);
    bool IsAnyLevelUpRewardAvailable();
    /// <summary>Returns the value of an average haul at the player's level.</summary>
    int GetPlayerLevelBasedCoinCount();
}

/// <param name="UnlockedItems">Null if the new level unlocks nothing.</param>
public readonly record struct PlayerLevelChangedArgs(int OldLevel, int NewLevel, Dictionary<ItemKeyProvider, int> Rewards,
    List<ItemKeyProvider>? UnlockedItems);
