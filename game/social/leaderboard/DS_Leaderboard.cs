namespace Blastrix;

/// <summary>The prizes of the seasons.</summary>
public class DS_Leaderboard : DataSet<DS_Leaderboard>
{
    /// <summary>At most one element per type.</summary>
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

/// <summary>
/// The prizes of a season: the biggest for the first ranks, a smaller one for the next ranks, and a regular one for all other participants.
/// </summary>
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

/// <summary>The last loaded leaderboards, for use without a connection.</summary>
[LocalSave]
public class DS_LeaderboardPersistent : DataSet<DS_LeaderboardPersistent>, ISaveSnapshot
{
    public Dictionary<LeaderboardSeasonType, LeaderboardSeason> LeaderboardSeasonCache = [];
    /// <summary>The player's total experience when the current ranking was first loaded.</summary>
    public Dictionary<LeaderboardSeasonType, int> PlayerScoreInLastUpdate = [];
    /// <summary>The player's rank when the current ranking was first loaded.</summary>
    public Dictionary<LeaderboardSeasonType, int> PlayerRankInLastUpdate = [];
    /// <summary>The player's total experience at the start of the season.</summary>
    public Dictionary<LeaderboardSeasonType, int> PlayerScoreAtSeasonStart = [];
    /// <summary>The backend and account of this data.</summary>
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

    /// <summary>Clears the data if it is from another server or account.</summary>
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

    /// <summary>Only saves after a change, because there can be hundreds of rows.</summary>
    public override void SaveData(string? category)
    {
        if (!_hasChanged) return;
        _hasChanged = false;
        base.SaveData(category);
    }

    /// <summary>Rows never change after loading, so only the collections are copied.</summary>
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
