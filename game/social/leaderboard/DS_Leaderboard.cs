namespace Blastrix;

/// <summary>The prizes of the seasons.</summary>
public class DS_Leaderboard : DataSet<DS_Leaderboard>
{
    /// <summary>At most one element for each type.</summary>
    public LeaderboardSeasonReward[] SeasonRewards = [];

    public LeaderboardSeasonReward? RewardOf(LeaderboardSeasonType type) => Array.Find(SeasonRewards, reward => reward.SeasonType == type);

    public void SetReward(LeaderboardSeasonReward reward)
    {
        var index = Array.FindIndex(SeasonRewards, known => known.SeasonType == reward.SeasonType);
        var rewards = SeasonRewards.ToList();
        if (index >= 0) rewards[index] = reward;
        else rewards.Add(reward);
        SeasonRewards = [.. rewards];
    }
}

/// <summary>What a season brings: most to the first ranks, less to those after them, and something to everybody else who took part.</summary>
public class LeaderboardSeasonReward
{
    public LeaderboardSeasonType SeasonType;
    public int RequiredRankForBigReward;
    public ItemKeyProvider? BigRewardKey;
    public int BigRewardCount;
    public int RequiredRankForMidReward;
    public ItemKeyProvider? MidRewardKey;
    public int MidRewardCount;
    public ItemKeyProvider? RegularRewardKey;
    public int RegularRewardCount;
}

/// <summary>The leaderboards as they were loaded last, so that they can be shown without a connection.</summary>
[LocalSave]
public class DS_LeaderboardPersistent : DataSet<DS_LeaderboardPersistent>, ISaveSnapshot
{
    public Dictionary<LeaderboardSeasonType, LeaderboardSeason> LeaderboardSeasonCache = [];
    /// <summary>The player's total experience when the current order was first seen.</summary>
    public Dictionary<LeaderboardSeasonType, int> PlayerScoreInLastUpdate = [];
    /// <summary>The player's rank at that moment.</summary>
    public Dictionary<LeaderboardSeasonType, int> PlayerRankInLastUpdate = [];
    /// <summary>The player's total experience when the season began.</summary>
    public Dictionary<LeaderboardSeasonType, int> PlayerScoreAtSeasonStart = [];
    /// <summary>The backend and the account that all of this belongs to.</summary>
    public string Source = "";
    bool _hasChanged;

    public event Action? onSeasonLoaded;

    public void SetSeason(LeaderboardSeasonType type, LeaderboardSeason season, int? scoreAtStart)
    {
        LeaderboardSeasonCache[type] = season;
        if (scoreAtStart is { } score) PlayerScoreAtSeasonStart[type] = score;
        else PlayerScoreAtSeasonStart.Remove(type);
        Save();
        onSeasonLoaded?.Invoke();
    }

    /// <summary>Forgets the leaderboards of another server or account.</summary>
    public void BelongTo(string source)
    {
        if (Source == source) return;
        Source = source;
        LeaderboardSeasonCache.Clear();
        PlayerScoreInLastUpdate.Clear();
        PlayerRankInLastUpdate.Clear();
        PlayerScoreAtSeasonStart.Clear();
        Save();
    }

    public void Save()
    {
        _hasChanged = true;
        SaveData(null);
    }

    /// <summary>Hundreds of rows are not written again with every save.</summary>
    public override void SaveData(string? category)
    {
        if (!_hasChanged) return;
        _hasChanged = false;
        base.SaveData(category);
    }

    /// <summary>Rows never change once they are loaded, so the lists around them are all that is copied.</summary>
    public object TakeSnapshot()
    {
        var snapshot = (DS_LeaderboardPersistent)MemberwiseClone();
        snapshot.LeaderboardSeasonCache = LeaderboardSeasonCache.ToDictionary(season => season.Key, season => season.Value.Copy());
        snapshot.PlayerScoreInLastUpdate = new(PlayerScoreInLastUpdate);
        snapshot.PlayerRankInLastUpdate = new(PlayerRankInLastUpdate);
        snapshot.PlayerScoreAtSeasonStart = new(PlayerScoreAtSeasonStart);
        return snapshot;
    }
}
