/*
 * Checks how an address, an enum value with a few supporting fields, leads from one actor to
 * another actor or to the global store. The constructor builds a scene of seven actors joined by
 * user links, relations, a group, tags and an actor variable. The labels hold the name of their
 * owner, so the text that comes back shows which store was reached. Address fills the fields of a
 * getter or address by name through FieldTable, and the tests then resolve the result, mostly from
 * the actor "own".
 */
using static Norvane.DataSetAddressType;

namespace Norvane.Tests;

/// <summary>Finds the data of other actors from an actor, with all kinds of addresses.</summary>
public class AddressTests : GameTest
{
    readonly Dictionary<string, IActor> actors;
    readonly RelationKey tool = DataAsset.Make<RelationKey>("tool");

    class Label : DataSet<Label> { public string Text = ""; }

    public AddressTests()
    {
        // The cast makes IActor the value type of the dictionary. The scene object carries the
        // same name as the key, so a test can compare the name of a resolved actor with the
        // expected key.
        actors = new[] { "own", "user", "top", "relative", "userRelative", "topRelative", "first" }.ToDictionary(name => name,
            name => (IActor)new SceneObject(name).AddComponent<StatelessActor>());
        foreach (var (name, actor) in actors)
        {
            actor.SetDataSet(new RelationDataSet());
            // "own" gets no label without a key: ContextOrUsers must pass it by and stop at
            // "user", and the test of missing data needs an actor without one.
            if (name is not "own") actor.SetDataSet(new Label { Text = name });
            actor.AddTag(name);
        }
        actors["own"].SetDataSet(new Label { Text = "own" }, "key");
        GlobalDataSets.SetDataSet(new Label { Text = "global" });
        // The chain is own, user, top. "top" has no user, so it is the final user, and any address
        // that asks for its user leads nowhere.
        actors["own"].UserActor = actors["user"];
        actors["user"].UserActor = actors["top"];
        foreach (var (from, to) in new[] { ("own", "relative"), ("user", "userRelative"), ("top", "topRelative") })
            actors[from].GetDataSet<RelationDataSet>().TryAddRelation(tool, actors[to]);
        ActorUtility.AddToGroup("diggers", actors["first"]);
        // The type argument is explicit because inference would store the variable under
        // RefVar<IActor> instead of the interface.
        actors["own"].SetDataSet<IVar<IActor>>(new RefVar<IActor> { Value = actors["relative"] }, "held");
    }

    T Address<T>(T field, DataSetAddressType address)
    {
        // If T is a struct, the fields are set in this one box and the cast at the end copies the
        // result out. Setting them on the typed value would change a temporary copy. If T is a
        // class, the box is the object itself.
        object boxed = field!;
        var path = DataAsset.Make<AssetRelationStack>();
        FieldTable.Find(typeof(AssetRelationStack), "stack")!.Set(path, new[] { tool });
        var held = DataAsset.Make<DataSetKey>("held");
        // The same values are offered to each T, and the ?. skips those for which it has no field.
        // A userDepth of 2 means two steps: from own to user to top.
        foreach (var (name, value) in new (string, object)[] { ("address", address), ("relationStack", path),
            ("group", DataAsset.Make<GenericKey>("diggers")), ("userDepth", 2), ("actorVariableKey", held) })
            FieldTable.Find(typeof(T), name)?.Set(boxed, value);
        return (T)boxed;
    }

    /// <summary>
    /// "top" has no user, so the write has no target. It must throw and not fall back to the global
    /// label, whose text would then be "stray".
    /// </summary>
    [Fact]
    public void Writing_to_an_address_without_a_context_fails_and_leaves_the_global_store_alone()
    {
        var getter = Address(new DSGetter<Label>(), ContextUser);
        Assert.Throws<InvalidOperationException>(() => getter.ChangeData(actors["top"], new Label { Text = "stray" }));
        Assert.Equal("global", GlobalDataSets.GetDataSet<Label>().Text);
    }

    /// <summary>
    /// The columns are the address, the label found from "own" and the name of the resolved actor.
    /// The last two differ for Global and ActorVariable, where the data comes from elsewhere but
    /// the actor remains "own".
    /// </summary>
    [Theory]
    [InlineData(ContextUser, "user", "user")]
    [InlineData(ContextRelative, "relative", "relative")]
    [InlineData(ContextUserRelative, "userRelative", "userRelative")]
    [InlineData(DataSetAddressType.Global, "global", "own")]
    [InlineData(UserOfUser, "top", "top")]
    [InlineData(FinalUser, "top", "top")]
    [InlineData(GlobalTag, "first", "first")]
    [InlineData(FinalUserRelative, "topRelative", "topRelative")]
    [InlineData(ActorVariable, "relative", "own")]
    [InlineData(ContextOrUsers, "user", "own")]  // the nearest actor that has the data; an actor address is not included
    public void Every_address_leads_to_its_owner(DataSetAddressType address, string data, string actor)
    {
        var getter = Address(new DSGetter<Label>(), address);
        Assert.Equal(data, getter.GetDataSet(actors["own"])!.Text);
        Assert.Equal(actor, Address(new ContextAddress(), address).GetAddressMain(actors["own"])!.name);
        if (address != ActorVariable) Assert.Equal(actor, Address(new DSContextAddress(), address).GetAddressMain(actors["own"])!.name);
    }

