using System.Diagnostics;
using System.Runtime;
using Engine;

namespace Benchmarks;

/// <summary>
/// Runs frames without drawing and measures the time that each takes on the main thread. With BLASTRIX_FRAMES=8, prints all frames over 8
/// ms with their times on the system's monotonic clock, so that they can be found in a profile.
/// </summary>
sealed class FrameLog(HeadlessHost game)
{
    const double FrameLimit = 4, LongestFrameLimit = 16;

    static readonly double printedAbove =
        double.TryParse(Environment.GetEnvironmentVariable("BLASTRIX_FRAMES"), out var ms) ? ms / 1e3 : double.MaxValue;

    readonly List<Frame> frames = [];

    /// <summary>The current activity, for the remark about the longest frame.</summary>
    public string Scene { get; set; } = "";

    /// <param name="first">Work that counts as part of the frame.</param>
    public void Run(Action? first = null)
    {
        var (began, before) = (Stopwatch.GetElapsedTime(0), Now());
        first?.Invoke();
        game.Frames();
        var after = Now();
        frames.Add(new(Scene, after.Seconds - before.Seconds, after.Compiling - before.Compiling, after.Collecting - before.Collecting,
            after.Bytes - before.Bytes));
        if (frames[^1].Seconds <= printedAbove) return;
        var span = $"from {began.TotalSeconds:0.00000} to {Stopwatch.GetElapsedTime(0).TotalSeconds:0.00000}";
        Console.WriteLine($"    frame {frames.Count}: {frames[^1].Seconds * 1e3:0.#} ms, {frames[^1]} {span}");
    }

    public void Play(string commands) => RealGame.Play(commands, () => Run());

    public Reading Mean(string work) => new(work, frames.Average(frame => frame.Seconds), FrameLimit, Unit.Milliseconds,
        $"99 in 100 under {Percentile(99) * 1e3:0.#} ms");

    public Reading Longest(string work)
    {
        var longest = frames.MaxBy(frame => frame.Seconds);
        return new(work, longest.Seconds, LongestFrameLimit, Unit.Milliseconds, longest.ToString());
    }

    public Reading Sum(string work, double milliseconds) => new(work, frames.Sum(frame => frame.Seconds), milliseconds, Unit.Milliseconds);

    double Percentile(int percent) => frames.Select(frame => frame.Seconds).Order().ElementAt(frames.Count * percent / 100);

    static Frame Now() => new("", ThreadTime.Now, JitInfo.GetCompilationTime(currentThread: true), GC.GetTotalPauseDuration(),
        GC.GetAllocatedBytesForCurrentThread());

    readonly record struct Frame(string Scene, double Seconds, TimeSpan Compiling, TimeSpan Collecting, long Bytes)
    {
        public override string ToString() =>
            $"{Scene} (compiler {Compiling.TotalMilliseconds:0.#} ms, collector {Collecting.TotalMilliseconds:0.#} ms, {Bytes / 1000} KB)"
                .TrimStart();
    }
}
