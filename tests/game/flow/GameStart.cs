using Engine;
using Norvane.Tests;

namespace Blastrix.Tests;

/// <summary>The real game in a headless host with a temporary save folder. Records the events of the game flow.</summary>
public abstract class GameStart : IDisposable
{
    protected readonly string saves = Directory.CreateTempSubdirectory("flow").FullName;
    protected readonly List<string> trace = [];
    protected readonly List<string> errors = [];
    protected HeadlessHost game = null!;
    protected readonly TestBackend backend = new();

    /// <summary>The button that answers the data consent dialog, which is shown on the first start; null to leave it open.</summary>
    protected string? consent = "AcceptAll";

    /// <summary>The scene with which the game starts.</summary>
    protected string firstScene = "Preload";

    /// <summary>Whether a new game starts with the tutorial. Otherwise, the tutorial is completed and the game starts in a run.</summary>
    protected bool isNewcomer;

    /// <summary>The date at which the next start continues.</summary>
    protected DateTimeOffset QuitAt { get; set; } = Simulation.StartDate;

    public void Dispose()
    {
        game.Dispose();
        Directory.Delete(saves, recursive: true);
        CheckLoggedErrors();
    }

    /// <summary>
    /// Starts the program, also again after a quit. The additional content is added to the game's, and replaces files with the same path.
    /// </summary>
    protected void Start(DateTime? now = null, params ContentFile[] more)
    {
        game = new();
        if (now is { } time) Clock.WallClock = () => new(time);
        else Simulation.SetDate(QuitAt);
        Lessons.AreSkipped = !isNewcomer;
        trace.Clear();
        Log.Written += entry => { if (entry.IsError) errors.Add(entry.Message); };
        Folders.Persistent = saves;
        EventJournal.Install();
        backend.Install();
        GameContent.Load(more);
        foreach (var key in Assets.FindAll<EventKey>("signals/Application").Concat(Assets.FindAll<EventKey>("signals/GameMode")))
            if (!key.ID.StartsWith("Request", StringComparison.Ordinal)) EventRegistry.Register(key.ID, _ => trace.Add(key.ID));
        Scenes.Load(firstScene);
        if (consent is null) return;
        Assert.True(game.Until(() => RuntimeInitializer.IsFinished), string.Join('\n', errors));
        Objects.FindAll<Button>().Find(button => button.name == consent)?.Click();
    }

    /// <summary>
    /// Starts from the save at the beginning of that act (1 to 6), with the tutorial enabled, and waits for the base or the run.
    /// </summary>
    protected void StartFromAct(int act)
    {
        Restore(ActSaves.ArchiveOf(act));
        Start();
        Assert.True(game.Until(() => PlayerStatus.IsInRun || PlayerStatus.IsAtBase, 30), "The game does not start.");
    }

    /// <summary>Replaces the save for the next start by the archived game.</summary>
    protected void Restore(string archive)
    {
        AllowError("Placement not found"); // the ore may have been placed again since the save was made
        (QuitAt, isNewcomer) = (ActSaves.Unpack(archive, saves), true);
    }

    /// <summary>Gives a new player three kinds of special bombs and a supply of default bombs, before the first run is prepared.</summary>
    protected void StockUp()
    {
        Until("ApplicationPrepared");
        foreach (var (item, count) in new[] { ("TripleExplosion", 2), ("DynamiteLauncher", 4), ("C4Planter", 6),
            ("DefaultBombCharge", 100) })
            Item(item).SetToDefaultInventory(count);
    }

    protected void Quit()
    {
        game.Quit();
        QuitAt = Clock.WallClock();
        game.Dispose();
    }

    /// <summary>
    /// Ends the game as if it was killed: data that was already saved is kept, but there is no pause or quit event that would save more.
    /// </summary>
    protected void Kill()
    {
        SaveStore.Local.Flush();
        QuitAt = Clock.WallClock();
        game.Dispose();
    }

    /// <summary>Marks the save as one of the first version, so that the next start runs all migrations.</summary>
    protected void MakeSaveOld()
    {
        var store = new SaveStore(saves);
        store.WriteAs(1);
        Assert.True(store.Flush());
    }

    /// <summary>After a restart: waits for the game, and sells the haul if the interrupted run has collected any ore.</summary>
    protected void SellAnyHaul()
    {
        Assert.True(game.Until(() => PlayerStatus.IsInRun || PlayerStatus.IsAtBase, 30), "The game does not start.");
        game.Seconds(1);
        if (OnScreen.FindShowing("HaulPanel").Any()) Play("push Sell\nuntil gone HaulPanel\nwait 1");
    }

    /// <summary>Runs a play script to its end. The commands are listed in tests/tour/README.md.</summary>
    protected void Play(string commands)
    {
        var script = PlayScript.Parse(commands);
        script.Start();
        while (!script.IsOver) game.Frames();
        Assert.False(script.HasFailed, errors.LastOrDefault());
    }

    /// <summary>Continues until that event and returns all events since the last call.</summary>
    protected string Until(string moment)
    {
        Assert.True(game.Until(() => trace.Contains(moment), 5),
            $"{moment} never comes after {string.Join(' ', trace)}. {string.Join('\n', errors)}");
        var text = string.Join(' ', trace);
        trace.Clear();
        return text;
    }
}
