namespace Engine;

/// <summary>
/// A running clip or mixer, with its own speed, time and callbacks. Unless it loops, it stops exactly at its end and stays there.
/// </summary>
public abstract class AnimationState
{
    // Treat the end as reached if a frame misses it only by a rounding error.
    const double Tolerance = 1e-5;

    // Normalized times: now, in the last frame, and up to where events have been raised.
    double _place, _lastPlace, _toldUpTo;
    int _startedIn;
    bool _isEnding;
    // A state that has been replaced keeps running until it has faded out.
    bool _isLeaving;
    float _fadeGoal, _fadeLeft;
    int _fadeBegan;
    // True until the first events after a restart or a jump, so that events exactly at that time are included.
    bool _isFresh = true;
    // True while the state is at its start, so that changing the speed can still change the start.
    bool _isAtStart;

    /// <summary>The key by which players find the state.</summary>
    public string Key { get; set; } = "";

    /// <summary>Null for a clip that is played without layers.</summary>
    internal AnimationLayer? Layer { get; set; }

    /// <summary>The state's weight in its layer, from 0 to 1.</summary>
    public float Weight { get; private set; }
    /// <summary>The weight including that of the layer, but ignoring higher layers.</summary>
    public float EffectiveWeight => Weight * (Layer?.Weight ?? 1);

    /// <summary>1 is the authored speed. 0 holds the pose and still counts as playing; negative values play backwards.</summary>
    public float Speed
    {
        get;
        set
        {
            field = value;
            if (_isAtStart && IsNew) GoToStart();
        }
    } = 1;

    /// <summary>The speed including that of the layer.</summary>
    public float EffectiveSpeed => Speed * (Layer?.Speed ?? 1);

    /// <summary>Called once per run, at its end. Never called for a run that loops or is replaced.</summary>
    public Action? OnEnd { get; set; }

    /// <summary>Called with the name of each event that is passed.</summary>
    public Action<string>? OnEvent { get; set; }

    /// <summary>True from the start until the end, or until the state is stopped or replaced.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>In seconds at speed 1.</summary>
    public abstract float Length { get; }
    public abstract bool IsLooping { get; }

    /// <summary>The time as a share of the length. It keeps growing when the state loops.</summary>
    public double NormalizedTime
    {
        get => _place;
        set
        {
            _place = _lastPlace = _toldUpTo = value;
            (_isFresh, _isAtStart) = (true, false);
            if ((Layer is null || _fadeGoal > 0) && !IsComplete) IsPlaying = true;
        }
    }

    public float Time
    {
        get => (float)(_place * Length);
        set => NormalizedTime = Length > 0 ? value / (double)Length : 0;
    }

    /// <summary>The seconds until the end of this loop, at the current speed.</summary>
    public float RemainingTime
    {
        get
        {
            var left = (IsLooping ? 1 - (_place - Math.Floor(_place)) : 1 - _place) * Length;
            return (float)(EffectiveSpeed > 0 ? left / EffectiveSpeed : left);
        }
    }

    /// <summary>Stops the state without calling back. In a layer, it no longer has any effect.</summary>
    public void Stop()
    {
        IsPlaying = _isEnding = _isLeaving = false;
        Fade(0, 0);
    }

    /// <summary>
    /// Starts from the beginning, or from the end if it runs backwards. The first pose is shown before the time advances.
    /// </summary>
    internal void Restart()
    {
        _startedIn = Clock.Frame;
        (IsPlaying, _isEnding, _isLeaving, _isFresh, _isAtStart) = (true, false, false, true, true);
        GoToStart();
    }

    void GoToStart() => _place = _lastPlace = _toldUpTo = Speed < 0 && !IsLooping ? 1 : 0;

    /// <summary>Fades out because another state replaces this one. Its callbacks are no longer called.</summary>
    internal void Leave(float seconds)
    {
        _isLeaving |= IsPlaying;
        IsPlaying = _isEnding = false;
        Fade(0, seconds);
    }

    /// <summary>Changes the weight linearly over this many seconds.</summary>
    internal void Fade(float goal, float seconds)
    {
        (_fadeGoal, _fadeLeft, _fadeBegan) = (goal, Math.Max(0, seconds), Clock.Frame);
        if (_fadeLeft == 0) Weight = goal;
    }

    /// <summary>Adds the current values to the pose.</summary>
    internal abstract void Sample(ClipPose pose, float weight);

    /// <summary>True in the frame in which the state was started; its time does not advance yet.</summary>
    internal bool IsNew => _startedIn == Clock.Frame;

    internal void Advance(float seconds)
    {
        _lastPlace = _place;
        AdvanceFade(seconds);
        if (!IsPlaying && !_isLeaving) return;
        var step = IsNew ? 0 : (double)seconds * EffectiveSpeed;
        var length = Length;
        _place = length > 0 ? _place + step / length : Speed < 0 ? 0 : 1;
        if (IsLooping) return;
        var slack = length > 0 ? Tolerance / length : 0;
        if (Speed > 0 && _place >= 1 - slack) (_place, _isEnding) = (1, true);
        else if (Speed < 0 && _place <= slack) (_place, _isEnding) = (0, true);
    }

