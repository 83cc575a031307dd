/*
 * Measures cloning an actor and the memory that a steady frame allocates. The small component
 * classes give the actor a mix of plain values, lists, nested objects and references to other
 * components. Actor builds one such tree, which Clone copies in batches and SteadyFrame creates
 * 200 times with a running routine on each Mind.
 */
using System.Diagnostics;
using System.Numerics;
using Engine;

namespace Benchmarks;

static class ObjectRows
{
    class Body : Component { public Vector2 Velocity = new(1, 2); public float Mass = 1; public Look? Look; }
    class Look : Component { public string Picture = "Bomb"; public Color Tint = Color.White; public int Order; public Transform? Anchor; }
    class Mind : Component
    {
        [Authored] List<float> _delays = [0.1f, 0.2f, 0.4f];
        [Authored] Memory _memory = new();
        [Authored] Body? _body;
        protected internal override void WhenCreated() { }
        protected internal override void WhenEnabled() { }
        /// <summary>
        /// Gives every Mind a little work per frame that allocates nothing itself.
        /// </summary>
        protected internal override void WhenTicked() => _memory.Seen++;
    }
    class Memory { public int Seen; public string Note = ""; public Vector3 Place; }

    static SceneObject Actor()
    {
        var root = new SceneObject("Actor");
        for (var i = 0; i < 10; i++)
        {
            // The root is the first of the ten objects and the other nine are its direct children.
            // With three components each, that makes 30.
            var part = i == 0 ? root : new SceneObject("Part" + i, root.transform);
            part.AddComponent<Body>().Look = part.AddComponent<Look>();
            part.AddComponent<Mind>();
        }
        return root;
    }

    [Row("clone an actor of 10 objects and 30 components", 10, Unit.Microseconds)]
    static double Clone()
    {
        using var game = new HeadlessHost();
        var actor = Actor();
        var clones = new SceneObject[200];
        var fastest = double.MaxValue;
        for (var round = 0; round < 300; round++)
        {
            var start = Stopwatch.GetTimestamp();
            for (var i = 0; i < clones.Length; i++) clones[i] = Objects.Clone(actor);
            // Keeps the mean of the fastest batch of 200 clones, because a single clone is too
            // short to time well.
            fastest = Math.Min(fastest, Stopwatch.GetElapsedTime(start).TotalSeconds / clones.Length);
            // Destroying the clones and running a frame happen after the time is taken, so they
            // don't count, and the clones don't pile up over 300 rounds.
            foreach (var clone in clones) Objects.DestroyNow(clone);
            game.Frames();
        }
        return fastest;
    }

    [Row("memory allocated in a steady frame of 2,000 objects", 0, Unit.Bytes)]
    static double SteadyFrame()
    {
        using var game = new HeadlessHost();
        for (var i = 0; i < 200; i++)
            foreach (var mind in Actor().GetComponentsInChildren<Mind>()) mind.StartRoutine(Blink());
        // Starts the routines and lets one-time allocations happen before the count begins.
        game.Frames(200);
        var before = GC.GetAllocatedBytesForCurrentThread();
        game.Frames(100);
        return (GC.GetAllocatedBytesForCurrentThread() - before) / 100;
    }

    /// <summary>
    /// Runs for as long as it is resumed. Its iterator is created once per Mind, before the count,
    /// so the loop needs no new one in later frames.
    /// </summary>
    static System.Collections.IEnumerator Blink()
    {
        while (true) yield return Wait.Frame;
    }
}
