namespace Engine;

/// <summary>The system's clipboard. Without a window, the game has its own.</summary>
public static class Clipboard
{
    static string _own = "";

    static Clipboard() => Statics.OnReset(() => (_own, Read, Write) = ("", null, null));

    /// <summary>Set by the window. Returns null if the clipboard holds no text.</summary>
    internal static Func<string?>? Read { get; set; }
    internal static Action<string>? Write { get; set; }

    public static string Text
    {
        get => Read is null ? _own : Read() ?? "";
        set
        {
            _own = value;
            Write?.Invoke(value);
        }
    }
}
