namespace Engine;

/// <summary>
/// Makes a run reproducible for tests and play scripts, with seeded random numbers, a fixed date, and loads that take exactly one frame.
/// </summary>
public static class Simulation
{
    static bool _isRunning;

    static Simulation() => Statics.OnReset(() => _isRunning = false);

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
        if (_isRunning) ((IAsyncResult)work).AsyncWaitHandle.WaitOne();
        return work.IsCompleted;
    }

    /// <summary>
    /// Calls a function with random numbers of its own, which depend only on the seed and the key. A change to one part of a map then
    /// leaves everything else as it was. Outside a simulation, it only calls the function.
    /// </summary>
    public static T Isolate<T>(int key, Func<T> draw)
    {
        if (!_isRunning) return draw();
        var shared = Chance.Generator;
        Chance.Generator = new(unchecked(Seed * 486187739 + key * 1640531535));
        try
        {
            return draw();
        }
        finally
        {
            Chance.Generator = shared;
        }
    }

    internal static void Begin()
    {
        Chance.Generator = new(Seed);
        Chance.Cosmetic = new(Seed);
        SetDate(StartDate);
        _isRunning = true;
        Device.IsSimulated = true;
    }
}
