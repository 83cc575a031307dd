namespace Engine;

/// <summary>
/// Something that happens over a stretch of time: a value on its way, a pause, a call, or a sequence of them. It begins by
/// itself and lasts until its end, <see cref="Kill"/>, or the destruction of what it moves. Routines and awaiting code can
/// wait for it and go on at its end, whichever it is.
/// </summary>
/// <remarks>
/// Times count from the frame in which it was made. The value at the start is read once the delay has passed; the last step
/// lands exactly on the goal.
/// </remarks>
public abstract class Tween : AsyncWork
{
    /// <summary>For <see cref="Repeated"/>.</summary>
    public const int Endless = -1;

    // A frame that misses a moment by rounding alone has reached it.
    const double Tolerance = 1e-5;

    enum Place { Before, Inside, After }

    Ease ease = Ease.OutQuad;
    AnimationCurve? curve;
    Action? then, onStep;
    float delay;
    int passes = 1;
    bool turnsBack, isReal, hasBegun;
    Place place;
    double elapsed;
    readonly int madeIn = Clock.Frame;

    /// <summary>Lets a new tween run by itself until a sequence takes it in.</summary>
    private protected Tween(object? target, float seconds, Ease ease)
    {
        (Target, Length, this.ease) = (target, Math.Max(0, seconds), ease);
        Tweens.Add(this);
    }

    /// <summary>What <see cref="Tweens.Kill"/> finds it by: the component or asset whose value moves.</summary>
    public object? Target { get; private set; }

    /// <summary>What it moves, or one of the things that it moves.</summary>
    private protected virtual object? AnyTarget => Target;

    internal bool IsKilled { get; private set; }
    /// <summary>Part of a sequence, which moves it.</summary>
    internal bool IsTaken { get; private set; }

    /// <summary>Seconds of one pass.</summary>
    private protected float Length { get; set; }

    /// <summary>Seconds from the start to the end, the delay included.</summary>
    internal float FullLength => delay + Length * passes;

    private protected bool TurnsBack => turnsBack;

    /// <summary>Nothing is left that it could move.</summary>
    internal virtual bool IsAbandoned => Target is EngineObject { IsGone: true };

    public Tween Eased(Ease by)
    {
        (ease, curve) = (by, null);
        return this;
    }

    /// <summary>Takes the way from a curve over the time from 0 to 1, which may leave 0 to 1 itself.</summary>
    public Tween Eased(AnimationCurve by)
    {
        curve = by;
        return this;
    }

    public Tween Delayed(float seconds)
    {
        delay = Math.Max(0, seconds);
        return this;
    }

    /// <summary>Runs several times, or <see cref="Endless"/>; each time from the start, or there and back in turn.</summary>
    public Tween Repeated(int times, bool backAndForth = false)
    {
        (passes, turnsBack) = (times < 0 ? Endless : Math.Max(1, times), backAndForth);
        return this;
    }

    /// <summary>Runs on while the game's time stands still. Within a sequence the sequence decides.</summary>
    public Tween InRealTime(bool real = true)
    {
        isReal = real;
        return this;
    }

    /// <summary>Lets another target answer for it: killing or destroying that one ends it.</summary>
    public Tween For(object? target)
    {
        Target = target;
        return this;
    }

    /// <summary>Called after each step.</summary>
    public Tween OnStep(Action call)
    {
        onStep += call;
        return this;
    }

    /// <summary>Called at the natural end, not when it is killed or its target is gone.</summary>
    public Tween Then(Action call)
    {
        then += call;
        return this;
    }

    /// <summary>Ends it where it is, without a further word but to those who wait.</summary>
    public void Kill()
    {
        if (IsKilled || IsDone && !IsTaken) return;
        IsKilled = true;
        Complete();
    }

    /// <summary>Kills it, or the parts of it, that move the target.</summary>
    internal virtual void Kill(object target)
    {
        if (ReferenceEquals(Target, target)) Kill();
    }

    /// <summary>Hands it over to a sequence. Nothing could follow what never ends, so there it runs once.</summary>
    internal void Take()
    {
        IsTaken = true;
        passes = Math.Max(1, passes);
    }

