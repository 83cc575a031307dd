namespace Engine;

/// <summary>
/// Runs tweens one after another or at the same time. Killing or destroying a target removes its tweens. When no target is left, the whole
/// sequence ends.
/// </summary>
public sealed class TweenSequence() : Tween(null, 0, Ease.Linear)
{
    // A time before the start, at which not even the first tweens have started.
    const double BeforeAll = -1;

    readonly record struct Part(float Start, Tween Tween);

    // Sorted by start time.
    readonly List<Part> _parts = [];
    float _lastStart;
    double _shown = BeforeAll;
    int _shownPass;

    /// <summary>Starts the tween when all previous ones have ended.</summary>
    public TweenSequence Append(Tween tween) => Insert(Length, tween);

    /// <summary>Starts the tween together with the one that was appended last.</summary>
    public TweenSequence Join(Tween tween) => Insert(_lastStart, tween);

    /// <summary>Starts the tween at this time of the sequence, in seconds.</summary>
    public TweenSequence Insert(float start, Tween tween)
    {
        tween.Take();
        _lastStart = start;
        var place = _parts.Count;
        while (place > 0 && _parts[place - 1].Start > start) place--;
        _parts.Insert(place, new(start, tween));
        Length = Math.Max(Length, start + tween.FullLength);
        return this;
    }

    /// <summary>Adds a pause before the next appended tween.</summary>
    public TweenSequence AppendPause(float seconds) => Append(new Pause(seconds));

    /// <summary>Calls back when all previous tweens have ended.</summary>
    public TweenSequence AppendCall(Action call) => Append(new Pause(0).Then(call));

    internal override bool IsAbandoned
    {
        get
        {
            if (base.IsAbandoned) return true;
            var hadTarget = false;
            foreach (var part in _parts)
            {
                if (part.Tween is Pause { Target: null }) continue;
                if (!part.Tween.IsKilled && !part.Tween.IsAbandoned) return false;
                hadTarget = true;
            }
            return hadTarget;
        }
    }

    private protected override object? AnyTarget => Target ?? _parts.Find(part => part.Tween.Target is not null).Tween?.Target;

    internal override void Kill(object target)
    {
        base.Kill(target);
        if (IsKilled) return;
        foreach (var part in _parts) part.Tween.Kill(target);
        if (IsAbandoned) Kill();
    }

    private protected override void Show(float share, int pass)
    {
        // Also run everything that a long frame has skipped.
        for (; _shownPass < pass; _shownPass++)
        {
            if (!TurnsBack || _shownPass % 2 == 0) MoveTo(Length);
            if (!TurnsBack || _shownPass % 2 != 0) MoveTo(BeforeAll);
        }
        MoveTo(share * (double)Length);
    }

    void MoveTo(double time)
    {
        if (time >= _shown)
            for (var i = 0; i < _parts.Count; i++) Move(_parts[i], time);
        else
            for (var i = _parts.Count - 1; i >= 0; i--) Move(_parts[i], time);
        _shown = time;
    }

    void Move(Part part, double time)
    {
        if (!IsKilled && !part.Tween.IsKilled && !part.Tween.IsAbandoned) part.Tween.Seek(time - part.Start);
    }
}
