using System.Diagnostics;
using System.Globalization;
using System.Reflection;
using Engine;

namespace Benchmarks;

/// <summary>A piece of work whose cost is promised. The method returns what one go costs.</summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class RowAttribute(string work, string promise) : Attribute
{
    public string Work { get; } = work;
    public string Promise { get; } = promise;
}

/// <summary>
/// Prints every row beside what it may cost. Machines differ, so each line also says how often the yardstick, a fixed
/// piece of arithmetic timed right before it, would have run in the same time. Words on the command line choose rows.
/// </summary>
static class Program
{
    static void Main(string[] words)
    {
        if (words is [StartRows.EmptyWindow, ..])
        {
            StartRows.OpenAndQuit();
            return;
        }
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.CurrentCulture = CultureInfo.InvariantCulture;
        Console.WriteLine($"{"work",-58} {"takes",12}   {"may take",-12} yardsticks");
        foreach (var method in typeof(Program).Assembly.GetTypes().OrderBy(type => type.Name)
            .SelectMany(type => type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly)))
        {
            if (method.GetCustomAttribute<RowAttribute>() is not { } row) continue;
            if (words.Length > 0 && !words.Any(word => row.Work.Contains(word, StringComparison.OrdinalIgnoreCase))) continue;
            var yardstick = Measure.Time(Yardstick);
            var result = method.Invoke(null, null)!;
            Statics.Reset();
            Console.WriteLine(result is double seconds
                ? $"{row.Work,-58} {Written(seconds),12}   {row.Promise,-12} {seconds / yardstick:0.##}"
                : $"{row.Work,-58} {result,12}   {row.Promise,-12}");
        }
    }

    /// <summary>About 10 µs on a desktop machine.</summary>
    static void Yardstick()
    {
        var state = 1u;
        for (var i = 0; i < 10_000; i++) state = state * 1664525 + 1013904223 ^ state >> 13;
        Measure.Keep = state;
    }

    static string Written(double seconds) => seconds switch
    {
        < 1e-6 => $"{seconds * 1e9:0.#} ns",
        < 1e-3 => $"{seconds * 1e6:0.#} µs",
        < 1 => $"{seconds * 1e3:0.##} ms",
        _ => $"{seconds:0.##} s",
    };
}

static class Measure
{
    /// <summary>Takes what a measured piece of work came to, so that the compiler cannot leave it out.</summary>
    public static object? Keep;

    /// <summary>Seconds of one go: the best of several rounds, once everything is compiled.</summary>
    public static double Time(Action work, int rounds = 15)
    {
        for (var warm = Stopwatch.StartNew(); warm.ElapsedMilliseconds < 500;) work();
        var goes = 1;
        while (Round(work, goes) < 0.01 && goes < 1 << 24) goes *= 2;
        var best = double.MaxValue;
        for (var i = 0; i < rounds; i++) best = Math.Min(best, Round(work, goes) / goes);
        return best;
    }

    static double Round(Action work, int goes)
    {
        var start = Stopwatch.GetTimestamp();
        for (var i = 0; i < goes; i++) work();
        return Stopwatch.GetElapsedTime(start).TotalSeconds;
    }
}
