/*
 * Produces saves under rough conditions in one of four modes, which Run picks by a word; an
 * unknown word means SaveWithoutEnd. Results leave through the console and the exit code. The two
 * endless modes print a round only after its write has succeeded, so the last line read is the
 * least that must be found on the disk. FillDisk checks its own saves and prints how many were
 * refused, and HoldFolder just keeps a folder lock for a minute.
 */
using System.Runtime.InteropServices;
using Engine;

namespace Norvane.Tests;

/// <summary>
/// Runs in a separate process: saves continuously and reports what is safely on the disk, until it is killed or the disk is full.
/// </summary>
static class SaveWriter
{
    public const int Players = 16;
    public static readonly string[] Files = ["Default", "FirstMap", "Mission"];

    public static int Run(string folder, string how) => how switch
    {
        "full" => FillDisk(folder),
        "lock" => HoldFolder(folder),
        "download" => DownloadWithoutEnd(folder),
        _ => SaveWithoutEnd(folder),
    };

    static int HoldFolder(string folder)
    {
        using var held = SaveFolderLock.TryTake(folder);
        // Printed before the wait, so that a reader knows at once whether the lock was taken;
        // TryTake gives null if not.
        Console.WriteLine(held is not null);
        Thread.Sleep(TimeSpan.FromMinutes(1));
        return 0;
    }

    /// <summary>Uses many stores at the same time, so that killing the process interrupts many writes at different points.</summary>
    static int SaveWithoutEnd(string folder)
    {
        for (var player = 0; player < Players; player++)
        {
            // A for loop has a single variable for all its rounds, so a lambda that captured
            // player could see a later number. The copy gives each thread its own.
            var number = player;
            new Thread(() => Save(number)).Start();
        }
        // The threads are foreground threads and keep the process alive after this return.
        return 0;

        void Save(int player)
        {
            var store = new SaveStore(Path.Combine(folder, player.ToString()));
            for (var round = 1; ; round++)
            {
                store.Save("Round", "Default.save", round);
                store.Save("Round", "Map.save", round);
                // Twenty keys are reused in turn with lengths from 0 to 899, so the file grows and
                // shrinks: round 128 gives 896 letters, round 129 only 3.
                store.Save($"Kept{round % 20}", "Default.save", new string('x', round * 7 % 900));
                if (store.Flush()) Console.WriteLine($"{player} {round}");
            }
        }
    }

    /// <summary>Replaces the save by that of another computer, again and again, like the game after a sync.</summary>
    static int DownloadWithoutEnd(string folder)
    {
        var other = new SaveStore(Directory.CreateDirectory(folder).FullName + " (other computer)");
        for (var round = 1; ; round++)
        {
            using var game = new HeadlessHost();
            Folders.Persistent = folder;
            SaveServiceRegistery.RegisterSaveService(new KeyFileSaveService());
            CloudSyncTests.InstallSyncState();
            GlobalDataSets.SetDataSet(new DS_AuthenticationPersistent());
            GlobalDataSets.GetDataSet<DS_SyncDataSaveDates>().CloudDatasetUpdateDates[DS_GameCloudSync.SaveFilesUpdateTimeKey] = new(round);

            var download = new CloudDownload();
            // All files get the same round, so differing rounds after a kill reveal a
            // half-finished replacement.
            foreach (var name in Files) other.Save("Round", name + SaveStore.Extension, round);
            other.Flush();
            foreach (var name in Files)
                download.Add(new CloudSaveFile(name), File.ReadAllBytes(Path.Combine(other.Folder, name + SaveStore.Extension)));
            if (!download.WriteAndRestart()) return 1;
            Console.WriteLine(round);
        }
    }

    /// <summary>Limits the file size to varying values. Each time, the last complete save must still be readable.</summary>
    static int FillDisk(string folder)
    {
        Log.ToConsole = false;
        const int fileSize = 1, tooLarge = 25;
        // Writing past the limit raises a signal that ends the process by default. With Cancel
        // set, the write fails with an error instead, which Flush can report.
        using var ignored = PosixSignalRegistration.Create((PosixSignal)tooLarge, signal => signal.Cancel = true);
        getrlimit(fileSize, out var free);

        var store = new SaveStore(folder);
        store.Save("Round", "Default.save", 0);
        store.Flush();
        var (lastSaved, refused) = (0, 0);
        for (var round = 1; round <= 60; round++)
        {
            store.Save("Round", "Default.save", round);
            store.Save("Load", "Default.save", new string('x', 400));
            // Allows 10 bytes in the first round and 600 in the last. Only the soft limit is
            // lowered, since a process may raise that again up to the hard one.
            setrlimit(fileSize, free with { Soft = (ulong)(round * 10) });
            var isSaved = store.Flush();
            setrlimit(fileSize, free);

            if (isSaved) lastSaved = round;
            else refused++;
            // A new store has to read from the disk, whereas the old one could answer from memory.
            // After a refused flush either the last saved round or the current one is accepted.
            var found = new SaveStore(folder).Load("Round", "Default.save", -1);
            if (found != lastSaved && found != round) return 2;
        }
        if (!store.Flush() || new SaveStore(folder).Load("Round", "Default.save", -1) != 60) return 3;
        Console.WriteLine(refused);
        return 0;
    }

    /// <summary>
    /// Passed to libc as it stands, so the order and size of the two fields must match the native
    /// struct.
    /// </summary>
    record struct Limit(ulong Soft, ulong Hard);

    [DllImport("libc")] static extern int getrlimit(int resource, out Limit limit);
    [DllImport("libc")] static extern int setrlimit(int resource, in Limit limit);
}