    void AdvanceFade(float seconds)
    {
        if (_fadeLeft <= 0 || _fadeBegan == Clock.Frame) return;
        if (seconds >= _fadeLeft - (float)Tolerance) (Weight, _fadeLeft) = (_fadeGoal, 0);
        else
        {
            Weight += (_fadeGoal - Weight) * seconds / _fadeLeft;
            _fadeLeft -= seconds;
        }
        _isLeaving &= Weight > 0;
    }

    /// <summary>Whether a run without looping has reached its end.</summary>
    internal bool IsComplete => !IsLooping && (Speed >= 0 ? _place >= 1 : _place <= 0);

    /// <summary>Raises the events that were passed on the way to the current pose, and then the end.</summary>
    internal void Tell(SceneObject root)
    {
        if (!IsPlaying) return;
        var (from, wasFresh) = (_toldUpTo, _isFresh);
        (_toldUpTo, _isFresh) = (_place, false);
        if (from != _place || wasFresh) TellEvents(root, from, _place, wasFresh);
        // An event may have restarted the state.
        if (!_isEnding || !IsPlaying) return;
        (_isEnding, IsPlaying) = (false, false);
        if (OnEnd is not { } listeners) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, root);
    }

    /// <summary>If the state is fresh, events exactly at the start are included.</summary>
    internal abstract void TellEvents(SceneObject root, double from, double to, bool isFresh);

    /// <summary>How far the clips have moved and rotated the object itself since the last frame, with the rotation in degrees.</summary>
    internal (Vector3 Way, Vector3 Turn) Motion => MotionBetween(_lastPlace, _place);
    internal abstract (Vector3 Way, Vector3 Turn) MotionBetween(double from, double to);
}

/// <summary>The state of a playing clip.</summary>
public sealed class ClipState : AnimationState
{
    /// <summary>The limit on loops whose events are raised in one frame.</summary>
    const int MaxLoops = 1000;

    public ClipState(AnimationClip clip) => (Clip, Key, Mode) = (clip, clip.name, clip.Mode);

    public AnimationClip Clip { get; }
    public ClipMode Mode { get; set; }

    public override float Length => Clip.Length;
    public override bool IsLooping => Mode != ClipMode.Once;

    /// <summary>Converts to a time in the clip, taking the clip's mode into account.</summary>
    float TimeAt(double place)
    {
        if (!IsLooping) return (float)(Math.Clamp(place, 0, 1) * Length);
        var round = Math.Floor(place);
        var share = place - round;
        return (float)((Mode == ClipMode.PingPong && round % 2 != 0 ? 1 - share : share) * Length);
    }

    internal override void Sample(ClipPose pose, float weight) => pose.Add(Clip, TimeAt(NormalizedTime), weight);

    internal override (Vector3 Way, Vector3 Turn) MotionBetween(double from, double to)
    {
        if (!Clip.MovesItself || from == to) return default;
        // Each loop continues from where the previous one ended.
        var rounds = Mode == ClipMode.Loop ? (float)(Math.Floor(to) - Math.Floor(from)) : 0;
        var (start, end) = (Clip.PlaceAt(TimeAt(from)), Clip.PlaceAt(TimeAt(to)));
        if (rounds == 0) return (end.Position - start.Position, end.Degrees - start.Degrees);
        var (first, last) = (Clip.PlaceAt(0), Clip.PlaceAt(Length));
        return (end.Position - start.Position + (last.Position - first.Position) * rounds,
            end.Degrees - start.Degrees + (last.Degrees - first.Degrees) * rounds);
    }

    internal override void TellEvents(SceneObject root, double from, double to, bool isFresh)
    {
        var events = Clip.Events;
        if (events.Count == 0) return;
        var isBackwards = Speed < 0;

        // A place between two loops belongs to the one that is played from there.
        double LoopAt(double place) => !IsLooping ? 0 : isBackwards ? Math.Ceiling(place) - 1 : Math.Floor(place);

        // Go through all loops that were played, in their order, so that a long frame skips no event.
        var first = LoopAt(from);
        var count = Math.Min(MaxLoops, Math.Abs(LoopAt(to) - first));
        for (var l = 0; l <= count; l++)
        {
            var loop = isBackwards ? first - l : first + l;
            var isMirrored = Mode == ClipMode.PingPong && loop % 2 != 0;
            for (var i = 0; i < events.Count; i++)
            {
                var moment = events[isMirrored != isBackwards ? events.Count - 1 - i : i];
                var share = Clip.Length > 0 ? Math.Min(1, moment.Time / (double)Clip.Length) : 0;
                var place = loop + (isMirrored ? 1 - share : share);
                var isPassed = isBackwards ? place < from && place >= to : place > from && place <= to;
                if (isPassed || isFresh && place == from && loop == first) Tell(root, moment);
            }
        }
    }

    void Tell(SceneObject root, ClipEvent moment)
    {
        if (moment.Call.Length > 0) NamedCalls.InvokeOnComponents(root, moment.Call, moment.Value);
        if (OnEvent is { } listener) Guard.Run(listener, moment.Name, root);
    }
}
