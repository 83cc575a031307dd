using System.Text;
using Engine;
using Microsoft.Data.Sqlite;

namespace Blastrix.Tests;

/// <summary>Tests the leaderboards in the running game.</summary>
public class LeaderboardTests : GameStart
{
    const string Folder = "Leaderboard-Exp-Weekly/";

    static ILeaderboardService Leaderboards => GlobalServices.GetService<ILeaderboardService>();
    static DS_PlayerExpGlobalPersistent Experience => GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();

    [Fact]
    public void Without_a_server_the_player_competes_with_made_up_miners_and_gets_one_letter_a_week()
    {
        backend.Real = () =>
            new(new LocalBackend(saves, _ => SqliteFactory.Instance.CreateDataSource($"Data Source={saves}/account.db"), _ => false));
        StartFromAct(3);
        Assert.True(game.Until(() => Leaderboards.IsServiceReady, 30));
        // In the middle of 51.
        Assert.InRange(Answer(Leaderboards.GetPlayerPercentile(LeaderboardSeasonType.General, Experience.TotalScore())), 40, 60);
        Play("state Base\nshow LeaderboardPanel\nwait 3");
        var before = OwnRank();
        Assert.Contains("Practice league", Texts("Weekly/Look/Stage/Note"));

        ToggleableRequestProvider.CloseToggleable("LeaderboardPanel"); // other announcements may cover its button
        Play("until gone LeaderboardPanel\nlevel 12\nnolevels\nshow LeaderboardPanel\nwait 3");
        var rows = OnScreen.FindShowing("Weekly/Look/Board").Single().GetComponentsInChildren<LeaderboardElement>();
        Assert.InRange(OwnRank(), 2, before - 5);
        Assert.Equal(Enumerable.Range(1, 51),
            rows.OrderByDescending(row => row.transform.Position.Y).Select(row => int.Parse(Text(row, "Rank"))));
        Assert.Equal(rows.Select(Score).OrderDescending(), rows.OrderByDescending(row => row.transform.Position.Y).Select(Score));
        // A long name makes way.
        Assert.All(rows, row => Assert.InRange(Find(row, "Who/Name").PreferredWidth + Find(row, "Score").PreferredWidth, 0, 700));

        foreach (var _ in Enumerable.Range(0, 2)) Play("later 84 hours\nwait 35");
        Assert.Equal("0", Text(Own(), "Score"));
        var letters = GetDocument("MailBox");
        Assert.StartsWith("Season-Weekly-", Assert.Single(letters).Key);
        Assert.Contains(GlobalServices.GetService<IMailBoxService>().GetUnreadMessages(),
            letter => letter.ID == letters.Keys.Single() && letter.RewardList.Count == 1);
        SqliteConnection.ClearAllPools();

        static LeaderboardElement Own() => OnScreen.FindShowing("Weekly/Own").Single().GetComponent<LeaderboardElement>()!;
        static int OwnRank() => int.Parse(Text(Own(), "Rank"));
        static int Score(LeaderboardElement row) => int.Parse(Text(row, "Score").Replace(".", ""));
        static string Text(LeaderboardElement row, string label) => Find(row, label).Text;
        static Label Find(LeaderboardElement row, string label) => row.transform.Find(label)!.GetComponent<Label>()!;
    }

    static string Texts(string place) => string.Join(' ',
        OnScreen.FindShowing(place).SelectMany(found => found.GetComponentsInChildren<Label>()).Select(label => label.Text));

    Dictionary<string, object?> GetDocument(string table)
    {
        var reading = GlobalServices.GetService<IFirebaseFireStoreService>().GetDocument(table);
        Assert.True(game.Until(() => reading.IsCompleted));
        return reading.Result.Data!;
    }

    [Fact]
    public void A_leaderboard_is_only_replaced_when_the_new_one_has_loaded_completely()
    {
        Publish(season: 1, "Mica", 900);
        Start();
        Until("ApplicationPrepared");
        Assert.True(game.Until(() => Leaderboards.IsServiceReady, 10));
        Assert.Equal("Mica", Top());
        Assert.Equal(2, Answer(Leaderboards.GetPlayerRank(LeaderboardSeasonType.Weekly, 100)));

        Quit();
        Start();
        Until("ApplicationPrepared");
        Assert.True(game.Until(() => Leaderboards.IsServiceReady, 10));
        backend.IsAway = true;
        Refresh();
        Assert.Equal("Mica", Top());

        backend.IsAway = false;
        Publish(season: 8, "Opal", 500);
        var order = backend.AllFiles[Folder + "leaderboard_mapping.json"];
        backend.AllFiles.Remove(Folder + "leaderboard_mapping.json");
        Refresh();
        Assert.Equal("Mica", Top());
        backend.AllFiles[Folder + "leaderboard_mapping.json"] = order;
        Refresh();
        Assert.Equal("Opal", Top());

        Experience.TotalExpCount = 5_000_000_000;
        Assert.Equal(int.MaxValue, Leaderboards.GetPlayerScoreForSeasonType(LeaderboardSeasonType.Weekly, Experience.TotalScore()));
        Assert.Equal(1, Answer(Leaderboards.GetPlayerRank(LeaderboardSeasonType.Weekly, int.MaxValue)));

        string? Top() => Answer(Leaderboards.GetTopPlayers(LeaderboardSeasonType.Weekly))?[0].PlayerName;
        void Refresh() => Answer(Done(Leaderboards.RefreshCacheIfExpired()));
    }

    static async Task<bool> Done(Task task)
    {
        await task;
        return true;
    }

    T Answer<T>(Task<T> task)
    {
        Assert.True(game.Until(() => task.IsCompleted, 10));
        return task.Result;
    }

    void Publish(int season, string name, int score)
    {
        var start = new DateTime(2026, 3, season).Ticks;
        Put("leaderboardSeasonInfo.json", $$"""{"SeasonStartTime": {{start}}}""", "SeasonStartTime", start);
        Put("leaderboard_mapping.json", $$"""
            {"scoreRangeList": [{"min": {{score}}, "max": {{score}}}], "fileNameList": ["{{name}}.json"], "usersInFirstFile": 1, "generationDate": {{start}}}
            """, "generationDate", start);
        Put(name + ".json", $$"""
            {"AuthenticationIDs": ["a"], "Names": ["{{name}}"], "TotalExpCounts": [{{score}}], "Scores": [{{score}}], "AvatarIndexes": [0], "SelectedTitleIndexes": [0]}
            """, "", 0);

        void Put(string file, string json, string note, long ticks)
        {
            backend.AllFiles[Folder + file] = Encoding.UTF8.GetBytes(json);
            backend.Notes[(Folder + file, note)] = $"{ticks}";
        }
    }
}
