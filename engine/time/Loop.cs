using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>The phases of a frame, in this order.</summary>
public enum Phase
{
    /// <summary>After finished scene loads and <em>started</em> callbacks.</summary>
    Begin,
    /// <summary>The physics solver, after the fixed ticks. Runs several times per frame or not at all.</summary>
    Step,
    /// <summary>Contact and trigger events, after the solver.</summary>
    StepEvents,
    Input,
    PointerEvents,
    /// <summary>Tweens, clips, animators and timelines, after ticks and routines.</summary>
    Animation,
    CameraRig,
    /// <summary>After the late ticks.</summary>
    Layout,
    Draw,
    /// <summary>Before the objects that were destroyed in this frame are removed.</summary>
    BeforeDestruction,
    End,
}

/// <summary>Runs the frames. Parts of the engine register their callbacks for its phases, and the hosts call it.</summary>
public static class Loop
{
    /// <summary>
    /// The number of bytes that are allocated between two garbage collections. Each megabyte that survives adds about 2 ms to a collection.
    /// </summary>
    const long TidiedAtATime = 1 << 20;
    /// <summary>By how many bytes the heap grows before a full collection. By default, it would be a fifth of the heap.</summary>
    const long MaxKept = 8 << 20;
    const double HalfAFrame = 1 / 120.0;

    static readonly List<(int Order, Action Work)>[] _phases = [.. Enum.GetValues<Phase>().Select(_ => new List<(int, Action)>())];

    /// <summary>Parts of the engine that must run from the first frame on, even if no code has used them yet.</summary>
    static readonly Type[] _alwaysThere = [typeof(Devices), typeof(Drawing), typeof(Pointers), typeof(Animations)];

    static long _tidiedAt;
    /// <summary>The smallest size of the heap since the last full collection was started.</summary>
    static long _least = long.MaxValue;

    static Loop()
    {
        foreach (var part in _alwaysThere) RuntimeHelpers.RunClassConstructor(part.TypeHandle);
    }

    /// <summary>
    /// Whether the engine collects garbage when a frame has time left. This keeps the frame rate even but costs time overall. Applies to
    /// the whole process; tests that run many games disable it.
    /// </summary>
    public static bool CollectsGarbage { get; set; } = true;

    /// <summary>
    /// Adds a permanent callback to a phase; lower orders run first. Call this once, from a static constructor or when a host starts.
    /// </summary>
    public static void Add(Phase phase, Action work, int order = 0)
    {
        var list = _phases[(int)phase];
        var place = list.FindIndex(other => other.Order > order);
        list.Insert(place < 0 ? list.Count : place, (order, work));
    }

    /// <summary>Runs a frame that lasted this many seconds of real time.</summary>
    public static void RunFrame(float realSeconds)
    {
        var begun = Stopwatch.GetTimestamp();
        Clock.BeginFrame(realSeconds);

        Scenes.FinishLoads();
        Assets.FinishLoads();
        Lifecycle.StartAwaiting();
        Run(Phase.Begin);

        for (var steps = Clock.DueSteps(); steps > 0; steps--) RunStep();

        Run(Phase.Input);
        Run(Phase.PointerEvents);
        Ticks.RunTicks();
        Routines.Run(Wait.Moment.Frame);
        Run(Phase.Animation);
        Routines.Run(Wait.Moment.BeforeLateTick);
        Run(Phase.CameraRig);
        Ticks.RunLateTicks();
        Run(Phase.Layout);
        Run(Phase.Draw);
        Routines.Run(Wait.Moment.EndOfFrame);
        Run(Phase.BeforeDestruction);
        Lifecycle.DestroyCondemned();
        Run(Phase.End);
        if (CollectsGarbage) Tidy(begun);
    }

    /// <summary>
    /// Collects a small amount of garbage if the frame has time left. By default, the collector waits until there is a lot, which delays a
    /// frame. Also collects generation 1, which would otherwise grow large. Older objects are collected by another thread.
    /// </summary>
    static void Tidy(long begun)
    {
        if (GC.GetTotalAllocatedBytes() - _tidiedAt < TidiedAtATime || Stopwatch.GetElapsedTime(begun).TotalSeconds > HalfAFrame) return;
        GC.Collect(1);
        _tidiedAt = GC.GetTotalAllocatedBytes();
        var used = GC.GetTotalMemory(forceFullCollection: false);
        _least = Math.Min(_least, used);
        if (used < _least + MaxKept) return;
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        _least = used;
    }

    static void RunStep()
    {
        Clock.BeginStep();
        Ticks.RunFixedTicks();
        Run(Phase.Step);
        Run(Phase.StepEvents);
        Routines.Run(Wait.Moment.Step);
        Clock.EndStep();
    }

    static void Run(Phase phase)
    {
        var list = _phases[(int)phase];
        for (var i = 0; i < list.Count; i++)
            try { list[i].Work(); }
            catch (Exception error) { Log.Exception(error); }
    }
}
