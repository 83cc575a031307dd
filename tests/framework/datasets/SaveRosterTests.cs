/*
 * Checks what SaveStore does at a start when files in its folder were copied in, lost, zeroed or
 * taken from another moment. Game writes a save with one number throughout, and Found opens a new
 * store, as a start would, so the numbers show which save won. If the store has to go back to a
 * backup, it describes this in Return and refuses to flush until GoBack is called. Files that had
 * to give way are looked for in the folder "other".
 */
using Engine;

namespace Norvane.Tests;

/// <summary>The files of a save belong together. Files of different games or from different times must never be combined.</summary>
public sealed class SaveRosterTests : IDisposable
{
    readonly string root = Directory.CreateTempSubdirectory("saves").FullName;

    public void Dispose() => Directory.Delete(root, recursive: true);

    /// <summary>Creates a game in which all values are the same number, with a backup of each file.</summary>
    string Game(string name, int number, params string[] maps)
    {
        var store = new SaveStore(Path.Combine(root, name));
        // Default comes first, so each game has its main file on disk before any map. A second
        // call with the same name continues the game in that folder.
        foreach (var file in maps.Prepend("Default"))
        {
            store.Save("Value", file + ".save", number);
            // The name serves as the date, so games differ in it and a name later in the alphabet
            // can pass for a later date.
            store.Save("SaveDate", file + ".save", name);
            store.BackUp(file + ".save");
            Assert.True(store.Flush());
        }
        return store.Folder;
    }

    static void Copy(string from, string to, params string[] files)
    {
        // Just the .save files are copied, as a player might do it. The .copy files and backups in
        // the target still belong to the game that was there.
        foreach (var file in files) File.Copy(Path.Combine(from, file + ".save"), Path.Combine(to, file + ".save"), overwrite: true);
    }

    /// <summary>Returns what a start finds in each file and in its backup; 0 is nothing.</summary>
    static (int Default, int Map1, int Map2) Found(string folder, string ending = ".save")
    {
        // Each call is a start of its own and may move files, so a second call also shows whether
        // the outcome of the first one lasts.
        var store = new SaveStore(folder);
        return (store.Load("Value", "Default" + ending, 0), store.Load("Value", "Map1" + ending, 0),
            store.Load("Value", "Map2" + ending, 0));
    }

    static string OthersOf(string folder) => Path.Combine(folder, "other");

    /// <summary>
    /// The present game holds 2 and the copied one 1. The old game consists of Default and Map1, so
    /// one of them alone is incomplete and the present game stays.
    /// </summary>
    [Theory]
    [InlineData("Default Map1", 1, 1, 0)] // a complete save replaces the game, including Map2
    [InlineData("Default", 2, 2, 2)]      // an incomplete save changes nothing
    [InlineData("Map1", 2, 2, 2)]
    public void A_copied_save_counts_as_a_whole_or_not_at_all(string copied, int inDefault, int inMap1, int inMap2)
    {
        var (old, present) = (Game("old", 1, "Map1"), Game("present", 2, "Map1", "Map2"));
        Copy(old, present, copied.Split(' '));

        Assert.Equal((inDefault, inMap1, inMap2), Found(present));
        // The backups of the previous game must not be used to repair this one.
        if (inDefault == 1) Assert.Equal((0, 0, 0), Found(present, ".save.bac"));
        Assert.Equal((inDefault, inMap1, inMap2), Found(present));
    }

    [Fact]
    public void A_game_that_was_replaced_can_be_copied_back()
    {
        // The replaced game is set aside with all its files, including Map2, for which the old
        // game had no counterpart. That makes it complete when it is copied back.
        var (old, present) = (Game("old", 1, "Map1"), Game("present", 2, "Map1", "Map2"));
        Copy(old, present, "Default", "Map1");
        Assert.Equal((1, 1, 0), Found(present));
        Copy(OthersOf(present), present, "Default", "Map1", "Map2");
        Assert.Equal((2, 2, 2), Found(present));
    }

