/*
 * Exercises the extension methods for lists, sets and arrays: removal, search, folding, sorting,
 * shuffling, casting and looping. Letters turns a string into a fresh list and Text joins a
 * sequence back, so that many cases read as strings. List removals work in place, whereas the
 * array methods that add or remove return their result and leave the source as it was. Null, empty
 * and unmatched input is pinned next to the normal cases.
 */
namespace Norvane.Tests;

public class ListExtensionTests
{
    static List<char> Letters(string text) => [.. text];
    static string Text(IEnumerable<char> letters) => string.Concat(letters);

    /// <summary>
    /// Neighbours are the hard case: when the first b of abbc goes, the second moves into its
    /// index, and a loop that steps on regardless would miss it.
    /// </summary>
    [Theory]
    [InlineData("abbc", "b", "ac")]
    [InlineData("aaa", "a", "")]
    [InlineData("abc", "x", "abc")]
    public void Removing_items_during_an_iteration_skips_no_item(string before, string removed, string after)
    {
        var done = new List<char>();
        Assert.Equal(after, Text(Letters(before).RemoveIf(removed.Contains)));

        var list = Letters(before);
        list.RemoveIfAndDo(removed.Contains, done.Add);
        Assert.Equal(after, Text(list));
        Assert.Equal(before.Length - after.Length, done.Count);

        list = Letters(before);
        // Here the callback does the removing; the method only finds the items.
        list.IterateRemovalDo(removed.Contains, item => list.Remove(item));
        Assert.Equal(after, Text(list));

        Assert.Equal(after, Text(before.ToArray().ArrayRemoveIf(removed.Contains)));
        Assert.Equal(after, Text(before.ToArray().ArrayRemoveMultiple(removed[0])));
    }

    /// <summary>
    /// A null action removes nothing, so the matching items stay, and a loop that waits for them to
    /// vanish would never end.
    /// </summary>
    [Fact]
    public void A_removal_that_its_action_does_not_do_ends_all_the_same() =>
        Assert.Equal("aab", Text(Letters("aab").IterateRemovalDo(item => item == 'a', null)));

    [Fact]
    public void Actions_run_with_elements_before_they_go()
    {
        var told = "";
        var list = Letters("abc");
        // Each item is removed before the next is visited: a goes at index 0, b stays, and c is
        // then found at index 1 instead of 2.
        list.DoAndRemoveIf(item => told += item, item => item != 'b', item => told += "-" + list.IndexOf(item));
        Assert.Equal("a-0bc-1", told);
        list.DoAndRemove(item => told += item);
        Assert.Equal("a-0bc-1b", told);
        Assert.Empty(list);
    }

    [Fact]
    public void Lists_and_sets_take_an_item_once()
    {
        var list = Letters("a");
        Assert.True(list.AddIfNotExists('b'));
        Assert.False(list.AddIfNotExists('b'));
        list.RemoveLatest();
        // RemoveLatest has dropped b; Move then puts two default characters in front of a.
        list.Move(2);
        Assert.Equal("\0\0a", Text(list));
        Assert.Throws<ArgumentOutOfRangeException>(() => list.Move(-1));

        var set = list.CreateSet();
        Assert.True(set.TryAdd('b') && !set.TryAdd('b') && set.TryRemove('b') && !set.TryRemove('b'));
        Assert.True(set.ContainsAny(Letters("xa")) && !set.ContainsAny([]));
    }

    [Theory]
    [InlineData("abc", 0, "bc")]
    [InlineData("abc", 1, "ac")]
    [InlineData("abc", 2, "ab")]
    [InlineData("a", 0, "")]
    public void Arrays_lose_one_element_by_index(string before, int index, string after) =>
        Assert.Equal(after, Text(before.ToArray().ArrayRemoveAt(index)));

    [Fact]
    public void Arrays_grow_and_shrink_into_new_ones()
    {
        char[] array = ['a', 'b', 'a'], none = null!;
        Assert.Equal("abac", Text(array.ArrayAdd('c')));
        Assert.Equal("abaab", Text(array.ArrayAddRange(Letters("ab"))));
        // A null array counts as empty, both as the receiver and as what is added.
        Assert.Equal("", Text(none.ArrayAdd(none)));
        // The last match goes, not the first, which would have left ba.
        Assert.Equal("ab", Text(array.ArrayRemoveSingle('a')));
        // With no match the same array comes back, so a caller must not count on getting a copy.
        Assert.Same(array, array.ArrayRemoveSingle('x'));
        Assert.Same(array, array.ArrayRemoveMultiple('x'));
        Assert.Throws<ArgumentOutOfRangeException>(() => array.ArrayRemoveAt(3));
        Assert.Equal('z', array.SetLatest('z'));
        Assert.Equal('z', array.GetLatest());
    }

    /// <summary>
    /// Absence has a different answer per method: the default value, the start value, null, false,
    /// -1 or the given fallback.
    /// </summary>
    [Fact]
    public void Queries_answer_absence_without_an_error()
    {
        List<char>? none = null;
        Assert.Equal('\0', none.First(_ => true));
        Assert.Equal(5, none.Reduce(KListExtension.ReturnMaxFloat, _ => 9f, 5));
        Assert.Null(Letters("abc").FindAllWith(item => item == 'x'));
        Assert.Equal("bb", Text(Letters("abcb").FindAllWith(item => item == 'b')!));
        Assert.False(Letters("abc").TryFindFirstWith(item => item == 'x', out _));
        Assert.Equal('b', Letters("abc").First(item => item > 'a'));
        Assert.True(Letters("abc").Some(item => item == 'c') && !Letters("abc").Some(item => item == 'x'));
        Assert.Equal(-1, Letters("").LastIndex());
        Assert.Equal('d', Letters("").GetRandom('d'));
    }

