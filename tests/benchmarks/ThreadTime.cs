using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Benchmarks;

/// <summary>A clock for single frames, which cannot be repeated to exclude disturbances.</summary>
static class ThreadTime
{
    const int ThreadCpuClock = 3;

    /// <summary>The processor time of this thread in seconds. On systems other than Linux, the elapsed time.</summary>
    public static double Now => OperatingSystem.IsLinux() && clock_gettime(ThreadCpuClock, out var time) == 0
        ? time.Seconds + time.Nanoseconds / 1e9
        : Stopwatch.GetElapsedTime(0).TotalSeconds;

    record struct TimeSpec(long Seconds, long Nanoseconds);

    [DllImport("libc")]
    static extern int clock_gettime(int clock, out TimeSpec time);
}
