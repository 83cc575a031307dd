using System.ComponentModel;
using System.Diagnostics;

namespace Engine;

/// <summary>Hands notifications to the desktop, where it has a program for that.</summary>
public static class DesktopNotifications
{
    public static async Task<bool> Show(GameNotification notification)
    {
        if (!OperatingSystem.IsLinux()) return false;
        // Each argument is passed on its own, so no text can become an option or a command.
        var start = new ProcessStartInfo("notify-send") { RedirectStandardError = true };
        foreach (var argument in (string[])["--app-name", "Blastrix", "--", notification.Title, notification.Body]) start.ArgumentList.Add(argument);
        try
        {
            using var process = Process.Start(start);
            if (process is null) return false;
            await process.WaitForExitAsync();
            return process.ExitCode == 0;
        }
        catch (Win32Exception) { return false; } // there is no such program
    }
}
