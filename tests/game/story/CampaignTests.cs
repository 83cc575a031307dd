using Engine;

namespace Blastrix.Tests;

/// <summary>
/// <c>./test --campaign</c>: the scripted player goes from a new save to the core, with nothing given. It takes many minutes, so it is
/// skipped otherwise. The timeline, and a save for each act and each stop of the story, go to the folder named in BLASTRIX_CAMPAIGN.
/// </summary>
public class CampaignTests : GameStart
{
    const int ShortestSession = 5 * 60, LongestSession = 30 * 60, LongestStop = 90 * 60;

    static readonly string? folder = Environment.GetEnvironmentVariable("BLASTRIX_CAMPAIGN");

    /// <summary>The stops with which acts 2 to 6 begin.</summary>
    static readonly string[] actOpeners = ["EnergyCellStory", "BringEnergyCell", "RazivodStory", "RocketStory", "FindLavaSkin"];

    readonly Random dice = new(int.TryParse(Environment.GetEnvironmentVariable("BLASTRIX_SEED"), out var seed) ? seed : 0);
    ScriptedPlayer player = null!;

    [CampaignFact]
    public void The_scripted_player_gets_from_a_new_save_to_the_core()
    {
        Directory.CreateDirectory(folder!);
        File.Delete(Path.Combine(folder!, "timeline.txt"));
        var resumed = Environment.GetEnvironmentVariable("BLASTRIX_CAMPAIGN_FROM");
        if (resumed is { Length: > 0 }) Copy(Path.Combine(folder!, resumed), saves);
        Launch();
        if (resumed is not { Length: > 0 }) KeepSave("act1");
        TakeOver();
        player.Timeline.Written += Write;
        try
        {
            PlayToTheCore();
        }
        catch
        {
            KeepSave("stuck");
            Write($"Stuck on {Whereabouts}, in {player.Doing?.GetType().Name}.");
            throw;
        }
        Write(player.Timeline.Summary());
    }

    /// <summary>The socket counts as done whenever its gate is not loaded, so it marks no progress.</summary>
    static IEnumerable<StoryStop> Milestones => StoryRoute.Prologue.Concat(StoryRoute.Stops).Where(stop => stop.Name != StoryRoute.Socket);

    static string Whereabouts => PlayerStatus.HasUnit ? $"{DS_MapLoad.GlobalSingle.ActiveMap?.name} at {PlayerStatus.Position:0.0}" : "the way to a map";

    void PlayToTheCore()
    {
        var ahead = Milestones.Where(stop => !stop.IsDone()).ToList();
        var (lastStop, quitTime, savedRound) = (0f, NextQuitTime(), 0);
        while (ahead is [.., { Name: "ReachCore" }])
        {
            for (var frame = 0; frame < 30; frame++)
            {
                player.Tick();
                game.Frames();
            }
            if (!PlayerStatus.IsInRun && !PlayerStatus.IsAtBase) continue;

            foreach (var stop in ahead.FindAll(stop => stop.IsDone()))
            {
                ahead.Remove(stop);
                lastStop = player.Timeline.Seconds;
                Write($"{lastStop / 60,6:0.0} == {stop.Name}, at level {PlayerStatus.Level} with Power {PlayerStatus.Power:0}");
                KeepSave(stop.Name);
                if (Array.IndexOf(actOpeners, stop.Name) is >= 0 and var index) KeepSave($"act{index + 2}");
            }
            if (PlayerStatus.IsAtBase && savedRound != player.Timeline.Round.Number)
            {
                savedRound = player.Timeline.Round.Number;
                KeepSave("latest");
            }
            if (player.Timeline.Seconds > quitTime)
            {
                Restart();
                quitTime = player.Timeline.Seconds + NextQuitTime();
            }
            Assert.True(player.Timeline.Seconds < lastStop + LongestStop, $"The story has stood still for {LongestStop / 60} minutes.");
        }
    }

    float NextQuitTime() => dice.Next(ShortestSession, LongestSession);

    void Restart()
    {
        Write($"{player.Timeline.Seconds / 60,6:0.0} -- quits on {Whereabouts}");
        var before = Progress();
        Quit();
        Launch();
        Assert.Equal(before, Progress());
        TakeOver();
    }

    void TakeOver() => player = new(player) { Destination = Milestones.FirstOrDefault(stop => !stop.IsDone())?.Map };

    void Launch()
    {
        Start();
        Log.Written += entry => { if (entry.IsError) Write($"Error: {entry.Text}"); };
        Assert.True(game.Until(() => PlayerStatus.IsInRun || PlayerStatus.IsAtBase, 30), "The game does not start.");
    }

    /// <summary>What a restart must not change.</summary>
    static List<string> Progress() =>
    [
        $"{PlayerStatus.Coins} coins", $"level {PlayerStatus.Level}",
        .. BRIXPlayerHelper_Upgrade.AllUpgradableAttributes.Select(item => $"{item.name} {item.GetCountInDefaultInventory()}"),
        .. PlayerStatus.UnlockedSpecialBombs.Select(bomb => bomb.name),
        .. Milestones.Where(stop => stop.IsDone()).Select(stop => stop.Name),
    ];

    void KeepSave(string name)
    {
        SaveStore.Local.Flush();
        var target = Path.Combine(folder!, name);
        if (Directory.Exists(target)) Directory.Delete(target, recursive: true);
        Copy(saves, target);
    }

    static void Copy(string from, string to)
    {
        Directory.CreateDirectory(to);
        foreach (var file in Directory.GetFiles(from)) File.Copy(file, Path.Combine(to, Path.GetFileName(file)));
        foreach (var inner in Directory.GetDirectories(from)) Copy(inner, Path.Combine(to, Path.GetFileName(inner)));
    }

    static void Write(string line)
    {
        Console.WriteLine(line);
        File.AppendAllLines(Path.Combine(folder!, "timeline.txt"), [line]);
    }

    sealed class CampaignFactAttribute : FactAttribute
    {
        public CampaignFactAttribute() => Skip = folder is null ? "Run it with ./test --campaign." : null;
    }
}
