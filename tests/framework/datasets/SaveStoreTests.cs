/*
 * Puts SaveStore through kills, damage, locks and blocked writes, then checks what a later start
 * would find. Where the disk counts, values are read back through a new SaveStore on the same
 * folder, since the one that saved them may answer from memory. For kills, Start runs the test
 * assembly as a second process that reports its progress on standard output, and the tests compare
 * this report with the files left behind. Damage is done directly to the save, to its .copy twin
 * or to both.
 */
using System.Diagnostics;
using Engine;

namespace Norvane.Tests;

/// <summary>Saved data must be available after the next start, whatever happened in between.</summary>
public sealed class SaveStoreTests : IDisposable
{
    /// <summary>
    /// Hides System.IO.File inside this class, so file access has to use the full name.
    /// </summary>
    const string File = "Default.save";

    readonly string folder = Directory.CreateTempSubdirectory("saves").FullName;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    string PathOf(string name) => Path.Combine(folder, name);

    /// <summary>
    /// Opens a new store over whatever the folder holds, so a second call adds to the existing file
    /// instead of starting empty.
    /// </summary>
    SaveStore Saved(params (string Key, object Value)[] values)
    {
        var store = new SaveStore(folder);
        foreach (var (key, value) in values) store.Save(key, File, value);
        Assert.True(store.Flush());
        return store;
    }

    int Found(string key) => new SaveStore(folder).Load(key, File, -1);

    [Fact]
    public void A_killed_process_leaves_all_that_it_had_saved()
    {
        var deaths = int.Parse(Environment.GetEnvironmentVariable("SAVE_DEATHS") ?? "6");
        var random = new Random(deaths);
        Parallel.For(0, deaths, new() { MaxDegreeOfParallelism = 3 }, death =>
        {
            var place = PathOf($"death{death}");
            // The highest round each player has reported, which is the least that must be found
            // after the kill.
            var rounds = new int[SaveWriter.Players];
            using (var writer = Start(place, "kill"))
            {
                var patience = random.Next(30, 120);
                var begun = Stopwatch.StartNew();
                // Reading goes on after Kill until the stream ends, because lines already sent
                // count as saved too.
                while (writer.StandardOutput.ReadLine() is { } line)
                {
                    Note(line);
                    // The && binds tighter than the ||, so patience counts down once every player
                    // has reported a round. A patience of 30 lets 30 such lines pass and kills at
                    // the next; after 10 seconds the kill comes regardless.
                    if (begun.ElapsedMilliseconds > 10_000 || Array.TrueForAll(rounds, round => round > 0) && patience-- == 0)
                        writer.Kill();
                }
            }

            for (var player = 0; player < rounds.Length; player++)
            {
                var store = new SaveStore(Path.Combine(place, player.ToString()));
                var round = store.Load("Round", File, 0);
                // The kill can fall between saving and reporting, so the round may be higher than
                // reported, but not lower.
                Assert.InRange(round, rounds[player], int.MaxValue);
                Assert.Equal(round, store.Load("Round", "Map.save", 0)); // saved together, loaded together
                // Twenty slots are reused in turn. After round 50 this checks rounds 31 to 49;
                // round 31 sits in slot 11 with a text of 31 * 7 % 900 = 217 characters.
                for (var kept = Math.Max(1, round - 19); kept < round; kept++)
                    Assert.Equal(kept * 7 % 900, store.Load($"Kept{kept % 20}", File, "").Length);
            }

            void Note(string line)
            {
                // A line cut off by the kill may lack digits, such as 13 for 137. Math.Max keeps
                // it from lowering the bound.
                if (line.Split(' ') is [var player, var round] && int.TryParse(round, out var number))
                    rounds[int.Parse(player)] = Math.Max(rounds[int.Parse(player)], number);
            }
        });
    }

