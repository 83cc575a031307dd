/*
 * Measures the time and the allocated memory of a whole frame in a busy level. Populated takes the
 * bodies from PhysicsRows, gives each an actor with data and a trigger area with a Digger, adds
 * the menu of CanvasRows and lets everything run for 100 frames. Both benchmarks then push the
 * bodies before each frame of 0.02 s, so that they stay in motion.
 */
using System.Numerics;
using Engine;
using Norvane;

namespace Benchmarks;

static class LevelRows
{
    /// <summary>Updates its own data in every frame, and distinguishes friends from enemies when it touches them.</summary>
    sealed class Digger : MonoStateComponent, ITriggerListener
    {
        readonly DSGetter<DS_Depth> depth = new();
        public int Met;

        /// <summary>
        /// GetDataSet must run before Data is read. It does, because C# evaluates the target of an
        /// assignment before its right side. Deepest starts at 0, so heights above 0 leave it
        /// unchanged.
        /// </summary>
        protected override void OnEnter() =>
            RegisterUpdate(UpdateMode.Update, () => depth.GetDataSet(Actor)!.Deepest = Math.Min(depth.Data!.Deepest, transform.Position.Y));

        public void WhenTriggerEntered(Collider other)
        {
            if (other.GetFinalPointedCollider2DOwner(out _, out _)) Met++;
        }
    }

    class DS_Depth : DataSet<DS_Depth> { public float Deepest; }

    /// <summary>
    /// Creates the level of the physics benchmarks, with actors on its bodies, areas around them and a menu on the screen.
    /// </summary>
    static (HeadlessHost, List<Body>) Populated()
    {
        var game = new HeadlessHost();
        var balls = PhysicsRows.Level(game);
        foreach (var ball in balls)
        {
            var actor = ball.sceneObject.AddComponent<StatelessActor>();
            actor.SetDataSet(new DS_Depth());
            ball.sceneObject.AddComponent<ColliderOwnerPointer>();
            var area = new SceneObject("Area", ball.transform).AddComponent<CircleCollider>();
            (area.Radius, area.IsTrigger) = (1.5f, true);
            // The actor already has its DS_Depth here, which the Digger's update relies on.
            area.sceneObject.AddComponent<Digger>().CheckoutEnter(actor);
        }
        CanvasRows.Menu();
        game.Frames(100, 0.02f);
        return (game, balls);
    }

    [Row("a frame of that level with 500 actors, all but drawing", 4, Unit.Milliseconds)]
    static double Frame()
    {
        var (game, balls) = Populated();
        // A deconstructed variable can't be declared with using, so this second one disposes of
        // the host.
        using var _ = game;
        var frame = 0;
        return PhysicsRows.Best(300, () => PhysicsRows.Push(balls, frame++), () => game.Frames(1, 0.02f));
    }

    [Row("memory allocated in such a frame", 1, Unit.Kilobytes)]
    static double Memory()
    {
        var (game, balls) = Populated();
        using var _ = game;
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var frame = 0; frame < 100; frame++)
        {
            PhysicsRows.Push(balls, frame);
            game.Frames(1, 0.02f);
        }
        // The pushes lie between the two counts, so anything they allocate is included in the
        // average.
        return (GC.GetAllocatedBytesForCurrentThread() - before) / 100;
    }
}
