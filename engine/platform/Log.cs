using System.Collections.Concurrent;

namespace Engine;

public enum LogKind { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 }

/// <summary>An entry of the log, with the object that it refers to.</summary>
public readonly record struct LogEntry(string Message, string Stack, LogKind Kind, EngineObject? Context)
{
    /// <summary>True if the same object has just logged the same warning or error. Code that stores entries should skip it.</summary>
    public bool IsRepeat { get; init; }

    public bool IsError => Kind is LogKind.Error or LogKind.Assert or LogKind.Exception;

    /// <summary>The message. For warnings and errors, it includes the object's path in the scene.</summary>
    public string Text => Kind == LogKind.Log ? Message : Context switch
    {
        null => Message,
        Component { sceneObject: { } owner } component => $"{Message} [{component.GetType().Name} on {owner.Path}]",
        SceneObject owner => $"{Message} [{owner.Path}]",
        _ => $"{Message} [{Context}]",
    };
}

/// <summary>The log for developers. Listeners receive every entry on the thread that logs it.</summary>
public static class Log
{
    const int LinesKept = 100;
    /// <summary>After this many frames without it, an error is no longer treated as a repeat.</summary>
    const int RepeatFrames = 120;
    const int FaultsRemembered = 1000;

    static readonly ConcurrentQueue<LogEntry> _recent = new();
    static readonly Dictionary<string, int> _lastFrameOf = [];
    static int _errorCount;

    static Log() => Statics.OnReset(() =>
    {
        Written = null;
        ToConsole = true;
        IsVerbose = false;
        _recent.Clear();
        lock (_lastFrameOf) _lastFrameOf.Clear();
        _errorCount = 0;
    });

    public static event Action<LogEntry>? Written;

    public static bool ToConsole { get; set; } = true;

    /// <summary>Whether informational entries are also written to the console. By default, it only gets warnings and errors.</summary>
    public static bool IsVerbose { get; set; }

    /// <summary>The number of errors, exceptions and failed assertions so far.</summary>
    public static int ErrorCount => _errorCount;

    /// <summary>The latest entries, without repeats, stack traces and contexts.</summary>
    public static IReadOnlyCollection<LogEntry> Recent => _recent;

    public static void Info(string message, EngineObject? context = null) => Write(message, LogKind.Log, context);
    public static void Warning(string message, EngineObject? context = null) => Write(message, LogKind.Warning, context);
    public static void Error(string message, EngineObject? context = null) => Write(message, LogKind.Error, context);

    public static void Assert(bool condition, string message, EngineObject? context = null)
    {
        if (!condition) Write(message, LogKind.Assert, context);
    }

    public static void Exception(Exception error, EngineObject? context = null) =>
        Write($"{error.GetType().Name}: {error.Message}", LogKind.Exception, context, error.ToString());

    static void Write(string message, LogKind kind, EngineObject? context, string stack = "")
    {
        var entry = new LogEntry(message, stack, kind, context);
        var text = entry.Text;
        if (entry.IsError) Interlocked.Increment(ref _errorCount);
        if (kind != LogKind.Log && NoteFault(text)) entry = entry with { IsRepeat = true };
        else
        {
            if (ToConsole) Print(text, kind, stack);
            _recent.Enqueue(new(text, "", kind, null));
            if (_recent.Count > LinesKept) _recent.TryDequeue(out _);
        }

        if (Written is not { } listeners) return;
        if (stack == "" && kind != LogKind.Log && !entry.IsRepeat) entry = entry with { Stack = Environment.StackTrace };
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            try { listener(entry); }
            catch (Exception error) { Console.Error.WriteLine(error); }
    }

    /// <summary>Returns true if the error is a repeat.</summary>
    static bool NoteFault(string text)
    {
        lock (_lastFrameOf)
        {
            var isRepeat = _lastFrameOf.TryGetValue(text, out var frame) && Clock.Frame - frame <= RepeatFrames;
            if (_lastFrameOf.Count >= FaultsRemembered) _lastFrameOf.Clear();
            _lastFrameOf[text] = Clock.Frame;
            return isRepeat;
        }
    }

    static void Print(string text, LogKind kind, string stack)
    {
        if (kind != LogKind.Log) Console.Error.WriteLine(stack == "" ? $"{kind}: {text}" : $"{kind}: {text}\n{stack}");
        else if (IsVerbose) Console.Out.WriteLine(text);
    }
}
