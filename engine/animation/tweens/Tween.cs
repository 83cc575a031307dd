namespace Engine;

/// <summary>
/// Something that runs over time: a moving value, a pause, a callback, or a sequence of them. It starts by itself and runs until its end,
/// <see cref="Kill"/>, or the destruction of its target. Routines and async code can wait for it and continue in all of these cases.
/// </summary>
/// <remarks>
/// Times count from the frame in which the tween was created. The start value is read after the delay, and the last step sets exactly the
/// target value.
/// </remarks>
public abstract class Tween : AsyncWork
{
    /// <summary>Repeats without end; for <see cref="Repeated"/>.</summary>
    public const int Endless = -1;

    // Treat a time as reached if a frame misses it only by a rounding error.
    const double Tolerance = 1e-5;

    enum Place { Before, Inside, After }

    Ease _ease = Ease.OutQuad;
    AnimationCurve? _curve;
    Action? _then, _onStep;
    float _delay;
    int _passes = 1;
    bool _turnsBack, _isReal, _hasBegun;
    Place _place;
    double _elapsed;
    readonly int _madeIn = Clock.Frame;

    /// <summary>Creates a tween that runs by itself unless it is added to a sequence.</summary>
    private protected Tween(object? target, float seconds, Ease ease)
    {
        (Target, Length, _ease) = (target, Math.Max(0, seconds), ease);
        Tweens.Add(this);
    }

    /// <summary>The component or asset whose value changes. <see cref="Tweens.Kill"/> finds the tween by it.</summary>
    public object? Target { get; private set; }

    /// <summary>Its target, or any of its targets.</summary>
    private protected virtual object? AnyTarget => Target;

    internal bool IsKilled { get; private set; }
    /// <summary>True if the tween is part of a sequence, which then controls it.</summary>
    internal bool IsTaken { get; private set; }

    /// <summary>The length of one pass, in seconds.</summary>
    private protected float Length { get; set; }

    /// <summary>The length of all passes including the delay, in seconds.</summary>
    internal float FullLength => _delay + Length * _passes;

    private protected bool TurnsBack => _turnsBack;

    /// <summary>True if all targets have been destroyed.</summary>
    internal virtual bool IsAbandoned => Target is EngineObject { IsGone: true };

    public Tween Eased(Ease by)
    {
        (_ease, _curve) = (by, null);
        return this;
    }

    /// <summary>Uses a curve over the time from 0 to 1. Its values may go below 0 and above 1.</summary>
    public Tween Eased(AnimationCurve by)
    {
        _curve = by;
        return this;
    }

    public Tween Delayed(float seconds)
    {
        _delay = Math.Max(0, seconds);
        return this;
    }

    /// <summary>Runs several times, or without end for <see cref="Endless"/>. Each pass starts again, or goes back and forth.</summary>
    public Tween Repeated(int times, bool backAndForth = false)
    {
        (_passes, _turnsBack) = (times < 0 ? Endless : Math.Max(1, times), backAndForth);
        return this;
    }

    /// <summary>Also runs while game time is stopped. For parts of a sequence, the setting of the sequence is used.</summary>
    public Tween InRealTime(bool real = true)
    {
        _isReal = real;
        return this;
    }

    /// <summary>Changes the target, so that killing or destroying it ends the tween.</summary>
    public Tween For(object? target)
    {
        Target = target;
        return this;
    }

    /// <summary>Called after each step.</summary>
    public Tween OnStep(Action call)
    {
        _onStep += call;
        return this;
    }

    /// <summary>Called when the tween reaches its end, but not when it is killed or its target is destroyed.</summary>
    public Tween Then(Action call)
    {
        _then += call;
        return this;
    }

    /// <summary>Stops the tween where it is. No callbacks are called, but code that waits for the tween continues.</summary>
    public void Kill()
    {
        if (IsKilled || IsDone && !IsTaken) return;
        IsKilled = true;
        Complete();
    }

    /// <summary>Kills the tween, or only those of its parts that change the target.</summary>
    internal virtual void Kill(object target)
    {
        if (ReferenceEquals(Target, target)) Kill();
    }

    /// <summary>Hands the tween over to a sequence. An endless tween runs only once there, or nothing could follow it.</summary>
    internal void Take()
    {
        IsTaken = true;
        _passes = Math.Max(1, _passes);
    }

    /// <summary>Reads the start value.</summary>
    private protected virtual void Begin() { }

    /// <summary>Applies a share of the way. It can be below 0 or above 1, depending on the ease.</summary>
    private protected abstract void Show(float share, int pass);

    internal void Advance()
    {
        var followsReal = Clock.IsSuspended ? _isReal ? !GoesOnInPause.IsInWorld(AnyTarget) : GoesOnInPause.Covers(AnyTarget) : _isReal;
        var step = _madeIn == Clock.Frame ? 0 : followsReal ? Clock.RealDelta : Clock.Delta;
        Seek(_elapsed + step);
    }

    /// <summary>Applies the state at this many seconds after the start, including the delay. Sequences also go backwards.</summary>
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
        _elapsed = time;
        var run = time - _delay;
        var now = run < -Tolerance ? Place.Before
            : _passes != Endless && run >= (double)Length * _passes - Tolerance ? Place.After : Place.Inside;
        if (now == _place && now != Place.Inside) return;

        if (!_hasBegun)
        {
            _hasBegun = true;
            Begin();
        }
        _place = now;
        switch (now)
        {
            case Place.Before: Show(0, 0); break;
            case Place.After: Show(_turnsBack && _passes % 2 == 0 ? 0 : 1, _passes - 1); break;
            default: ShowInside(Math.Max(0, run)); break;
        }
        if (IsKilled) return;
        _onStep?.Invoke();
        if (now != Place.After || IsKilled) return;
        if (_then is not null) Guard.Run(_then, Target as EngineObject);
        Complete();
    }

    void ShowInside(double run)
    {
        var pass = Length > 0 ? (int)Math.Min(int.MaxValue, run / Length) : 0;
        var share = Length > 0 ? (float)(run / Length - pass) : 1;
        if (_turnsBack && pass % 2 != 0) share = 1 - share;
        Show(_curve?.Evaluate(share) ?? Easing.At(_ease, share), pass);
    }
}

/// <summary>Moves a value of a target from its current value to the given one.</summary>
sealed class ValueTween<TTarget, T>(TTarget target, Func<TTarget, T> get, Action<TTarget, T> set, T goal, float seconds)
    : Tween(target, seconds, Ease.OutQuad)
{
    static readonly Func<T, T, float, T> _between = Blending.For<T>();

    T _start = default!;

    internal override bool IsAbandoned => base.IsAbandoned || target is EngineObject { IsGone: true };

    private protected override void Begin() => _start = get(target);

    private protected override void Show(float share, int pass) =>
        set(target, share == 1 ? goal : share == 0 ? _start : _between(_start, goal, share));
}

/// <summary>Waits, and then calls back.</summary>
sealed class Pause(float seconds) : Tween(null, seconds, Ease.Linear)
{
    private protected override void Show(float share, int pass) { }
}

/// <summary>Interpolates between two values, for all supported types.</summary>
static class Blending
{
    static readonly Dictionary<Type, Delegate> _ways = new()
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

    public static Func<T, T, float, T> For<T>() => _ways.TryGetValue(typeof(T), out var way)
        ? (Func<T, T, float, T>)way
        : throw new NotSupportedException($"Cannot interpolate values of the type {typeof(T).Name}.");
}
