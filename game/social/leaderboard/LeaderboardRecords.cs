namespace Blastrix;

/// <summary>
/// The all-time leaderboard, and two with seasons. The names are used in published paths and fields, so they must not change.
/// </summary>
public enum LeaderboardSeasonType { General = 0, Weekly = 1, Monthly = 2 }

/// <summary>A season of a leaderboard. All times are in UTC.</summary>
public class LeaderboardSeason
{
    public DateTime SeasonStartDate;
    public DateTime SeasonEndDate;
    public bool HasRewardsEverFetched;
    /// <summary>Null until the ranking is loaded.</summary>
    public ScoreToPlayerLeaderboardFileMap? ScoreToFileMap;

    internal LeaderboardSeason Copy()
    {
        var copy = (LeaderboardSeason)MemberwiseClone();
        copy.ScoreToFileMap = ScoreToFileMap?.Copy();
        return copy;
    }
}

/// <summary>
/// The ranking of all players at a certain time, divided into pages, starting with the best players. The page for a score or rank is found
/// without loading other pages.
/// </summary>
public class ScoreToPlayerLeaderboardFileMap
{
    /// <summary>The lowest and highest score of each page.</summary>
    public List<Vector2Int> ScoreRangeList = [];
    public List<string> FileNameList = [];
    public Dictionary<string, LeaderboardFile> FileList = [];
    public int UsersPerFile, UsersInFirstFile, UsersInLastFile;
    public DateTime GenerationDate;

    public int TotalPlayers => FileNameList is [.., var last] && FileList.TryGetValue(last, out var file) ? file.RankRange.Y : 0;

    /// <summary>A score above all pages is on the first page. Any other score outside the pages is on the last one.</summary>
    public LeaderboardFile? GetFileForScore(int score)
    {
        for (var i = 0; i < Math.Min(ScoreRangeList.Count, FileNameList.Count); i++)
            if (score >= ScoreRangeList[i].X && score <= ScoreRangeList[i].Y && FileList.TryGetValue(FileNameList[i], out var file))
                return file;
        if (ScoreRangeList.Count == 0 || FileNameList.Count == 0) return null;
        return FileList.GetValueOrDefault(FileNameList[score > ScoreRangeList[0].Y ? 0 : ^1]);
    }

    public LeaderboardFile? GetFileForRank(int rank)
    {
        foreach (var file in FileList.Values)
            if (rank >= file.RankRange.X && rank <= file.RankRange.Y) return file;
        return FileList.Count == 0 || FileNameList.Count == 0 ? null : FileList.GetValueOrDefault(FileNameList[rank < 1 ? 0 : ^1]);
    }

    internal ScoreToPlayerLeaderboardFileMap Copy()
    {
        var copy = (ScoreToPlayerLeaderboardFileMap)MemberwiseClone();
        copy.FileList = FileList.ToDictionary(file => file.Key, file => file.Value.Copy());
        return copy;
    }
}

/// <summary>A page of a leaderboard.</summary>
public class LeaderboardFile
{
    public string FileName = "";
    /// <summary>Starts with the best player. Empty until the page is loaded.</summary>
    public List<LeaderboardEntry> Users = [];
    public Vector2Int ScoreRange;
    /// <summary>The first and last rank, starting at 1.</summary>
    public Vector2Int RankRange;
    public bool IsFetched;

    LeaderboardFile() { }

    public LeaderboardFile(string fileName, Vector2Int scoreRange, Vector2Int rankRange) => (FileName, ScoreRange, RankRange) =
        (fileName, scoreRange, rankRange);

    /// <summary>Not saved, because a download does not continue after a restart.</summary>
    public bool IsFetching { get; set; }

    /// <summary>Returns the rank for the score. Until the page is loaded, this is an estimate.</summary>
    public int GetRank(int score)
    {
        if (!IsFetched || Users.Count == 0) return EstimateRank(score);
        var row = Users.FindIndex(user => user.Score <= score);
        return row >= 0 ? RankRange.X + row : RankRange.Y + 1;
    }

    internal LeaderboardFile Copy() => (LeaderboardFile)MemberwiseClone();

    int EstimateRank(int score)
    {
        var range = (long)ScoreRange.Y - ScoreRange.X;
        if (range < 1) return (RankRange.X + RankRange.Y) / 2;
        var ratio = Math.Clamp(((long)ScoreRange.Y - score) / (float)range, 0, 1);
        return Math.Clamp(RankRange.X + (int)MathF.Round(ratio * (RankRange.Y - RankRange.X)), RankRange.X, RankRange.Y);
    }
}

/// <summary>A row of a leaderboard.</summary>
public class LeaderboardEntry
{
    public int TotalExpCount;
    /// <summary>In a season, the experience gained since its start.</summary>
    public int Score;
    public int PlayerRank;
    /// <summary>The rank in the previous ranking, or -1.</summary>
    public int PlayerPositionLastUpdate;
    public bool HasPlayerPositionChange;
    /// <summary>Positive if the player's rank has improved.</summary>
    public int PlayerPositionChange;
    public BlastrixPlayerInformation PlayerInfo = new();
    /// <summary>Saved here for use without a connection, because the profile only saves <see cref="IsVIP"/>.</summary>
    [Authored] bool _isElite;

    LeaderboardEntry() { }

    public LeaderboardEntry(int totalExpCount, int score, int playerRank, int playerPositionLastUpdate, int? playerPositionChange,
        BlastrixPlayerInformation playerInfo)
    {
        (TotalExpCount, Score, PlayerRank, PlayerPositionLastUpdate, PlayerInfo) =
            (totalExpCount, score, playerRank, playerPositionLastUpdate, playerInfo);
        _isElite = playerInfo.IsElite;
        (HasPlayerPositionChange, PlayerPositionChange) = (playerPositionChange.HasValue, playerPositionChange ?? 0);
    }

    public int PlayerLevel { get; set; }
    public string ID => PlayerInfo.ID;
    public string PlayerName => PlayerInfo.Name;
    public int AvatarIndex => PlayerInfo.AvatarBlastrixIndex;
    public bool IsVIP => PlayerInfo.IsVIP;
    public bool IsElite => _isElite;
    public int SelectedTitleIndex => PlayerInfo.SelectedTitleIndex;

    /// <summary>Copies the row with the displayed data of the player, but without the ID.</summary>
    public LeaderboardEntry CreateDeepCopy() => new(TotalExpCount, Score, PlayerRank, PlayerPositionLastUpdate, PlayerPositionChange, new()
    {
        Name = PlayerInfo.Name,
        AvatarBlastrixIndex = PlayerInfo.AvatarBlastrixIndex,
        IsVIP = PlayerInfo.IsVIP,
        IsElite = IsElite,
        SelectedBadgeId = PlayerInfo.SelectedBadgeId,
    })
    { PlayerLevel = PlayerLevel };
}
