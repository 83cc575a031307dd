/*
 * Checks when save files are backed up to .bac files and when those come back at a start. The
 * constructor installs a DS_SaveBackup as global data, after which Rebase raises the event that
 * makes a backup and RestoreBackups decides what returns. Checker plays a feature of the game that
 * asks for a backup or reports a file as unhealthy. Coins is the value most tests follow. It goes
 * through the store in memory, so Restart or a new SaveStore is needed to see what the disk holds.
 */
namespace Norvane.Tests;

public sealed class SaveBackupTests : IDisposable
{
    /// <summary>
    /// This name hides System.IO.File inside the class, so calls to the real one are written in
    /// full.
    /// </summary>
    const string File = "Default.save";

    readonly string folder = Directory.CreateTempSubdirectory("saves").FullName;
    readonly HeadlessHost host = new();
    readonly Checker checker = new();
    readonly EventKey rebased = DataAsset.Make<EventKey>("Rebased");
    readonly DS_SaveBackup backup;

    class Checker : SaveHealthChecker
    {
        public bool WantsBackup, IsHealthy = true;
        /// <summary>
        /// Runs at each question about a backup, so that a test can throw from there.
        /// </summary>
        public Action Asked = () => { };
        public bool IsSaveBackupRequired(string path, string backupPath)
        {
            Asked();
            return WantsBackup;
        }
        public bool IsSaveFileHealthy(string path, string backupPath) => IsHealthy;
    }

    public SaveBackupTests()
    {
        Folders.Persistent = folder;
        var now = new DateTimeOffset(2031, 4, 5, 12, 0, 0, TimeSpan.Zero);
        // Each reading of the clock is a minute later than the last, the first at 12:01, so two
        // readings are never equal and "newer" has a clear answer.
        Clock.WallClock = () => now = now.AddMinutes(1);

        var request = new EventField().SetEventKey(rebased);
        FieldTable.Find(typeof(EventField), "address")!.Set(request, EventAddressType.Global);
        // No test writes a file for "Never", so each backup also has to cope with a listed file
        // that is missing.
        backup = new() { BackupEvents = [request], BackupSaveFiles = ["Never", "Default"], SaveHealthCheckers = [checker] };
        GlobalDataSets.SetDataSet(backup);
    }

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    static int Coins
    {
        get => SaveStore.Local.Load("Coins", File, 0);
        set => SaveStore.Local.Save("Coins", File, value);
    }

    void Rebase() => EventRegistry.Raise("Rebased");

    /// <summary>Restarts, so that the files are read again.</summary>
    void Restart()
    {
        Folders.Persistent = Path.Combine(folder, "elsewhere");
        // Reading Local while the folder differs makes it open a store there. The next access then
        // opens a new one for the real folder instead of reusing what is in memory.
        _ = SaveStore.Local;
        Folders.Persistent = folder;
    }

    /// <summary>Replaces the file as a start without its history would do.</summary>
    void LoseFile(int coins)
    {
        // Pending writes must reach the disk first, or they could bring the file back after it is
        // deleted. The .copy has to go too, since the file could be repaired from it.
        SaveStore.Local.Flush();
        System.IO.File.Delete(Path.Combine(folder, File));
        System.IO.File.Delete(Path.Combine(folder, File + ".copy"));
        Restart();
        if (coins > 0) Coins = coins;
    }

    [Theory]
    [InlineData(0)] // the file is missing
    [InlineData(5)] // it was started again, so the dated backup is newer
    public void A_newer_backup_comes_back_at_the_start(int coinsInNewFile)
    {
        ExpectError("backup is newer than save");
        Coins = 1;
        Rebase();
        LoseFile(coinsInNewFile);
        backup.RestoreBackups();
        Assert.Equal(1, Coins);
        // The restored file and its backup each have a copy, and nothing else remains in the
        // folder.
        Assert.Equal(["Default.save", "Default.save.bac", "Default.save.bac.copy", "Default.save.copy"],
            Directory.GetFiles(folder).Select(Path.GetFileName).Order());
    }

