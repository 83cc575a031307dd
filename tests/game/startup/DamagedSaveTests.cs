using System.Text;
using System.Text.Json.Nodes;

namespace Blastrix.Tests;

/// <summary>The real game starts with a save that was changed by another program.</summary>
public class DamagedSaveTests : SavedDig
{
    void PlayOnce()
    {
        StartAndLoadMap();
        DigForOre();
        Quit();
    }

    /// <summary>Replaces the value of all members of that name in all save files, with valid checksums.</summary>
    void Replace(string member, Func<JsonNode?, JsonNode?> change)
    {
        var (store, count) = (new SaveStore(saves), 0);
        foreach (var file in store.FilesEndingIn(".save"))
            foreach (var key in store.KeysOf(file))
            {
                store.TryGet(key, file, out var entry);
                var value = JsonNode.Parse(entry!.Json.Span)!;
                Visit(value);
                store.Put(file, SaveFormat.Entry(key, entry.Type, Encoding.UTF8.GetBytes(value.ToJsonString())));
            }
        Assert.True(count > 0, $"No save holds a member {member}.");
        Assert.True(store.Flush());

        void Visit(JsonNode? node)
        {
            if (node is JsonArray items)
                foreach (var item in items) Visit(item);
            if (node is not JsonObject members) return;
            foreach (var (_, inner) in members) Visit(inner);
            if (!members.TryGetPropertyValue(member, out var old)) return;
            members[member] = change(old?.DeepClone());
            count++;
        }
    }

    [Fact]
    public void Nulls_neither_stop_the_start_nor_empty_the_mine_and_negative_counts_load_as_zero()
    {
        PlayOnce();
        foreach (var member in (string[])["LastMapKey", "EverVisitedMaps", "UsageData", "discoveredItems", "Positions",
            "CutCommandListenerIndexMap", "EventItemKey"])
            Replace(member, _ => null);
        Replace("itemDictionary", items => JsonNode.Parse(items!.ToJsonString().Replace("\",", "\",-")));

        StartAndLoadMap();
        Assert.Equal(0, Haul.TotalItemCount);
        Press("Dig");
        DigForOre();
    }

    [Theory]
    [InlineData(false)] // a file is damaged, but its copy is complete
    [InlineData(true)]
    public void A_dialog_tells_of_what_could_not_be_restored(bool isLost)
    {
        PlayOnce();
        if (isLost) Replace("CutCommandListenerIndexMap", _ => "holes");
        else File.WriteAllText(Path.Combine(saves, "Default.save"), "nonsense");
        var backup = File.ReadAllBytes(Path.Combine(saves, "Default.save.bac"));

        StartAndLoadMap();
        game.Frames(2);
        Assert.Equal(isLost, Shown("Okay") is not null);
        Shown("Okay")?.Click();
        game.Frames(2);
        Assert.Null(Shown("Okay"));

        Kill();
        Assert.False(backup.SequenceEqual(File.ReadAllBytes(Path.Combine(saves, "Default.save.bac"))));
    }

    [Fact]
    public void A_dialog_tells_that_some_files_of_another_save_do_not_count()
    {
        PlayOnce();
        var first = File.ReadAllBytes(Path.Combine(saves, "Default.save"));
        StartAndLoadMap();
        Quit();
        File.WriteAllBytes(Path.Combine(saves, "Default.save"), first);

        StartAndLoadMap();
        game.Frames(2);
        Shown("Okay")!.Click();
        game.Frames(2);
        Assert.Null(Shown("Okay"));
        Assert.Empty(SaveStore.Local.Losses);
    }

    [Fact]
    public void A_sound_start_backs_up_every_file()
    {
        PlayOnce();
        StartAndLoadMap();
        Kill();

        var store = new SaveStore(saves);
        var files = store.FilesEndingIn(".save").ToArray();
        Assert.True(files.Length > 1);
        Assert.Equal(files.Select(SaveStore.BackupOf), store.FilesEndingIn(".bac"));
        Assert.Single(files.Select(file => store.Load("SaveDate", SaveStore.BackupOf(file), DateTime.MinValue)).Distinct());
    }
}
