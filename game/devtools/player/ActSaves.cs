using System.IO.Compression;

namespace Blastrix;

/// <summary>
/// The saves at the beginning of each act of the story, created by the scripted player. They are archives in <c>tests/acts</c> of the
/// checkout; <c>./test --campaign --keep</c> replaces them.
/// </summary>
public static class ActSaves
{
    public const int Count = 6;

    const string DateEntry = "date.txt";

    /// <summary>
    /// Searches upwards, because <c>./play</c> publishes the program, with its own copy of the content, into the checkout.
    /// </summary>
    public static string ArchiveOf(int act)
    {
        var checkout = Directory.GetParent(Folders.Content);
        while (checkout is not null && !Directory.Exists(Path.Combine(checkout.FullName, "tests", "acts"))) checkout = checkout.Parent;
        if (checkout is null) throw new FileNotFoundException("The saves of the acts are only available in a checkout.");
        return Path.Combine(checkout.FullName, "tests", "acts", $"act{act}.zip");
    }

    /// <summary>Packs the save files without their backups, and the date at which the game continues.</summary>
    public static void Pack(string saves, DateTimeOffset date, string archive)
    {
        using var zip = new ZipArchive(File.Create(archive), ZipArchiveMode.Create);
        foreach (var file in Directory.GetFiles(saves, "*.save").Order(StringComparer.Ordinal))
            Add(Path.GetFileName(file), File.ReadAllBytes(file));
        Add(DateEntry, System.Text.Encoding.UTF8.GetBytes(date.ToString("O")));

        // With a fixed time stamp, the same save gives the same archive.
        void Add(string name, byte[] content)
        {
            var entry = zip.CreateEntry(name, CompressionLevel.SmallestSize);
            entry.LastWriteTime = Simulation.StartDate;
            using var stream = entry.Open();
            stream.Write(content);
        }
    }

    /// <summary>Extracts to an empty folder, and returns the date at which the game was saved.</summary>
    public static DateTimeOffset Unpack(string archive, string saves)
    {
        if (Directory.CreateDirectory(saves).EnumerateFiles("*.save").Any()) throw new IOException($"{saves} already holds a saved game.");
        ZipFile.ExtractToDirectory(archive, saves);
        var dateFile = Path.Combine(saves, DateEntry);
        var date = DateTimeOffset.Parse(File.ReadAllText(dateFile));
        File.Delete(dateFile);
        return date;
    }

    [PlayCommand("from-act")]
    static void BeginWith(int act)
    {
        if (act is < 1 or > Count) throw new FormatException($"the acts are 1 to {Count}.");
        if (GlobalDataSets.TryGetDataSet<InventoryData>(out _)) throw new FormatException("it must be the script's first line.");
        Lessons.AreSkipped = false;
        Simulation.SetDate(Unpack(ArchiveOf(act), Folders.Persistent));
    }
}
