using Engine;

namespace Blastrix.Tests;

/// <summary>
/// <c>./test --campaign</c>: the scripted player plays from a new save to the core, with the whole tutorial and without any help. It is
/// skipped by default, because it takes many minutes. The timeline, a trace and the saves are written to the folder in BLASTRIX_CAMPAIGN.
/// </summary>
public class CampaignTests : GameStart
{
    /// <summary>
    /// The frame rate of a slow computer: the physics runs the same number of steps, and everything else takes half the time.
    /// </summary>
    const int FramesASecond = 30;
    const int ShortestSession = 60, LongestSession = 25 * 60;
    /// <summary>If the player makes no progress in the story or in Power for this many seconds, they are stuck.</summary>
    const int LongestStandstill = 25 * 60;

    /// <summary>Who uses the extras plays this many minutes a day, because many of them are free once a day.</summary>
    const int MinutesADay = 35;

    static readonly string? folder = Environment.GetEnvironmentVariable("BLASTRIX_CAMPAIGN");
    public static bool IsAskedFor => folder is not null;
    static readonly bool usesExtras = Environment.GetEnvironmentVariable("BLASTRIX_EXTRAS") == "use";

    /// <summary>The first stop of each act from 2 to 6.</summary>
    static readonly string[] actOpeners = ["EnergyCellStory", "BringEnergyCell", "RazivodStory", "RocketStory", "FindLavaSkin"];

    readonly Queue<string> dueSaves = [];
    ScriptedPlayer player = null!;
    StreamWriter turns = null!;
    List<StoryStop> ahead = [];
    (float Time, float Power) lastProgress;
    (int Frame, bool IsKill) interruption;
    float startOfDay;

    [Fact(Skip = "Run it with ./test --campaign.", SkipUnless = nameof(IsAskedFor))]
    public void The_scripted_player_gets_from_a_new_save_to_the_core()
    {
        Directory.CreateDirectory(folder!);
        File.Delete(PathOf("timeline.txt"));
        using var turns = this.turns = File.CreateText(PathOf("turns.txt"));
        (isNewcomer, consent) = (true, null);
        var from = Environment.GetEnvironmentVariable("BLASTRIX_CAMPAIGN_FROM");
        if (from is { Length: > 0 }) Resume(from);
        else
        {
            ActSaves.Pack(saves, Simulation.StartDate, PathOf("act1.zip"));
            Launch();
            TakeOver();
        }
        player.Timeline.Written += Write;
        try
        {
            PlayToTheEnd();
        }
        catch (Exception error)
        {
            Write($"{Minute} Stuck on {Whereabouts}, in {player.Doing?.GetType().Name}, on the way to {ahead.FirstOrDefault()?.Name}: {error.Message}");
            Write($"turns.txt in {folder} shows what the player did; ./test --campaign latest plays it again from the last start.");
            throw;
        }
        finally
        {
            File.WriteAllLines(PathOf("events.jsonl"), EventJournal.FilesSoFar().SelectMany(File.ReadLines));
        }
        Write(player.Timeline.Summary());
        List<string> paceFaults = from is { Length: > 0 } ? [] : [.. player.Timeline.Acts.Faults()];
        paceFaults.ForEach(Write);
        if (Environment.GetEnvironmentVariable("BLASTRIX_PACE") == "strict") Assert.Empty(paceFaults);
        Assert.True(GlobalDataSets.GetDataSet<DS_TreasureBugStatPersistent>().CaughtTreasureBugCount > 0, "No treasure bug was caught.");
    }

    /// <summary>The socket counts as done whenever its gate is not loaded, so it is not used to measure progress.</summary>
    static IEnumerable<StoryStop> Milestones => StoryRoute.Prologue.Concat(StoryRoute.Stops).Where(stop => stop.Name != StoryRoute.Socket);

    static bool IsPlaying => PlayerStatus.IsInRun || PlayerStatus.IsAtBase;
    static string Whereabouts =>
        PlayerStatus.HasUnit ? $"{DS_MapLoad.GlobalSingle.ActiveMap?.name} at {PlayerStatus.Position:0.0}" : "the way to a map";
    string Minute => $"{player.Timeline.Seconds / 60,6:0.0}";

    void PlayToTheEnd()
    {
        ahead = [.. Milestones.Where(stop => !stop.IsDone())];
        while (ahead is [.., { Name: "ReachCore" }] || dueSaves.Count > 0)
        {
            player.Tick();
            game.Frames(1, 1f / FramesASecond);
            if (Clock.Frame >= interruption.Frame) Interrupt();
            else if (Clock.Frame % (FramesASecond / 2) == 0 && IsPlaying) WatchStory();
        }
    }

