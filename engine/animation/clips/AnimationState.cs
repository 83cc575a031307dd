namespace Engine;

/// <summary>
/// One playing of a clip or mixer, with a speed, a place in time and callbacks of its own. A run that does not loop stops at
/// exactly its end and stays there.
/// </summary>
public abstract class AnimationState
{
    // A frame that misses the end by rounding alone has reached it.
    const double Tolerance = 1e-5;

    double place, lastPlace, toldUpTo;
    int startedIn;
    bool isEnding;
    // Replaced by another one, it runs on until it has faded out.
    bool isLeaving;
    float fadeGoal, fadeLeft;
    int fadeBegan;
    // Nothing has been told since it was put where it is, so what lies exactly there is still to come.
    bool isFresh = true;
    // Still where it began, so that a speed set after the start can move the start.
    bool isAtStart;

    /// <summary>What the state is found by.</summary>
    public string Key { get; set; } = "";

    /// <summary>Null for a clip that is played alone.</summary>
    internal AnimationLayer? Layer { get; set; }

    /// <summary>Its share in what its layer shows, from 0 to 1.</summary>
    public float Weight { get; private set; }
    /// <summary>Its share in what is seen, so far as no higher layer covers it.</summary>
    public float EffectiveWeight => Weight * (Layer?.Weight ?? 1);

    /// <summary>1 is as authored; 0 holds the pose and still counts as playing, below 0 it runs backwards.</summary>
    public float Speed
    {
        get;
        set
        {
            field = value;
            if (isAtStart && IsNew) GoToStart();
        }
    } = 1;

    /// <summary>Called once a run, at its end; never for a run that loops or is replaced.</summary>
    public Action? OnEnd { get; set; }

    /// <summary>Called with the name of each event on the way.</summary>
    public Action<string>? OnEvent { get; set; }

    /// <summary>Whether it goes on: begun, not yet at its end, neither stopped nor replaced.</summary>
    public bool IsPlaying { get; private set; }

    /// <summary>Seconds at speed 1.</summary>
    public abstract float Length { get; }
    public abstract bool IsLooping { get; }

    /// <summary>The place in time as a share of the length; it grows on over the rounds of a loop.</summary>
    public double NormalizedTime
    {
        get => place;
        set
        {
            place = lastPlace = toldUpTo = value;
            (isFresh, isAtStart) = (true, false);
            if ((Layer is null || fadeGoal > 0) && !IsComplete) IsPlaying = true;
        }
    }

    public float Time
    {
        get => (float)(place * Length);
        set => NormalizedTime = Length > 0 ? value / (double)Length : 0;
    }

    /// <summary>Seconds to the end of this round, at the present speed.</summary>
    public float RemainingTime
    {
        get
        {
            var left = (IsLooping ? 1 - (place - Math.Floor(place)) : 1 - place) * Length;
            return (float)(Speed > 0 ? left / Speed : left);
        }
    }

    /// <summary>Ends it where it is, without a callback; in a layer it has no say any more.</summary>
    public void Stop()
    {
        IsPlaying = isEnding = isLeaving = false;
        Fade(0, 0);
    }

    /// <summary>Begins at the beginning, or at the end if it runs backwards. The first moment is shown before time runs on.</summary>
    internal void Restart()
    {
        startedIn = Clock.Frame;
        (IsPlaying, isEnding, isLeaving, isFresh, isAtStart) = (true, false, false, true, true);
        GoToStart();
    }

    void GoToStart() => place = lastPlace = toldUpTo = Speed < 0 && !IsLooping ? 1 : 0;

    /// <summary>Gives way to another one: no word comes from it any more.</summary>
    internal void Leave(float seconds)
    {
        isLeaving |= IsPlaying;
        IsPlaying = isEnding = false;
        Fade(0, seconds);
    }

    /// <summary>Changes the weight evenly over the coming seconds.</summary>
    internal void Fade(float goal, float seconds)
    {
        (fadeGoal, fadeLeft, fadeBegan) = (goal, Math.Max(0, seconds), Clock.Frame);
        if (fadeLeft == 0) Weight = goal;
    }

    /// <summary>Adds what is to be seen now.</summary>
    internal abstract void Sample(ClipPose pose, float weight);

    /// <summary>Begun in this frame, in which its time does not run yet.</summary>
    internal bool IsNew => startedIn == Clock.Frame;

    internal void Advance(float seconds)
    {
        lastPlace = place;
        AdvanceFade(seconds);
        if (!IsPlaying && !isLeaving) return;
        var step = IsNew ? 0 : (double)seconds * Speed;
        var length = Length;
        place = length > 0 ? place + step / length : Speed < 0 ? 0 : 1;
        if (IsLooping) return;
        var slack = length > 0 ? Tolerance / length : 0;
        if (Speed > 0 && place >= 1 - slack) (place, isEnding) = (1, true);
        else if (Speed < 0 && place <= slack) (place, isEnding) = (0, true);
    }

