using System.Diagnostics;
using Engine;

namespace Benchmarks;

static class StartRows
{
    /// <summary>The best of several times from starting a program to its first frame on the screen.</summary>
    static double FirstFrame(string program, bool emptyCache = false, params string[] arguments)
    {
        var best = double.MaxValue;
        for (var round = 0; round < 5; round++)
        {
            if (emptyCache && Directory.Exists(PictureCache)) Directory.Delete(PictureCache, recursive: true);
            var began = Stopwatch.GetTimestamp();
            Run(program, "quit\ndraw on", [.. arguments, "--verbose"], running =>
            {
                while (!running.StandardOutput.ReadLine()!.Contains(WindowHost.FirstFrameMessage)) { }
                best = Math.Min(best, Stopwatch.GetElapsedTime(began).TotalSeconds);
            });
        }
        return best;
    }

    /// <summary>Lets a program play a script in its window; on a virtual screen where there is no other.</summary>
    static void Run(string program, string commands, string[] arguments, Action<Process> watch)
    {
        var script = Path.GetTempFileName();
        File.WriteAllText(script, commands);
        using var running = Process.Start(new ProcessStartInfo("dotnet", [program, .. arguments, "--play", script]) { RedirectStandardOutput = true })!;
        watch(running);
        running.StandardOutput.ReadToEnd();
        running.WaitForExit();
        File.Delete(script);
        if (running.ExitCode != 0) throw new InvalidOperationException($"{program} ended with an error.");
    }

    static string PictureCache => Path.Combine(Folders.Cache, "pictures");

    static string Beside(string assembly) => Path.Combine(AppContext.BaseDirectory, assembly + ".dll");

    [Row("from start to the first drawn frame, art cached", 1.2, Unit.Seconds)]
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

    /// <summary>The scripted player plays on from the start of act 3 in the real window, which draws twice in ten seconds of play.</summary>
    [Rows]
    static Reading[] MemoryOfAnHour()
    {
        Engine.Tests.VirtualScreen.Require();
        var hour = Enumerable.Range(1, 360)
            .Select(step => $"autoplay {step / 6f}\ndraw on\nwait 2 frames\ndraw off\n{(step % 60 == 0 ? "memory\nwait 1\n" : "")}");
        var samples = new List<(double Used, double Taken, double Process)>();
        Run(Beside("Blastrix.Desktop"), $"from-act 3\ntimeout 600\n{string.Concat(hour)}quit", ["--size", "1280x720"], running =>
        {
            while (running.StandardOutput.ReadLine() is { } line)
            {
                if (line.Split(' ') is not ["Memory:", var used, var taken]) continue;
                running.Refresh();
                samples.Add((double.Parse(used), double.Parse(taken), running.WorkingSet64));
            }
        });
        // A software driver keeps the textures, and its own compiler, inside the process.
        return [Of("after an hour of play: the game's objects and pixels", sample => sample.Used),
            Of("after an hour of play: the heap that holds them", sample => sample.Taken),
            Of("after an hour of play: the process, with its graphics driver", sample => sample.Process)];

        Reading Of(string work, Func<(double Used, double Taken, double Process), double> bytes) => new(work, bytes(samples[^1]), 500, Unit.Megabytes,
            $"every ten minutes: {string.Join(", ", samples.Select(sample => $"{bytes(sample) / 1e6:0}"))}");
    }

    [Row("start with an empty window", Reading.NoLimit, Unit.Seconds)]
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
        Log.IsVerbose = true;
        host.Run();
    }
}
