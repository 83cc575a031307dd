using System.ComponentModel;
using System.Diagnostics;

namespace Engine;

/// <summary>Opens web pages in the player's browser.</summary>
public static class Browser
{
    static Browser() => Statics.OnReset(() => Launcher = null);

    /// <summary>Takes the place of the system's browser, for tests.</summary>
    public static Action<Uri>? Launcher { get; set; }

    /// <summary>Accepts only https, since the system would as readily run a program or open a file. Failures are logged.</summary>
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
