using System.Globalization;
using System.Text.Json;

namespace Blastrix;

/// <summary>
/// Notes what happens in the game, in a file on this computer with one JSON record a line. It stands for the services that
/// games report to, and writes only what the player has agreed to.
/// </summary>
public static class EventJournal
{
    /// <summary>In bytes; a longer journal is put aside at the next start.</summary>
    const int Longest = 1 << 20;

    static readonly SortedDictionary<string, string> _dimensions = [];

    static EventJournal() => Statics.OnReset(_dimensions.Clear);

    public static string FilePath => Path.Combine(Folders.Persistent, "events.jsonl");

    /// <summary>Begins a new run of the game.</summary>
    public static void Begin()
    {
        Guarded(() =>
        {
            if (File.Exists(FilePath) && new FileInfo(FilePath).Length > Longest) File.Move(FilePath, FilePath + ".old", overwrite: true);
        });
        Write("start");
    }

    /// <summary>Stands beside every event from now on, to tell groups of players apart.</summary>
    public static void SetDimension(string name, string value) => _dimensions[name] = value;

    public static void Write(string happening)
    {
        if (DataSetRegistry<DS_UserConsent_Persistent>.TryGetGlobalData() is not { AnalyticsConsentGranted: true }) return;
        var entry = new Dictionary<string, string> { ["time"] = Clock.UtcTime.ToString("O", CultureInfo.InvariantCulture), ["event"] = happening };
        foreach (var (name, value) in _dimensions) entry[name] = value;
        Guarded(() => File.AppendAllText(FilePath, JsonSerializer.Serialize(entry) + '\n'));
    }

    static void Guarded(Action work)
    {
        try { work(); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { Log.Warning("The journal of events cannot be written: " + error.Message); }
    }
}
