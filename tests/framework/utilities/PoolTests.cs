/*
 * Exercises three kinds of pool: for scene objects, for data assets and for engine objects. xUnit
 * builds a new instance of the class for each test, so the constructor loads two small blueprints
 * and makes a scene object pool afresh. Copies of the Sparks blueprint carry a Witness, which
 * writes the pool's callbacks to the shared trace, and several tests compare that with the
 * expected order. Faults that a pool reports without throwing are checked through the inherited
 * errors list.
 */
namespace Norvane.Tests;

public class PoolTests : GameTest
{
    readonly PMDefaultHandledSceneObjectPool pools;
    readonly SceneObject sparks;
    /// <summary>
    /// Static because the Witness components are created from a blueprint and have no reference to
    /// the test. It outlives a test, so the constructor must clear it.
    /// </summary>
    static readonly List<string> trace = [];

    class Witness : Component, ISceneObjectPoolInstantiateListener, IGOPoolRegisterListener, ISceneObjectPoolRetrieveListener,
        ISceneObjectPoolReturnedListener, ISceneObjectPoolUnregisterListener
    {
        public void OnInstantiatedBySceneObjectPool() => trace.Add("made");
        public void OnRegisteredToSceneObjectPool(bool startsActive) => trace.Add("registered");
        /// <summary>
        /// Notes the active state at the moment of the call: a retrieved copy is already switched
        /// on, and a returned one is already switched off.
        /// </summary>
        public void OnRetrievedFromSceneObjectPool() => trace.Add($"retrieved {sceneObject.ActiveSelf}");
        public void OnReturnedToSceneObjectPool() => trace.Add($"returned {sceneObject.ActiveSelf}");
        public void OnUnregisterFromSceneObjectPool() => trace.Add("unregistered");
    }

    public PoolTests()
    {
        trace.Clear();
        // Level asks for three copies of Sparks below its child Home. Witness is declared in this
        // assembly, so that is passed along with the one of Actor.
        Content.Load([ContentFile.FromText("Sparks.json", """{ "blueprint": { "components": ["GOPoolMember", "Witness"] } }"""),
            ContentFile.FromText("Level.json", """
                { "blueprint": { "components": [{ "type": "SceneObjectPoolOverrider", "poolSetupList": [{ "parent": "Home", "blueprint": "Sparks", "initialCount": 3 }] }],
                    "children": [{ "name": "Home" }] } }
                """)], typeof(Actor).Assembly, typeof(PoolTests).Assembly);
        sparks = Assets.Find<SceneObject>("Sparks")!;
        pools = new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>();
    }

    static GOPoolMember Member(SceneObject copy) => copy.GetComponent<GOPoolMember>()!;

    [Fact]
    public void Events_report_whether_a_copy_was_pooled_or_destroyed()
    {
        Content.Load([ContentFile.FromText("Torch.json", """{ "blueprint": { "components": ["GOPoolMember", "SceneObjectBeing"] } }""")],
            typeof(Actor).Assembly);
        var copy = pools.Retrieve(Assets.Find<SceneObject>("Torch")!)!;
        var being = copy.GetComponent<SceneObjectBeing>()!;
        // The general event comes before the specific one in both cases, so "gone" appears twice
        // in the expected list.
        being.onAnyDispose += _ => trace.Add("gone");
        being.onReturnPool += _ => trace.Add("to its pool");
        being.onDestroy += _ => trace.Add("for good");
        Member(copy).ReturnToPool();
        // The copy already lies in its pool here, and destroying it still raises both events.
        Objects.DestroyNow(copy);
        Assert.Equal(["gone", "to its pool", "gone", "for good"], trace);
    }

    [Fact]
    public void A_copy_goes_out_and_comes_back_and_the_oldest_free_one_is_next()
    {
        // No pool for Sparks was set up, so this call has to create it together with its first
        // copy.
        var first = pools.Retrieve(sparks, new(1, 2, 3), Quaternion.Identity)!;
        Assert.Equal(["made", "registered", "retrieved True"], trace);
        Assert.Equal((new Vector3(1, 2, 3), "Sparks [Pooled_0]"), (first.transform.Position, first.name));
        var second = pools.Retrieve("Sparks")!;

        trace.Clear();
        Member(first).ReturnToPool();
        // A second return of the same copy is ignored: three calls leave two entries in the trace
        // and no error.
        Member(first).ReturnToPool();
        Member(second).ReturnToPool();
        Assert.Equal(["returned False", "returned False"], trace);
        // The first copy came back before the second, so it is the next to go out.
        Assert.Same(first, pools.Retrieve(sparks));
        Assert.Empty(errors);

        // A destroyed copy is never returned by the pool again.
        Objects.DestroyNow(second);
        Objects.DestroyNow(first);
        Assert.True(pools.Retrieve(sparks) is { } third && third.IsAlive() && third != first && third != second);
    }