    [Fact]
    public void Features_decide_between_a_file_and_its_backup()
    {
        ExpectError("Save health checker");
        Coins = 1;
        Rebase();
        Coins = 2;
        backup.RestoreBackups();
        Assert.Equal(2, Coins);

        // An unhealthy file must not be backed up, so the backup still holds 1. When the checker
        // then asks for it, it comes back although the file with 2 is newer.
        checker.IsHealthy = false;
        Rebase(); // would overwrite the good backup
        checker.WantsBackup = true;
        backup.RestoreBackups();
        Assert.Equal(1, Coins);
    }

    [Theory]
    [InlineData(true, false, 2)]
    [InlineData(false, false, 1)] // a feature reported a file as damaged
    [InlineData(true, true, 2)]   // a value could not be read in this session
    public void All_files_are_backed_up_together_or_none(bool isHealthy, bool hasLoss, int kept)
    {
        if (hasLoss) ExpectError("cannot be read");
        if (!isHealthy) ExpectError("unhealthy save");
        backup.BackupAllFiles = true;
        // The first round makes a good backup with the value 1. Health and loss are set after it,
        // so they affect just the second round: the backups then hold 2 if that one was made and 1
        // if it was refused for both files.
        foreach (var round in (int[])[1, 2])
        {
            Coins = round;
            SaveStore.Local.Save("Holes", "Map1.save", round);
            Rebase();
            SaveStore.Local.Flush();
            checker.IsHealthy = isHealthy;
            // The value is an int, so asking for a string causes the loss.
            if (hasLoss) SaveStore.Local.Load("Holes", "Map1.save", "not a number");
        }
        SaveStore.Local.Flush();

        var next = new SaveStore(folder);
        Assert.Equal((kept, kept), (next.Load("Coins", File + ".bac", 0), next.Load("Holes", "Map1.save.bac", 0)));
        // The value may still be in the previous backup.
        Assert.Equal(hasLoss, System.IO.File.Exists(Path.Combine(folder, "Map1.save.bac.damaged")));
    }

    [Theory]
    [InlineData(File)]
    [InlineData(File + ".bac")]
    public void An_unreadable_date_is_no_loss_and_the_next_backup_replaces_it(string dated)
    {
        ExpectError("The next backup replaces it");
        Coins = 1;
        Rebase();
        Coins = 2;
        // The entry is a well-formed string but no date. It goes into the file in one case and
        // into the backup in the other, and in both the current value 2 must stay.
        SaveStore.Local.Put(dated, SaveFormat.Entry("SaveDate", "System.DateTime", "\"soon\""u8));
        SaveStore.Local.Flush();
        Restart();

        backup.RestoreBackups();
        Assert.Equal(2, Coins);
        Rebase();
        SaveStore.Local.Flush();
        Assert.Equal(2, new SaveStore(folder).Load("Coins", File + ".bac", 0));
        Assert.NotEqual(DateTime.MinValue, DS_SaveBackup.DateOf(SaveStore.Local, File));
    }

    [Fact]
    public void An_error_with_one_file_does_not_keep_the_game_from_starting()
    {
        ExpectError("requested backup restore");
        ExpectError("no idea");
        Coins = 1;
        SaveStore.Local.Save("Coins", "Map1.save", 1);
        backup.BackupSaveFiles = ["Default", "Map1"];
        backup.Backup();
        SaveStore.Local.Save("Coins", "Map1.save", 2);

        var asked = 0;
        checker.WantsBackup = true;
        // Just the first question throws. The error is logged, and the routine must go on to the
        // other file, so Map1 returns from 2 to 1.
        checker.Asked = () => { if (asked++ == 0) throw new InvalidOperationException("no idea"); };
        StaticUpdater.StartStaticRoutine(backup.RestoreBackupsAsync());
        host.Frames(3);
        Assert.Equal(1, SaveStore.Local.Load("Coins", "Map1.save", 0));
    }
}