    void WatchStory()
    {
        foreach (var stop in ahead.FindAll(stop => stop.IsDone()))
        {
            ahead.Remove(stop);
            lastProgress.Time = player.Timeline.Seconds;
            Write($"{Minute} == {stop.Name}, at level {PlayerStatus.Level} with Power {PlayerStatus.Power:0}");
            dueSaves.Enqueue(Array.IndexOf(actOpeners, stop.Name) is >= 0 and var index ? $"act{index + 2}" : stop.Name);
        }
        if (PlayerStatus.Power > lastProgress.Power) lastProgress = (player.Timeline.Seconds, PlayerStatus.Power);
        Assert.True(player.Timeline.Seconds < lastProgress.Time + LongestStandstill,
            $"neither the story nor the Power ({PlayerStatus.Power:0}, with {PlayerStatus.Coins} coins) has moved for {LongestStandstill / 60} minutes.");

        // Each chapter starts from the save of the previous one, which is made when the player is about to dig again.
        if (dueSaves.Count == 0 || player.Doing?.GetType().Name != "StartRun" || !PlayerStatus.IsAtBase) return;
        Write($"{Minute} -- goes on from the save {dueSaves.Last()}");
        Restart(isKill: false, [.. dueSaves]);
        dueSaves.Clear();
    }

    void Interrupt()
    {
        Write($"{Minute} -- {(interruption.IsKill ? "is killed" : "quits")} on {Whereabouts}");
        Restart(interruption.IsKill, []);
    }

    void Restart(bool isKill, string[] keptAs)
    {
        var progress = isKill || !IsPlaying ? null : Progress();
        var coins = progress is null ? 0 : PlayerStatus.Coins;
        // Remove arrows to places that this player has given up, because they would confuse others who use the save.
        if (keptAs.Length > 0)
        {
            DS_MiniMapGlobalPersistent.GlobalSingle.SelectedNavigationContentIdsPerMap.Clear();
            DS_MiniMapGlobalPersistent.GlobalSingle.Save();
        }
        // While the next opponents are searched for, a start begins that challenge immediately.
        var isSearching =
            DS_CollectChallengeGlobalPersistent.GlobalSingle is { CurrentChallenge: not null, ChallengeRewardsCollected: true };
        if (isKill) Kill();
        else Quit();
        var isNextDay = usesExtras && player.Timeline.Seconds > startOfDay + MinutesADay * 60;
        if (isNextDay)
        {
            startOfDay = player.Timeline.Seconds;
            QuitAt = QuitAt.AddDays(1);
            Write($"{Minute} -- sleeps until {QuitAt:d MMMM}");
        }
        foreach (var name in keptAs.Append("latest"))
        {
            ActSaves.Pack(saves, QuitAt, PathOf($"{name}.zip"));
            player.Memory.Write(PathOf($"{name}.memory"));
        }

        var saved = SaveContents.InFolder(saves);
        Launch();
        TakeOver();
        // Logged errors only fail the test at its end, so that a single run finds all of them.
        if (!isNextDay && !isSearching)
            foreach (var change in SaveContents.Changes(saved, SaveContents.OfRunningGame()).Take(20))
                Log.Error($"A restart has changed {change}.");
        // A quit pays out prizes that are still on their way, so there may be more coins than before.
        if (PlayerStatus.Coins < coins) Log.Error($"A quit has lost {coins - PlayerStatus.Coins} coins.");
        foreach (var lost in progress?.Except(Progress()) ?? []) Log.Error($"A quit has lost: {lost}.");
    }

    void TakeOver()
    {
        player = new(player)
        {
            SpendsTickets = Environment.GetEnvironmentVariable("BLASTRIX_TICKETS") == "spend",
            UsesExtras = usesExtras,
        };
        player.TurnTaken += turns.WriteLine;
    }

    /// <summary>
    /// Continues a save of an earlier campaign with the scripted player's state at that time, or one of the saves in the repository.
    /// </summary>
    void Resume(string name)
    {
        var isOwn = File.Exists(PathOf($"{name}.zip"));
        Restore(isOwn ? PathOf($"{name}.zip") : ActSaves.ArchiveOf(int.Parse(name["act".Length..])));
        Launch();
        TakeOver();
        if (File.Exists(PathOf($"{name}.memory"))) player.Memory.Read(PathOf($"{name}.memory"));
    }

    void Launch()
    {
        var isNewGame = !File.Exists(Path.Combine(saves, "Default.save"));
        Start();
        Log.Written += entry => { if (entry.IsError) Write($"Error: {entry.Text}"); };
        if (isNewGame) Play("push AcceptAll");
        Assert.True(game.Until(() => IsPlaying, 30), "the game does not start.");

        // The seed depends on the date, so that a resumed campaign is interrupted at the same times.
        var dice = new Random(Simulation.Seed + (int)(QuitAt - Simulation.StartDate).TotalSeconds);
        interruption = (Clock.Frame + dice.Next(ShortestSession * FramesASecond, LongestSession * FramesASecond), dice.Next(2) == 0);
    }

    /// <summary>The progress, apart from coins, that must be kept after a clean quit, even if it has not been saved before.</summary>
    static List<string> Progress() =>
    [
        $"level {PlayerStatus.Level}",
        .. BRIXPlayerHelper_Upgrade.AllUpgradableAttributes.Select(item => $"{item.name} {item.GetCountInDefaultInventory()}"),
        .. PlayerStatus.UnlockedSpecialBombs.Select(bomb => bomb.name),
        .. Milestones.Where(stop => stop.IsDone()).Select(stop => stop.Name),
    ];

    static string PathOf(string file) => Path.Combine(folder!, file);

    static void Write(string line)
    {
        Console.WriteLine(line);
        File.AppendAllLines(PathOf("timeline.txt"), [line]);
    }
}
