namespace Engine;

/// <summary>
/// Makes a run reproducible for tests and play scripts, with seeded random numbers, a fixed date, and loads that take exactly one frame.
/// </summary>
public static class Simulation
{
    static bool isRunning;

    static Simulation() => Statics.OnReset(() => isRunning = false);

    /// <summary>Noon of an ordinary Wednesday, in the local time zone so that the day is the same everywhere.</summary>
    public static readonly DateTimeOffset StartDate = new(new DateTime(2026, 3, 11, 12, 0, 0, DateTimeKind.Local));

    /// <summary>1, unless the environment variable BLASTRIX_SEED has another value.</summary>
    public static int Seed { get; } = Environment.GetEnvironmentVariable("BLASTRIX_SEED") is { Length: > 0 } seed ? int.Parse(seed) : 1;

    /// <summary>Sets the clock. It then advances with the frames instead of real time.</summary>
    public static void SetDate(DateTimeOffset date)
    {
        var since = Clock.RealNowExact;
        Clock.WallClock = () => date.AddSeconds(Clock.RealNowExact - since);
    }

    /// <summary>
    /// Whether work on another thread has ended. A simulation waits for it, so that the work takes as many frames on every machine.
    /// </summary>
    public static bool HasEnded(Task work)
    {
        if (isRunning) ((IAsyncResult)work).AsyncWaitHandle.WaitOne();
        return work.IsCompleted;
    }

    internal static void Begin()
    {
        Chance.Generator = new(Seed);
        Chance.Cosmetic = new(Seed);
        SetDate(StartDate);
        isRunning = true;
        Device.IsSimulated = true;
    }
}
