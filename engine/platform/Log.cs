using System.Collections.Concurrent;

namespace Engine;

public enum LogKind { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 }

/// <summary>One line of the log, with the object it is about.</summary>
public readonly record struct LogEntry(string Message, string Stack, LogKind Kind, EngineObject? Context)
{
    /// <summary>The same warning or error came from the same object a moment ago. Whatever stores lines should skip it.</summary>
    public bool IsRepeat { get; init; }

    public bool IsError => Kind is LogKind.Error or LogKind.Assert or LogKind.Exception;

    /// <summary>The message, followed for warnings and errors by the object's place in the scene.</summary>
    public string Text => Kind == LogKind.Log ? Message : Context switch
    {
        null => Message,
        Component { sceneObject: { } owner } component => $"{Message} [{component.GetType().Name} on {owner.Path}]",
        SceneObject owner => $"{Message} [{owner.Path}]",
        _ => $"{Message} [{Context}]",
    };
}

/// <summary>The developers' log. Listeners get every entry, on the thread that logs it.</summary>
public static class Log
{
    const int LinesKept = 100;
    /// <summary>A fault that stays away for more frames than this is reported anew.</summary>
    const int RepeatFrames = 120;
    const int FaultsRemembered = 1000;

    static readonly ConcurrentQueue<LogEntry> recent = new();
    static readonly Dictionary<string, int> lastFrameOf = [];
    static int errorCount;

    static Log() => Statics.OnReset(() =>
    {
        Written = null;
        ToConsole = true;
        IsVerbose = false;
        recent.Clear();
        lock (lastFrameOf) lastFrameOf.Clear();
        errorCount = 0;
    });

    public static event Action<LogEntry>? Written;

    public static bool ToConsole { get; set; } = true;

    /// <summary>Whether the console also gets informational lines, not only warnings and errors.</summary>
    public static bool IsVerbose { get; set; }

    /// <summary>How many errors, exceptions and failed assertions have been logged.</summary>
    public static int ErrorCount => errorCount;

    /// <summary>The last lines, without repeats, stacks and contexts.</summary>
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

    static void Write(string message, LogKind kind, EngineObject? context, string stack = "")
    {
        var entry = new LogEntry(message, stack, kind, context);
        var text = entry.Text;
        if (entry.IsError) Interlocked.Increment(ref errorCount);
        if (kind != LogKind.Log && NoteFault(text)) entry = entry with { IsRepeat = true };
        else
        {
            if (ToConsole) Print(text, kind, stack);
            recent.Enqueue(new(text, "", kind, null));
            if (recent.Count > LinesKept) recent.TryDequeue(out _);
        }

        if (Written is not { } listeners) return;
        if (stack == "" && kind != LogKind.Log && !entry.IsRepeat) entry = entry with { Stack = Environment.StackTrace };
        foreach (var listener in Delegate.EnumerateInvocationList(listeners))
            try { listener(entry); }
            catch (Exception error) { Console.Error.WriteLine(error); }
    }

    /// <summary>Returns true if the fault is a repeat.</summary>
    static bool NoteFault(string text)
    {
        lock (lastFrameOf)
        {
            var isRepeat = lastFrameOf.TryGetValue(text, out var frame) && Clock.Frame - frame <= RepeatFrames;
            if (lastFrameOf.Count >= FaultsRemembered) lastFrameOf.Clear();
            lastFrameOf[text] = Clock.Frame;
            return isRepeat;
        }
    }

    static void Print(string text, LogKind kind, string stack)
    {
        if (kind != LogKind.Log) Console.Error.WriteLine(stack == "" ? $"{kind}: {text}" : $"{kind}: {text}\n{stack}");
        else if (IsVerbose) Console.Out.WriteLine(text);
    }
}