    [Fact]
    public void A_missing_data_set_is_an_error_unless_the_getter_is_optional()
    {
        var own = actors["own"];
        var getter = new DSGetter<Label>();
        Assert.False(getter.TryGetDataSet(own));
        Assert.Throws<KeyNotFoundException>(() => getter.GetDataSet(own));
        FieldTable.Find(getter.GetType(), "isOptional")!.Set(getter, true);
        Assert.Null(getter.GetDataSet(own));
        // Missing data gives false, but an address that leads to no actor throws even from
        // TryGetDataSet.
        Assert.Throws<InvalidOperationException>(() => Address(new DSGetter<Label>(), ContextUser).TryGetDataSet(actors["top"]));

        var keyed = new DSGetter<Label>(DataSetInstallType.Key, Context) { DictionaryKey = DataAsset.Make<DataSetKey>("key") };
        Assert.Equal("own", keyed.GetDataSet(own)!.Text);
        List<string?> told = [];
        // The list ends with just "new", so registering does not report the label that is already
        // there.
        keyed.RegisterOnChange(own, change => told.Add(change.NewData?.Text));
        keyed.ChangeData(own, new Label { Text = "new" });
        Assert.Equal(["new"], told);
    }

    [Fact]
    public void A_path_through_actor_variables_leads_as_far_as_they_do()
    {
        DataSetKey held = DataAsset.Make<DataSetKey>("held"), other = DataAsset.Make<DataSetKey>("other");
        // With this second variable, held leads from own to relative, and held again from relative
        // to first.
        actors["relative"].SetDataSet<IVar<IActor>>(new RefVar<IActor> { Value = actors["first"] }, "held");
        // A step that fails later keeps the actor reached so far: "relative" has no variable
        // "other", so [held, other] stays there. A failing first step or an empty path gives null.
        foreach (var (path, expected) in new (DataSetKey[], string?)[]
            { ([held, held], "first"), ([held, other], "relative"), ([other, held], null), ([], null) })
        {
            var stack = DataAsset.Make<ActorKeyStack>();
            FieldTable.Find(typeof(ActorKeyStack), "stack")!.Set(stack, path);
            Assert.Equal(expected, stack.GetStackActor(actors["own"])?.name);
        }
    }

    [Fact]
    public void A_dictionary_knows_actors_by_their_persistent_id()
    {
        var ages = new DS_ActorDictionary<int>();
        ages.Set(actors["own"], 3);
        ages.Add(actors["user"], 4);
        ages.Remove(actors["user"]);
        Assert.Equal((1, 3, false), (ages.Count, ages.Dictionary[actors["own"].PersistenceID], ages.ContainsKey(actors["user"])));
    }

    /// <summary>
    /// The constructor has already given "own" one relation for this key, so a single entry
    /// afterwards shows that the refused one left nothing behind.
    /// </summary>
    [Fact]
    public void A_relation_without_a_relative_is_refused()
    {
        var relations = actors["own"].GetDataSet<RelationDataSet>();
        Assert.Throws<ArgumentNullException>(() => relations.TryAddRelation(tool, null!));
        Assert.Single(relations.GetRelationRelativeList(tool));
    }

    [Fact]
    public void A_tag_checker_checks_the_addressed_actor()
    {
        // The checker is held as object so that both Set calls and the casts work on the same box
        // if it is a struct. Without an address it checks "own" itself, which lacks the tag
        // "user".
        object checker = new NorqTagChecker();
        FieldTable.Find(typeof(NorqTagChecker), "tag")!.Set(checker, DataAsset.Make<GenericKey>("user"));
        Assert.False(((NorqTagChecker)checker).ContainsTag(actors["own"]));
        FieldTable.Find(typeof(NorqTagChecker), "address")!.Set(checker, AddressType.ContextUser);
        Assert.True(((NorqTagChecker)checker).ContainsTag(actors["own"]));
    }

    [Fact]
    public void Resolving_a_data_set_allocates_nothing()
    {
        var getter = Address(new DSGetter<Label>(), FinalUser);
        // This first call takes the one-time allocations out of the measurement. The counter
        // covers this thread alone, so tests on other threads do not disturb it.
        getter.GetDataSet(actors["own"]);
        var before = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < 1000; i++) getter.GetDataSet(actors["own"]);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }
}
