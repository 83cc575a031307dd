namespace Engine;

/// <summary>
/// Creates and updates tweens. Common values have shorter extension methods: <c>icon.transform.ScaleTo(1, 0.25f)</c>, <c>picture.FadeTo(0,
/// 1)</c>.
/// </summary>
public static class Tweens
{
    static readonly List<Tween> _running = [];

    static Tweens() => Statics.OnReset(_running.Clear);

    /// <summary>The number of tweens that are running or waiting to start, without those in sequences.</summary>
    internal static int Count => _running.Count;

    /// <summary>Moves any value from its current value to the target value. If a target object is given, the tween ends with it.</summary>
    public static Tween To<T>(Func<T> get, Action<T> set, T goal, float seconds, object? target = null) =>
        new ValueTween<(Func<T> Get, Action<T> Set), T>((get, set), static way => way.Get(), static (way, value) => way.Set(value), goal,
            seconds).For(target);

    /// <summary>Moves a value of the target. With <c>static</c> functions, only the tween itself is allocated.</summary>
    public static Tween To<TTarget, T>(TTarget target, Func<TTarget, T> get, Action<TTarget, T> set, T goal, float seconds)
        where TTarget : class =>
            new ValueTween<TTarget, T>(target, get, set, goal, seconds);

    /// <summary>Calls back after this many seconds.</summary>
    public static Tween Call(float seconds, Action call) => new Pause(seconds).Then(call);

    public static TweenSequence Sequence() => new();

    /// <summary>Stops all tweens that change this component or asset, without completing them.</summary>
    public static void Kill(object? target)
    {
        if (target is null) return;
        for (var i = 0; i < _running.Count; i++) _running[i].Kill(target);
    }

    internal static void Add(Tween tween) => _running.Add(tween);

    internal static void Advance()
    {
        // Tweens that are created during this loop are behind the mark and start in the next frame.
        var count = _running.Count;
        var kept = 0;
        for (var i = 0; i < count; i++)
        {
            var tween = _running[i];
            if (tween.IsTaken || tween.IsDone) continue;
            if (tween.IsAbandoned) tween.Kill();
            else tween.Advance();
            if (!tween.IsDone) _running[kept++] = tween;
        }
        _running.RemoveRange(kept, count - kept);
    }
}
