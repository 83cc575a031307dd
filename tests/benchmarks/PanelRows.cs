using Blastrix;
using Engine;
using Norvane;

namespace Benchmarks;

static class PanelRows
{
    /// <summary>
    /// Late in the story, when the panels have the most contents. Each one is opened for the first time, which takes up to four frames.
    /// </summary>
    [Rows]
    static Reading[] Open()
    {
        using var game = RealGame.Start("from-act 6\ntimeout 200\nautoplay 0 Dig\nwait 1");
        var (opened, loaded) = (new List<(double Seconds, string Name)>(), new List<(double Seconds, string Name)>());
        var hands = new ScriptedPlayer().Hands;
        foreach (var name in Objects.FindAll<Button>().Select(button => button.name)
            .Where(name => name != "Dig" && hands.CanPush(name)).ToList())
        {
            var pressed = Objects.FindAll<Button>()
                .Find(button => button.name == name && OnScreen.ObstacleToPressing(button.transform) is null);
            if (pressed is null) continue;
            var seconds = Cost(pressed.Click);
            game.Seconds(1);
            if (!hands.CanPush("Dig")) opened.Add((seconds, name));
            for (var tries = 0; tries < 5 && !hands.CanPush("Dig"); tries++) game.Play("tap Escape\nwait 1");
            if (!hands.CanPush("Dig")) game.Play("timeout 100\nautoplay 0 Dig");
        }

        // Panels that need data from their caller can only be loaded.
        var hold = new PanelHold(new SceneObject("Requester"));
        foreach (var key in Assets.FindAll<LoadablePanelKey>())
        {
            loaded.Add((Cost(() => hold.Prepare(key)), key.name));
            hold.Release();
            game.Frames(2);
        }
        return [Slowest($"open the slowest of {opened.Count} panels at the base", opened),
            Slowest($"load the slowest of all {loaded.Count} panels", loaded)];

        double Cost(Action begin)
        {
            var start = ThreadTime.Now;
            begin();
            game.Frames(4);
            return ThreadTime.Now - start;
        }

        static Reading Slowest(string work, List<(double Seconds, string Name)> panels) =>
            new(work, panels.Max().Seconds, 50, Unit.Milliseconds,
                string.Join(", ", panels.OrderDescending().Take(6).Select(panel => $"{panel.Name} {panel.Seconds * 1e3:0}")));
    }

    [Row("memory that 40 flying icons add to a frame", 0, Unit.Bytes)]
    static double Flight() => InARun(game =>
    {
        var start = GlobalDataSets.GetDataSet<DS_Canvas>().CanvasRect;
        var idle = BytesAFrame(game);
        GlobalServices.GetService<ICurveMotionItemSpawner>().SpawnItem(new()
        {
            OrientatingArgs = new() { OrientateToCurve = true },
            MovementArgs = new() { SpawnTransform = start, SpeedMultiplier = 0.25f },
            ItemFlowArgs = new() { GivenItems = [new(DS_BlastrixCurrencyProvider.CoinKey, 40)], SpawnCountRange = new(40, 40) },
        });
        game.Seconds(4); // all have started and none has arrived
        return BytesAFrame(game) - idle;
    });

    static long BytesAFrame(HeadlessHost game)
    {
        const int frames = 60; // a whole second, because the minimap checks for new places once per second
        var before = GC.GetAllocatedBytesForCurrentThread();
        game.Frames(frames);
        return (GC.GetAllocatedBytesForCurrentThread() - before) / frames;
    }

    static T InARun<T>(Func<HeadlessHost, T> measure)
    {
        using var game = new HeadlessHost();
        Log.ToConsole = false;
        var saves = Directory.CreateTempSubdirectory("panels");
        Folders.Persistent = saves.FullName;
        Content.Load(Folders.Content, typeof(Actor).Assembly, typeof(DS_MapLoad).Assembly);
        EventJournal.Install();
        Scenes.Load("Preload");
        game.Until(() => BRIXPlayerHelper_Blastrix.BlastrixActor is { IsRunning: true }, 20);
        game.Seconds(3);
        PlayScript.Parse("click DenyAll").Start();
        game.Seconds(5);
        var result = measure(game);
        game.Quit();
        saves.Delete(recursive: true);
        return result;
    }
}
