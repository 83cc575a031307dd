using System.ComponentModel;
using System.Diagnostics;

namespace Engine;

/// <summary>Shows notifications on the desktop, if it has a program for them.</summary>
public static class DesktopNotifications
{
    public static async Task<bool> Show(GameNotification notification)
    {
        if (!OperatingSystem.IsLinux()) return false;
        // Pass each argument separately, so that no text can be interpreted as an option or a command.
        var start = new ProcessStartInfo("notify-send") { RedirectStandardError = true };
        foreach (var argument in (string[])["--app-name", App.Name, "--", notification.Title, notification.Body])
            start.ArgumentList.Add(argument);
        try
        {
            using var process = Process.Start(start);
            if (process is null) return false;
            await process.WaitForExitAsync();
            return process.ExitCode == 0;
        }
        catch (Win32Exception) { return false; } // the program does not exist
    }
}