    /// <summary>Reads the value to start from.</summary>
    private protected virtual void Begin() { }

    /// <summary>Shows a share of the way, beyond 0 and 1 where the ease wants it.</summary>
    private protected abstract void Show(float share, int pass);

    internal void Advance()
    {
        var followsReal = Clock.IsSuspended ? isReal ? !GoesOnInPause.IsInWorld(AnyTarget) : GoesOnInPause.Covers(AnyTarget) : isReal;
        var step = madeIn == Clock.Frame ? 0 : followsReal ? Clock.RealDelta : Clock.Delta;
        Seek(elapsed + step);
    }

    /// <summary>Shows the moment so many seconds after the start, the delay included. Sequences also go back.</summary>
    internal void Seek(double time)
    {
        try { Show(time); }
        catch (Exception error)
        {
            Log.Exception(error, Target as EngineObject);
            Kill();
        }
    }

    void Show(double time)
    {
        elapsed = time;
        var run = time - delay;
        var now = run < -Tolerance ? Place.Before : passes != Endless && run >= (double)Length * passes - Tolerance ? Place.After : Place.Inside;
        if (now == place && now != Place.Inside) return;

        if (!hasBegun)
        {
            hasBegun = true;
            Begin();
        }
        place = now;
        switch (now)
        {
            case Place.Before: Show(0, 0); break;
            case Place.After: Show(turnsBack && passes % 2 == 0 ? 0 : 1, passes - 1); break;
            default: ShowInside(Math.Max(0, run)); break;
        }
        if (IsKilled) return;
        onStep?.Invoke();
        if (now != Place.After || IsKilled) return;
        if (then is not null) Guard.Run(then, Target as EngineObject);
        Complete();
    }

    void ShowInside(double run)
    {
        var pass = Length > 0 ? (int)Math.Min(int.MaxValue, run / Length) : 0;
        var share = Length > 0 ? (float)(run / Length - pass) : 1;
        if (turnsBack && pass % 2 != 0) share = 1 - share;
        Show(curve?.Evaluate(share) ?? Easing.At(ease, share), pass);
    }
}

/// <summary>Moves one value of a target from where it is to its goal.</summary>
sealed class ValueTween<TTarget, T>(TTarget target, Func<TTarget, T> get, Action<TTarget, T> set, T goal, float seconds)
    : Tween(target, seconds, Ease.OutQuad)
{
    static readonly Func<T, T, float, T> between = Blending.For<T>();

    T start = default!;

    internal override bool IsAbandoned => base.IsAbandoned || target is EngineObject { IsGone: true };

    private protected override void Begin() => start = get(target);

    private protected override void Show(float share, int pass) => set(target, share == 1 ? goal : share == 0 ? start : between(start, goal, share));
}

/// <summary>Lets time pass, and then calls.</summary>
sealed class Pause(float seconds) : Tween(null, seconds, Ease.Linear)
{
    private protected override void Show(float share, int pass) { }
}

/// <summary>What lies between two values, for every type that can be on its way.</summary>
static class Blending
{
    static readonly Dictionary<Type, Delegate> ways = new()
    {
        [typeof(float)] = (float a, float b, float share) => a + (b - a) * share,
        [typeof(double)] = (double a, double b, float share) => a + (b - a) * share,
        [typeof(int)] = (int a, int b, float share) => (int)Math.Round(a + ((double)b - a) * share),
        [typeof(Vector2)] = (Vector2 a, Vector2 b, float share) => a + (b - a) * share,
        [typeof(Vector3)] = (Vector3 a, Vector3 b, float share) => a + (b - a) * share,
        [typeof(Vector4)] = (Vector4 a, Vector4 b, float share) => a + (b - a) * share,
        [typeof(Color)] = (Color a, Color b, float share) => (Color)((Vector4)a + ((Vector4)b - (Vector4)a) * share),
        [typeof(Quaternion)] = (Quaternion a, Quaternion b, float share) => Quaternion.Slerp(a, b, share),
    };

    public static Func<T, T, float, T> For<T>() => ways.TryGetValue(typeof(T), out var way)
        ? (Func<T, T, float, T>)way
        : throw new NotSupportedException($"There is nothing between two values of the type {typeof(T).Name}.");
}
