using System.Text;

namespace Norvane;

/// <summary>Collects the game's log for bug reports.</summary>
public static class LogCollection
{
    /// <summary>In characters. Above it, the older half of the lines is removed.</summary>
    const int LongestLog = 2_000_000;
    const string HeaderEnd = "----------------------------------------\n";

    static readonly StringBuilder _logBuilder = new();
    static long _end;
    static bool _isInitialized;

    static LogCollection() => Statics.OnReset(() =>
    {
        lock (_logBuilder) _logBuilder.Clear();
        _isInitialized = false;
        SessionId = null;
    });

    public static string? SessionId { get; private set; }

    /// <summary>The number of characters that have been logged since the start of the program. For <see cref="Clear"/>.</summary>
    public static long End
    {
        get { lock (_logBuilder) return _end; }
    }

    public static void Initialize()
    {
        if (_isInitialized) return;
        _isInitialized = true;
        PrepareHeader();
        Log.Written += HandleLog;
        StaticUpdater.onApplicationQuit += OnApplicationQuit;
    }

    public static string GetLogs()
    {
        lock (_logBuilder) return _logBuilder.ToString();
    }

    public static byte[] GetLogsAsBytes() => Encoding.UTF8.GetBytes(GetLogs());

    /// <summary>Inserts the player's message at the beginning.</summary>
    public static void PrependMessage(string? message)
    {
        if (string.IsNullOrEmpty(message)) return;
        lock (_logBuilder) _logBuilder.Insert(0, "--- Report Message ---\n" + message + "\n--- End of Report Message ---\n");
    }

    /// <summary>Begins a new session. Lines that were logged after the position <see cref="End"/> are kept.</summary>
    public static void Clear(long upTo = long.MaxValue)
    {
        string later;
        lock (_logBuilder)
        {
            later = _logBuilder.ToString(_logBuilder.Length - Later(), Later());
            _logBuilder.Clear();
        }
        PrepareHeader();
        lock (_logBuilder) _logBuilder.Append(later);

        int Later() => (int)Math.Clamp(_end - upTo, 0, _logBuilder.Length);
    }

    static void PrepareHeader()
    {
        SessionId = Guid.NewGuid().ToString();
        var device = Device.Facts;
        lock (_logBuilder) _logBuilder
            .Append($"--- Session Started: {DateTime.UtcNow:O} ---\n")
            .Append($"ID: {SessionId}\n")
            .Append($"Device: {device.Model}\n")
            .Append($"OS: {device.OperatingSystem}\n")
            .Append($"RAM: {device.SystemMemory} MB\n")
            .Append($"GPU: {device.GraphicsDevice}\n")
            .Append($"App Version: {device.ApplicationVersion}\n")
            .Append($"Engine Version: {device.EngineVersion}\n")
            .Append(HeaderEnd);
    }

    // Called on the thread that logs.
    static void HandleLog(LogEntry entry)
    {
        if (entry.IsRepeat) return;
        lock (_logBuilder)
        {
            var start = _logBuilder.Length;
            _logBuilder.Append($"[{DateTime.UtcNow:O}] [{entry.Kind}] {entry.Text}\n");
            if (entry.IsError) _logBuilder.Append(entry.Stack).Append('\n');
            _end += _logBuilder.Length - start;
            if (_logBuilder.Length > LongestLog) DropOlderHalf();
        }
    }

    static void DropOlderHalf()
    {
        var text = _logBuilder.ToString();
        var from = text.IndexOf(HeaderEnd, 0, text.Length / 2, StringComparison.Ordinal) is >= 0 and var end ? end + HeaderEnd.Length : 0;
        var to = text.IndexOf('\n', text.Length / 2) + 1;
        _logBuilder.Remove(from, to - from).Insert(from, "(older lines dropped)\n");
    }

    static void OnApplicationQuit()
    {
        Log.Written -= HandleLog;
        StaticUpdater.onApplicationQuit -= OnApplicationQuit;
        _isInitialized = false;
    }
}

/// <summary>The debug options that are switched on in the settings.</summary>
public static class DebugOptions
{
    public static bool CanPanelSignalsDebug { get; set; }
}
