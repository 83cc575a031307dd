using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine.Tests;

/// <summary>Gives tests that open the real window a display: the one that is there, or a virtual one of their own.</summary>
static partial class VirtualScreen
{
    static Process? server;

    public static void Require()
    {
        if (!OperatingSystem.IsLinux() || server is not null || !string.IsNullOrEmpty(Environment.GetEnvironmentVariable("DISPLAY"))) return;
        try
        {
            server = Process.Start(new ProcessStartInfo("Xvfb", "-displayfd 1 -screen 0 1600x1400x24") { RedirectStandardOutput = true, RedirectStandardError = true })!;
        }
        catch (System.ComponentModel.Win32Exception)
        {
            throw new InvalidOperationException("This test opens a window and finds no display, nor Xvfb to make one. Install xvfb, as ./test does.");
        }
        AppDomain.CurrentDomain.ProcessExit += (_, _) => server.Kill();
        var number = server.StandardOutput.ReadLine() ?? throw new InvalidOperationException("Xvfb gives no display: " + server.StandardError.ReadToEnd());
        // The window package asks the system for the variable, which .NET keeps to itself.
        SetVariable("DISPLAY", ":" + number, 1);
    }

    [LibraryImport("libc", EntryPoint = "setenv", StringMarshalling = StringMarshalling.Utf8)]
    private static partial int SetVariable(string name, string value, int replace);
}
