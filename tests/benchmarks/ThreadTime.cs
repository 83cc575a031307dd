using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Benchmarks;

/// <summary>A clock for single frames, which cannot be repeated until one runs undisturbed.</summary>
static class ThreadTime
{
    const int ThreadCpuClock = 3;

    /// <summary>Seconds that this thread has spent on a processor. Outside Linux it is the wall clock.</summary>
    public static double Now => OperatingSystem.IsLinux() && clock_gettime(ThreadCpuClock, out var time) == 0
        ? time.Seconds + time.Nanoseconds / 1e9
        : Stopwatch.GetElapsedTime(0).TotalSeconds;

    record struct TimeSpec(long Seconds, long Nanoseconds);

    [DllImport("libc")]
    static extern int clock_gettime(int clock, out TimeSpec time);
}
