using System.Text.Json.Nodes;
using Engine;

namespace Blastrix.Tests;

/// <summary>
/// Saves that earlier builds wrote must still load. Each folder in <c>old-saves</c> contains one, with a list of the player's progress.
/// These tests don't fail when the balance of the game changes, but when a saved class, field, item key, ID or save category is renamed. In
/// this case, undo the renaming or keep the stored name (<c>[Authored("oldName")]</c>).
/// <para>
/// To cover a new feature: use it in <see cref="Play()"/>, list its progress in <see cref="Progress"/>, and record an additional folder
/// with
/// <c>BLASTRIX_RECORD_SAVE=name dotnet test tests/game --filter OldSaveTests</c>. Recording an existing folder again would hide a renaming,
/// so only delete one if such saves may lose their progress.
/// </para>
/// </summary>
public class OldSaveTests : SavedDig
{
    const string ProgressFile = "progress.txt";

    static readonly string oldSaves = Path.GetFullPath(Path.Combine(Folders.Content, "../tests/game/flow/old-saves"));

    /// <summary>Entries that the start moves to another file.</summary>
    static readonly (string File, string Key)[] movedEntries =
    [
        ("Default.save", "Global-DS_UnlockedEquipments"), ("Default.save", "Global-ProgressionDataSet"),
        ("Default.save", "Global-ApplicationPersistentDataSet"),
        ("Default.save", "Global-GameSettingsDataSet"), ("Default.save", "Global-PersistentAdDataSet"),
        ("Default.save", "Global-DS_DefaultSubscriptionSaveProvider"),
    ];

    /// <summary>Entries of features that no longer exist.</summary>
    static readonly string[] removedEntries = ["Global-DS_Wreck"];

    /// <summary>Entries that don't belong to a data set.</summary>
    static readonly string[] plainEntries = ["SaveDate", "Stat"];

    public static TheoryData<string> Names => [.. Directory.GetDirectories(oldSaves).Select(folder => Path.GetFileName(folder))];

    /// <summary>A run whose haul is sold and whose level reward is collected, and a second run that is interrupted.</summary>
    void Play()
    {
        DigForOre();
        Play("level 1");
        Press("GoHome");
        Press("Sell");
        Play("push LevelUpPanel/Collect\npush BombUnlockedPanel/Great\nuntil gone LevelUpPanel/Dialog");
        Press("Dig");
        Play("level 2");
        DigForOre();
        GlobalDataSets.GetDataSet<DS_TutorialPersistent>().CargoUpgradeUnlocked = true;
    }

    /// <summary>
    /// One fact per line. An old save is only checked for the lines that were recorded with it, so new lines don't break any test.
    /// </summary>
    static IEnumerable<string> Progress()
    {
        yield return $"coins {Coins}";
        var exp = GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>();
        yield return $"level {exp.PlayerLevel}, collected up to {exp.LastCollectedLevelRewardIndex}";
        yield return $"experience {exp.ExpCountInLevel} in the level, {exp.TotalExpCount} in all";
        yield return $"cargo upgrade unlocked {GlobalDataSets.GetDataSet<DS_TutorialPersistent>().CargoUpgradeUnlocked}";
        foreach (var (key, item) in GlobalDataSets.GetDataSet<InventoryRepresentationKeeper>().KnownItemKeys.OrderBy(known => known.Key))
        {
            // The default bombs are refilled at the base, to a number that may change with the game's balance.
            var isRefilled = item == BRIXPlayerHelper_Blastrix.PlayerBlastrixDefaultBomb;
            if (!isRefilled && item.GetCountInDefaultInventory() is > 0 and var owned) yield return $"owns {owned} {key}";
            if (Haul.GetItemCount(item) is > 0 and var carried) yield return $"carries {carried} {key}";
            if (GlobalDataSets.GetDataSet<DS_ItemDiscoveryGlobalPersistent>().IsItemDiscovered(item)) yield return $"discovered {key}";
        }
        yield return $"holes {Holes.Length}";
        foreach (var hole in Holes) yield return $"hole {hole.X:0.00} {hole.Y:0.00}";
    }

    [Fact]
    public void A_save_of_this_build_loads_with_the_same_progress()
    {
        StartAndLoadMap();
        Play();
        var progress = Progress().ToArray();
        // Ore without damage would be most of the file, and is placed again if it is missing.
        foreach (var ore in OreRecords) ore.PlacementSaveStatus.RemoveAll(record => !record.Healths.Any(health => health <= 0));
        Quit();
        if (Environment.GetEnvironmentVariable("BLASTRIX_RECORD_SAVE") is { Length: > 0 } name)
        {
            var folder = Directory.CreateDirectory(Path.Combine(oldSaves, name)).FullName;
            CopySaves(saves, folder);
            File.WriteAllLines(Path.Combine(folder, ProgressFile), progress);
        }

        StartAndLoadMap();
        Assert.Equal(progress, Progress());
    }

    [Theory, MemberData(nameof(Names))]
    public void An_old_save_loads_with_the_same_coins_items_and_holes(string name)
    {
        var folder = Path.Combine(oldSaves, name);
        CopySaves(folder, saves);
        AllowError("Placement not found"); // the ore may have been placed again since
        StartAndLoadMap();

        var lost = File.ReadAllLines(Path.Combine(folder, ProgressFile)).Except(Progress()).Concat(ForgottenNames(new(folder))).ToArray();
        Assert.True(lost.Length == 0,
            $"The save '{name}' has lost (see the comment on {nameof(OldSaveTests)}):\n{string.Join('\n', lost)}");
        Assert.Empty(SaveStore.Local.Losses);
    }

    static void CopySaves(string from, string to)
    {
        foreach (var file in Directory.GetFiles(from, "*.save")) File.Copy(file, Path.Combine(to, Path.GetFileName(file)));
    }

    /// <summary>
    /// Returns the entries that the game has not read, and the members that are lost when they are loaded and saved again.
    /// </summary>
    static IEnumerable<string> ForgottenNames(SaveStore old)
    {
        var loaded = SaveServiceRegistery.RegisteredPersistentData.Select(data => (data.SavePath + ".save", data.SaveKey)).ToHashSet();
        foreach (var file in old.FilesEndingIn(".save"))
            foreach (var key in old.KeysOf(file).Except(plainEntries).Except(removedEntries)
                .Where(key => !movedEntries.Contains((file, key))))
            {
                if (!loaded.Contains((file, key)) || old.Load<DataSet?>(key, file, null) is not { } data)
                {
                    yield return $"entry {key} in {file}";
                    continue;
                }
                var stored = Members(key, file);
                old.Save(key, file, data); // in memory only
                foreach (var member in stored.Except(Members(key, file))) yield return $"member {key}{member}";
            }

        string[] Members(string key, string file) =>
            old.TryGet(key, file, out var entry) ? [.. PathsIn(JsonNode.Parse(entry.Json.Span))] : [];
    }

    static IEnumerable<string> PathsIn(JsonNode? node) => node switch
    {
        JsonArray items => items.SelectMany(PathsIn),
        JsonObject members => members.SelectMany(member => PathsIn(member.Value).Prepend("").Select(path => $".{member.Key}{path}")),
        _ => [],
    };
}
