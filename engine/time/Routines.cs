using System.Collections;

namespace Engine;

/// <summary>
/// What a routine or awaited work waits for. A wait holds no state, so one can serve many. A wait of frames or seconds
/// never ends in the frame in which it began.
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
    /// <summary>After drawing, in the same frame unless it began there.</summary>
    public static Wait EndOfFrame { get; } = new(Moment.EndOfFrame);
    /// <summary>After the next physics step that ends.</summary>
    public static Wait Step { get; } = new(Moment.Step);

    public static Wait Seconds(float length) => new(Moment.Frame) { Length = length };
    public static Wait RealSeconds(float length) => new(Moment.Frame) { Length = length, IsReal = true };
    /// <summary>Asked once a frame, the first time in the next one.</summary>
    public static Wait Until(Func<bool> condition) => new(Moment.Frame) { Condition = condition };
    public static Wait While(Func<bool> condition) => new(Moment.Frame) { Condition = () => !condition() };
}

/// <summary>Work that goes on over several frames and that routines and awaiting code can wait for.</summary>
public abstract class AsyncWork
{
    Action? completed;

    public bool IsDone { get; private set; }
    /// <summary>From 0 to 1.</summary>
    public float Progress { get; protected set; }

    /// <summary>Raised once; at once for a handler that comes too late.</summary>
    public event Action Completed
    {
        add { if (IsDone) value(); else completed += value; }
        remove => completed -= value;
    }

    protected void Complete()
    {
        if (IsDone) return;
        IsDone = true;
        Progress = 1;
        var listeners = completed;
        completed = null;
        if (listeners is null) return;
        foreach (var listener in Delegate.EnumerateInvocationList(listeners)) Guard.Run(listener);
    }
}

/// <summary>A running routine; others can wait for its end, however it comes.</summary>
public sealed class Routine
{
    internal Routine(Component owner, IEnumerator body)
    {
        Owner = owner;
        Body = body;
    }

    public bool IsEnded { get; internal set; }

    internal Component Owner { get; }
    /// <summary>Null once it has ended, as its owner may keep the routine long after.</summary>
    internal IEnumerator? Body { get; set; }
    internal bool IsStepping { get; set; }
    internal List<Routine>? Followers { get; set; }
    /// <summary>The next one of the same component.</summary>
    internal Routine? Next { get; set; }
}

/// <summary>Steps routines and awaited work at their moments, in the order in which they began to wait.</summary>
static class Routines
{
    /// <summary>One who waits: a routine, or a call-back for awaited work.</summary>
    struct Waiter
    {
        public Routine? Routine;
        public Action<bool>? Answer;
        public CancellationToken Token;
        public Wait Wait;
        public int FromFrame;
        public double Until;
    }

    static readonly List<Waiter>[] waiting = [[], [], [], []];
    static readonly List<Routine> ready = [];

    static Routines() => Statics.OnReset(() =>
    {
        foreach (var list in waiting) list.Clear();
        ready.Clear();
    });

    public static Routine Start(Component owner, IEnumerator body)
    {
        var routine = new Routine(owner, body);
        if (!owner.IsActiveAndEnabled && !owner.IsDying)
        {
            Log.Warning($"No routine starts on {owner.name}: it is not active.", owner);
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

    /// <summary>Calls back after some game seconds, whatever happens to objects meanwhile.</summary>
    public static void Later(float seconds, Action then) => Await(Wait.Seconds(seconds), default, done => { if (done) then(); });

    /// <summary>Answers true once the wait is over, false once the token is cancelled.</summary>
    public static void Await(Wait wait, CancellationToken token, Action<bool> answer) => Enlist(new Waiter { Answer = answer, Token = token }, wait);

    static void Enlist(Waiter waiter, Wait wait)
    {
        waiter.Wait = wait;
        waiter.FromFrame = Clock.Frame;
        waiter.Until = wait.Length <= 0 ? 0 : wait.Length + (wait.IsReal ? Clock.RealNowExact : Clock.NowExact);
        waiting[(int)wait.At].Add(waiter);
    }

    public static void Run(Wait.Moment moment)
    {
        var list = waiting[(int)moment];
        // In a physics step only those go on who waited for something that ended in it.
        var firstReady = moment == Wait.Moment.Step ? ready.Count : 0;
        if (list.Count > 0)
        {
            // Whoever waits again during this pass stands behind the mark and has its turn the next time.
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
                if (Clock.IsSuspended && waiter is { Until: > 0, Wait.IsReal: false, Routine.Owner: { } owner } && GoesOnInPause.Covers(owner))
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

    /// <summary>Routines whose inner one has ended go on in the same frame.</summary>
    static void ResumeReady(int first)
    {
        for (var i = first; i < ready.Count; i++)
            if (!ready[i].IsEnded) Step(ready[i]);
        if (ready.Count > first) ready.RemoveRange(first, ready.Count - first);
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
                // It stopped itself in this step.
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

    // Apart, because a closure in the method above would cost memory in each step.
    static void ResumeAfter(AsyncWork work, Routine routine) => work.Completed += () => ready.Add(routine);
    static Wait UntilDone(Task task) => Wait.Until(() => task.IsCompleted);

    static void End(Routine routine)
    {
        if (routine.IsEnded) return;
        routine.IsEnded = true;
        Unlink(routine);
        if (routine.Followers is { } followers) ready.AddRange(followers);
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
        // Its own link stays, for whoever is just walking along.
    }

    /// <summary>Lets the routine's <c>finally</c> blocks run.</summary>
    static void Close(Routine routine)
    {
        var body = routine.Body as IDisposable;
        routine.Body = null;
        try { body?.Dispose(); }
        catch (Exception error) { Log.Exception(error, routine.Owner); }
    }
}
