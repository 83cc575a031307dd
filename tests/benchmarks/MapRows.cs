using System.Numerics;
using Blastrix;
using Engine;
using Norvane;

namespace Benchmarks;

/// <summary>The real maps without a window. Times are those of the main thread, since the headless clock does not wait between frames.</summary>
static class MapRows
{
    static readonly string[] maps = ["Dozidirer", "Beach", "Moon", "FirstMap"];

    [Row("change the map, the slowest of twenty changes", 1, Unit.Seconds)]
    static double Change() => InGame(game => Enumerable.Range(0, 20).Max(change => GoTo(game, maps[change % maps.Length])));

    [Row("memory that twenty changes of the map leave behind", Reading.NoLimit, Unit.Kilobytes)]
    static double Memory() => InGame(game =>
    {
        var before = AfterChanges(8);
        return AfterChanges(20) - before;

        long AfterChanges(int count)
        {
            for (var change = 0; change < count; change++) GoTo(game, maps[change % maps.Length]);
            game.Seconds(10);
            return GC.GetTotalMemory(forceFullCollection: true);
        }
    });

    [Row("change the map to a fully dug Old Quarry", 1, Unit.Seconds)]
    static double LoadDug() => InGame(DigAndReturn);

    static T InGame<T>(Func<HeadlessHost, T> measure)
    {
        var folder = Directory.CreateTempSubdirectory("maps").FullName;
        try
        {
            using var game = new HeadlessHost();
            Log.ToConsole = false;
            Folders.Persistent = folder;
            Content.Load(Folders.Content, typeof(DataSet).Assembly, typeof(MapPlaces).Assembly);
            Scenes.Load("Preload");
            Play(game, "push AcceptAll\nmap FirstMap\nnolevels");
            return measure(game);
        }
        finally { Directory.Delete(folder, recursive: true); }
    }

    /// <summary>Up to the moment at which the ground under the unit is ready.</summary>
    static double GoTo(HeadlessHost game, string map)
    {
        var start = ThreadTime.Now;
        Play(game, "map " + map);
        game.Until(() => GlobalDataSets.GetDataSet<SignalingListMainBehaviourDataset>().SignalingList.Count == 0);
        return ThreadTime.Now - start;
    }

    /// <summary>Stores a blast every 1.5 units in all of the map.</summary>
    internal static double DigAndReturn(HeadlessHost game)
    {
        foreach (var actor in Objects.FindAll<CoreActor>())
        {
            if (!actor.TryGetDataSet<DS_TerrainTile>(out var tile)) continue;
            var (cuts, setup) = (actor.GetDataSet<DS_CommandTile>(), tile.CellInstantiateSetup);
            var cells = setup.InstantiateData.Select(setup.AreaOf).ToArray();
            for (var blast = 0; blast < 28 * 32; blast++)
            {
                var at = tile.BoundsCollider.Bounds.Min.XY() + new Vector2(blast % 32 + 0.5f, blast / 32 + 0.5f) * 1.5f;
                var cut = new CutCommandArgs(at, new(2.4f), 0, Color.White, blast % 360);
                for (var id = 0; id < cells.Length; id++)
                    if (cells[id].Overlaps(Rect.FromCenter(at, cut.CutSize))) cuts.AddCommand(cut, id);
            }
        }
        GlobalEvents.SaveAllGlobalPersistentData();
        GoTo(game, "Moon");
        return GoTo(game, "FirstMap");
    }

    static void Play(HeadlessHost game, string commands)
    {
        var script = PlayScript.Parse(commands);
        script.Start();
        while (!script.IsOver) game.Frames();
        if (script.HasFailed) throw new InvalidOperationException($"The script failed: {commands}");
    }
}
