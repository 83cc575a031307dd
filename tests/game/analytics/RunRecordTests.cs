using Engine;

namespace Blastrix.Tests;

/// <summary>The record of each run, and its export.</summary>
public sealed class RunRecordTests : MenuGame
{
    static IReadOnlyList<JourneyReleaseState> Runs => DS_PlayerJourney.GlobalSingle.ReleaseStates;

    [Fact]
    public void Each_run_leaves_a_record_that_is_exported_as_a_line()
    {
        StartAtBase();
        Assert.Single(Runs);
        Dig();
        Play("nofinds\nput -10 -12 3\nwait 1\ntap Space\nwait 2");
        GlobalServices.GetService<IPlayerExpService>().AddExp(7);
        GoHome();
        Assert.Equal(2, Runs.Count);
        var run = Runs[1];
        Assert.Equal(run.Attempt - 1, Runs[0].Attempt);
        Assert.InRange(run.MaxDepth, 11, 20);
        Assert.InRange(run.PlayTime, 3, 60);
        Assert.True(run.GainedExp >= 7 && run.BombUsageCount >= 1, $"{run.GainedExp} experience, {run.BombUsageCount} bombs");
        Kill();

        Start();
        Until("ApplicationPrepared");
        var opened = "";
        Browser.Launcher = folder => opened = folder.LocalPath;
        PlayerJourneyExporter_Release.ShareCSV();
        Assert.Equal(saves, opened);
        var lines = File.ReadAllLines(Path.Combine(saves, "BlastrixReleaseJourney.csv"));
        Assert.Equal(3, lines.Length);
        Assert.StartsWith("Attempt,CollectedCoin,CollectedMineCount,CollectedItems,BombUsageCount,GainedExp,PlayerLevel,MaxDepth,DepthChange,StartPlayTime,PlayTime,", lines[0]);
        Assert.StartsWith($"{Runs[1].Attempt},", lines[2]);
    }

    [Fact]
    public void Commas_and_fractions_do_not_break_the_table()
    {
        Start();
        Until("ApplicationPrepared");
        var runs = DS_PlayerJourney.GlobalSingle;
        runs.AddReleaseState(
            new() { Attempt = 1, StartPlayTime = 10, EndPlayTime = 22.5, CollectedItems = { ["Box,Gold"] = 3, ["Fish"] = 1 } });
        runs.AddReleaseState(new() { Attempt = 2, EndPlayTime = 13.5 });
        runs.AddReleaseState(new() { Attempt = 1, EndPlayTime = 12.5, CollectedItems = { ["Box,Gold"] = 3, ["Fish"] = 1 } });
        Assert.Equal(["1,0,0,Box_Gold|Fish|,0,0,0,0,0,0,12,0,0,0,0,0,0,0", "2,0,0,,0,0,0,0,0,0,14,0,0,0,0,0,0,0", ""],
            PlayerJourneyExporter_Release.GetCSVText().Split(Environment.NewLine)[1..]);
    }

    [Fact]
    public void Without_consent_nothing_is_recorded()
    {
        consent = "DenyAll";
        StartAtBase();
        Assert.Empty(Runs);
    }
}