    [Fact]
    public void An_earlier_moment_of_one_file_does_not_count()
    {
        var folder = Game("game", 1, "Map1");
        var yesterday = File.ReadAllBytes(Path.Combine(folder, "Map1.save"));
        // The same game moves on from 1 to 2. Its earlier Map1.save is then put back, but the
        // .copy beside it still holds 2, so the store can repair the file without going back to a
        // backup.
        Game("game", 2, "Map1");
        File.WriteAllBytes(Path.Combine(folder, "Map1.save"), yesterday);

        Assert.Equal((2, 2, 0), Found(folder));
        // The earlier file is set aside unchanged, not discarded.
        Assert.Equal(yesterday, File.ReadAllBytes(Path.Combine(OthersOf(folder), "Map1.save")));
    }

    /// <summary>
    /// The present game has saved the number 2 since its backup with the number 1. Some of its files are replaced, with their copies.
    /// </summary>
    [Theory]
    [InlineData("old Map1")]         // an earlier moment of the same game
    [InlineData("old Default")]
    [InlineData("foreign Default")]
    [InlineData("foreign Map1 Map2")]
    [InlineData("none Map1")]
    [InlineData("none Default")]
    [InlineData("blank Map1")]
    [InlineData("blank Default")]
    [InlineData("misplaced Default")] // the file of a map
    public void Files_of_different_moments_all_return_to_the_backup(string replaced)
    {
        // One registered migration raises the current version to 2. It is null, since nothing here
        // runs it. The list is static, so the test empties it again at the end.
        SaveMigrations.Use([null!]);
        var (foreign, present) = (Game("foreign", 7, "Map1", "Map2"), Game("present", 1, "Map1", "Map2"));
        var old = Directory.CreateDirectory(Path.Combine(root, "old")).FullName;
        // This copy is taken before the game saves 2, so "old" means the same game with the value
        // 1, while "foreign" is another game with 7.
        Copy(present, old, "Default", "Map1", "Map2");
        var store = new SaveStore(present);
        // No new backup is made, so the .save files go to 2 and the .bac files stay at 1.
        foreach (var file in (string[])["Default.save", "Map1.save", "Map2.save"]) store.Save("Value", file, 2);
        Assert.True(store.Flush());
        var newest = File.ReadAllBytes(Path.Combine(present, "Map2.save"));

        var (source, files) = (replaced.Split(' ')[0], replaced.Split(' ')[1..]);
        // The .copy is replaced together with the file. Otherwise it could repair the file, and no
        // return to the backup would be needed.
        foreach (var file in files)
            foreach (var ending in (string[])[".save", ".save.copy"])
            {
                File.Delete(Path.Combine(present, file + ending));
                if (source == "none") continue;
                if (source == "blank")
                {
                    File.WriteAllBytes(Path.Combine(present, file + ending), new byte[1000]);
                    continue;
                }
                // The last case is "misplaced": it puts the file of Map1 under the name of
                // Default. Map1 itself is intact then, because just Default is replaced.
                var from = source switch
                {
                    "old" => Path.Combine(old, file),
                    "foreign" => Path.Combine(foreign, file),
                    _ => Path.Combine(present, "Map1")
                };
                File.Copy(from + ".save", Path.Combine(present, file + ending));
            }

        var before = Directory.GetFiles(present).ToDictionary(file => file, File.ReadAllBytes);
        store = new(present);
        // The first Load compares the files and fills Return, which the next line reads.
        store.Load("Value", "Default.save", 0);
        Assert.True(store.Return!.IsWholeSave);
        // The player may still quit.
        Assert.False(store.Flush());
        if (source != "misplaced") Assert.All(before, file => Assert.Equal(file.Value, File.ReadAllBytes(file.Key)));
        store.GoBack();
        Assert.Equal((1, 1, 1), Found(present));
        // The files that were still good are set aside in their newest state, byte for byte.
        if (!files.Contains("Map2")) Assert.Equal(newest, File.ReadAllBytes(Path.Combine(store.FolderOfOthers!, "Map2.save")));
        SaveMigrations.Use([]);
    }

