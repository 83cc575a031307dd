/*
 * Measures the basic services of the framework: events, data set look-ups, update ticks and pooled
 * actors. Each benchmark builds its objects in a new headless host and then either times one
 * operation with Measure.Time or compares the thread's allocated bytes before and after many
 * repetitions. The allocation benchmarks do some of the work before taking the first count, so
 * that one-time costs stay out of the result.
 */
using System.Numerics;
using Engine;
using Norvane;

namespace Benchmarks;

static class FrameworkRows
{
    class DS_Fuel : DataSet<DS_Fuel> { public float Level; }

    static StatelessActor NewActor() => new SceneObject("Actor").AddComponent<StatelessActor>();

    static EventField<float> Burn()
    {
        var field = new EventField<float>();
        // The address is set through the field table by its name, so renaming that field breaks
        // this at run time and not when compiling.
        FieldTable.Find(field.GetType(), "address")!.Set(field, EventAddressType.Context);
        field.SetEventKey(DataAsset.Make<EventKey>("Burn"));
        return field;
    }

    [Row("raise an event to one handler", 30, Unit.Nanoseconds)]
    static double Raise()
    {
        using var game = new HeadlessHost();
        var (actor, burn) = (NewActor(), Burn());
        // A thousand other actors have handlers for the same event, so the timed call has to find
        // the one of its own actor among many.
        for (var i = 0; i < 1000; i++) burn.Register(NewActor(), (_, _) => { });
        var sum = 0f;
        burn.Register(actor, (_, amount) => sum += amount);
        return Measure.Time(() => burn.Raise(actor, 1));
    }

    [Row("resolve a data set", 30, Unit.Nanoseconds)]
    static double Resolve()
    {
        using var game = new HeadlessHost();
        // These actors hold data sets of the same type, so the look-up is not measured in a nearly
        // empty world.
        for (var i = 0; i < 1000; i++) NewActor().SetDataSet(new DS_Fuel());
        var (actor, getter) = (NewActor(), new DSGetter<DS_Fuel>());
        actor.SetDataSet(new DS_Fuel());
        return Measure.Time(() => getter.GetDataSet(actor));
    }

    [Row("memory allocated by 1,000 events and look-ups", 0, Unit.Bytes)]
    static double Memory()
    {
        using var game = new HeadlessHost();
        var (actor, burn, getter) = (NewActor(), Burn(), new DSGetter<DS_Fuel>());
        actor.SetDataSet(new DS_Fuel());
        burn.Register(actor, (_, amount) => getter.GetDataSet(actor)!.Level += amount);
        // The first event and look-up run before the count starts, so whatever they set up once is
        // not measured.
        burn.Raise(actor, 1);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 1000; i++) burn.Raise(actor, 1);
        return GC.GetAllocatedBytesForCurrentThread() - before;
    }

    [Row("a frame with 10,000 registered ticks", 0.3, Unit.Milliseconds)]
    static double Ticks()
    {
        using var game = new HeadlessHost();
        var sum = new int[1];
        // Each tick is a delegate of its own Counter object, while all of them add to the same
        // array element.
        for (var i = 0; i < 10_000; i++) StaticUpdater.onUpdate += new Counter(sum).Tick;
        return Measure.Time(() => game.Frames());
    }

    sealed class Counter(int[] sum)
    {
        public void Tick() => sum[0]++;
    }

    /// <summary>Creates a pool of enemies that are actors with ten objects each.</summary>
    static (PMDefaultHandledSceneObjectPool Pool, SceneObject Blueprint) Enemies()
    {
        // Nine parts and the root make the ten objects of an enemy.
        var parts = string.Join(",", Enumerable.Range(0, 9).Select(i => $$"""{ "name": "Part{{i}}", "components": ["SpriteRenderer"] }"""));
        Content.Load([ContentFile.FromText("Enemy.json",
            $$"""{ "blueprint": { "components": ["CoreActor", "GOPoolMember"], "children": [{{parts}}] } }""")], typeof(Actor).Assembly);
        var blueprint = Assets.Find<SceneObject>("Enemy")!;
        return (new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>(), blueprint);
    }

    [Row("hand out an actor of 10 objects and take it back", 20, Unit.Microseconds)]
    static double Pool()
    {
        using var game = new HeadlessHost();
        var (pool, enemy) = Enemies();
        // Each call returns what it has taken, so the work can be repeated any number of times
        // without using up more actors.
        return Measure.Time(() => pool.Retrieve(enemy, Vector3.Zero, Quaternion.Identity)!.GetComponent<GOPoolMember>()!.ReturnToPool());
    }

    [Row("memory allocated by that", 0, Unit.Bytes)]
    static double PoolMemory()
    {
        using var game = new HeadlessHost();
        var (pool, enemy) = Enemies();
        var before = 0L;
        for (var i = 0; i < 1100; i++)
        {
            // The first 100 rounds are for warming up. Rounds 100 to 1099 are counted, hence the
            // division by 1,000.
            if (i == 100) before = GC.GetAllocatedBytesForCurrentThread();
            pool.Retrieve(enemy, Vector3.Zero, Quaternion.Identity)!.GetComponent<GOPoolMember>()!.ReturnToPool();
            game.Frames(); // the engine removes gaps in its lists once per frame
        }
        // Whole-number division: a total of 999 bytes would be reported as 0.
        return (GC.GetAllocatedBytesForCurrentThread() - before) / 1000;
    }
}
