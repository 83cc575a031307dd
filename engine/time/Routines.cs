using System.Collections;

namespace Engine;

/// <summary>
/// Something that a routine or async code can wait for. It has no state, so it can be reused. Waiting for frames or seconds never ends in
/// the same frame.
/// </summary>
public sealed record Wait
{
    internal enum Moment { Frame, BeforeLateTick, EndOfFrame, Step }

    Wait(Moment moment) => At = moment;

    internal Moment At { get; }
    internal float Length { get; private init; }
    internal bool IsReal { get; private init; }
    internal Func<bool>? Condition { get; private init; }

    public static Wait Frame { get; } = new(Moment.Frame);
    /// <summary>The next frame, after tweens and animators and before the late ticks.</summary>
    public static Wait BeforeLateTick { get; } = new(Moment.BeforeLateTick);
    /// <summary>The end of the frame, after drawing. If the code already runs there, the end of the next frame.</summary>
    public static Wait EndOfFrame { get; } = new(Moment.EndOfFrame);
    /// <summary>The end of the next physics step.</summary>
    public static Wait Step { get; } = new(Moment.Step);

    public static Wait Seconds(float length) => new(Moment.Frame) { Length = length };
    public static Wait RealSeconds(float length) => new(Moment.Frame) { Length = length, IsReal = true };
    /// <summary>The condition is checked once per frame, starting with the next one.</summary>
    public static Wait Until(Func<bool> condition) => new(Moment.Frame) { Condition = condition };
    public static Wait While(Func<bool> condition) => new(Moment.Frame) { Condition = () => !condition() };
}

/// <summary>Base class for work over several frames that routines and async code can wait for.</summary>
public abstract class AsyncWork
{
    Action? _completed;

    public bool IsDone { get; private set; }
    /// <summary>From 0 to 1.</summary>
    public float Progress { get; protected set; }

    /// <summary>Raised once. If the work has already finished, new handlers are called immediately.</summary>
    public event Action Completed
    {
        add { if (IsDone) value(); else _completed += value; }
        remove => _completed -= value;
    }

    protected void Complete()
    {
        if (IsDone) return;
        IsDone = true;
        Progress = 1;
        var listeners = _completed;
        _completed = null;
        if (listeners is null) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener);
    }
}

/// <summary>A running routine. Others can wait for its end, whether it finishes or is stopped.</summary>
public sealed class Routine
{
    internal Routine(Component owner, IEnumerator body)
    {
        Owner = owner;
        Body = body;
    }

    public bool IsEnded { get; internal set; }

    internal Component Owner { get; }
    /// <summary>Null after the end, because the owner may keep a reference to the routine for a long time.</summary>
    internal IEnumerator? Body { get; set; }
    internal bool IsStepping { get; set; }
    internal List<Routine>? Followers { get; set; }
    /// <summary>The next routine of the same component.</summary>
    internal Routine? Next { get; set; }
}

/// <summary>Continues routines and async code at the right time, in the order in which they started waiting.</summary>
static class Routines
{
    /// <summary>A waiting routine, or a callback for waiting async code.</summary>
    struct Waiter
    {
        public Routine? Routine;
        public Action<bool>? Answer;
        public CancellationToken Token;
        public Wait Wait;
        public int FromFrame;
        public double Until;
    }

    static readonly List<Waiter>[] _waiting = [[], [], [], []];
    static readonly List<Routine> _ready = [];

    static Routines() => Statics.OnReset(() =>
    {
        foreach (var list in _waiting) list.Clear();
        _ready.Clear();
    });

    public static Routine Start(Component owner, IEnumerator body)
    {
        var routine = new Routine(owner, body);
        if (!owner.IsActiveAndEnabled && !owner.IsDying)
        {
            Log.Warning($"Cannot start a routine on {owner.name}, because it is not active.", owner);
            routine.IsEnded = true;
            return routine;
        }
        routine.Next = owner.routines;
        owner.routines = routine;
        Step(routine);
        if (owner.IsDying || !owner.IsActiveAndEnabled) Stop(routine);
        return routine;
    }

    public static void Stop(Routine? routine)
    {
        if (routine is { IsEnded: false }) End(routine);
    }

    public static void Stop(Component owner, IEnumerator? body)
    {
        for (var routine = owner.routines; routine is not null; routine = routine.Next)
            if (routine.Body == body)
            {
                End(routine);
                return;
            }
    }

    public static void StopAll(Component owner)
    {
        while (owner.routines is { } routine) End(routine);
    }

    /// <summary>Calls back after this many game seconds, even if the calling object has been destroyed.</summary>
    public static void Later(float seconds, Action then) => Await(Wait.Seconds(seconds), default, done => { if (done) then(); });

    /// <summary>Calls back with true when the wait is over, or with false when the token is cancelled.</summary>
    public static void Await(Wait wait, CancellationToken token, Action<bool> answer) =>
        Enlist(new Waiter { Answer = answer, Token = token }, wait);