    [Fact]
    public void A_later_backup_of_another_game_does_not_replace_this_one()
    {
        // Game uses the name as SaveDate, and "zealous" sorts after "present", so the foreign
        // backup looks later. The main file and its copy are gone, which makes a backup necessary.
        // The .bac.copy still belongs to this game and supplies the 1.
        var (later, present) = (Game("zealous", 7, "Map1"), Game("present", 1, "Map1"));
        foreach (var ending in (string[])["", ".copy"]) File.Delete(Path.Combine(present, "Default.save" + ending));
        File.Copy(Path.Combine(later, "Default.save.bac"), Path.Combine(present, "Default.save.bac"), overwrite: true);

        var store = new SaveStore(present);
        store.Load("Value", "Default.save", 0);
        store.GoBack();
        Assert.Equal((1, 1, 0), Found(present));
    }

    /// <summary>The present game has saved the number 2 since its backup with the number 1.</summary>
    (SaveStore Store, string Earlier) Present()
    {
        // The number 7 occurs in no other file, so it would give away any mixture of the two
        // games.
        var earlier = Game("earlier", 7, "Map1", "Map2");
        var store = new SaveStore(Game("present", 1, "Map1", "Map2"));
        foreach (var file in (string[])["Default.save", "Map1.save", "Map2.save"]) store.Save("Value", file, 2);
        Assert.True(store.Flush());
        return (store, earlier);
    }

    /// <summary>Replaces a file by nothing, by zeros, or by the file of that name from an earlier game.</summary>
    static void Spoil(string path, string source, string earlier)
    {
        // For "earlier" the file is taken with its full ending, so a backup is replaced by a
        // backup and a copy by a copy.
        if (source == "none") File.Delete(path);
        else File.WriteAllBytes(path, source == "blank" ? new byte[1000] : File.ReadAllBytes(Path.Combine(earlier, Path.GetFileName(path))));
    }

    [Theory]
    [InlineData("none")]
    [InlineData("blank")]
    [InlineData("earlier")]
    public void A_file_is_not_lost_while_any_copy_or_backup_is_left(string source)
    {
        string[] endings = [".save", ".save.copy", ".save.bac", ".save.bac.copy"];
        var (present, earlier) = Present();
        foreach (var file in (string[])["Default", "Map1"])
            for (var left = 1; left < 15; left++) // one bit for each ending
            {
                // Each combination works on its own copy of the folder, so the game from Present
                // can be used for all of them.
                var folder = Directory.CreateDirectory(Path.Combine(root, file + left)).FullName;
                foreach (var path in Directory.GetFiles(present.Folder)) File.Copy(path, Path.Combine(folder, Path.GetFileName(path)));
                foreach (var (i, ending) in endings.Index())
                    if ((left & 1 << i) == 0) Spoil(Path.Combine(folder, file + ending), source, earlier);

                var store = new SaveStore(folder);
                store.PrepareReturn();
                var isAsked = store.Return is not null;
                // GoBack is also called when Return is null, and must then change nothing.
                store.GoBack();
                var hasLatest = (left & 0b11) != 0;
                var value = hasLatest ? 2 : 1;
                // The file and the bits stand on both sides so that a failure names its
                // combination.
                Assert.Equal((file, left, !hasLatest, (value, value, value)), (file, left, isAsked, Found(folder)));
            }
    }

    [Fact]
    public void An_independent_file_returns_alone()
    {
        // The names are given without an ending. Map1 can return to 1 while Default and Map2 stay
        // at 2, which in any other test would send all three back. The list is static and is
        // emptied at the end.
        SaveRoster.IndependentFiles = ["Map1"];
        var (store, _) = Present();
        foreach (var ending in (string[])[".save", ".save.copy"]) File.Delete(Path.Combine(store.Folder, "Map1" + ending));
        store = new(store.Folder);
        store.PrepareReturn();
        Assert.Equal(["Map1.save"], store.Return!.Files);
        store.GoBack();
        Assert.Equal((2, 1, 2), Found(store.Folder));
        SaveRoster.IndependentFiles = [];
    }

