namespace Engine;

/// <summary>
/// The one place to read time from. Both game clocks stand at 0 throughout the first frame and keep one value within a
/// frame; inside a fixed tick the frame time reads as the step length.
/// </summary>
public static class Clock
{
    /// <summary>A longer frame does not count in full for scaled time, so that it cannot ask for endless steps.</summary>
    const float LongestScaledFrame = 0.25f;

    static double now, realNow, fixedNow, stepShare;
    static float delta, fixedStep;

    static Clock()
    {
        Statics.OnReset(Reset);
        Reset();
    }

    static void Reset()
    {
        Frame = 0;
        now = realNow = fixedNow = stepShare = 0;
        delta = RealDelta = 0;
        Scale = 1;
        IsSuspended = false;
        fixedStep = 0.02f;
        InFixedStep = false;
        WallClock = () => DateTimeOffset.Now;
    }

    /// <summary>The number of the running frame; the first is 1, and 0 means that none has begun.</summary>
    public static int Frame { get; private set; }

    /// <summary>Game seconds since the start: they follow <see cref="Scale"/>.</summary>
    public static float Now => (float)NowExact;
    public static double NowExact => InFixedStep ? fixedNow : now;

    /// <summary>Game seconds since the last frame.</summary>
    public static float Delta => InFixedStep ? fixedStep : delta;

    /// <summary>Real seconds since the start, whatever the scale.</summary>
    public static float RealNow => (float)realNow;
    public static double RealNowExact => realNow;
    public static float RealDelta { get; private set; }

    /// <summary>How fast game time runs; 0 stops it and the fixed steps.</summary>
    public static float Scale { get; set; }

    /// <summary>Stops game time without touching <see cref="Scale"/>, which others may change meanwhile. See also <see cref="GoesOnInPause"/>.</summary>
    public static bool IsSuspended { get; set; }

    /// <summary>Like <see cref="Delta"/>, but real seconds while game time is suspended: for what goes on in a pause.</summary>
    public static float PanelDelta => IsSuspended ? RealDelta : Delta;

    /// <summary>The length of a physics step in game seconds.</summary>
    public static float FixedStep
    {
        get => fixedStep;
        set => fixedStep = Math.Max(0, value);
    }

    /// <summary>How far the drawn moment lies between the last two steps, from 0 to 1.</summary>
    public static float StepShare => (float)stepShare;

    public static bool InFixedStep { get; private set; }

    /// <summary>The wall clock behind <see cref="LocalTime"/> and <see cref="UtcTime"/>; tests put their own here.</summary>
    public static Func<DateTimeOffset> WallClock { get; set; } = () => DateTimeOffset.Now;
    public static DateTime LocalTime => WallClock().LocalDateTime;
    public static DateTime UtcTime => WallClock().UtcDateTime;

    internal static void BeginFrame(float realSeconds)
    {
        Frame++;
        if (Frame == 1) realSeconds = 0;
        RealDelta = realSeconds;
        delta = IsSuspended ? 0 : Math.Min(realSeconds, LongestScaledFrame) * Scale;
        realNow += realSeconds;
        now += delta;
    }

    /// <summary>Takes one due step. The fraction left over is kept as a share, so that a new step length never brings a burst.</summary>
    internal static int DueSteps()
    {
        if (fixedStep <= 0 || Scale <= 0 || IsSuspended) return 0;
        stepShare += delta / fixedStep;
        var due = (int)(stepShare + 1e-5);
        stepShare = Math.Max(0, stepShare - due);
        return due;
    }

    internal static void BeginStep()
    {
        InFixedStep = true;
        fixedNow += fixedStep;
    }

    internal static void EndStep() => InFixedStep = false;
}

/// <summary>The game's dice. Tests give them a seed; code whose draws matter takes the generator as a parameter.</summary>
public static class Chance
{
    static Chance() => Statics.OnReset(() => (Generator, Cosmetic) = (new(), new()));

    public static Random Generator { get; set; } = new();

    /// <summary>For particles and the like, so that a new effect does not change the game's own rolls.</summary>
    public static Random Cosmetic { get; set; } = new();

    /// <summary>A fraction from 0 to 1, both included.</summary>
    public static float Value => Generator.Next(0, 1 << 24) / (float)((1 << 24) - 1);

    /// <summary>A whole number from the range without its upper end; the end itself where both are equal.</summary>
    public static int Range(int from, int to) => from == to ? from : from < to ? Generator.Next(from, to) : Generator.Next(to + 1, from + 1);

    /// <summary>A fraction from the range, both ends included.</summary>
    public static float Range(float from, float to) => from + (to - from) * Value;

    public static Vector2 InsideUnitCircle
    {
        get
        {
            var angle = Range(0f, MathF.Tau);
            return MathF.Sqrt(Value) * new Vector2(MathF.Cos(angle), MathF.Sin(angle));
        }
    }
}
