using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Keeps the display on. Each call counts as input by the player, so nothing must be undone when the game ends.</summary>
static partial class DisplaySleep
{
    /// <summary>In seconds, between two calls. Systems wait for at least a minute before they switch the display off.</summary>
    public const int Interval = 30;

    const string X11 = "libX11.so.6", Kernel = "kernel32.dll";
    const uint DisplayRequired = 2;

    public static void Postpone()
    {
        if (OperatingSystem.IsWindows()) SetThreadExecutionState(DisplayRequired);
        else if (OperatingSystem.IsMacOS()) PostponeOnMac();
        else if (NativeLibrary.TryLoad(X11, out _)) PostponeOnX11();
    }

    static void PostponeOnMac()
    {
        try { Process.Start("caffeinate", ["-d", "-t", $"{Interval + 10}"]).Dispose(); }
        catch (Win32Exception error) { Log.Warning($"Cannot keep the display on: {error.Message}"); }
    }

    static void PostponeOnX11()
    {
        var display = XOpenDisplay(0);
        if (display == 0) return;
        XResetScreenSaver(display);
        XCloseDisplay(display);
    }

    [LibraryImport(Kernel)] private static partial uint SetThreadExecutionState(uint state);
    [LibraryImport(X11)] private static partial nint XOpenDisplay(nint name);
    [LibraryImport(X11)] private static partial int XResetScreenSaver(nint display);
    [LibraryImport(X11)] private static partial int XCloseDisplay(nint display);
}
