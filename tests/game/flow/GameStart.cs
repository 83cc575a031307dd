using Engine;
using Norvane.Tests;

namespace Blastrix.Tests;

/// <summary>The real game in a headless host, with a save folder of its own; it notes the moments of the flow as they are told.</summary>
public abstract class GameStart : IDisposable
{
    protected readonly string saves = Directory.CreateTempSubdirectory("flow").FullName;
    protected readonly List<string> trace = [];
    protected readonly List<string> errors = [];
    protected HeadlessHost game = null!;
    protected readonly TestBackend backend = new();

    /// <summary>The button that answers the question about the player's data, which comes with the first start; none lets it stand.</summary>
    protected string? consent = "AcceptAll";

    /// <summary>Whether a new game gets its lessons. Otherwise it begins in a run, with all of them done.</summary>
    protected bool isNewcomer;

    /// <summary>The date at which the next start goes on.</summary>
    protected DateTimeOffset QuitAt { get; private set; } = Simulation.StartDate;

    public void Dispose()
    {
        game.Dispose();
        Directory.Delete(saves, recursive: true);
        CheckLoggedErrors();
    }

    /// <summary>Starts the program, once more after a quit. Further content stands beside that of the game, or in place of a file of the same path.</summary>
    protected void Start(DateTime? now = null, params ContentFile[] more)
    {
        game = new();
        if (now is { } time) Clock.WallClock = () => new(time);
        else Simulation.SetDate(QuitAt);
        Lessons.AreSkipped = !isNewcomer;
        trace.Clear();
        Log.Written += entry => { if (entry.IsError) errors.Add(entry.Message); };
        Folders.Persistent = saves;
        GlobalServices.RegisterService<IAnalytics>(new EventJournal());
        backend.Install();
        GameContent.Load(more);
        foreach (var key in Assets.FindAll<EventKey>("signals/Application").Concat(Assets.FindAll<EventKey>("signals/GameMode")))
            if (!key.ID.StartsWith("Request", StringComparison.Ordinal)) EventRegistry.Register(key.ID, _ => trace.Add(key.ID));
        Scenes.Load("Preload");
        if (consent is null) return;
        Assert.True(game.Until(() => RuntimeInitializer.IsFinished), string.Join('\n', errors));
        Objects.FindAll<Button>().Find(button => button.name == consent)?.Click();
    }

    /// <summary>Starts from the save with which that act (1 to 6) begins, with the lessons on, and waits for the base or the run.</summary>
    protected void StartFromAct(int act)
    {
        Restore(ActSaves.ArchiveOf(act));
        Start();
        Assert.True(game.Until(() => PlayerStatus.IsInRun || PlayerStatus.IsAtBase, 30), "The game does not start.");
    }

    /// <summary>The next start continues the packed game.</summary>
    protected void Restore(string archive)
    {
        AllowError("Placement not found"); // ore may have been placed anew since the save was made
        (QuitAt, isNewcomer) = (ActSaves.Unpack(archive, saves), true);
    }

    /// <summary>Gives a new player three kinds of special bombs and a stock of default bombs, before the first run is packed.</summary>
    protected void StockUp()
    {
        Until("ApplicationPrepared");
        foreach (var (item, count) in new[] { ("TripleExplosion", 2), ("DynamiteLauncher", 4), ("C4Planter", 6), ("DefaultBombCharge", 100) })
            Assets.Find<ItemKeyProvider>(item)!.SetToDefaultInventory(count);
    }

    protected void Quit()
    {
        game.Quit();
        QuitAt = Clock.WallClock();
        game.Dispose();
    }

    /// <summary>Ends the game as a kill does: what was saved so far is on the disk, but there is no pause or quit that would save more.</summary>
    protected void Kill()
    {
        SaveStore.Local.Flush();
        QuitAt = Clock.WallClock();
        game.Dispose();
    }

    /// <summary>The next start takes the save for one of the first version, and runs all migrations.</summary>
    protected void MakeSaveOld()
    {
        var store = new SaveStore(saves);
        store.WriteAs(1);
        Assert.True(store.Flush());
    }

    /// <summary>After a restart: waits for the game, and sells the haul if the interrupted run happened to free any ore.</summary>
    protected void SellAnyHaul()
    {
        Assert.True(game.Until(() => PlayerStatus.IsInRun || PlayerStatus.IsAtBase, 30), "The game does not start.");
        game.Seconds(1);
        if (OnScreen.FindShowing("HaulPanel").Any()) Play("push Sell\nuntil gone HaulPanel\nwait 1");
    }

    /// <summary>Plays a script to its end; tests/tour/README.md lists the commands.</summary>
    protected void Play(string commands)
    {
        var script = PlayScript.Parse(commands);
        script.Start();
        while (!script.IsOver) game.Frames();
        Assert.False(script.HasFailed, errors.LastOrDefault());
    }

    /// <summary>Plays on to that moment and answers all that were told since the last one.</summary>
    protected string Until(string moment)
    {
        Assert.True(game.Until(() => trace.Contains(moment), 5), $"{moment} never comes after {string.Join(' ', trace)}. {string.Join('\n', errors)}");
        var text = string.Join(' ', trace);
        trace.Clear();
        return text;
    }
}
