using System.ComponentModel;
using System.Diagnostics;

namespace Engine;

/// <summary>Opens web pages in the player's browser.</summary>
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
        try { (Launcher ?? Launch)(page); }
        catch (Win32Exception error) { Log.Warning($"Cannot open {page}: {error.Message}"); }
    }

    static void Launch(Uri page) => Process.Start(new ProcessStartInfo(page.AbsoluteUri) { UseShellExecute = true })?.Dispose();
}