    [Fact]
    public void A_process_that_is_killed_while_it_takes_over_another_save_has_one_of_the_two()
    {
        // Each of these files only exists during one of the steps.
        var anywhere = new EnumerationOptions { RecurseSubdirectories = true };
        string[] steps = ["Mission.save.tmp", "unfinished.saves.tmp", "unfinished.saves", "Default.save.tmp", "Default.save.bac.tmp",
            "FirstMap.save.bac.tmp"];
        Parallel.ForEach(steps, new() { MaxDegreeOfParallelism = 3 }, step =>
        {
            // Two rounds must be reported before the watch for the step's file begins, so there is
            // an earlier save to fall back on.
            var (place, last) = (PathOf("killed at " + step), 0);
            using (var game = Start(place, "download"))
            {
                while (last < 2 && game.StandardOutput.ReadLine() is { } line) int.TryParse(line, out last);
                // The finally ends the process even if the search throws because folders change
                // under it.
                try { SpinWait.SpinUntil(() => Directory.EnumerateFiles(place, step, anywhere).Any(), TimeSpan.FromSeconds(10)); }
                finally { game.Kill(); }
                while (game.StandardOutput.ReadLine() is { } line) last = int.TryParse(line, out var round) ? round : last;
            }

            var store = new SaveStore(place);
            var found = store.Load("Round", File, 0);
            Assert.True(found >= last && last >= 2, $"{step}: Save {found} in place of {last}.");
            Assert.All(SaveWriter.Files, name => Assert.Equal(found, store.Load("Round", name + SaveStore.Extension, 0)));
            // Otherwise the next sync would upload an old save, or not download the new one.
            var dates = store.Load<DS_SyncDataSaveDates?>("Global-DS_SyncDataSaveDates", File, null);
            // The saved date carries the round as its ticks, so it can be compared with the round
            // in the files.
            Assert.Equal(found, dates!.LocalDatasetUpdateDates[DS_GameCloudSync.SaveFilesUpdateTimeKey].Ticks);
            Assert.False(store.Return is not null || store.HasIncompleteCopy);
        });
    }

    [Fact]
    public void A_full_disk_costs_nothing_that_was_saved_before()
    {
        if (!OperatingSystem.IsLinux()) return;
        using var writer = Start(folder, "full");
        // Reading to the end comes before waiting for the exit, as a child with a full output pipe
        // would block and not exit.
        var refused = writer.StandardOutput.ReadToEnd();
        writer.WaitForExit();
        Assert.Equal(0, writer.ExitCode);
        Assert.InRange(int.Parse(refused), 20, 60);
    }

    /// <summary>
    /// Runs the test assembly as a program. DOTNET_HOST_PATH names the dotnet host where it is set;
    /// otherwise dotnet is looked up on the system path.
    /// </summary>
    static Process Start(string folder, string how) =>
        Process.Start(new ProcessStartInfo(Environment.GetEnvironmentVariable("DOTNET_HOST_PATH") ?? "dotnet",
            [Path.Combine(AppContext.BaseDirectory, "Norvane.Tests.dll"), "write-saves", folder, how])
        { RedirectStandardOutput = true })!;

    public enum Damage { Flip, Cut, Blank, Gone }