    [Fact]
    public void The_newer_files_can_be_copied_back_with_the_one_that_was_lost()
    {
        var (store, _) = Present();
        var lost = Path.Combine(store.Folder, "Map1.save");
        // The newest Map1 is moved out of the folder and its copy deleted, so the store has to go
        // back to 1. It sets the newer Default and Map2 aside, and with the file found again they
        // make up the save with 2 once more.
        File.Move(lost, Path.Combine(root, "found"));
        File.Delete(lost + ".copy");
        store = new(store.Folder);
        store.PrepareReturn();
        store.GoBack();
        Assert.Equal((1, 1, 1), Found(store.Folder));

        Copy(store.FolderOfOthers!, store.Folder, "Default", "Map2");
        File.Copy(Path.Combine(root, "found"), lost, overwrite: true);
        Assert.Equal((2, 2, 2), Found(store.Folder));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // the main file, its copy and both backups are emptied
    public void Maps_without_their_main_file_are_no_part_of_a_new_game(bool isEmptied)
    {
        var (whole, folder) = (Game("whole", 1, "Map1"), Directory.CreateDirectory(Path.Combine(root, "new")).FullName);
        // In the emptied case the assignment inside the call makes folder point to the whole game,
        // so the checks below look there. Its map still has valid backups but must not be loaded,
        // since no version of the main file can be read.
        if (isEmptied)
            foreach (var file in Directory.GetFiles(folder = whole, "Default.*")) File.WriteAllBytes(file, []);
        else Copy(whole, folder, "Map1");
        var store = new SaveStore(folder);
        store.PrepareReturn();
        store.GoBack();
        Assert.Equal((0, 0, 0), Found(folder));
        // The map is set aside, so it can still be copied back together with its main file.
        Assert.True(File.Exists(Path.Combine(OthersOf(folder), "Map1.save")));
    }

    [Theory]
    [InlineData(false, 3)] // the interrupted write is continued
    [InlineData(true, 1)]  // or belongs to the previous game
    public void An_unfinished_write_never_reaches_another_save(bool isReplaced, int expected)
    {
        ExpectError("The game cannot be saved");
        var (other, folder) = (Game("other", 1, "Map1"), Game("game", 2, "Map1"));
        // A directory in the place of the temporary file keeps Map1 from being written, so the
        // flush fails part of the way. It is removed again before the next start, which could not
        // finish the write otherwise.
        var blocker = Directory.CreateDirectory(Path.Combine(folder, "Map1.save.tmp"));
        var store = new SaveStore(folder);
        store.Save("Value", "Default.save", 3);
        store.Save("Value", "Map1.save", 3);
        Assert.False(store.Flush());
        blocker.Delete();

        // If a complete save of another game is copied in, the 3 that was left unfinished must not
        // be written over it, and its own 1 counts.
        if (isReplaced) Copy(other, folder, "Default", "Map1");
        Assert.Equal((expected, expected, 0), Found(folder));
    }

    /// <summary>
    /// The numbers are what is found after the player has agreed. The lost file gives 0, and the
    /// others keep their latest 2 rather than returning to 1.
    /// </summary>
    [Theory]
    [InlineData("Map1 none", 2, 0, 2)]
    [InlineData("Map1 blank", 2, 0, 2)]
    [InlineData("Map1 earlier", 2, 0, 2)]
    [InlineData("Map1 none, Map2 none", 2, 0, 0)]
    [InlineData("Default none", 0, 0, 0)] // no other file can be used without it
    public void A_file_without_a_backup_starts_anew_once_the_player_has_agreed(string replaced, int inDefault, int inMap1, int inMap2)
    {
        var (store, earlier) = Present();
        var folder = store.Folder;
        // The pattern also matches the copy and both backups, so nothing usable of this file is
        // left.
        foreach (var (file, source) in replaced.Split(", ").Select(pair => pair.Split(' ')).Select(pair => (pair[0], pair[1])))
            foreach (var path in Directory.GetFiles(folder, file + ".*")) Spoil(path, source, earlier);
        var before = Directory.GetFiles(folder).ToDictionary(file => file, File.ReadAllBytes);

        store = new(folder);
        store.PrepareReturn();
        Assert.Equal(replaced.Split(", ").Select(pair => pair.Split(' ')[0] + ".save"), store.Return!.WithoutBackup);
        // Even a new value must not reach the disk before the player has agreed.
        store.Save("New", "Default.save", 1);
        Assert.False(store.Flush());
        Assert.All(before, file => Assert.Equal(file.Value, File.ReadAllBytes(file.Key)));
        store.GoBack();
        Assert.Empty(store.Losses);

        Assert.Equal((inDefault, inMap1, inMap2), Found(folder));
        // The next start has nothing left to ask, so the decision was stored with the files.
        store = new(folder);
        store.PrepareReturn();
        Assert.Null(store.Return);
    }

    [Fact]
    public void A_file_without_a_backup_does_not_keep_the_others_from_returning()
    {
        // Map1 is lost with its backups, Map2 just with its copy. Map2 has to return to 1 and
        // takes Default with it, while Map1 starts empty.
        var (store, _) = Present();
        foreach (var file in Directory.GetFiles(store.Folder, "Map1.*")) File.Delete(file);
        foreach (var ending in (string[])[".save", ".save.copy"]) File.Delete(Path.Combine(store.Folder, "Map2" + ending));
        store = new(store.Folder);
        store.PrepareReturn();
        store.GoBack();
        Assert.Equal((1, 0, 1), Found(store.Folder));
    }

    /// <summary>Files of version 1 did not contain a list of the others.</summary>
    [Theory]
    [InlineData("Default Map1", 1, 1, 0)]
    [InlineData("Default", 2, 2, 2)]
    public void A_save_of_the_first_version_counts_as_a_whole_too(string copied, int inDefault, int inMap1, int inMap2)
    {
        // With one migration in use the current version is 2, so files of version 1 count as
        // older. The list is emptied again at the end.
        SaveMigrations.Use([null!]);
        var folder = Game("game", 2, "Map1", "Map2");
        foreach (var file in copied.Split(' '))
        {
            // The files are composed by hand because the store would write the current version.
            // Both carry the date "old", while the rest of the game carries "game". The stream is
            // closed at the end of each pass, before Found opens the files.
            using var old = File.Create(Path.Combine(folder, file + ".save"));
            foreach (var part in SaveFormat.Compose(new(1),
                [SaveFormat.EntryOf("Value", "System.Int32", 1), SaveFormat.EntryOf("SaveDate", "", "old")])) old.Write(part.Span);
        }
        Assert.Equal((inDefault, inMap1, inMap2), Found(folder));
        SaveMigrations.Use([]);
    }

    [Theory]
    [InlineData("*")]
    [InlineData("Map1.*")]
    public void Files_that_are_deleted_during_play_are_written_again(string deleted)
    {
        var folder = Game("game", 1, "Map1");
        var store = new SaveStore(folder);
        // This brings the map into memory, from where it can be written again once its file is
        // gone.
        Assert.Equal(1, store.Load("Value", "Map1.save", 0));
        store.Save("Value", "Default.save", 2);
        Assert.True(store.Flush());
        foreach (var file in Directory.GetFiles(folder, deleted)) File.Delete(file);

        // Nothing was changed since the last flush, so this one has to notice by itself that files
        // are missing.
        Assert.True(store.Flush());
        Assert.Equal((2, 1, 0), Found(folder));
    }

    [Fact]
    public void A_forged_journal_is_an_error_and_the_files_count()
    {
        ExpectError("wrong length");
        var folder = Game("game", 1, "Map1");
        using (var journal = new BinaryWriter(File.Create(Path.Combine(folder, "unfinished.saves"))))
        {
            // The entry claims int.MaxValue bytes but three follow. The checksum matches the
            // content, so the length has to be checked on its own before anything of that size is
            // read.
            byte[] content = [.. "\u000cDefault.save"u8, .. BitConverter.GetBytes(int.MaxValue), 1, 2, 3];
            journal.Write(content);
            journal.Write(Checksum.Of(content));
        }
        // This question also looks into the folder, and the bad journal must not make it fail.
        Assert.False(SaveMigrations.IsTooNew(folder));
        Assert.Equal((1, 1, 0), Found(folder));
    }
}
