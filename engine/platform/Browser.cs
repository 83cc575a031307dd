using System.ComponentModel;
using System.Diagnostics;

namespace Engine;

/// <summary>Opens web pages in the player's browser, and folders in the file manager.</summary>
public static class Browser
{
    static Browser() => Statics.OnReset(() => Launcher = null);

    /// <summary>Replaces the system's browser in tests.</summary>
    public static Action<Uri>? Launcher { get; set; }

    /// <summary>Only accepts https, because the system would also run programs or open files. Failures are logged.</summary>
    public static void Open(string url)
    {
        if (!Uri.TryCreate(url, UriKind.Absolute, out var page) || page.Scheme != Uri.UriSchemeHttps)
        {
            Log.Error($"Cannot open \"{url}\": only https links are allowed.");
            return;
        }
        Launch(page);
    }

    /// <summary>Does nothing if it is not a folder, because the system would run a program.</summary>
    public static void ShowFolder(string path)
    {
        if (Directory.Exists(path)) Launch(new(Path.GetFullPath(path)));
    }

    static void Launch(Uri place)
    {
        try { (Launcher ?? Start)(place); }
        catch (Win32Exception error) { Log.Warning($"Cannot open {place}: {error.Message}"); }
    }

    static void Start(Uri place) => Process.Start(new ProcessStartInfo(place.AbsoluteUri) { UseShellExecute = true })?.Dispose();
}