    [Theory]
    [InlineData(File, Damage.Flip)]
    [InlineData(File, Damage.Cut)]
    [InlineData(File, Damage.Blank)]
    [InlineData(File, Damage.Gone)]
    [InlineData(File + ".copy", Damage.Flip)]
    [InlineData(File + ".copy", Damage.Cut)]
    [InlineData(File + ".copy", Damage.Gone)]
    public void Damage_at_any_byte_is_mended_and_the_damaged_file_kept(string name, Damage damage)
    {
        Saved(("Coins", 250), ("Name", "Ada \"the drill\"\n"), ("Depth", 31.5f));
        var whole = System.IO.File.ReadAllBytes(PathOf(File));

        // Each byte position gets its turn; Gone has no position and runs once.
        for (var at = 0; at < (damage == Damage.Gone ? 1 : whole.Length); at++)
        {
            // This also removes the .damaged file of the previous position, so each one begins
            // with two intact files.
            foreach (var old in Directory.GetFiles(folder)) System.IO.File.Delete(old);
            System.IO.File.WriteAllBytes(PathOf(File), whole);
            System.IO.File.WriteAllBytes(PathOf(File + ".copy"), whole);
            // Flip inverts bit at % 8, so byte 10 has its bit 2 changed, worth 4. The last arm
            // zeroes the rest for Blank; Gone passes through it too, but its result is not
            // written.
            byte[] damaged = damage switch
            {
                Damage.Flip => [.. whole[..at], (byte)(whole[at] ^ 1 << at % 8), .. whole[(at + 1)..]],
                Damage.Cut => whole[..at],
                _ => [.. whole[..at], .. new byte[whole.Length - at]],
            };
            if (damage == Damage.Gone) System.IO.File.Delete(PathOf(name));
            else System.IO.File.WriteAllBytes(PathOf(name), damaged);

            var store = new SaveStore(folder);
            Assert.Equal((250, "Ada \"the drill\"\n", 31.5f),
                (store.Load("Coins", File, 0), store.Load("Name", File, ""), store.Load("Depth", File, 0f)));
            // Loading is checked at every position, the mended files on disk at 0, 40, 80 and so
            // on.
            if (at % 40 != 0) continue;

            Assert.True(store.Flush());
            Assert.True(SaveFormat.Read(System.IO.File.ReadAllBytes(PathOf(File)), []));
            Assert.Equal(System.IO.File.ReadAllBytes(PathOf(File)), System.IO.File.ReadAllBytes(PathOf(File + ".copy")));
            if (name == File && damage != Damage.Gone) Assert.Equal(damaged, System.IO.File.ReadAllBytes(PathOf(File + ".damaged")));
        }
    }

    [Theory]
    [InlineData(true, 1, 2)]
    [InlineData(false, 5, -1)] // whatever is still readable
    public void With_both_copies_damaged_the_file_returns_to_its_backup(bool hasBackup, int coins, int lost)
    {
        var store = Saved(("Coins", 1), ("Lost", 2));
        if (hasBackup) store.BackUp(File);
        store.Save("Coins", File, 5);
        store.Flush();

        // Renaming the key in both copies keeps the text well formed, yet no longer as it was
        // saved, and leaves no intact copy to mend from.
        var text = System.IO.File.ReadAllText(PathOf(File)).Replace("\"Lost\"", "\"Lust\"");
        System.IO.File.WriteAllText(PathOf(File), text);
        System.IO.File.WriteAllText(PathOf(File + ".copy"), text);

        store = new(folder);
        Assert.Equal(5, store.Load("Coins", File, -1));
        // Loading alone does not go back, so Coins was still 5. With a backup the whole file
        // returns, giving 1 and 2; without one, the 5 stays and the altered entry is found under
        // neither name.
        store.GoBack();
        Assert.Equal((coins, lost, -1), (store.Load("Coins", File, -1), store.Load("Lost", File, -1), store.Load("Lust", File, -1)));
    }

    [Fact]
    public void A_locked_file_is_neither_taken_for_empty_nor_overwritten()
    {
        ExpectError("could not be read in time");
        ExpectError("The game cannot be saved");
        Saved(("Coins", 7));
        var store = new SaveStore(folder);
        using (Lock(File))
        {
            Assert.Equal(7, Found("Coins"));
            using (Lock(File + ".copy"))
            {
                // It has to throw, as false would tell the caller that no such value exists.
                Assert.Throws<IOException>(() => store.TryRead<int>("Coins", File, out _));
                store.Save("Coins", File, 0); // started again, because nothing could be read
                store.Save("Gems", File, 3);
                Assert.False(store.Flush());
            }
        }
        // The file can be read again and is merged: Gems is new and comes in, but Coins keeps its
        // 7, because the 0 was saved without knowledge of it.
        Assert.True(store.Flush());
        Assert.Equal((7, 3), (Found("Coins"), Found("Gems")));

        // The store has not yet handed out the 7, so this save loses as well. After Load has
        // returned it, the caller builds on the real value and 7 + 1 = 8 is written.
        store.Save("Coins", File, 1);
        store.Flush();
        Assert.Equal(7, Found("Coins"));
        store.Save("Coins", File, store.Load("Coins", File, 0) + 1);
        store.Flush();
        Assert.Equal(8, Found("Coins"));

        FileStream Lock(string name) => new(PathOf(name), FileMode.Open, FileAccess.ReadWrite, FileShare.None);
    }

