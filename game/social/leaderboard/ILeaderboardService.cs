namespace Blastrix;

/// <summary>
/// Answers questions about the leaderboards, and loads what it needs for that. A player's place follows from the score that is given, since
/// the published order can be older. Lists are null and numbers -1 if there is no data.
/// </summary>
public interface ILeaderboardService : IBindableData
{
    Task<List<LeaderboardEntry>?> GetTopPlayers(LeaderboardSeasonType seasonType);
    Task<List<LeaderboardEntry>?> GetPlayersAround(LeaderboardSeasonType seasonType, int playerScore, int playerCountBelow, int playerCountAbove);
    Task<int> GetPlayerRank(LeaderboardSeasonType seasonType, int playerScore);
    /// <summary>Returns what the player has gained in the season.</summary>
    int GetPlayerScoreForSeasonType(LeaderboardSeasonType seasonType, int playerTotalScore);
    bool IsServiceReady { get; }
    /// <summary>Whether other players can join before the next day's order.</summary>
    bool MayGrowToday { get; }
    /// <summary>Loads the seasons and orders that have been replaced on the server. What cannot be loaded stays as it was.</summary>
    Task RefreshCacheIfExpired();
    /// <summary>Notes the player's score and rank the first time that an order is seen. Later changes are shown against them.</summary>
    Task IntroducePlayerTotalScore(int playerTotalScore);
    /// <summary>Returns how many percent of the players are ahead.</summary>
    Task<float> GetPlayerPercentile(LeaderboardSeasonType seasonType, int playerScore);
    bool IsLeaderboardUnlocked { get; }
}

static class LeaderboardScores
{
    /// <summary>The player's experience as leaderboards count it.</summary>
    public static int TotalScore(this DS_PlayerExpGlobalPersistent experience) => (int)Math.Clamp(experience.TotalExpCount, int.MinValue, int.MaxValue);
}
