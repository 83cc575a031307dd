/*
 * Tests the life of actors from blueprint to pool or destruction, and the chain of their users.
 * The blueprint text of the miner describes an actor with a setup state and two states in
 * sequence, all of them Workers. Workers write what happens to them into a shared static trace,
 * which the tests compare in order. Paymasters raise an event on an actor in each tick, which
 * shows who is still subscribed.
 */
namespace Norvane.Tests;

public class ActorTests : GameTest
{
    /// <summary>
    /// Static because the Workers are created from blueprints and have no reference to the test.
    /// The constructor empties it, as xUnit makes a new instance for each test.
    /// </summary>
    static readonly List<string> trace = [];

    public ActorTests() => trace.Clear();
    /// <summary>
    /// The count of 3 differs from the 7 in the blueprint, so the trace shows whether the authored
    /// value has arrived.
    /// </summary>
    class Coins : DataSet<Coins> { public int Count = 3; }

    class MNF_Coins : MBDataSetManifest
    {
        public DSInstaller<Coins> Coins = new();
        public override void OnInstallManifestData(IActor? actor) => Coins.InstallField(actor);
    }

    /// <summary>
    /// The blueprint sets the private fields by their names without the underscore, such as "ticks"
    /// and "pay".
    /// </summary>
    class Worker : MonoStateComponent
    {
        [Authored] DSGetter<Coins> _coins = new();
        [Authored] EventField _pay = new();
        [Authored] int _ticks;
        [Authored] bool _breaks;

        protected override void OnGetData() => _coins.TryGetDataSet(Actor);

        protected override void OnEnter()
        {
            trace.Add($"{DisplayID} enters with {_coins.Data?.Count}");
            // Without ticks there is no update and so no finish: such a Worker stays until its
            // actor ends it.
            if (_ticks > 0) RegisterUpdate(UpdateMode.Update, Work);
            RegisterToEventField(_pay, args =>
            {
                // Written before the exception, so even a breaking Worker shows that it was
                // called.
                trace.Add($"{DisplayID} hears {args.EventName}");
                if (_breaks) throw new InvalidOperationException("on purpose");
            });
        }

        protected override void OnExit() => trace.Add(DisplayID + " exits");

        void Work()
        {
            if (_breaks) throw new InvalidOperationException("on purpose");
            // With 2 ticks the count goes to 1 and then 0, which finishes the state in the second
            // tick. A breaking Worker throws before this line and does not finish.
            if (--_ticks == 0) FinishIfNot();
        }
    }

    /// <summary>Raises an event on an actor in each tick.</summary>
    class Paymaster : Component
    {
        public IActor? Of;
        protected override void WhenTicked() => EventRegistry.Raise(Of!, "Pay");
    }