    void AdvanceFade(float seconds)
    {
        if (fadeLeft <= 0 || fadeBegan == Clock.Frame) return;
        if (seconds >= fadeLeft - (float)Tolerance) (Weight, fadeLeft) = (fadeGoal, 0);
        else
        {
            Weight += (fadeGoal - Weight) * seconds / fadeLeft;
            fadeLeft -= seconds;
        }
        isLeaving &= Weight > 0;
    }

    /// <summary>Whether a run that does not loop has got to its end.</summary>
    internal bool IsComplete => !IsLooping && (Speed >= 0 ? place >= 1 : place <= 0);

    /// <summary>Says what happened on the way to the pose that is now seen; the end comes last.</summary>
    internal void Tell(SceneObject root)
    {
        if (!IsPlaying) return;
        var (from, wasFresh) = (toldUpTo, isFresh);
        (toldUpTo, isFresh) = (place, false);
        if (from != place || wasFresh) TellEvents(root, from, place, wasFresh);
        // A call on the way may have begun it anew.
        if (!isEnding || !IsPlaying) return;
        (isEnding, IsPlaying) = (false, false);
        if (OnEnd is not { } listeners) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener, root);
    }

    /// <summary>Of a fresh state also what lies exactly at the start.</summary>
    internal abstract void TellEvents(SceneObject root, double from, double to, bool isFresh);

    /// <summary>How far the clips carried the object itself since the last frame, and by how many degrees they turned it.</summary>
    internal (Vector3 Way, Vector3 Turn) Motion => MotionBetween(lastPlace, place);
    internal abstract (Vector3 Way, Vector3 Turn) MotionBetween(double from, double to);
}

/// <summary>A clip at play.</summary>
public sealed class ClipState : AnimationState
{
    public ClipState(AnimationClip clip) => (Clip, Key, Mode) = (clip, clip.name, clip.Mode);

    public AnimationClip Clip { get; }
    public ClipMode Mode { get; set; }

    public override float Length => Clip.Length;
    public override bool IsLooping => Mode != ClipMode.Once;

    /// <summary>Where in the clip that is: a loop begins anew, a run there and back returns.</summary>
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
        // Each new round goes on from where the last one ended.
        var rounds = Mode == ClipMode.Loop ? (float)(Math.Floor(to) - Math.Floor(from)) : 0;
        var (start, end) = (Clip.PlaceAt(TimeAt(from)), Clip.PlaceAt(TimeAt(to)));
        if (rounds == 0) return (end.Position - start.Position, end.Degrees - start.Degrees);
        var (first, last) = (Clip.PlaceAt(0), Clip.PlaceAt(Length));
        return (end.Position - start.Position + (last.Position - first.Position) * rounds, end.Degrees - start.Degrees + (last.Degrees - first.Degrees) * rounds);
    }

    internal override void TellEvents(SceneObject root, double from, double to, bool isFresh)
    {
        var events = Clip.Events;
        if (events.Count == 0) return;
        var length = Clip.Length;
        var isBackwards = Speed < 0;
        var (low, high) = isBackwards ? (to, from) : (from, to);

        // The end of one round lies where the next one begins, but a start there belongs to the round it leads into.
        var firstRound = !IsLooping ? 0 : isBackwards ? Math.Ceiling(from) - 1 : Math.Floor(from);

        // Round after round, so that a long frame leaves out none and keeps the order.
        var first = Math.Floor(low) - 1;
        var rounds = IsLooping ? (int)Math.Min(1000, Math.Floor(high) - first) : 1;
        for (var r = 0; r <= rounds; r++)
        {
            var round = IsLooping ? isBackwards ? first + rounds - r : first + r : 0;
            var isMirrored = Mode == ClipMode.PingPong && round % 2 != 0;
            for (var i = 0; i < events.Count; i++)
            {
                var moment = events[isMirrored != isBackwards ? events.Count - 1 - i : i];
                var share = length > 0 ? Math.Min(1, moment.Time / (double)length) : 0;
                var place = round + (isMirrored ? 1 - share : share);
                var isOnTheWay = isBackwards ? place < from && place >= to : place > from && place <= to;
                if (isOnTheWay || isFresh && place == from && round == firstRound) Tell(root, moment);
            }
            if (!IsLooping) break;
        }
    }

    void Tell(SceneObject root, ClipEvent moment)
    {
        if (moment.Call.Length > 0) NamedCalls.InvokeOnComponents(root, moment.Call, moment.Value);
        if (OnEvent is { } listener) Guard.Run(listener, moment.Name, root);
    }
}
