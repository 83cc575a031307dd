/*
 * Checks when shared data raises events and what its lookups return. Handlers add short words to
 * told, and Told joins and empties them, so a single comparison covers the content, the order and
 * the absence of events since the last call. The events come from a variable, list, group or
 * relation set that the test changes step by step, so the steps cannot be reordered without
 * changing the expected text.
 */
namespace Norvane.Tests;

/// <summary>The small kinds of shared state: variables, lists, groups and relations.</summary>
public class VariableTests : GameTest
{
    readonly List<string> told = [];

    string Told()
    {
        var text = string.Join(' ', told);
        told.Clear();
        return text;
    }

    static IActor NewActor(string name) => new SceneObject(name).AddComponent<StatelessActor>();

    [Fact]
    public void Variables_can_be_found_by_value_type_and_raise_events_only_for_changes()
    {
        var actor = NewActor("Digger");
        actor.SetDataSet(new IntVar { Value = 5, InstallType = DataSetInstallType.Key, Key = "depth" }, "depth");
        var depth = actor.GetDataSet<IVar<int>>("depth");
        // Reads depth.Value inside the handler to show that the new value is in place before the
        // event: "5>6 6". Setting 5 again adds nothing, and neither does the refused float.
        depth.onValueChanged += (who, old, now) => told.Add($"{who?.name} {old}>{now} {depth.Value}");
        depth.Value = 5;
        depth.BoxedValue = 6;
        Assert.Throws<InvalidCastException>(() => depth.BoxedValue = 7f);
        Assert.Equal("Digger 5>6 6", Told());

        GlobalDataSets.SetDataSet(new StringVar());
        // Installed as StringVar but found through its base type. Global data has no actor, hence
        // the null for who.
        var word = DataSetRegistry<Var<string?>>.GetGlobalData();
        word.onValueChanged += (who, _, now) => told.Add($"{who is null} {now}");
        var ore = "ore";
        word.Value = ore;
        word.Value = ore;
        // Raises an event although the text is equal, while setting the same object again did not:
        // strings are compared by reference here.
        word.Value = new string(ore); // a different string object with the same text
        Assert.Equal("True ore True ore", Told());
    }

    /// <summary>
    /// The limit lies between 5e-6 and 2e-5. Even below it the new value is stored, only without an
    /// event. NaN counts as a change.
    /// </summary>
    [Theory]
    [InlineData(5e-6f, false)]
    [InlineData(2e-5f, true)]
    [InlineData(float.NaN, true)]
    public void Almost_equal_vectors_do_not_count_as_a_change(float x, bool isChange)
    {
        var place = new Vector3Var();
        place.onValueChanged += (_, _, _) => told.Add("moved");
        place.Value = new(x, 0, 0);
        Assert.Equal((isChange ? "moved" : "", x), (Told(), place.Value.X));
    }

    [Fact]
    public void A_list_tells_what_came_and_that_something_changed()
    {
        var list = new ListDataSet<string>();
        // This event comes before onListModified, whose handler already sees the new count. The
        // first Add gives "+a 1" and the second "+a 2", as duplicates are kept.
        list.onItemAdded += item => told.Add("+" + item);
        list.onListModified += () => told.Add(list.Count.ToString());
        list.Add("a");
        list.Add("a");
        list.Remove("a");
        list.Remove("b");
        list.RemoveAt(0);
        Assert.Equal("+a 1 +a 2 1 1", Told());
    }

    [Fact]
    public void A_group_holds_each_actor_once_in_the_order_of_coming()
    {
        ExpectError("with name b");
        var (a, b, c) = (NewActor("a"), NewActor("b"), NewActor("c"));
        var group = ActorUtility.GetOrCreateActorGroupList("diggers");
        group.onRemoved += (_, actor) => told.Add("-" + actor.name);
        group.onChanged += _ => told.Add(string.Concat(group.MainList.Select(actor => actor.name)));
        // The second b is refused with the expected error, and TryAdd refuses a silently. Removing
        // b tells "-b" before the new state "ac"; removing it again tells nothing.
        foreach (var actor in new[] { a, b, c, b }) group.Add(actor);
        group.TryAdd(a);
        group.Remove(b);
        group.Remove(b);
        Assert.Equal("a ab abc -b ac", Told());
        Assert.Same(a, ActorUtility.GetGlobalList("diggers")![0]);
        group.Clear();
        // Clear does not raise onRemoved, or "-a" would appear. Trim drops the blanks that joined
        // empty entries may leave.
        Assert.Equal("", Told().Trim());
    }

    [Fact]
    public void A_path_of_relations_leads_as_far_as_it_goes()
    {
        var (boss, first, second) = (NewActor("boss"), NewActor("first"), NewActor("second"));
        foreach (var actor in new[] { boss, first, second }) actor.SetDataSet(new RelationDataSet());
        var relations = boss.GetDataSet<RelationDataSet>();
        relations.onRemoveRelation += args => told.Add($"-{args.Relative.name} {args.RelationKey.name}");
        RelationKey worker = DataAsset.Make<RelationKey>("worker"), friend = DataAsset.Make<RelationKey>("friend");
        relations.TryAddRelation(worker, first);
        relations.TryAddRelation(worker, first);
        relations.TryAddRelation(worker, second);
        relations.TryAddRelation(friend, first);
        Assert.Equal([first, second], relations.GetRelationRelativeList(worker));
        // From boss, worker leads to first, the earliest of two workers. As first has no friend,
        // the walk stops there and returns first. An empty path, or one that fails at its first
        // step, gives null.
        Assert.Equal([first, null, null], new[] { relations.GetRelativeAtAddress([worker, friend]), relations.GetRelativeAtAddress([]),
            second.GetDataSet<RelationDataSet>().GetRelativeAtAddress([worker]) });

        // Takes first out of every relation it has with boss, with one event per key. The worker
        // path then leads to second.
        relations.TryRemoveRelative(first);
        Assert.Equal("-first worker -first friend", Told());
        Assert.Same(second, relations.GetRelativeAtAddress([worker]));
        Assert.Null(relations.GetRelativeAtAddress([friend]));
    }
}