    static void Enlist(Waiter waiter, Wait wait)
    {
        waiter.Wait = wait;
        waiter.FromFrame = Clock.Frame;
        waiter.Until = wait.Length <= 0 ? 0 : wait.Length + (wait.IsReal ? Clock.RealNowExact : Clock.NowExact);
        _waiting[(int)wait.At].Add(waiter);
    }

    public static void Run(Wait.Moment moment)
    {
        var list = _waiting[(int)moment];
        // After a physics step, only continue routines that waited for something that ended in that step.
        var firstReady = moment == Wait.Moment.Step ? _ready.Count : 0;
        if (list.Count > 0)
        {
            // Routines that wait again during this loop are behind the mark and continue next time.
            var count = list.Count;
            var kept = 0;
            for (var i = 0; i < count && i < list.Count; i++)
            {
                var waiter = list[i];
                if (waiter.Routine is { IsEnded: true }) continue;
                if (waiter.Answer is not null && waiter.Token.IsCancellationRequested)
                {
                    Guard.Run(waiter.Answer, false);
                    continue;
                }
                if (Clock.IsSuspended && waiter is { Until: > 0, Wait.IsReal: false, Routine.Owner: { } owner }
                    && GoesOnInPause.Covers(owner))
                    waiter.Until -= Clock.RealDelta;
                if (!IsDue(waiter))
                {
                    list[kept++] = waiter;
                    continue;
                }
                if (waiter.Routine is not null) Step(waiter.Routine);
                else Guard.Run(waiter.Answer!, true);
            }
            if (list.Count >= count) list.RemoveRange(kept, count - kept);
        }
        ResumeReady(firstReady);
        if (moment == Wait.Moment.Frame) MainThread.RunPosted();
    }

    static bool IsDue(in Waiter waiter)
    {
        if (waiter.Wait.At is Wait.Moment.Step or Wait.Moment.EndOfFrame) return true;
        if (waiter.FromFrame >= Clock.Frame) return false;
        if (waiter.Wait.Condition is { } condition)
            try { return condition(); }
            catch (Exception error) { Log.Exception(error); return true; }
        return waiter.Until <= (waiter.Wait.IsReal ? Clock.RealNowExact : Clock.NowExact) + 1e-6;
    }

    /// <summary>Continues routines whose inner routine has ended in the same frame.</summary>
    static void ResumeReady(int first)
    {
        for (var i = first; i < _ready.Count; i++)
            if (!_ready[i].IsEnded) Step(_ready[i]);
        if (_ready.Count > first) _ready.RemoveRange(first, _ready.Count - first);
    }

    static void Step(Routine routine)
    {
        while (true)
        {
            bool goesOn;
            var body = routine.Body!;
            routine.IsStepping = true;
            try { goesOn = body.MoveNext(); }
            catch (Exception error)
            {
                Log.Exception(error, routine.Owner);
                goesOn = false;
            }
            routine.IsStepping = false;
            if (routine.IsEnded)
            {
                // The routine has stopped itself in this step.
                Close(routine);
                return;
            }
            if (!goesOn)
            {
                End(routine);
                return;
            }

            switch (body.Current)
            {
                case Wait wait:
                    Enlist(new Waiter { Routine = routine }, wait);
                    return;
                case AsyncWork { IsDone: true } or Routine { IsEnded: true } or Task { IsCompleted: true }:
                    continue;
                case AsyncWork work:
                    ResumeAfter(work, routine);
                    return;
                case Routine inner:
                    (inner.Followers ??= []).Add(routine);
                    return;
                case Task task:
                    Enlist(new Waiter { Routine = routine }, UntilDone(task));
                    return;
                case IEnumerator part:
                    var nested = Start(routine.Owner, part);
                    if (nested.IsEnded) continue;
                    (nested.Followers ??= []).Add(routine);
                    return;
                default:
                    Enlist(new Waiter { Routine = routine }, Wait.Frame);
                    return;
            }
        }
    }

    // A separate method, because a closure in the method above would be allocated in each step.
    static void ResumeAfter(AsyncWork work, Routine routine) => work.Completed += () => _ready.Add(routine);
    static Wait UntilDone(Task task) => Wait.Until(() => task.IsCompleted);

    static void End(Routine routine)
    {
        if (routine.IsEnded) return;
        routine.IsEnded = true;
        Unlink(routine);
        if (routine.Followers is { } followers) _ready.AddRange(followers);
        if (!routine.IsStepping) Close(routine);
    }

    static void Unlink(Routine routine)
    {
        var owner = routine.Owner;
        if (owner.routines == routine) owner.routines = routine.Next;
        else
            for (var at = owner.routines; at is not null; at = at.Next)
                if (at.Next == routine)
                {
                    at.Next = routine.Next;
                    break;
                }
        // Keep its own link, because a loop may currently be at this routine.
    }

    /// <summary>Runs the routine's <c>finally</c> blocks.</summary>
    static void Close(Routine routine)
    {
        var body = routine.Body as IDisposable;
        routine.Body = null;
        try { body?.Dispose(); }
        catch (Exception error) { Log.Exception(error, routine.Owner); }
    }
}
