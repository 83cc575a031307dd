/*
 * Plays through launches of the whole game on chosen days and checks which statistics survive and
 * which pack counts as the active one. The constructor launches on day 0; a test then changes
 * data, ends the game with Quit or Kill, and launches again through StartOnDay. The properties
 * fetch the data sets anew at each use, so after a relaunch they show what is registered then. The
 * last test replaces the saved files in the running game instead.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>The statistics of the real game, after restarts and cloud downloads.</summary>
public class StatisticsTests : GameStart
{
    /// <summary>
    /// The hour matters: weeks and months are expected to begin at 15:00 like the first launch, not
    /// at midnight.
    /// </summary>
    static readonly DateTime firstLaunch = new(2030, 3, 1, 15, 0, 0);

    public StatisticsTests() => StartOnDay(0);

    static DS_MapStatPersistent Maps => GlobalDataSets.GetDataSet<DS_MapStatPersistent>();
    static DS_TimeIntervalStatPersistent Intervals => GlobalDataSets.GetDataSet<DS_TimeIntervalStatPersistent>();
    static DS_AttemptStatPersistent Attempts => GlobalDataSets.GetDataSet<DS_AttemptStatPersistent>();
    static DS_MazeStatPersistent Mazes => GlobalDataSets.GetDataSet<DS_MazeStatPersistent>();
    static DS_PlayerStatsPersistent Totals => GlobalDataSets.GetDataSet<DS_PlayerStatsPersistent>();

    void StartOnDay(int day)
    {
        // Waiting for the event matters, because the active packs are read right after this
        // method.
        Start(firstLaunch.AddDays(day));
        Until("GameModeStarted");
    }

    [Fact]
    public void All_statistics_are_there_after_a_restart()
    {
        Maps.ActiveMapStat!.CollectedFossils.Add("Fossil_Fern");
        Maps.ActiveMapStat.MaxDepth = 12;
        Totals.KilledEnemiesByType["Crab"] = 2;
        Intervals.ActiveWeeklyStat!.UsedBombCount = 3;
        Attempts.GetOrAddStat(4).CollectedMineCount = 5;
        GlobalDataSets.GetDataSet<DS_ChestStatPersistent>().GetOrAddStat("Wooden").OpenCount++;
        GlobalDataSets.GetDataSet<DS_TreasureBugStatPersistent>().AddCaughtTreasureBug(isUnique: true);
        Quit();
        // Day 1 still belongs to the first week, so the active weekly pack is the one that got the
        // 3 bombs. From day 7 on it would be another.
        StartOnDay(1);

        Assert.Equal(["Fossil_Fern"], Maps.ActiveMapStat!.CollectedFossils);
        Assert.Equal(12, Maps.ActiveMapStat.MaxDepth);
        Assert.Equal(2, Totals.KilledEnemiesByType["Crab"]);
        Assert.Equal(3, Intervals.ActiveWeeklyStat!.UsedBombCount);
        Assert.Equal(5, Attempts.GetOrAddStat(4).CollectedMineCount);
        Assert.Equal(1, GlobalDataSets.GetDataSet<DS_ChestStatPersistent>().GetOrAddStat("Wooden").OpenCount);
        Assert.Equal(1, GlobalDataSets.GetDataSet<DS_TreasureBugStatPersistent>().UniqueCaughtTreasureBugCount);
    }

    /// <summary>
    /// Whole weeks and months of 30 days are counted. Day 13 gives 13 / 7 = 1, so the week starts
    /// on day 7. Day 30 gives week 4, starting on day 28, and month 1, which ends on day 60.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0)]
    [InlineData(13, 1, 0)]
    [InlineData(30, 4, 1)]
    public void Intervals_count_from_the_first_launch_to_this_one(int day, int week, int month)
    {
        Quit();
        StartOnDay(day);
        Assert.Equal(day, Intervals.ActiveDailyStat!.TimeIntervalIndex);
        Assert.Equal(firstLaunch.AddDays(7 * week), Intervals.ActiveWeeklyStat!.StartDate);
        Assert.Equal(firstLaunch.AddDays(30 * month + 30), Intervals.ActiveMonthlyStat!.EndDate);
    }

    [Fact]
    public void Old_packs_make_way_unless_the_clock_was_set_back()
    {
        // The seventh attempt pushes out the first, which leaves 2 to 7, six packs.
        for (var attempt = 1; attempt <= 7; attempt++) Attempts.GetOrAddStat(attempt);
        Assert.Equal(Enumerable.Range(2, 6), Attempts.AttemptStat.Keys.Order());
        // Days 20 to 30 leave the ten packs from 21 to 30, and the pack of the launch on day 0
        // goes too. Day 5 comes after day 30, as if the clock had been set back: it is added, and
        // nothing is dropped for it.
        for (var day = 20; day <= 30; day++) Intervals.GetOrAddDailyStat(day);
        Intervals.GetOrAddDailyStat(5);
        Assert.Equal([5, .. Enumerable.Range(21, 10)], Intervals.DailyStat.Keys.Order());
    }

    [Fact]
    public void A_maze_counts_once_and_is_saved_at_once()
    {
        // Any actor will do as the maze. The second completion of the same one must neither raise
        // the event nor add to the count.
        var (maze, completions) = (BRIXPlayerHelper_Blastrix.BlastrixActor!, 0);
        Mazes.OnMazeCompleted += (_, _) => completions++;
        Mazes.CompleteMaze(maze);
        Mazes.CompleteMaze(maze);
        // Kill instead of Quit: the count has to be stored by CompleteMaze itself, not by an
        // orderly end of the game.
        Kill();
        StartOnDay(0);
        Assert.Equal(1, completions);
        Assert.Equal(1, Mazes.CompletedMazesCount);
    }

    [Fact]
    public void After_a_download_the_selected_packs_are_still_the_ones_that_get_saved()
    {
        Maps.ActiveMapStat!.MaxDepth = 50;
        // ToDictionary runs at once, so all files are written with a depth of 50 before the next
        // line sets it to 1.
        var uploads = GlobalDataSets.GetDataSet<DS_CloudSaveFiles>().SaveFiles
            .ToDictionary(file => file, file => file.SaveAndGetFileData()!);
        Maps.ActiveMapStat.MaxDepth = 1;
        foreach (var (file, bytes) in uploads) file.OnFileReceived(bytes);

        Assert.Equal(50, Maps.ActiveMapStat.MaxDepth);
        // Equal numbers would not be enough. If the active pack were a leftover object outside the
        // dictionary, later changes to it would be missing from the next save.
        Assert.Same(Maps.MapStat.Values.Single(), Maps.ActiveMapStat);
        Assert.Same(Intervals.DailyStat[0], Intervals.ActiveDailyStat);
    }
}
