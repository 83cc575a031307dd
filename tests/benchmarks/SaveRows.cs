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

    [Row("save 300 changed data sets in one pause, to the disk", "20 ms")]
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
}
