/*
 * Answers questions about ranks and rows from the score map of a season, filling just the pages
 * that an answer needs. A query gets the map, picks a page by score or rank, and has it filled
 * before it reads the rows. Scores passed to these queries are those of the season, so a total
 * must first go through GetPlayerScoreForSeasonType.
 */
namespace Blastrix;

public partial class APS_Leaderboard
{
    public async Task<List<LeaderboardEntry>?> GetTopPlayers(LeaderboardSeasonType seasonType)
    {
        var first = (await GetOrLoadMap(seasonType))?.FileList.Values.FirstOrDefault();
        return first is not null && await FillLeaderboardFile(seasonType, first) ? first.Users : null;
    }

    public async Task<List<LeaderboardEntry>?> GetPlayersAround(LeaderboardSeasonType seasonType, int playerScore, int playerCountBelow,
        int playerCountAbove)
    {
        if (!IsServiceReady || await GetOrLoadMap(seasonType) is not { } map) return null;
        if (map.GetFileForScore(playerScore) is not { } centre || !await FillLeaderboardFile(seasonType, centre)) return null;

        // Rows start with the best, so the first score that isn't higher marks the player's place.
        // On a page that starts at rank 101 with the scores 90, 80 and 70, a score of 80 gives row
        // 1 and rank 102. A score below all rows takes the last row.
        var row = centre.Users.FindIndex(user => user.Score <= playerScore);
        var rank = centre.RankRange.X + (row >= 0 ? row : Math.Max(0, centre.Users.Count - 1));
        // Better players have smaller ranks, so those above are subtracted. An end beyond the last
        // rank is fine, because GetFileForRank then returns the last page.
        var (start, end) = (Math.Max(1, rank - playerCountAbove), rank + playerCountBelow);
        var (first, last) = (IndexOf(start), IndexOf(end));
        if (first < 0 || last < 0) return null;

        var around = new List<LeaderboardEntry>();
        // A page that can't be filled is skipped, so the result can have gaps.
        for (var i = first; i <= last; i++)
            if (map.FileList.TryGetValue(map.FileNameList[i], out var page) && await FillLeaderboardFile(seasonType, page))
                around.AddRange(page.Users.Where(user => user.PlayerRank >= start && user.PlayerRank <= end));
        return around;

        int IndexOf(int rank) => map.GetFileForRank(rank) is { } file ? map.FileNameList.IndexOf(file.FileName) : -1;
    }

    public async Task<int> GetPlayerRank(LeaderboardSeasonType seasonType, int playerScore)
    {
        if ((await GetOrLoadMap(seasonType))?.GetFileForScore(playerScore) is not { } page) return -1;
        // Without its rows the rank would be an estimate, which can be far off.
        await FillLeaderboardFile(seasonType, page);
        return page.GetRank(playerScore);
    }

    /// <summary>
    /// Subtracts as long, so that extreme values can't overflow before the clamp. Without a stored
    /// start score, the total itself is returned.
    /// </summary>
    public int GetPlayerScoreForSeasonType(LeaderboardSeasonType seasonType, int playerTotalScore) =>
        (int)Math.Clamp((long)playerTotalScore - Cache.PlayerScoreAtSeasonStart.GetValueOrDefault(seasonType), int.MinValue, int.MaxValue);

    public async Task<float> GetPlayerPercentile(LeaderboardSeasonType seasonType, int playerScore)
    {
        await FillScoreToFileMap(seasonType);
        if (GetScoreMapForSeason(seasonType) is not { TotalPlayers: > 0 and var total }) return -1;
        var rank = await GetPlayerRank(seasonType, playerScore);
        // Rank 11 of 200 gives 10 * 100 / 200 = 5, and the first rank gives 0.
        return rank < 0 ? -1 : Math.Min(100, (rank - 1) * 100f / total);
    }

    public async Task IntroducePlayerTotalScore(int playerTotalScore)
    {
        foreach (var type in _types)
        {
            Cache.PlayerScoreInLastUpdate.TryAdd(type, playerTotalScore);
            // Without a map no rank is stored, so a later call can still do it. A stored rank is
            // kept as the base for comparison.
            if (GetScoreMapForSeason(type) is null || Cache.PlayerRankInLastUpdate.ContainsKey(type)) continue;
            Cache.PlayerRankInLastUpdate[type] = await GetPlayerRank(type, GetPlayerScoreForSeasonType(type, playerTotalScore));
            Cache.Save();
        }
    }

    async Task<ScoreToPlayerLeaderboardFileMap?> GetOrLoadMap(LeaderboardSeasonType seasonType)
    {
        if (GetScoreMapForSeason(seasonType) is { } map) return map;
        await FillScoreToFileMap(seasonType);
        return GetScoreMapForSeason(seasonType);
    }
}
