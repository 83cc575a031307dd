namespace Blastrix;

/// <summary>The rewards of all levels, in bands of levels. Within a band the counts rise linearly.</summary>
public class LevelRewardData
{
    const int CoinStep = 50;

    [Authored] ItemKeyProvider _coinKey;
    /// <summary>Sorted by level. Levels below the first band get the values of the last one.</summary>
    public List<LevelRewardItems> LevelUpRewards = [];

    public Dictionary<ItemKeyProvider, int> GetRewardItemsByLevel(int level)
    {
        Dictionary<ItemKeyProvider, int> rewards = [];
        if (LevelUpRewards is not [.., var top]) return rewards;

        foreach (var (band, next) in LevelUpRewards.Zip(LevelUpRewards.Skip(1)))
        {
            if (level < band.Level || level >= next.Level) continue;
            foreach (var pack in band.ItemPacks)
                Add(rewards, pack.ItemKey, CalculateItemCount(level, band.Level, next.Level, pack.CountRange.Start, pack.CountRange.End));
            AddCoinReward(level, band.Level, next.Level, band, rewards);
            return rewards;
        }

        foreach (var pack in top.ItemPacks) Add(rewards, pack.ItemKey, pack.CountRange.End);
        AddCoins(rewards, CoinsAt(level, top.CoinRateRange.Y));
        return rewards;
    }

    public static int CalculateItemCount(int level, int startLevel, int endLevel, int startCount, int endCount) => startLevel == endLevel
        ? endCount
        : startCount + (int)((float)(endCount - startCount) * (Math.Min(endLevel, level) - startLevel) / (endLevel - startLevel));

    void AddCoinReward(int level, int startLevel, int endLevel, LevelRewardItems band, Dictionary<ItemKeyProvider, int> result)
    {
        var share = (float)(level - startLevel) / (endLevel - startLevel);
        var coins = CoinsAt(level, band.CoinRateRange.X + share * (band.CoinRateRange.Y - band.CoinRateRange.X));
        if (coins >= 1) AddCoins(result, coins);
    }

    void AddCoins(Dictionary<ItemKeyProvider, int> rewards, int coins) =>
        rewards[_coinKey] = FloatValueRounder.RoundToValue(rewards.GetValueOrDefault(_coinKey) + coins, CoinStep);

    static int CoinsAt(int level, float rate) =>
        (rate * DS_PlayerExpGlobal.GlobalSingle.PlayerLevelBaseCurrencyCurve.Evaluate(level)).RoundToInt();
    static void Add(Dictionary<ItemKeyProvider, int> rewards, ItemKeyProvider item, int count) =>
        rewards[item] = rewards.GetValueOrDefault(item) + count;
}

/// <summary>One band of levels.</summary>
public class LevelRewardItems
{
    /// <summary>The band's first level.</summary>
    public int Level;
    /// <summary>
    /// Coins at this band's first level and at the next band's, in average hauls. The last band uses only the second value.
    /// </summary>
    public Vector2 CoinRateRange;
    public List<ItemPack> ItemPacks = [];

    public class ItemPack
    {
        public ItemKeyProvider ItemKey;
        public SerializableRange CountRange;
    }
}

public struct SerializableRange(int start, int end)
{
    public int Start = start;
    public int End = end;
}
