using System.Diagnostics;

namespace Benchmarks;

static class Measure
{
    /// <summary>Takes what a measured piece of work came to, so that the compiler cannot leave it out.</summary>
    public static object? Keep;

    /// <summary>Seconds of one go: the best of several rounds, once everything is compiled.</summary>
    public static double Time(Action work, int rounds = 40)
    {
        for (var warm = Stopwatch.StartNew(); warm.ElapsedMilliseconds < 700;) work();
        return Fastest(work, rounds);
    }

    /// <summary>The same without warming up.</summary>
    public static double Fastest(Action work, int rounds = 15)
    {
        var goes = 1;
        while (Round(work, goes) < 0.004 && goes < 1 << 24) goes *= 2;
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
