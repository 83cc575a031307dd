using System.Diagnostics;
using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>The moments of a frame at which parts of the engine do their work, in this order.</summary>
public enum Phase
{
    /// <summary>After finished scene loads took effect and <em>started</em> callbacks ran.</summary>
    Begin,
    /// <summary>Several times in a frame or not at all: the solver, after the fixed ticks.</summary>
    Step,
    /// <summary>Contact and trigger events of the step, after the solver.</summary>
    StepEvents,
    Input,
    PointerEvents,
    /// <summary>After ticks and routines: tweens, clips, animators, timelines.</summary>
    Animation,
    CameraRig,
    /// <summary>After the late ticks.</summary>
    Layout,
    Draw,
    /// <summary>Just before the objects condemned in this frame go.</summary>
    BeforeDestruction,
    End,
}

/// <summary>One frame after another, each in the same order. The hosts drive it; parts of the engine hang their work into its phases.</summary>
public static class Loop
{
    /// <summary>How many bytes the game makes between two tidyings. Each megabyte that survives adds about 2 ms to one.</summary>
    const long TidiedAtATime = 1 << 20;
    const double HalfAFrame = 1 / 120.0;

    static readonly List<(int Order, Action Work)>[] phases = [.. Enum.GetValues<Phase>().Select(_ => new List<(int, Action)>())];

    /// <summary>Parts of the engine that work from the first frame on, even if no code has named them yet.</summary>
    static readonly Type[] alwaysThere = [typeof(Devices), typeof(Drawing), typeof(Pointers), typeof(Animations)];

    static long tidiedAt;

    static Loop()
    {
        foreach (var part in alwaysThere) RuntimeHelpers.RunClassConstructor(part.TypeHandle);
    }

    /// <summary>
    /// Whether the engine collects garbage at quiet moments, which keeps frames even but costs time overall. Holds for the
    /// whole process; tests that play many games switch it off.
    /// </summary>
    public static bool CollectsGarbage { get; set; } = true;

    /// <summary>Adds lasting work to a phase; lower orders come first. Call it once, from a static constructor or a host's start.</summary>
    public static void Add(Phase phase, Action work, int order = 0)
    {
        var list = phases[(int)phase];
        var place = list.FindIndex(other => other.Order > order);
        list.Insert(place < 0 ? list.Count : place, (order, work));
    }

    /// <summary>Runs a whole frame that lasted so many real seconds.</summary>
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
    /// Clears away what is no longer used, a little at a time, while a frame has time left. By itself the collector waits until
    /// there is a lot, and then a frame comes late. The middle generation goes with it, or that one would come to be a lot.
    /// </summary>
    static void Tidy(long begun)
    {
        if (GC.GetTotalAllocatedBytes() - tidiedAt < TidiedAtATime || Stopwatch.GetElapsedTime(begun).TotalSeconds > HalfAFrame) return;
        GC.Collect(1);
        tidiedAt = GC.GetTotalAllocatedBytes();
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
        var list = phases[(int)phase];
        for (var i = 0; i < list.Count; i++)
            try { list[i].Work(); }
            catch (Exception error) { Log.Exception(error); }
    }
}
