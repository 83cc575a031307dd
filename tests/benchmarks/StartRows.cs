using System.Diagnostics;
using Engine;

namespace Benchmarks;

static class StartRows
{
    /// <summary>Runs a program until it has drawn its first frame and ended; on a virtual screen where there is no other.</summary>
    static double FirstFrame(string program, bool emptyCache = false, params string[] arguments)
    {
        var script = Path.GetTempFileName();
        File.WriteAllText(script, "quit\ndraw on");
        var start = new ProcessStartInfo("dotnet", [program, .. arguments, "--play", script]) { RedirectStandardOutput = true };
        var best = double.MaxValue;
        for (var round = 0; round < 4; round++)
        {
            if (emptyCache && Directory.Exists(PictureCache)) Directory.Delete(PictureCache, recursive: true);
            var began = Stopwatch.GetTimestamp();
            using var running = Process.Start(start)!;
            running.StandardOutput.ReadToEnd();
            running.WaitForExit();
            if (running.ExitCode != 0) throw new InvalidOperationException($"{program} ended with an error.");
            best = Math.Min(best, Stopwatch.GetElapsedTime(began).TotalSeconds);
        }
        File.Delete(script);
        return best;
    }

    static string PictureCache => Path.Combine(Folders.Cache, "pictures");

    static string Beside(string assembly) => Path.Combine(AppContext.BaseDirectory, assembly + ".dll");

    [Row("from start to the first drawn frame, art cached, and out", 1.2, Unit.Seconds)]
    static double Game()
    {
        Engine.Tests.VirtualScreen.Require();
        return FirstFrame(Beside("Blastrix.Desktop"));
    }

    [Row("the very first start, with no picture cached", 2.5, Unit.Seconds)]
    static double FirstEver()
    {
        Engine.Tests.VirtualScreen.Require();
        return FirstFrame(Beside("Blastrix.Desktop"), emptyCache: true);
    }

    [Row("the picture cache on disk, once all art has been seen", 100, Unit.Megabytes)]
    static double CacheSize()
    {
        var folder = Directory.CreateTempSubdirectory("pictures");
        var art = new VectorArt(Path.Combine(Folders.Content, "art"), folder.FullName);
        Parallel.ForEach(art.Names, name => art.Rasterise(name, art.Frame(name).Density));
        var bytes = folder.GetFiles().Sum(file => file.Length);
        folder.Delete(recursive: true);
        return bytes;
    }

    [Row("start with an empty window", 0.3, Unit.Seconds)]
    static double Window()
    {
        Engine.Tests.VirtualScreen.Require();
        return FirstFrame(Beside("Benchmarks"), arguments: EmptyWindow);
    }

    public const string EmptyWindow = "--empty-window";

    /// <summary>What the row above starts.</summary>
    public static void OpenAndQuit()
    {
        using var host = new WindowHost("Empty", 800, 600, PlayScript.Parse("quit\ndraw on"));
        host.Run();
    }
}
