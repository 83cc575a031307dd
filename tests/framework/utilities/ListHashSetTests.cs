/*
 * Checks a collection that is list and set at once: its List keeps the order, and its set side
 * must hold the same items after each change. Set builds a collection of a and b whose handlers
 * write into told, and the cases compare both the items and the event text. xUnit makes a new
 * instance of the class for each case, so told starts empty.
 */
namespace Norvane.Tests;

public class ListHashSetTests
{
    readonly List<string> told = [];

    ListHashSet<string> Set(bool withEvents = true)
    {
        var set = new ListHashSet<string>
        {
            List = ["a", "b"],
            _enableAddEvent = withEvents,
            _enableRemoveEvent = withEvents,
            _enableChangedEvent = withEvents
        };
        set.onAdd += args => told.Add("+" + args.Added);
        // The count tells whether the item had already left the list when the event came.
        set.onRemove += args => told.Add($"-{args.Removed}({args.Sender.List.Count})");
        set.onChanged += _ => told.Add("!");
        return set;
    }

    /// <summary>
    /// Add and Remove raise ! first, while the indexer and Clear raise it last. The counts show
    /// Remove telling after the item has gone, and Clear telling of both items before it empties
    /// the list. UnionWith and ExceptWith change the items without events.
    /// </summary>
    public static TheoryData<Action<ListHashSet<string>>, string, string> Cases => new()
    {
        { set => set.Add("c"), "a b c", "! +c" },
        { set => set.AddItem("a"), "a b", "" },
        { set => set.Remove("a"), "b", "! -a(1)" },
        { set => set.Remove("x"), "a b", "" },
        { set => set.RemoveAt(1), "a", "! -b(1)" },
        { set => set.Insert(0, "c"), "c a b", "!" },
        { set => set[0] = "c", "c b", "-a(2) +c !" },
        { set => set[0] = "b", "a b", "" },
        { set => set.Clear(), "", "-a(2) -b(2) !" },
        { set => set.UnionWith(["b", "c"]), "a b c", "" },
        { set => set.ExceptWith(["a"]), "b", "" },
    };

    [Theory, MemberData(nameof(Cases))]
    public void List_and_set_change_together_and_tell(Action<ListHashSet<string>> change, string items, string events)
    {
        var set = Set();
        change(set);
        Assert.Equal(items, string.Join(' ', set.List));
        Assert.True(set.SetEquals(set.List));
        Assert.Equal(events, string.Join(' ', told));
    }

    [Fact]
    public void Events_are_only_raised_if_they_are_enabled()
    {
        var set = Set(withEvents: false);
        set.Add("c");
        set.Clear();
        Assert.Empty(told);
    }

    [Fact]
    public void Duplicates_in_the_stored_list_count_once()
    {
        var set = new ListHashSet<string> { List = ["a", "a", "b"] };
        Assert.Equal(2, set.Count);
        Assert.True(set.ContainsAll(["a", "b"]) && set.ContainsAny(["x", "b"]) && set.ContainsNone(["x"]));
    }
}