    /// <summary>
    /// The file names become the names of the assets, under which the tests look them up: the first
    /// text is Miner and the second Clumsy.
    /// </summary>
    static void Load(params string[] blueprints) => Content.Load(
        [ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Pay"] }"""),
         .. blueprints.Select((text, i) => ContentFile.FromText(i == 0 ? "Miner.json" : "Clumsy.json", text))], typeof(Actor).Assembly,
        typeof(ActorTests).Assembly);

    /// <summary>
    /// Setup has no ticks, Dig finishes after two, and Carry waits for what happens to the user of
    /// the actor.
    /// </summary>
    const string miner = """
        { "blueprint": {
            "components": [
              { "type": "CoreActor", "beginOnEnabled": true, "initialize": "Setup", "running": "Work", "tags": [], "stopActions": "ReturnPool", "poolMember": "." },
              "GOPoolMember",
              { "type": "MNF_Coins", "Coins": { "Count": 7 } } ],
            "children": [
              { "name": "Setup", "components": [{ "type": "Worker", "stateKey": "Setup" }] },
              { "name": "Work", "components": ["SequencedMultiState",
                  { "type": "Worker", "stateKey": "Dig", "ticks": 2 },
                  { "type": "Worker", "stateKey": "Carry", "pay": { "key": "Pay", "address": "ContextUser" } }] } ] } }
        """;

    [Fact]
    public void An_authored_actor_lives_from_its_pool_back_into_it_whatever_breaks_beside_it()
    {
        ExpectError("on purpose");
        Load(miner, """
            { "blueprint": { "components": [{ "type": "CoreActor", "beginOnEnabled": true, "onEnableBeginDelayedFrame": 0, "running": "." },
                { "type": "Worker", "stateKey": "Clumsy", "ticks": 1, "breaks": true, "pay": { "key": "Pay", "address": "Context" } }] } }
            """);
        var clumsy = Objects.Clone(Assets.Find<SceneObject>("Clumsy")!).GetComponent<CoreActor>()!;
        var pool = new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>();
        var user = new SceneObject("User").AddComponent<StatelessActor>();
        // Clumsy begins without a delay and may have written to the trace already.
        trace.Clear();

        var copy = pool.Retrieve(Assets.Find<SceneObject>("Miner")!)!;
        var actor = copy.GetComponent<CoreActor>()!;
        // The user has to be known before Carry enters, since that is when its event is registered
        // on the user.
        actor.UserActor = user;
        game.Frames();
        Assert.False(actor.IsRunning);
        game.Frames();
        Assert.True(actor.IsRunning);
        Assert.Equal(["Setup enters with 7", "Setup exits", "Dig enters with 7"], trace);

        // The states are entered one after another, followed by the responses to what happens to the user.
        trace.Clear();
        game.Frames(2);
        foreach (var payed in new IActor[] { clumsy, user }) new SceneObject("Paymaster").AddComponent<Paymaster>().Of = payed;
        game.Frames();
        Assert.Equal(["Carry enters with 7", "Clumsy hears Pay", "Carry hears Pay"], trace);

        // The subscription is on the user, and is removed there even if the user has changed in the meantime.
        trace.Clear();
        actor.UserActor = null;
        List<string> ends = [];
        actor.onActorFinished += args => ends.Add($"finished {args.EventID} {args.MainID}");
        actor.onActorStop += _ => ends.Add("stopped");
        actor.CheckoutFinished("done");
        // The first ending counts: the cancellation after it is not reported, and the ID stays
        // "done".
        actor.CheckoutCancelled("too late");
        game.Frames();
        // Both Paymasters still tick. Clumsy goes on hearing its own in spite of its exceptions,
        // while Carry no longer hears the one on the former user.
        Assert.Equal(["Dig exits", "Carry exits", "Clumsy hears Pay"], trace);
        Assert.Equal(["finished done Miner", "stopped"], ends);
        Assert.False(copy.ActiveSelf);
        // The pool hands out the same object again, which shows that the stop returned it and did
        // not destroy it.
        Assert.Same(copy, pool.Retrieve(Assets.Find<SceneObject>("Miner")!));
    }

    [Fact]
    public void A_destroyed_actor_stops_without_its_stop_action_and_leaves_every_table()
    {
        ExpectError("broken");
        // Puts the actor into the global list "Pay", a key that Load already declares.
        Load(miner.Replace("\"tags\": []", "\"groups\": [\"Pay\"]"));
        var actor = Objects.Clone(Assets.Find<SceneObject>("Miner")!).GetComponent<CoreActor>()!;
        game.Frames(2);
        Assert.Same(actor, ActorUtility.GetGlobalList("Pay")![0]);

        EventRegistry.Register(actor, "Pay", _ => { });
        // The exception in this handler must not keep the actor from leaving the tables below.
        actor.onActorStop += _ => throw new InvalidOperationException("broken");
        // The data has to be readable while the actor is being destroyed and gone afterwards.
        actor.onDestroyActor += _ => trace.Add(actor.GetDataSet<Coins>().Count + " at the end");
        Objects.DestroyNow(actor.sceneObject);
        Assert.Equal("7 at the end", trace[^1]);
        Assert.False(DataSetRegistry<Coins>.ContainsData(actor));
        Assert.False(EventRegistry.ContainsEvent(actor, "Pay"));
        Assert.Empty(ActorUtility.GetGlobalList("Pay")!);
    }

    [Fact]
    public void Users_never_form_a_circle()
    {
        ExpectError("cannot assign actor's self as user");
        var actors = "abc".Select(letter => (IActor)new SceneObject(letter.ToString()).AddComponent<StatelessActor>()).ToArray();
        actors[0].UserActor = actors[1];
        actors[1].UserActor = actors[2];
        // This would close the circle a, b, c, a. It is refused with an error, and c stays without
        // a user.
        actors[2].UserActor = actors[0];
        Assert.Null(actors[2].UserActor);
        Assert.Same(actors[2], actors[0].FinalUser);
        // Depth counts the steps from a: c is at 2. At 3 there is nobody, so the call fails, gives
        // null and names c as the last one reached.
        Assert.True(actors[0].GetUserAtDepth(2, out var user, out _) && user == actors[2]);
        Assert.False(actors[0].GetUserAtDepth(3, out user, out var last) || user is not null || last != actors[2]);
    }
}
