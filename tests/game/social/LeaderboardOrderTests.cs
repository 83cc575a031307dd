using System.Text;

namespace Blastrix.Tests;

/// <summary>Tests the published leaderboard files, and the ranks for scores.</summary>
public class LeaderboardOrderTests
{
    const string Names = "[\"page0.json\", \"page1.json\", \"page2.json\", \"page3.json\"]";

    static ScoreToPlayerLeaderboardFileMap ReadMap(string ranges, string names = Names) => LeaderboardFormat.ReadMap(Encoding.UTF8.GetBytes(
        $$"""{"scoreRangeList": {{ranges}}, "fileNameList": {{names}}, "usersInFirstFile": 100, "usersPerFile": 200, "usersInLastFile": 50, "generationDate": 638000000000000000}"""));

    static ScoreToPlayerLeaderboardFileMap FourPages =>
        ReadMap("""[{"min": 900, "max": 1000}, {"min": 500, "max": 899}, {"min": 100, "max": 400}, {"min": 0, "max": 99}]""");

    [Theory]
    [InlineData(950, 0), InlineData(2000, 0), InlineData(500, 1), InlineData(450, 3), InlineData(-5, 3)] // 450 is between two pages
    public void Each_score_belongs_to_one_page(int score, int page) =>
        Assert.Equal($"page{page}.json", FourPages.GetFileForScore(score)!.FileName);

    [Theory]
    [InlineData(0, 0), InlineData(100, 0), InlineData(101, 1), InlineData(500, 2), InlineData(501, 3), InlineData(900, 3)]
    public void Each_rank_belongs_to_one_page(int rank, int page) =>
        Assert.Equal($"page{page}.json", FourPages.GetFileForRank(rank)!.FileName);

    [Fact]
    public void A_leaderboard_without_pages_has_no_page_for_a_score_or_rank()
    {
        var empty = ReadMap("[]", "[]");
        Assert.Null(empty.GetFileForScore(5));
        Assert.Null(empty.GetFileForRank(1));
        Assert.Equal((0, 550), (empty.TotalPlayers, FourPages.TotalPlayers));
    }

    [Theory]
    [InlineData("[]", Names, "count (0) != fileNameList count (4)")]
    [InlineData("{}", Names, "is null")]
    [InlineData("[{}]", "[\"\"]", "at index 0 is null or empty")]
    [InlineData("[{}]", "[\"../../Default.save\"]", "no plain file name")]
    [InlineData("[{}]", "[\"..\"]", "no plain file name")]
    public void Inconsistent_leaderboard_pages_are_refused(string ranges, string names, string reason) =>
        Assert.Contains(reason, Assert.Throws<InvalidDataException>(() => ReadMap(ranges, names)).Message);

    [Theory]
    [InlineData(1000, 2000, 1, 200, 2000, 1), InlineData(1000, 2000, 1, 200, 1000, 200), InlineData(1000, 2000, 1, 200, 1500,
        101), InlineData(1000, 2000, 1, 200, 2500, 1)]
    [InlineData(1500, 1500, 101, 300, 1500, 200)]
    public void Before_a_page_is_loaded_a_rank_is_estimated(int min, int max, int first, int last, int score, int rank) =>
        Assert.Equal(rank, new LeaderboardFile("page", new(min, max), new(first, last)).GetRank(score));

    [Theory]
    [InlineData(950, 11), InlineData(860, 12), InlineData(850, 12), InlineData(700, 14), InlineData(600, 15)]
    public void A_score_takes_the_place_of_the_first_one_that_is_not_higher(int score, int rank) =>
        Assert.Equal(rank, LoadedPage().GetRank(score));

    [Fact]
    public void Rows_hold_what_a_page_says_of_each_player()
    {
        var users = LoadedPage().Users;
        Assert.Equal(["Mica", "Flint", "", "Opal"], users.Select(user => user.PlayerName));
        Assert.Equal([(true, 3), (true, -2), (false, 0), (false, 0)],
            users.Select(user => (user.HasPlayerPositionChange, user.PlayerPositionChange)));
        Assert.Equal([(true, true), (false, true), (false, false), (false, false)], users.Select(user => (user.IsVIP, user.IsElite)));
        Assert.Equal(int.MaxValue, users[0].TotalExpCount);
        Assert.Equal("Country_SE", users[1].PlayerInfo.CountryKey);

        var page = new LeaderboardFile("page", default, new(1, 1));
        Assert.Contains("Names: 1, Exp: 0", Assert.Throws<InvalidDataException>(
            () => LeaderboardFormat.ReadPage(page, """{"Names": ["A"]}"""u8.ToArray(), _ => "")).Message);
    }

    static LeaderboardFile LoadedPage()
    {
        var page = new LeaderboardFile("page", new(700, 900), new(11, 14));
        page.Users = LeaderboardFormat.ReadPage(page, """
            {"AuthenticationIDs": ["a", "b", "c", "d"], "Names": ["Mica", "Fl<int>", null, "Opal"], "TotalExpCounts": [99999999999, 850, 850, 700],
            "Scores": [900, 850, 850, 700], "AvatarIndexes": [1, 2, 3, 4], "SelectedTitleIndexes": [0, 1, 2, 3], "CountryCodes": ["", "SE"],
            "LastPositions": [14, 10, -1], "VIPIndexes": [0, 99], "EliteIndexes": [0, 1]}
            """u8.ToArray(), code => code == "" ? "" : "Country_" + code);
        page.IsFetched = true;
        return page;
    }

    [Theory]
    [InlineData(LeaderboardSeasonType.Weekly, "2024-05-15 10:00", "2024-05-19 23:59:59")]
    [InlineData(LeaderboardSeasonType.Weekly, "2024-05-13 00:00", "2024-05-19 23:59:59")] // a Monday
    [InlineData(LeaderboardSeasonType.Weekly, "2024-05-19 08:00", "2024-05-19 23:59:59")] // a Sunday
    [InlineData(LeaderboardSeasonType.Monthly, "2024-02-10 00:00", "2024-02-29 23:59:59")]
    public void A_season_ends_with_its_week_or_month(LeaderboardSeasonType type, string start, string end) =>
        Assert.Equal(DateTime.Parse(end), LeaderboardFormat.EndOf(type, DateTime.Parse(start)));
}