    [Fact]
    public void A_delayed_return_happens_in_time_or_when_the_copy_is_switched_off()
    {
        var copy = pools.Retrieve(sparks)!;
        Member(copy).ReturnToPool(0.1f);
        // After 0.05 s the delay of 0.1 s is still running; after 0.15 s in total it is over.
        game.Seconds(0.05f);
        Assert.True(copy.ActiveSelf);
        game.Seconds(0.1f);
        Assert.False(copy.ActiveSelf);

        Assert.Same(copy, pools.Retrieve(sparks));
        // The delay of 9 s never passes in this test. Switching the copy off returns it
        // immediately, so the next retrieval gets the same one.
        Member(copy).ReturnToPool(9);
        copy.SetActive(false);
        Assert.Same(copy, pools.Retrieve(sparks));
        Assert.Empty(errors);
    }

    [Fact]
    public void A_level_keeps_the_pools_it_wants_and_its_surplus_goes()
    {
        var old = pools.Retrieve(sparks)!;
        // An empty list wants no pools, so the one for Sparks goes, and with it the copy that is
        // still in use.
        pools.OverridePools([]);
        game.Frames();
        Assert.False(old.IsAlive() || pools.ContainsPool(sparks));

        GlobalDataSets.SetDataSet<IGOPool>(pools);
        GlobalDataSets.SetDataSet(new GameModeDataSet { IsGreet = true });
        new SceneObject("Scene").AddComponent<AmbrelGameModeBehaviourController>();
        // The level is cloned only after the pools are registered as the global IGOPool, and its
        // three initial copies then appear below Home.
        var home = Objects.Clone(Assets.Find<SceneObject>("Level")!).transform.Find("Home")!;
        game.Frames();
        Assert.Equal(3, home.ChildCount);
        var pool = pools.GetOrAddPool(sparks)!;
        pools.DeleteInactive(1);
        // The number is a total and not an addition: whatever the deletion before it left, five
        // copies lie below Home afterwards.
        pool.SetPooledSceneObjectCount(5);
        game.Frames();
        Assert.Equal(5, home.ChildCount);
        pools.DeleteAllInactive();
        game.Frames();
        Assert.Equal((0, false), (home.ChildCount, pool.HasAvailableObject));
    }

    [Fact]
    public void Copies_that_nobody_needs_on_average_are_deleted()
    {
        // The pool starts with 20 copies, but the loop has only one out at a time and returns it
        // at once. Over 60 rounds of 0.5 s the average use stays far below 20, so at least half of
        // the copies must go.
        pools.TryAddPool(new SceneObject("Home").transform, sparks, [], false, 20);
        for (var i = 0; i < 60; i++)
        {
            Member(pools.Retrieve(sparks)!).ReturnToPool();
            game.Seconds(0.5f);
        }
        trace.Clear();
        pools.OptimizeByAverageUsage();
        Assert.InRange(trace.Count, 10, 20);
        // Surplus copies are unregistered without being retrieved or returned first.
        Assert.All(trace, word => Assert.Equal("unregistered", word));
    }

    /// <summary>
    /// Worth shows that a copy takes over the values of its original, and Uses counts the
    /// retrievals of that copy.
    /// </summary>
    class Idea : PoolableDataAsset { public int Worth; [RunTime] public int Uses; protected override void OnCheckoutRetrieval() => Uses++; }

    [Fact]
    public void Every_user_of_an_asset_gets_a_copy_that_comes_back_once()
    {
        ExpectError("Owner is not this pool");
        var assets = new SceneObject("Assets").AddComponent<GeneralDataAssetPool>();
        var idea = DataAsset.Make<Idea>("idea");
        idea.Worth = 5;
        var first = (Idea)assets.Retrieve(idea)!;
        var second = (Idea)assets.Retrieve(idea)!;
        Assert.True(first != second && first is { Worth: 5, Uses: 1, IsClone: true } && first.Original == idea && !idea.IsActive);

        assets.Return(first);
        // The double return must not queue the copy twice. Otherwise the second of the next two
        // retrievals would give it out again while it is in use.
        assets.Return(first);
        Assert.Same(first, assets.Retrieve(idea));
        Assert.True(assets.Retrieve(idea) != first);
        Assert.Null(new SceneObject("Other").AddComponent<GeneralDataAssetPool>().Retrieve(idea));
        Assert.Single(errors);
    }

    [Fact]
    public void A_pool_of_engine_objects_tells_when_it_runs_dry()
    {
        ExpectError("No available object left");
        ExpectError("wasn't considered as active");
        var pool = new EngineObjectPool();
        List<string> told = [];
        pool.onNoAvailableObjectLeft += _ => told.Add("dry");
        pool.onObjectBecomeAvailable += _ => told.Add("one again");
        // With a single copy and no cloning at need, the second retrieval has to give null.
        pool.Initialize(DataAsset.Make<Idea>("idea"), [], 1, canCloneAtNeed: false);
        var copy = pool.Retrieve()!;
        Assert.Null(pool.Retrieve());
        pool.Return(copy);
        pool.Return(copy);
        // Each event is raised once, although two copies were asked for and the same one was
        // returned twice.
        Assert.Equal(["dry", "one again"], told);
        // One error is for the retrieval from the empty pool, the other for the repeated return.
        Assert.Equal(2, errors.Count);
        Assert.Same(copy, pool.Retrieve());
    }
}
