/*
 * Plays two runs on one save, keeps a copy of the files the kill left, and then replays one
 * accident after another on that copy. Lose puts the copy back, damages the chosen files, starts
 * the game, and compares the dialog and the coins with what is expected. The coins show which
 * state the game fell back to: those of the second run, or those of the homecoming before it.
 * PlayTwoRuns has to come first, because it fills both the kept folder and the folder of older
 * files that the accidents draw on.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>After a run in act 6, files of the save are lost. The player learns what that costs before anything changes.</summary>
public class LostFileTests : SavedDig
{
    const string File = ".save", Copy = ".save.copy", Backup = ".save.bac", BackupCopy = ".save.bac.copy";

    readonly string kept = Directory.CreateTempSubdirectory("kept").FullName;

    /// <summary>
    /// A null result tells Lose to delete the file instead of overwriting it.
    /// </summary>
    static byte[]? Missing(string name) => null;
    static byte[] Blank(string name) => new byte[1000];
    /// <summary>
    /// Gives a valid but outdated file, taken before the first run, so reading it succeeds and just
    /// its age can give it away.
    /// </summary>
    byte[] Older(string name) => System.IO.File.ReadAllBytes(Path.Combine(saves, "older", name + File));

    [Fact]
    public void A_lost_file_costs_at_most_the_last_run()
    {
        AllowError("BACKUP: Restoring backup");
        var (home, now) = PlayTwoRuns();
        var atHome = $"with {home.FormatNumber(isShort: false, decimalPlaces: 0)} coins";
        var insteadOfNow = $"coins instead of {now.FormatNumber(isShort: false, decimalPlaces: 0)}.";
        // With the plain save replaced and its copy intact, nothing is lost and no dialog is
        // expected. Once both are damaged, the outcome depends on which file it is.
        Lose("FirstMap", Older, now, dialog: null, File);
        Lose("Tutorial", Missing, now, "Everything else stays", File, Copy);
        Lose("MiniMap", Older, now, "Everything else stays", File, Copy);
        Lose("FirstMap", Blank, home, insteadOfNow, File, Copy);
        Lose("Default", Blank, home, atHome, File, Copy);
        Lose("Default", Blank, home, atHome, File, Copy, Backup);
        Lose("Mission", Missing, home, insteadOfNow, File, Copy);
        Lose("Dozidirer", Older, home, insteadOfNow, File, Copy, Backup);
        Lose("Dozidirer", Missing, now, "you start over with Dozidirer", File, Copy, Backup, BackupCopy);
        Directory.Delete(kept, recursive: true);
    }

    /// <summary>Returns the coins at the end of the first run and during the second one, which is then interrupted.</summary>
    (int Home, int Now) PlayTwoRuns()
    {
        StartFromAct(6);
        var older = Directory.CreateDirectory(Path.Combine(saves, "older")).FullName;
        // The pattern matches names that end in .save, so the copies and backups are left out.
        foreach (var file in Directory.GetFiles(saves, "*" + File)) System.IO.File.Copy(file, Path.Combine(older, Path.GetFileName(file)));
        if (PlayerStatus.IsAtBase) EventRegistry.Raise("RequestRelease");
        Assert.True(game.Until(() => PlayerStatus.IsInRun, 20));
        DigForOre();
        var home = 0;
        // Notes the coins at the moment of coming home, before the second run can change them.
        EventRegistry.Register("PlayerRebased", _ => home = Coins);
        GoHomeAndOutAgain();
        DigForOre();
        // The extra 50 coins set the second run apart from the homecoming, so the two fallbacks
        // cannot be confused.
        DefaultPlayerInventory.AddItem(DS_BlastrixCurrencyProvider.CoinKey, 50, saveImmediately: true);
        var now = Coins;
        Kill();
        foreach (var file in Directory.GetFiles(saves)) System.IO.File.Copy(file, Path.Combine(kept, Path.GetFileName(file)));
        return (home, now);
    }

    void Lose(string name, Func<string, byte[]?> damage, int coins, string? dialog, params string[] endings)
    {
        // GetFiles does not look into subfolders, so the older folder survives this clearing and
        // Older can still read from it.
        foreach (var file in Directory.GetFiles(saves)) System.IO.File.Delete(file);
        foreach (var file in Directory.GetFiles(kept)) System.IO.File.Copy(file, Path.Combine(saves, Path.GetFileName(file)));
        foreach (var ending in endings)
            if (damage(name) is { } content) System.IO.File.WriteAllBytes(Path.Combine(saves, name + ending), content);
            else System.IO.File.Delete(Path.Combine(saves, name + ending));

        consent = null;
        Start();
        if (dialog is not null)
        {
            Assert.True(game.Until(() => Shown("Okay") is not null), $"Nothing tells that {name} is lost.");
            // The dialog has to stay for 20 seconds of game time while nobody answers it.
            game.Seconds(20);
            Assert.Contains(Objects.FindAll<Label>(), label => label.Text.Contains(dialog));
            Shown("Okay")!.Click();
        }
        Assert.True(game.Until(() => PlayerStatus.IsInRun || PlayerStatus.IsAtBase, 30));
        // The name is in both tuples so that a failure says which file was being tried.
        Assert.Equal((name, coins), (name, Coins));
        Assert.Empty(SaveStore.Local.Losses);
        Kill();
    }
}
