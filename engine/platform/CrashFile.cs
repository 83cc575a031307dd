using System.Reflection;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Writes a report next to the saves when an exception ends the program.</summary>
public static class CrashFile
{
    public static void Write(object error, string folder)
    {
        var path = Path.Combine(folder, "crash.txt");
        try
        {
            Directory.CreateDirectory(folder);
            File.WriteAllLines(path,
            [
                $"Version {Assembly.GetEntryAssembly()?.GetName().Version?.ToString(3)} crashed at {DateTimeOffset.Now:O} on {RuntimeInformation.OSDescription}.",
                $"\n{error}\n\nThe last lines of the log:",
                .. Log.Recent.Select(entry => $"[{entry.Kind}] {entry.Message}"),
            ]);
            Console.Error.WriteLine($"The game has crashed. The report is in {path}.");
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Console.Error.WriteLine($"The game has crashed, and the report cannot be written: {failure.Message}");
        }
    }
}
