using System.Collections.Concurrent;

namespace Engine;

public enum LogKind { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 }

/// <summary>One line of the log, with the object it speaks of.</summary>
public readonly record struct LogEntry(string Message, string Stack, LogKind Kind, EngineObject? Context);

/// <summary>What the game has to say to its makers. Listeners are called on the thread that logs.</summary>
public static class Log
{
    const int LinesKept = 100;

    static readonly ConcurrentQueue<LogEntry> recent = new();
    static int errorCount;

    static Log() => Statics.OnReset(() =>
    {
        Written = null;
        ToConsole = true;
        recent.Clear();
        errorCount = 0;
    });

    public static event Action<LogEntry>? Written;

    public static bool ToConsole { get; set; } = true;

    /// <summary>How many errors, exceptions and failed assertions have been logged.</summary>
    public static int ErrorCount => errorCount;

    /// <summary>The last lines, without stack and context.</summary>
    public static IReadOnlyCollection<LogEntry> Recent => recent;

    public static void Info(string message, EngineObject? context = null) => Write(message, LogKind.Log, context);
    public static void Warning(string message, EngineObject? context = null) => Write(message, LogKind.Warning, context);
    public static void Error(string message, EngineObject? context = null) => Write(message, LogKind.Error, context);

    public static void Assert(bool condition, string message, EngineObject? context = null)
    {
        if (!condition) Write(message, LogKind.Assert, context);
    }

    public static void Exception(Exception error, EngineObject? context = null) =>
        Write($"{error.GetType().Name}: {error.Message}", LogKind.Exception, context, error.ToString());

    static void Write(string message, LogKind kind, EngineObject? context, string? stack = null)
    {
        if (kind is not (LogKind.Log or LogKind.Warning)) Interlocked.Increment(ref errorCount);
        if (ToConsole)
        {
            var line = kind == LogKind.Log ? message : $"{kind}: {stack ?? message}";
            if (kind == LogKind.Log) Console.Out.WriteLine(line);
            else Console.Error.WriteLine(line);
        }
        recent.Enqueue(new(message, "", kind, null));
        if (recent.Count > LinesKept) recent.TryDequeue(out _);
        if (Written is not { } listeners) return;
        var entry = new LogEntry(message, stack ?? (kind == LogKind.Log ? "" : Environment.StackTrace), kind, context);
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            try { listener(entry); }
            catch (Exception error) { Console.Error.WriteLine(error); }
    }
}
