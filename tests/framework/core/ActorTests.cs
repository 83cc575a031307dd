namespace Norvane.Tests;

public class ActorTests : IDisposable
{
    readonly HeadlessHost game = new();
    static readonly List<string> trace = [];

    public ActorTests() => trace.Clear();
    public void Dispose() => game.Dispose();

    class Coins : DataSet<Coins> { public int Count = 3; }

    class MNF_Coins : MBDataSetManifest
    {
        public DSInstaller<Coins> Coins = new();
        public override void OnInstallManifestData(IActor? actor) => Coins.InstallField(actor);
    }

    class Worker : MonoStateComponent
    {
        [Authored] DSGetter<Coins> _coins = new();
        [Authored] EventField _pay = new();
        [Authored] bool _breaks;

        protected override void OnGetData() => _coins.TryGetDataSet(Actor);

        protected override void OnEnter()
        {
            trace.Add($"{name} enters with {_coins.Data?.Count}");
            RegisterUpdate(UpdateMode.Update, () => trace.Add(name + " ticks"));
            RegisterToEventField(_pay, args => trace.Add($"{name} hears {args.EventName}"));
            if (_breaks) throw new InvalidOperationException("broken");
        }

        protected override void OnExit() => trace.Add(name + " exits");
    }

    static void Load(string text) => Content.Load(
        [ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Pay"] }"""),
         ContentFile.FromText("Miner.json", text)], typeof(Actor).Assembly, typeof(ActorTests).Assembly);

    const string miner = """
        { "blueprint": {
            "components": [
              { "type": "CoreActor", "beginOnEnabled": true, "initialize": "Setup", "running": "Work", "tags": [], "stopActions": "ReturnPool", "poolMember": "." },
              "GOPoolMember",
              { "type": "MNF_Coins", "Coins": { "Count": 7 } } ],
            "children": [
              { "name": "Setup", "components": ["Worker"] },
              { "name": "Work", "components": [{ "type": "Worker", "pay": { "key": "Pay", "address": "ContextUser" } }] } ] } }
        """;

    [Fact]
    public void An_authored_actor_begins_two_frames_after_it_is_enabled_and_returns_to_its_pool()
    {
        Load(miner);
        var pool = new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>();
        var user = new SceneObject("User").AddComponent<StatelessActor>();
        var miner1 = pool.Retrieve(Assets.Find<SceneObject>("Miner")!)!;
        var actor = miner1.GetComponent<CoreActor>()!;
        actor.UserActor = user;
        game.Frames();
        Assert.False(actor.IsRunning);
        game.Frames();
        Assert.True(actor.IsRunning);
        Assert.Equal(["Setup enters with 7", "Setup exits", "Work enters with 7"], trace);

        // The subscription lies on the user, and is found there even if the user has changed since.
        trace.Clear();
        EventRegistry.Raise(user, "Pay");
        actor.UserActor = null;
        List<string> ends = [];
        actor.onActorFinished += args => ends.Add($"finished {args.EventID} {args.MainID}");
        actor.onActorStop += _ => ends.Add("stopped");
        actor.CheckoutFinished("done");
        actor.CheckoutCancelled("too late");
        EventRegistry.Raise(user, "Pay");
        game.Frames();
        Assert.Equal(["Work hears Pay", "Work exits"], trace);
        Assert.Equal(["finished done Miner", "stopped"], ends);
        Assert.False(miner1.ActiveSelf);
        Assert.Same(miner1, pool.Retrieve(Assets.Find<SceneObject>("Miner")!));
    }

    [Fact]
    public void A_destroyed_actor_stops_without_its_stop_action_and_leaves_every_table()
    {
        Load(miner.Replace("\"tags\": []", "\"groups\": [\"Pay\"]"));
        var actor = Objects.Clone(Assets.Find<SceneObject>("Miner")!).GetComponent<CoreActor>()!;
        game.Frames(2);
        Assert.Same(actor, ActorUtility.GetGlobalList("Pay")![0]);

        Log.ToConsole = false;
        EventRegistry.Register(actor, "Pay", _ => { });
        actor.onActorStop += _ => throw new InvalidOperationException("broken");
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
        Log.ToConsole = false;
        var actors = "abc".Select(letter => (IActor)new SceneObject(letter.ToString()).AddComponent<StatelessActor>()).ToArray();
        actors[0].UserActor = actors[1];
        actors[1].UserActor = actors[2];
        actors[2].UserActor = actors[0];
        Assert.Null(actors[2].UserActor);
        Assert.Same(actors[2], actors[0].FinalUser);
        Assert.True(actors[0].GetUserAtDepth(2, out var user, out _) && user == actors[2]);
        Assert.False(actors[0].GetUserAtDepth(3, out user, out var last) || user is not null || last != actors[2]);
    }
}