    /// <summary>
    /// The fold starts at its third argument. With 7 skipped, the maximum falls to 5; with factor
    /// 2, the sum grows from 0 to 6, 20 and 30.
    /// </summary>
    [Fact]
    public void Reduce_can_skip_items_and_passes_its_argument()
    {
        List<int> numbers = [3, 7, 5];
        Assert.Equal(7, numbers.Reduce(KListExtension.ReturnMaxFloat, number => (float)number, 0));
        Assert.Equal(5, numbers.Reduce(KListExtension.ReturnMaxFloat, number => (float)number, 0, skip: number => number == 7));
        Assert.Equal(30, numbers.Reduce((sum, number, factor) => sum + number * factor, number => number, 0, 2));
    }

    /// <summary>
    /// The comparison is true if a belongs before b, so a &gt; b sorts downwards. Long sorted input
    /// is the bad case for a quicksort that picks its pivot at an end, as the recursion gets as
    /// deep as the list is long.
    /// </summary>
    [Fact]
    public void Sorting_follows_the_comparison_also_on_long_sorted_lists()
    {
        var numbers = Enumerable.Range(0, 100_000).ToList();
        numbers.QuickSort((a, b) => a > b);
        Assert.Equal(99_999, numbers[0]);
        numbers.QuickSort((a, b) => a <= b);
        Assert.Equal(0, numbers[0]);

        int[] array = [3, 1, 3, 2];
        array.QuickSort();
        Assert.Equal([1, 2, 3, 3], array);
    }

    [Fact]
    public void Shuffling_keeps_every_element()
    {
        var numbers = Enumerable.Range(0, 50).ToList();
        numbers.Shuffle();
        Assert.NotEqual(Enumerable.Range(0, 50), numbers);
        numbers.RandomizeListOrder(20);
        Assert.Equal(Enumerable.Range(0, 50), numbers.Order());
    }

    /// <summary>
    /// Casting to an array keeps the length and puts null where an item does not fit; ToListLower
    /// leaves such items out, null included.
    /// </summary>
    [Fact]
    public void Casts_keep_or_drop_what_does_not_fit()
    {
        List<object?> things = ["a", 1, null];
        List<string?> fitting = ["a", null, null];
        Assert.Equal<string?>(fitting, things.CastToArray<object?, string>());
        Assert.Equal("a", Assert.Single(things.ToListLower<object?, string>()));
        Assert.Equal<object?>(["a", null], new List<string?> { "a", null }.ToListUpper<string?, object?>());
        Assert.Equal<string?>(fitting, ((List<string>?)null).GetOrAssignIfNullFrom(things));
    }

    [Fact]
    public void Loops_pass_the_index_and_an_argument_to_the_callback()
    {
        var told = "";
        Letters("ab").ForEach((item, index, end) => told += $"{item}{index}{end}", ';');
        Letters("ab").ForEach(char.ToUpper, (item, end) => told += $"{item}{end}", ';');
        // The letters x and y repeat when they run out: c, at index 2, gets x again with loop
        // index 0.
        Letters("xy")
            .DoDependentLoopAction(Letters("abc"), (loop, item, loopIndex, index, _, _) => told += $"{loop}{item}{loopIndex}{index};");
        Assert.Equal("a0;b1;A;B;xa00;yb11;xc02;", told);

        var list = Letters("abc");
        // Stepping the index back after a removal makes the loop visit the same position again, so
        // that no letter is passed over.
        list.DoFor((char item, ref int index) => list.RemoveAt(index--));
        Assert.Empty(list);
        Assert.Throws<ArgumentOutOfRangeException>(() => Letters("").DoDependentLoopAction(Letters("a"), (_, _, _, _, _, _) => { }));
    }

    [Fact]
    public void Arrays_find_by_item_and_by_test()
    {
        string[] words = ["a", "bb", "cc"];
        Assert.Equal(1, words.FindIndex("bb"));
        Assert.Equal(1, words.FindIndex(word => word.Length == 2));
        Assert.Equal(-1, words.IndexOf(word => word.Length == 3));
        Assert.Null(((string[]?)null).GetRandom());
        Assert.Contains(words.GetRandom(), words);
    }

    [Fact]
    public void An_object_in_the_list_is_moved_before_another_is_cloned()
    {
        using var game = new HeadlessHost();
        var lamp = new SceneObject("lamp").AddComponent<Lamp>();
        var lamps = new List<Lamp>();
        Assert.True(lamps.TryGetAndAdd(lamp.transform) && !new List<Lamp>().TryGetAndAdd(new SceneObject()));

        var place = new Vector3(1, 2, 3);
        // The lamp is unlit and passes the test, so it is moved and handed back.
        Assert.Same(lamp, lamps.GetOrInstantiate(lamp, place, Quaternion.Identity, item => !item.IsLit));
        Assert.Equal(place, lamp.transform.Position);

        lamp.IsLit = true;
        // A lit lamp fails the test, so a clone is made, placed and added to the list.
        var second = lamps.GetOrInstantiate(lamp, place, Quaternion.Identity, item => !item.IsLit)!;
        Assert.NotSame(lamp, second);
        Assert.Equal(2, lamps.Count);
        Assert.Equal(place, second.transform.Position);
    }

    class Lamp : Component { public bool IsLit; }
}
