using System.Globalization;
using System.Text.Json;

namespace Blastrix;

/// <summary>Writes analytics events to a file on this computer, one JSON object per line. Records only what the player has agreed to.</summary>
public sealed class EventJournal : IAnalytics
{
    /// <summary>In bytes. A longer journal is renamed at the next start.</summary>
    const int Longest = 1 << 20;

    readonly SortedDictionary<string, string> _properties = [];
    DateTime _lastEvent;

    public static string FilePath => Path.Combine(Folders.Persistent, "events.jsonl");

    public TimeSpan SessionTimeout { get; set; } = TimeSpan.MaxValue;

    public void Begin()
    {
        Guarded(() =>
        {
            if (File.Exists(FilePath) && new FileInfo(FilePath).Length > Longest) File.Move(FilePath, FilePath + ".old", overwrite: true);
        });
        _lastEvent = Clock.UtcTime;
        Write("start");
    }

    public void SetProperty(string name, string value) => _properties[name] = value;

    public void Write(string happening, params ReadOnlySpan<(string Name, object Value)> details)
    {
        if (DataSetRegistry<DS_UserConsent_Persistent>.TryGetGlobalData() is not { AnalyticsConsentGranted: true }) return;
        var now = Clock.UtcTime;
        var isNewSession = now - _lastEvent > SessionTimeout;
        _lastEvent = now;
        if (isNewSession) Write("session");

        var entry = new Dictionary<string, object> { ["time"] = now.ToString("O", CultureInfo.InvariantCulture), ["event"] = happening };
        foreach (var (name, value) in _properties) entry[name] = value;
        foreach (var (name, value) in details) entry[name] = value;
        Guarded(() => File.AppendAllText(FilePath, JsonSerializer.Serialize(entry) + '\n'));
    }

    static void Guarded(Action work)
    {
        try { work(); }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException) { Log.Warning("The journal of events cannot be written: " + error.Message); }
    }
}
