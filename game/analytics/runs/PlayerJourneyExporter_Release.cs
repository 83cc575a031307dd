using System.Globalization;
using System.Text;

namespace Blastrix;

/// <summary>Exports the records of all runs as a table.</summary>
public static class PlayerJourneyExporter_Release
{
    const string FileName = "BlastrixReleaseJourney.csv", OtherFileName = "BlastrixReleaseJourney.txt";

    public static string GetCSVText()
    {
        var columns = new CSVColumns();
        foreach (var run in DS_PlayerJourney.GlobalSingle.ReleaseStates) columns.ImportData(run);
        var data = columns.GetAllData();
        var text = new StringBuilder().AppendJoin(',', data.Keys).AppendLine();
        for (var row = 0; row < columns.Attempt.Count; row++) text.AppendJoin(',', data.Values.Select(column => column[row])).AppendLine();
        return text.ToString();
    }

    /// <summary>Writes the table beside the saves. Throws if that fails.</summary>
    public static void ExportToCSV() => File.WriteAllText(Path.Combine(Folders.Persistent, FileName), GetCSVText());

    /// <summary>Writes the table beside the saves and opens that folder. If that fails, tries other places.</summary>
    public static void ShareCSV()
    {
        var path = Path.Combine(Folders.Persistent, FileName);
        if (TrySaveTo(path))
        {
            Browser.ShowFolder(Folders.Persistent);
            return;
        }
        Log.Error("Could not write to " + path);
        foreach (var other in new[] { Path.Combine(Folders.Persistent, OtherFileName), Path.Combine(Folders.Temporary, FileName),
            Path.Combine(Folders.Temporary, OtherFileName) })
        {
            if (TrySaveTo(other)) return;
            Log.Error("Could not write to file " + other);
        }
    }

    static bool TrySaveTo(string savedPath)
    {
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(savedPath)!);
            File.WriteAllText(savedPath, GetCSVText());
            Log.Info("Saved to " + savedPath);
            return true;
        }
        catch (Exception error)
        {
            Log.Exception(error);
            return false;
        }
    }

    /// <summary>The table by columns.</summary>
    public class CSVColumns
    {
        public List<int> Attempt = [], CollectedCoin = [], CollectedMineCount = [];
        public List<string> CollectedItems = [];
        public List<int> BombUsageCount = [], GainedExp = [], PlayerLevel = [], MaxDepth = [], DepthChange = [], StartPlayTime = [],
            PlayTime = [];
        public List<int> PowerUpgradeLevel = [], CountUpgradeLevel = [], CargoUpgradeLevel = [];
        public List<int> SonarUsageCount = [], JumpUsageCount = [], HookUsageCount = [], FlyUsageCount = [];

        public void ImportData(JourneyReleaseState releaseStateData)
        {
            Attempt.Add(releaseStateData.Attempt);
            CollectedCoin.Add(releaseStateData.CollectedCoin);
            CollectedMineCount.Add(releaseStateData.CollectedMineCount);
            CollectedItems.Add(string.Concat(releaseStateData.CollectedItems.Keys.Select(item => item.Replace(',', '_') + "|")));
            BombUsageCount.Add(releaseStateData.BombUsageCount);
            GainedExp.Add(releaseStateData.GainedExp);
            PlayerLevel.Add(releaseStateData.PlayerLevel);
            MaxDepth.Add((int)MathF.Round(releaseStateData.MaxDepth));
            DepthChange.Add((int)MathF.Round(releaseStateData.DepthChange));
            StartPlayTime.Add((int)Math.Round(releaseStateData.StartPlayTime));
            PlayTime.Add((int)Math.Round(releaseStateData.PlayTime));
            PowerUpgradeLevel.Add(releaseStateData.PowerUpgradeLevel);
            CountUpgradeLevel.Add(releaseStateData.CountUpgradeLevel);
            CargoUpgradeLevel.Add(releaseStateData.CargoUpgradeLevel);
            SonarUsageCount.Add(releaseStateData.SonarUsageCount);
            JumpUsageCount.Add(releaseStateData.JumpUsageCount);
            HookUsageCount.Add(releaseStateData.HookUsageCount);
            FlyUsageCount.Add(releaseStateData.FlyUsageCount);
        }

        public Dictionary<string, List<string>> GetAllData() => new()
        {
            ["Attempt"] = GetColumnData(Attempt),
            ["CollectedCoin"] = GetColumnData(CollectedCoin),
            ["CollectedMineCount"] = GetColumnData(CollectedMineCount),
            ["CollectedItems"] = CollectedItems,
            ["BombUsageCount"] = GetColumnData(BombUsageCount),
            ["GainedExp"] = GetColumnData(GainedExp),
            ["PlayerLevel"] = GetColumnData(PlayerLevel),
            ["MaxDepth"] = GetColumnData(MaxDepth),
            ["DepthChange"] = GetColumnData(DepthChange),
            ["StartPlayTime"] = GetColumnData(StartPlayTime),
            ["PlayTime"] = GetColumnData(PlayTime),
            ["PowerUpgradeLevel"] = GetColumnData(PowerUpgradeLevel),
            ["CountUpgradeLevel"] = GetColumnData(CountUpgradeLevel),
            ["CargoUpgradeLevel"] = GetColumnData(CargoUpgradeLevel),
            ["SonarUsageCount"] = GetColumnData(SonarUsageCount),
            ["JumpUsageCount"] = GetColumnData(JumpUsageCount),
            ["HookUsageCount"] = GetColumnData(HookUsageCount),
            ["FlyUsageCount"] = GetColumnData(FlyUsageCount),
        };

        public List<string> GetColumnData(List<int> data) => [.. data.Select(value => value.ToString(CultureInfo.InvariantCulture))];
    }
}
