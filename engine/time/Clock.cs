namespace Engine;

/// <summary>
/// All game code reads the time from here. Both game clocks are 0 during the first frame, and don't change within a frame. Inside a fixed
/// tick, the frame time is the length of the step.
/// </summary>
public static class Clock
{
    /// <summary>Longer frames are shortened for game time, so that they don't cause too many physics steps.</summary>
    const float LongestScaledFrame = 0.25f;

    static double _now, _realNow, _fixedNow, _stepShare;
    static float _delta, _fixedStep;

    static Clock()
    {
        Statics.OnReset(Reset);
        Reset();
    }

    static void Reset()
    {
        Frame = 0;
        _now = _realNow = _fixedNow = _stepShare = 0;
        _delta = RealDelta = 0;
        Scale = 1;
        IsSuspended = false;
        _fixedStep = 0.02f;
        InFixedStep = false;
        WallClock = () => DateTimeOffset.Now;
    }

    /// <summary>The number of the current frame. The first frame is 1; 0 means that none has started.</summary>
    public static int Frame { get; private set; }

    /// <summary>The game time since the start in seconds, which depends on <see cref="Scale"/>.</summary>
    public static float Now => (float)NowExact;
    public static double NowExact => InFixedStep ? _fixedNow : _now;

    /// <summary>The game time since the last frame in seconds.</summary>
    public static float Delta => InFixedStep ? _fixedStep : _delta;

    /// <summary>The real time since the start in seconds.</summary>
    public static float RealNow => (float)_realNow;
    public static double RealNowExact => _realNow;
    public static float RealDelta { get; private set; }

    /// <summary>The speed of game time. 0 stops it and the fixed steps.</summary>
    public static float Scale { get; set; }

    /// <summary>
    /// Stops game time without changing <see cref="Scale"/>, which other code may change in the meantime. See also <see
    /// cref="GoesOnInPause"/>.
    /// </summary>
    public static bool IsSuspended { get; set; }

    /// <summary>
    /// Like <see cref="Delta"/>, but real time while game time is suspended. For everything that continues during a pause.
    /// </summary>
    public static float PanelDelta => IsSuspended ? RealDelta : Delta;

    /// <summary>The length of a physics step in game seconds.</summary>
    public static float FixedStep
    {
        get => _fixedStep;
        set => _fixedStep = Math.Max(0, value);
    }

    /// <summary>The position of the current frame between the last two steps, from 0 to 1.</summary>
    public static float StepShare => (float)_stepShare;

    public static bool InFixedStep { get; private set; }

    /// <summary>The source of <see cref="LocalTime"/> and <see cref="UtcTime"/>. Tests can replace it.</summary>
    public static Func<DateTimeOffset> WallClock { get; set; } = () => DateTimeOffset.Now;
    public static DateTime LocalTime => WallClock().LocalDateTime;
    public static DateTime UtcTime => WallClock().UtcDateTime;

    internal static void BeginFrame(float realSeconds)
    {
        Frame++;
        if (Frame == 1) realSeconds = 0;
        RealDelta = realSeconds;
        _delta = IsSuspended ? 0 : Math.Min(realSeconds, LongestScaledFrame) * Scale;
        _realNow += realSeconds;
        _now += _delta;
    }

    /// <summary>
    /// Returns the number of steps that are due. The remainder is stored as a share of a step, so that changing the step length never
    /// causes many steps at once.
    /// </summary>
    internal static int DueSteps()
    {
        if (_fixedStep <= 0 || Scale <= 0 || IsSuspended) return 0;
        _stepShare += _delta / _fixedStep;
        var due = (int)(_stepShare + 1e-5);
        _stepShare = Math.Max(0, _stepShare - due);
        return due;
    }

    internal static void BeginStep()
    {
        InFixedStep = true;
        _fixedNow += _fixedStep;
    }

    internal static void EndStep() => InFixedStep = false;
}

/// <summary>The game's random numbers. Tests set a seed. Code whose results matter takes the generator as a parameter.</summary>
public static class Chance
{
    static Chance() => Statics.OnReset(() => (Generator, Cosmetic) = (new(), new()));

    public static Random Generator { get; set; } = new();

    /// <summary>For particles and other visual effects, so that a new effect does not change the game's random numbers.</summary>
    public static Random Cosmetic { get; set; } = new();

    /// <summary>A random number from 0 to 1, both inclusive.</summary>
    public static float Value => Generator.Next(0, 1 << 24) / (float)((1 << 24) - 1);

    /// <summary>Returns a random integer from the range without its upper end. If both ends are equal, returns that number.</summary>
    public static int Range(int from, int to) =>
        from == to ? from : from < to ? Generator.Next(from, to) : Generator.Next(to + 1, from + 1);

    /// <summary>Returns a random number from the range, both ends inclusive.</summary>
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
