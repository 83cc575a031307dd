using System.Diagnostics;

namespace Benchmarks;

static class Measure
{
    /// <summary>Stores the result of measured work, so that the compiler cannot remove it.</summary>
    public static object? Keep;

    /// <summary>Returns the seconds of a single call: the fastest of several rounds after warming up.</summary>
    public static double Time(Action work, int rounds = 40)
    {
        for (var warm = Stopwatch.StartNew(); warm.ElapsedMilliseconds < 700;) work();
        return Fastest(work, rounds);
    }

    /// <summary>Like <see cref="Time"/>, but without warming up.</summary>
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
