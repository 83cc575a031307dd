namespace Blastrix;

/// <summary>
/// Provides the leaderboards, and loads their data when needed. The player's rank is calculated from the given score, because the published
/// ranking can be older. If there is no data, lists are null and numbers are -1.
/// </summary>
public interface ILeaderboardService : IBindableData
{
    Task<List<LeaderboardEntry>?> GetTopPlayers(LeaderboardSeasonType seasonType);
    Task<List<LeaderboardEntry>?> GetPlayersAround(LeaderboardSeasonType seasonType, int playerScore, int playerCountBelow,
        int playerCountAbove);
    Task<int> GetPlayerRank(LeaderboardSeasonType seasonType, int playerScore);
    /// <summary>Returns the experience gained in the season.</summary>
    int GetPlayerScoreForSeasonType(LeaderboardSeasonType seasonType, int playerTotalScore);
    bool IsServiceReady { get; }
    /// <summary>Whether new players can appear before the next daily update.</summary>
    bool MayGrowToday { get; }
    /// <summary>Loads seasons and rankings that have changed on the server. If loading fails, the old data is kept.</summary>
    Task RefreshCacheIfExpired();
    /// <summary>Stores the player's score and rank when a ranking is first loaded. Later changes are displayed relative to them.</summary>
    Task IntroducePlayerTotalScore(int playerTotalScore);
    /// <summary>Returns the percentage of players with a better rank.</summary>
    Task<float> GetPlayerPercentile(LeaderboardSeasonType seasonType, int playerScore);
    bool IsLeaderboardUnlocked { get; }
}

static class LeaderboardScores
{
    /// <summary>The player's experience in the number range of the leaderboards.</summary>
    public static int TotalScore(this DS_PlayerExpGlobalPersistent experience) =>
        (int)Math.Clamp(experience.TotalExpCount, int.MinValue, int.MaxValue);
}
