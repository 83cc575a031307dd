using System.Diagnostics;
using Blastrix;
using Engine;
using Norvane;

namespace Benchmarks;

static class PanelRows
{
    [Row("load and open the slowest panel", 50, Unit.Milliseconds)]
    static double Open() => InARun(game =>
    {
        EventRegistry.Raise("RequestRebase"); // at home no panel is loaded
        game.Seconds(5);
        var hold = new PanelHold(new SceneObject("Requester"));
        var slowest = 0d;
        foreach (var key in Assets.FindAll<LoadablePanelKey>())
        {
            // Panels that need data from their caller are only loaded.
            var start = Stopwatch.GetTimestamp();
            hold.Prepare(key);
            game.Frames();
            if (key.ID is "InGamePanel" or "HaulPanel" or "RunInventory") ToggleableRequestProvider.OpenToggleable(key);
            game.Frames(2);
            slowest = Math.Max(slowest, Stopwatch.GetElapsedTime(start).TotalSeconds);
            hold.Release();
        }
        return slowest;
    });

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
        game.Seconds(4); // all have set off and none has landed
        return BytesAFrame(game) - idle;
    });

    static long BytesAFrame(HeadlessHost game)
    {
        const int frames = 30;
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
