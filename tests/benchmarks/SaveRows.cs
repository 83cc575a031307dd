using System.Diagnostics;
using System.Numerics;
using Blastrix;
using Engine;
using Norvane;

namespace Benchmarks;

static class SaveRows
{
    class DS_Progress : DataSet<DS_Progress>
    {
        public int Level;
        public float Best = 31.5f;
        public string Name = "Ada";
        public DateTime Since;
        public Dictionary<string, int> Ores = Enumerable.Range(0, 20).ToDictionary(ore => $"Ore{ore}", ore => ore);
    }

    [Row("save 300 changed data sets in one pause, to the disk", 20, Unit.Milliseconds)]
    static double Pause()
    {
        using var game = new HeadlessHost();
        var folder = Directory.CreateTempSubdirectory("saves").FullName;
        Folders.Persistent = folder;
        _ = StaticUpdater.Instance;
        SaveServiceRegistery.RegisterSaveService(new KeyFileSaveService());

        var all = new List<DS_Progress>();
        for (var i = 0; i < 300; i++)
        {
            all.Add(new() { IsPersistent = true, InstallType = DataSetInstallType.Key, DefaultCategory = $"File{i % 5}" });
            GlobalDataSets.SetDataSet($"Progress{i}", all[i]);
        }
        var time = Measure.Time(() =>
        {
            foreach (var progress in all) progress.Level++;
            game.SetFocus(false);
            game.SetFocus(true);
        });
        Directory.Delete(folder, recursive: true);
        return time;
    }

    /// <summary>
    /// The deepest map: 25 tiles with an explosion every 1.5 units, and 5,000 pieces of ore. Three tiles have changed since the last save,
    /// which is more than 20 seconds of digging can reach.
    /// </summary>
    [Row("save a fully dug map during a run, on the main thread", 4, Unit.Milliseconds)]
    static double DugMap()
    {
        using var game = new HeadlessHost();
        var folder = Directory.CreateTempSubdirectory("saves").FullName;
        Log.ToConsole = false;
        Folders.Persistent = folder;
        Content.Load(Folders.Content, typeof(DataSet).Assembly, typeof(TerrainSaveDataset).Assembly);
        EventJournal.Install();
        Scenes.Load("Preload");
        if (!game.Until(() => BrixGameStateProvider.GameState != BlastrixGameState.None))
            throw new InvalidOperationException("The game does not start.");

        var tiles = Enumerable.Range(0, 25).Select(DugTile).ToArray();
        var ore = OnMap(new MineResourcePlacementPersistentDataset(), "Ore");
        for (var pack = 0; pack < 100; pack++)
            ore.PlacementSaveStatus.Add(new()
            {
                Positions = [.. Enumerable.Range(0, 50).Select(i => new Vector2(i * 0.9f, pack * -10.1f))], Healths = new float[50]
            });
        Save(tiles);

        var times = new List<double>();
        for (var round = 0; round < 40; round++)
        {
            SaveStore.Local.Flush();
            var start = Stopwatch.GetTimestamp();
            Save(tiles[..3]);
            SaveStore.Local.Tick();
            times.Add(Stopwatch.GetElapsedTime(start).TotalSeconds);
        }
        SaveStore.Local.Flush();
        Directory.Delete(folder, recursive: true);
        return times.Order().ElementAt(times.Count / 2);

        void Save((DS_CommandTile Cuts, TerrainSaveDataset Saved)[] changed)
        {
            foreach (var (cuts, saved) in changed)
            {
                saved.TakeFrom(cuts);
                saved.SaveData(null);
            }
            ore.SaveData(null);
            GlobalEvents.SaveAllGlobalPersistentData();
        }
    }

    /// <summary>Measures the main thread in the frame in which an upload starts, late in the story.</summary>
    [Row("collect the save for an upload, on the main thread", 1, Unit.Milliseconds)]
    static double Upload()
    {
        using var game = RealGame.Start("from-act 6\nwait 5");
        var files = GlobalDataSets.GetOrAddDataset<DS_CloudSaveFiles>();
        var times = new List<double>();
        for (var round = 0; round < 40; round++)
        {
            game.Frames(20);
            SaveStore.Local.Flush();
            var start = ThreadTime.Now;
            var reading = files.ReadAll();
            SaveStore.Local.Tick();
            times.Add(ThreadTime.Now - start);
            while (!reading.IsCompleted) game.Frames();
        }
        return times.Order().ElementAt(times.Count / 2);
    }

    static (DS_CommandTile, TerrainSaveDataset) DugTile(int tile)
    {
        var cuts = new DS_CommandTile();
        for (var row = 0; row < 28; row++)
            for (var column = 0; column < 32; column++)
            {
                var cut = new CutCommandArgs(new(column * 1.503f - 24, tile * -42 - row * 1.497f), new(2.4f), 0, Color.White,
                    row * column % 360);
                for (var cell = 0; cell < 2; cell++) cuts.AddCommand(cut, row / 4 * 8 + column / 4 + cell);
            }
        return (cuts, OnMap(new TerrainSaveDataset(), $"Tile{tile}"));
    }

    static T OnMap<T>(T data, string key) where T : DataSet
    {
        (data.IsPersistent, data.InstallType, data.Key, data.DefaultCategory) = (true, DataSetInstallType.Key, key, "DugMap");
        return data;
    }
}
