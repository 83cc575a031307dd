/*
 * Checks dictionary helpers that keep collections as values, add or remove whole pairs, or look up
 * a group of keys. The tests share no state, and each builds its own dictionaries or lists.
 */
namespace Norvane.Tests;

public class DictionaryExtensionTests
{
    [Fact]
    public void An_index_drops_a_key_with_its_last_value()
    {
        var lists = new Dictionary<string, List<int>>();
        lists.AddOrCreate("a", 1);
        lists.AddOrCreate("a", 1);
        // A list keeps duplicates, so this removes one of the two. The unknown value 5 and the
        // unknown key "x" change nothing.
        lists.DecreaseOrRemove("a", 1);
        lists.DecreaseOrRemove("a", 5);
        lists.DecreaseOrRemove("x", 1);
        Assert.Equal([1], lists["a"]);
        lists.DecreaseOrRemove("a", 1);
        Assert.True(lists.NotContainsKey("a"));

        var sets = new Dictionary<string, HashSet<int>>();
        sets.AddOrCreate("a", 1);
        sets.AddOrCreate("a", 1);
        // A set stored the value once, so one removal empties it and the key goes too.
        sets.DecreaseOrRemove("a", 1);
        Assert.Empty(sets);

        var listSets = new Dictionary<string, ListHashSet<int>>();
        listSets.AddOrCreate("a", 1);
        listSets.AddOrCreate("a", 1);
        Assert.Equal([1], listSets["a"].List);
    }

    [Fact]
    public void Entries_come_and_go_as_pairs()
    {
        var map = new Dictionary<string, int>();
        map.InsertListToDictionary<string, int, Entry>([new("a", 1), new("a", 2), new("b", 3)]);
        // On a repeated key the first entry wins.
        Assert.Equal(1, map["a"]);
        Assert.False(map.TryAdd(new Pair<string, int> { Key = "a", Value = 9 }));
        Assert.False(map.TryAddPair(new Entry("a", 9)));
        // Removal goes by the key alone: the stored value is 1, not 9.
        Assert.True(map.TryRemovePair(new Entry("a", 9)));

        map.Add(new Pair<string, int> { Key = "c", Value = 4 });
        map.RemoveWithValues(value => value == 4);
        Assert.Equal(["b"], map.Keys);
    }

    record Entry(string DictionaryKey, int DictionaryValue) : IDictionaryPairProvider<string, int>;

    /// <summary>
    /// The authored keys "aba" become the set of a and b. Order and repeats don't matter, but the
    /// sets must be equal, so neither the part "a" nor the larger "abc" is found.
    /// </summary>
    [Theory]
    [InlineData("ba", true)]
    [InlineData("abb", true)]
    [InlineData("a", false)]
    [InlineData("abc", false)]
    public void A_group_of_keys_is_found_in_any_order(string keys, bool found)
    {
        var authored = new KeyListPair<char, int> { KeyList = [.. "aba"], ValueList = [1, 2] };
        var groups = new List<KeyListPair<char, int>> { authored }.ConvertToKeySetPairList();
        Assert.Equal(found, groups.ContainsKeySet(keys.ToArray()));
        Assert.Equal(found, groups.TryGetKeyGroupValues(keys.ToArray(), out var values));
        if (!found) return;

        // The lookup hands out the group's own list, so the added 3 appears in the group, while
        // the conversion copied the authored list, which stays as it was.
        values!.Add(3);
        Assert.Equal([1, 2], authored.ValueList);
        Assert.Equal([1, 2, 3], groups[0].ValueList);
    }
}
