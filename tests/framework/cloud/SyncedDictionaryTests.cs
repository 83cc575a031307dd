/*
 * Tests the events, the upload mark and the conversions of a synced dictionary. Each test starts
 * with one entry, Quarry=1, and no upload mark. The handlers write what they hear into a list in
 * order, so that a whole sequence of events can be compared as one text. Downloads come in through
 * BoxedValue or ParseValue, and those that cannot be read leave the entries alone.
 */
using System.Collections;

namespace Norvane.Tests;

public class SyncedDictionaryTests : GameTest
{
    readonly SyncedDictionaryVar<string, int> levels = new() { ["Quarry"] = 1 };
    readonly List<string> heard = [];

    public SyncedDictionaryTests()
    {
        // The first entry has marked the dictionary, so the mark is removed. The handlers follow
        // afterwards and do not hear of that entry.
        levels.IsDirty = false;
        levels.onElementAdded += (key, value) => heard.Add($"+{key}={value}");
        levels.onElementRemoved += (key, value) => heard.Add($"-{key}={value}");
        levels.onElementChanged += (key, old, value) => heard.Add($"{key}:{old}>{value}");
        levels.onDictionaryCleared += () => heard.Add("cleared");
        levels.onDictionaryChanged += () => heard.Add("changed");
        levels.onValueChanged += (_, _) => heard.Add("replaced");
    }

    string Held => string.Join(' ', levels.Select(pair => $"{pair.Key}={pair.Value}"));

    [Fact]
    public void Only_real_changes_raise_events_and_mark_it_for_upload()
    {
        // None of these steps changes anything: Add leaves an existing key at its value instead of
        // throwing, removing a pair needs the value to match too, and a text is not taken for an
        // int.
        levels.Add("Quarry", 5);
        levels["Quarry"] = 1;
        levels.Remove("Moon");
        levels.Remove(new KeyValuePair<string, int>("Quarry", 2));
        ((IDictionary)levels)["Quarry"] = "two";
        Assert.Empty(heard);
        Assert.False(levels.IsDirty);

        levels["Quarry"] = 2;
        levels["Moon"] = 3;
        levels.Remove("Quarry");
        levels.Clear();
        // The dictionary is empty by now, so "cleared" is expected just once.
        levels.Clear();
        Assert.Equal("Quarry:1>2 changed +Moon=3 changed -Quarry=2 changed cleared changed", string.Join(' ', heard));
        Assert.True(levels.IsDirty);
    }

    /// <summary>
    /// Entries are judged one by one: "many" is dropped while Beach stays. The keys 7 and "7" both
    /// become "7", and the first one is kept.
    /// </summary>
    public static TheoryData<Func<object?>, string, string?> Downloads => new()
    {
        { () => new Dictionary<string, object?> { ["Moon"] = 2L, ["Beach"] = "3" }, "Moon=2 Beach=3", null },
        { () => new Dictionary<string, object?> { ["Moon"] = "many", ["Beach"] = 3L }, "Beach=3", "Invalid key or value type: Moon, many" },
        { () => new Dictionary<object, object?> { [7] = 1L, ["7"] = 2L }, "7=1", "Invalid key or value type: String, Int64" },
        { () => """{ "Moon": 4 }""", "Moon=4", null },
        { () => "{ broken", "Quarry=1", "invalid" },
        { () => 12, "Quarry=1", "Invalid value type for SyncedDictionaryVar, type: System.Int32" },
        { () => null, "Quarry=1", "Invalid value type for SyncedDictionaryVar" },
    };

    [Theory, MemberData(nameof(Downloads), DisableDiscoveryEnumeration = true)]
    public void A_download_is_converted_and_what_cannot_be_used_is_logged(Func<object?> download, string held, string? error)
    {
        if (error is not null) ExpectError(error);
        levels.BoxedValue = download();
        Assert.Equal(held, Held);
        // Quarry=1 stands for a refused download, which raises no event. An accepted one raises a
        // single event for the whole and none for its entries.
        Assert.Equal(held == "Quarry=1" ? [] : ["replaced"], heard);
        Assert.False(levels.IsDirty);
    }

    [Fact]
    public void Unreadable_text_keeps_the_value()
    {
        ExpectError("invalid");
        levels.ParseValue("{ broken");
        Assert.Equal("Quarry=1", Held);
        Assert.False(levels.IsDirty);
    }

    [Fact]
    public void A_pending_upload_survives_a_restart()
    {
        levels["Moon"] = 2;
        SaveStore.Local.Save("Levels", "Test.save", levels);
        var loaded = SaveStore.Local.Load<SyncedDictionaryVar<string, int>?>("Levels", "Test.save", null)!;
        Assert.Equal(levels.Value, loaded.Value);
        // The upload mark is saved along with the entries, so a change that was not sent before
        // closing the game is still pending.
        Assert.True(loaded.IsDirty);
    }
}
