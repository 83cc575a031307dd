/*
 * Tests where events are delivered and what their handlers return. The constructor builds a small
 * net around the actor own: it has a user, both have a relative under the key tool, and two more
 * actors form the group diggers. Each actor and the global table log the event Dig, so heard shows
 * the targets reached and their order. Field makes an event field with an address, and raising it
 * on own follows the paths of that address. Further tests cover allocation, callbacks bound to a
 * state and events with a result.
 */
using static Norvane.EventAddressType;

namespace Norvane.Tests;

public class EventFieldTests : GameTest
{
    readonly Dictionary<string, IActor> actors;
    readonly List<string> heard = [];
    readonly RelationKey tool = DataAsset.Make<RelationKey>("tool");

    public EventFieldTests()
    {
        actors = new[] { "own", "user", "relative", "userRelative", "first", "second" }.ToDictionary(name => name,
            name => (IActor)new SceneObject(name).AddComponent<StatelessActor>());
        foreach (var (name, actor) in actors)
        {
            actor.SetDataSet(new RelationDataSet());
            actor.SetDataSet(new UsableActorDataSet());
            // The log joins the name and the argument, so "own1" means that own heard the event
            // with depth 1.
            EventRegistry<int>.Register(actor, "Dig", (args, depth) => heard.Add(name + depth));
        }
        EventRegistry<int>.Register("Dig", (args, depth) => heard.Add("global" + depth));
        // The user gets no user of its own, so the path to the final user ends at the same actor
        // as the path to the direct one.
        actors["own"].UserActor = actors["user"];
        actors["own"].GetDataSet<RelationDataSet>().TryAddRelation(tool, actors["relative"]);
        actors["user"].GetDataSet<RelationDataSet>().TryAddRelation(tool, actors["userRelative"]);
        ActorUtility.AddToGroup("diggers", actors["first"]);
        ActorUtility.AddToGroup("diggers", actors["second"]);
    }

    /// <summary>
    /// All possible destinations are filled in, whatever the address is; its flags alone decide
    /// which of them are used.
    /// </summary>
    static T Field<T>(EventAddressType address, RelationKey tool) where T : EventAddress, new()
    {
        var field = new T();
        var path = DataAsset.Make<AssetRelationStack>();
        FieldTable.Find(typeof(AssetRelationStack), "stack")!.Set(path, new[] { tool });
        // The names must match the fields of the address class, because they are looked up as text
        // and not checked by the compiler.
        foreach (var (name, value) in new (string, object)[] { ("address", address), ("key", DataAsset.Make<EventKey>("Dig")),
            ("group", DataAsset.Make<GenericKey>("diggers")), ("relationStack", path) })
            FieldTable.Find(typeof(T), name)!.Set(field, value);
        return field;
    }

    [Theory]
    [InlineData(OnlyContext, "own1")]
    [InlineData(Global | Context, "global1 own1")]                   // the global table always comes first
    [InlineData(ContextUser | FinalUser, "user1 user1")]             // once for each path that leads there
    [InlineData(ContextRelative | ContextUserRelative, "relative1 userRelative1")]
    [InlineData(FromGroupFirstMember, "first1")]
    [InlineData(ToAllGroupMembers | Context, "own1 first1 second1")]
    public void An_event_goes_to_every_addressed_target_in_order(EventAddressType address, string expected)
    {
        Field<EventField<int>>(address, tool).Raise(actors["own"], 1);
        Assert.Equal(expected, string.Join(' ', heard));
    }

    [Fact]
    public void A_member_that_leaves_because_of_the_event_is_skipped()
    {
        // This second handler of first runs before the turn of second comes, so second is no
        // longer a member when the event would reach it. The null context below is enough, as a
        // group is found without one.
        EventRegistry<int>.Register(actors["first"], "Dig", (_, _) => ActorUtility.RemoveFromGroup("diggers", actors["second"]));
        Field<EventField<int>>(ToAllGroupMembers, tool).Raise(null, 2);
        Assert.Equal(["first2"], heard);
    }

    [Fact]
    public void Raising_to_one_handler_allocates_nothing()
    {
        // With float as its argument the event has a table apart from the int handlers of the
        // constructor, so exactly one handler is called.
        var field = Field<EventField<float>>(Context, tool);
        var sum = 0f;
        field.Register(actors["own"], (_, value) => sum += value);
        // Raised once before measuring, so that one-time costs of the first call are not counted.
        // This call is also the one above 1000 in the sum.
        field.Raise(actors["own"], 1);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 1000; i++) field.Raise(actors["own"], 1);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.Equal(1001, sum);
    }

    class Listener : MonoStateComponent;

    [Fact]
    public void Callbacks_of_a_state_end_with_it()
    {
        var state = new SceneObject("state").AddComponent<Listener>();
        NorvaneActionWrapper plain = new();
        NorvaneActionWrapper<int> one = new();
        NorvaneActionWrapper<int, string> two = new();
        // The second run shows that a state can register again after its exit. A callback left
        // over from the first run would make an entry appear twice.
        for (var run = 0; run < 2; run++)
        {
            state.CheckoutEnter(actors["own"]);
            state.RegisterToAction(plain, () => heard.Add("plain"));
            state.RegisterToAction(one, depth => heard.Add("one" + depth));
            state.RegisterToAction(two, (depth, where) => heard.Add("two" + depth + where));
            Invoke();
            state.CheckoutExit();
            // The state has ended, so this round must add nothing to the log.
            Invoke();
        }
        Assert.Equal("plain one1 two2left plain one1 two2left", string.Join(' ', heard));

        void Invoke()
        {
            plain.Invoke();
            one.Invoke(1);
            two.Invoke(2, "left");
        }
    }

    [Fact]
    public void A_return_event_gives_the_result_of_the_last_handler()
    {
        var key = DataAsset.Make<EventKey>("MayDig");
        var field = new ReturnEventField<string, bool>();
        // Without a key there is nobody to ask, and the result is the default of the type.
        Assert.False(field.Raise(actors["own"], "rock"));
        FieldTable.Find(field.GetType(), "key")!.Set(field, key);
        field.Register(actors["own"], _ => false);
        // The handler before it answers false, so true can only come from this one, the last
        // registered.
        field.Register(actors["own"], what => what == "rock");
        Assert.True(field.Raise(actors["own"], "rock"));

        ReturnEventRegistry<int, int, int>.Register("Sum", (a, b) => a + b);
        ReturnEventRegistry<int, int, int>.Register(actors["own"], "Sum", (a, b) => a * b);
        // The global handler gives 3 + 4 = 7 and the one on own 3 * 4 = 12. The user has no
        // handler and gives 0; it does not fall back to the global one.
        Assert.Equal((7, 12, 0),
            (ReturnEventRegistry<int, int, int>.Raise("Sum", 3, 4), ReturnEventRegistry<int, int, int>.Raise(actors["own"], "Sum", 3, 4),
                ReturnEventRegistry<int, int, int>.Raise(actors["user"], "Sum", 3, 4)));
    }
}
