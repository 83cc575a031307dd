/*
 * Verifies which events three collections raise, in what order, and what the lists hold
 * afterwards. Handlers translate each event into a short token in told, such as +c for an
 * addition, 0:a>c for a replacement and ! for the general change, and the tests compare the joined
 * tokens. Handlers are attached after the first items are in, so that filling leaves no trace.
 */
namespace Norvane.Tests;

/// <summary>Each case changes a collection of a and b, and checks the events.</summary>
public class ObservableCollectionTests
{
    readonly List<string> told = [];

    SignalingList<string> List(bool unique)
    {
        var list = new SignalingList<string> { IsUnique = unique };
        foreach (var item in "ab") list.Add(item.ToString());
        list.onAdd += (_, item) => told.Add("+" + item);
        list.onRemove += (_, item) => told.Add("-" + item);
        list.onSetIndex += (_, index, old, item) => told.Add($"{index}:{old}>{item}");
        list.onChange += _ => told.Add("!");
        return list;
    }

    /// <summary>
    /// The specific event comes before the general one. A unique list ignores an item it already
    /// holds, on adding as on setting, whereas an ordinary one accepts and tells even a replacement
    /// by the same value. Replacing a must also release it, or the later Add of a in the same case
    /// would be refused.
    /// </summary>
    public static TheoryData<bool, Action<SignalingList<string>>, string, string> ListCases => new()
    {
        { true, list => list.Add("c"), "a b c", "+c !" },
        { true, list => list.Add("a"), "a b", "" },
        { false, list => list.Add("a"), "a b a", "+a !" },
        { true, list => list.Insert(0, "c"), "c a b", "+c !" },
        { true, list => list.Remove("a"), "b", "-a !" },
        { true, list => list.Remove("x"), "a b", "" },
        { false, list => list.Remove("x"), "a b", "-x !" },
        { true, list => list.RemoveAt(1), "a", "-b !" },
        { true, list => list[0] = "c", "c b", "0:a>c !" },
        { true, list => list[0] = "b", "a b", "" },
        { true, list => list[0] = "a", "a b", "" },
        { false, list => list[0] = "a", "a b", "0:a>a !" },
        { true, list => list.Clear(), "", "!" },
        { true, list => { list[0] = "c"; list.Add("a"); }, "c b a", "0:a>c ! +a !" },
        { false, list => { list.Add("a"); list.Remove("a"); list.Remove("a"); }, "b", "+a ! -a ! -a !" },
    };

    [Theory, MemberData(nameof(ListCases))]
    public void A_list_tells_of_what_changed(bool unique, Action<SignalingList<string>> change, string items, string events)
    {
        var list = List(unique);
        change(list);
        Assert.Equal(items, string.Join(' ', list));
        Assert.Equal(events, string.Join(' ', told));
        if (unique) Assert.True(list.Set.SetEquals(list));
    }

    /// <summary>
    /// If the item were noted as present before the bad index throws, the later Add would take it
    /// for a duplicate and the count would stay at 2.
    /// </summary>
    [Fact]
    public void A_failed_insertion_leaves_the_list_open_for_the_item()
    {
        var list = List(unique: true);
        Assert.Throws<ArgumentOutOfRangeException>(() => list.Insert(9, "c"));
        list.Add("c");
        Assert.Equal(3, list.Count);
    }

    /// <summary>
    /// The map starts with a = 1. Storing an equal value is silent, a new value for a known key
    /// raises ! alone, and a null value still counts as an entry, so the second n changes nothing.
    /// Null adds no characters to the token, hence +n.
    /// </summary>
    public static TheoryData<Action<SignalingDictionary<string, string?>>, string> DictionaryCases => new()
    {
        { map => map["b"] = "2", "+b2 !" },
        { map => map.Add("b", "2"), "+b2 !" },
        { map => map["a"] = "1", "" },
        { map => map["a"] = null, "!" },
        { map => { map["n"] = null; map["n"] = null; }, "+n !" },
        { map => map.Remove("a"), "-a1 !" },
        { map => map.Remove("x"), "" },
        { map => map.Clear(), "" },
        { map => map.Add(new("b", "2")), "" },
    };

    [Theory, MemberData(nameof(DictionaryCases))]
    public void A_dictionary_tells_of_what_changed(Action<SignalingDictionary<string, string?>> change, string events)
    {
        var map = new SignalingDictionary<string, string?> { ["a"] = "1" };
        map.onAdd += (_, key, value) => told.Add("+" + key + value);
        map.onRemove += (_, key, value) => told.Add("-" + key + value);
        map.onChange += _ => told.Add("!");
        change(map);
        Assert.Equal(events, string.Join(' ', told));
    }

    [Theory]
    [InlineData(true, "+a ! +b !")]
    [InlineData(false, "")]
    public void A_unique_list_is_refilled_without_doubles(bool withEvents, string events)
    {
        var list = new UniqueList<string>();
        list.Add("old");
        list.onAdded += (_, item) => told.Add("+" + item);
        list.onRemoved += (_, item) => told.Add("-" + item);
        list.onChanged += _ => told.Add("!");
        list.CreateFrom(["a", "b", "a"], withEvents);
        // The refill has already dropped this item, so the call finds nothing and raises nothing.
        list.Remove("old");
        Assert.Equal(["a", "b"], list.Elements);
        Assert.Equal(events, string.Join(' ', told));
    }
}