    [Theory]
    [InlineData(File, false)]
    [InlineData(File, true)]      // the file is still blocked at the next start
    [InlineData("Map.save", false)]
    [InlineData("Map.save", true)]
    public void Files_stay_in_step_while_one_cannot_be_written(string blocked, bool staysBlocked)
    {
        ExpectError("The game cannot be saved");
        var store = new SaveStore(folder);
        Assert.True(Dig(store, 1));
        // A folder under the temporary file's name keeps that file from being created.
        Directory.CreateDirectory(PathOf(blocked + ".tmp"));
        Assert.False(Dig(store, 2));
        Assert.True(store.IsFailing);

        // Only the other file changes, and must not get out of step with the blocked one.
        var other = blocked == File ? "Map.save" : File;
        store.Save("Later", other, 3);
        store.Tick();
        Assert.False(store.Flush());

        if (!staysBlocked) Directory.Delete(PathOf(blocked + ".tmp"));
        store = new(folder);
        // Flush returned false, yet a new store must find both Ore values at 2 and the later 3.
        // They cannot depend on the blocked file, and unfinished.saves has to be gone once
        // everything is written.
        Assert.Equal((2, 2, 3), (store.Load("Ore", File, 0), store.Load("Ore", "Map.save", 0), store.Load("Later", other, 0)));
        Assert.Equal(!staysBlocked, Dig(store, 4));

        if (staysBlocked) Directory.Delete(PathOf(blocked + ".tmp"));
        Assert.True(store.Flush());
        Assert.False(store.IsFailing);
        Assert.False(System.IO.File.Exists(PathOf("unfinished.saves")));
        Assert.Equal((4, 4), (Found("Ore"), new SaveStore(folder).Load("Ore", "Map.save", 0)));

        static bool Dig(SaveStore store, int ore)
        {
            store.Save("Ore", File, ore);
            store.Save("Ore", "Map.save", ore);
            return store.Flush();
        }
    }

    [Theory]
    [InlineData("", "\r\n", "")]
    [InlineData("\ufeff", "\r\n", "\r\n")]
    [InlineData("", "\n", "\n")]
    public void Line_ends_changed_by_other_tools_cost_nothing(string head, string lineEnd, string tail)
    {
        Saved(("Coins", 7), ("Name", "two\r\nlines"));
        // Both copies change alike, so neither can mend the other. The line break inside Name must
        // still come back unchanged, unlike the line ends of the file.
        foreach (var name in (string[])[File, File + ".copy"])
            System.IO.File.WriteAllText(PathOf(name), head + System.IO.File.ReadAllText(PathOf(name)).Replace("\n", lineEnd) + tail);

        var store = new SaveStore(folder);
        Assert.Equal((7, "two\r\nlines"), (store.Load("Coins", File, 0), store.Load("Name", File, "")));
        Assert.Empty(store.Losses);
    }

    [Theory]
    [InlineData("Lost.Type", "{}")]
    [InlineData("System.Collections.Generic.List`1[System.Int32]", "null")]
    [InlineData("System.Collections.Generic.List`1[System.Int32]", "[1,\"two\"]")] // only partly readable
    public void A_file_is_set_aside_once_before_an_unreadable_entry_is_overwritten(string type, string json)
    {
        if (!json.StartsWith('[')) ExpectError("Gears in Default.save cannot be read");
        var store = Saved();
        store.Put(File, SaveFormat.Entry("Gears", type, System.Text.Encoding.UTF8.GetBytes(json)));
        store.Flush();
        var before = System.IO.File.ReadAllBytes(PathOf(File));

        store = new(folder);
        store.Load<List<int>>("Gears", File, []);
        Assert.Single(store.Losses);
        foreach (var gear in (int[])[5, 6])
        {
            store.Save<List<int>>("Gears", File, [gear]);
            store.Flush();
        }
        // After two overwrites there must be one file set aside, with the bytes from before the
        // first. One that already held the 5 would fail.
        Assert.Equal(before, System.IO.File.ReadAllBytes(Assert.Single(Directory.GetFiles(folder, "*.damaged*"))));
    }

    [Serializable]
    public class Large : ISaveSnapshot
    {
        public int Holes;
        /// <summary>
        /// A shallow copy is enough while Holes is a plain number; an object in a field would still
        /// be shared with the live instance.
        /// </summary>
        public object TakeSnapshot() => MemberwiseClone();
    }

    [Fact]
    public void A_snapshot_holds_the_moment_it_was_saved()
    {
        var (store, large) = (new SaveStore(folder), new Large { Holes = 1 });
        store.Save("Tile", File, large);
        large.Holes = 2;
        store.Flush();
        // The default passed here has 2 holes by now, so a missing entry cannot pass for the saved
        // 1.
        Assert.Equal(1, new SaveStore(folder).Load("Tile", File, large).Holes);
    }

    [Fact]
    public void Only_one_process_holds_a_folder_and_a_kill_frees_it()
    {
        using var first = Start(folder, "lock");
        Assert.Equal("True", first.StandardOutput.ReadLine());
        // The result is asserted after the kill, so a failed check cannot leave the child running.
        // WaitForExit is needed because Kill does not wait for the process to end.
        var refused = SaveFolderLock.TryTake(folder);
        first.Kill();
        first.WaitForExit();
        using var taken = SaveFolderLock.TryTake(folder);

        Assert.Null(refused);
        Assert.NotNull(taken);
    }

    [Fact]
    public void Entries_of_unknown_types_stay_in_the_file()
    {
        ExpectError("DS_Wings");
        var store = Saved(("Coins", 7));
        store.Put(File, SaveFormat.Entry("Wings", "Blastrix.DS_Wings", "{\"span\":[1,2,{\"deep\":null}]}"u8));
        store.Flush();

        // Another store rewrites the file for Coins, and the entry it has no type for must pass
        // through with the same JSON and type name.
        store = Saved(("Coins", 8));
        Assert.True(new SaveStore(folder).TryGet("Wings", File, out var entry));
        Assert.Equal("{\"span\":[1,2,{\"deep\":null}]}"u8, entry.Json.Span);
        Assert.Equal("Blastrix.DS_Wings", entry.Type);
        Assert.Equal(-1, store.Load("Wings", File, -1));
    }

    [Fact]
    public void A_file_from_elsewhere_replaces_the_old_one_and_a_backup_comes_back_whole()
    {
        var store = Saved(("Coins", 1));
        var bytes = System.IO.File.ReadAllBytes(PathOf(File));
        store.BackUp(File);
        store.Save("Coins", File, 2);
        store.Save("Gems", File, 2);
        store.Flush();

        store.PrepareReturn(File);
        store.GoBack();
        // Found reads the disk without a Flush in between, so GoBack has to write by itself. Gems
        // came after the backup and is gone: the file is replaced, not merged.
        Assert.Equal((1, -1), (Found("Coins"), Found("Gems")));

        store.Save("Coins", File, 3);
        store.Flush();
        Assert.True(store.Replace(File, bytes));
        Assert.Equal(1, store.Load("Coins", File, -1));
        // Other.save has no backup, so there is nothing to return to.
        store.PrepareReturn("Other.save");
        Assert.Null(store.Return);
    }

    /// <summary>
    /// Save itself refuses these names, before any Flush. The third begins inside the folder and
    /// leaves it at the second step up, so the start of a name does not decide; the last is the
    /// folder itself.
    /// </summary>
    [Theory]
    [InlineData("../Default.save")]
    [InlineData("/tmp/Default.save")]
    [InlineData("maps/../../Default.save")]
    [InlineData(".")]
    public void Names_that_lead_out_of_the_folder_are_refused(string name) =>
        Assert.Throws<ArgumentException>(() => new SaveStore(folder).Save("Coins", name, 1));
}
