/*
 * Plays saves through several starts of the game: a headless host is the running game, and a
 * temporary folder outlives it. Values go through the static SaveServiceRegistery to a back-end,
 * or past it to SaveStore.Local and the files themselves. Start has to run before a back-end is
 * registered, because it points Folders.Persistent at the folder. After a restart, a test that
 * uses the registry again registers its back-end again.
 */
namespace Norvane.Tests;

/// <summary>Persistent data, the registry and both back-ends, over several starts of the game.</summary>
public sealed class SaveServiceTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("saves").FullName;
    readonly List<LogEntry> log = [];
    HeadlessHost host = null!;

    public SaveServiceTests() => Start();

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// The log list is not cleared here, so a check at the end of a test also covers the earlier
    /// starts.
    /// </summary>
    void Start()
    {
        host = new HeadlessHost();
        Folders.Persistent = folder;
        Log.Written += log.Add;
    }

    /// <summary>
    /// Quit before Dispose makes this an orderly shutdown, which still writes unsaved data. To
    /// imitate a killed process, call Dispose without Quit.
    /// </summary>
    void Restart()
    {
        host.Quit();
        host.Dispose();
        Start();
    }

    string PathOf(string name) => Path.Combine(folder, name);

    /// <summary>
    /// SaveKey follows from Owner, so Ada gives Ada-Purse and two purses with one owner compete for
    /// one key. SavePath has no extension because the back-end adds its own.
    /// </summary>
    class Purse : IPersistentData
    {
        public int Coins;
        public string Owner = "Global";
        public string SaveKey => Owner + "-Purse";
        public string SavePath => "Default";
        public void OnCorruptedSaveFileDetected(string key, string path, ISaveService saveService) => saveService.Save(SaveKey, path, this);
    }

    /// <summary>
    /// Factories instead of instances let each start have a service without memory of the one
    /// before. The test data refers to them by index.
    /// </summary>
    static readonly Func<ISaveService>[] backEnds =
        [() => new KeyFileSaveService(), () => new BinarySerializeSaveService(), () => new VaultlineSaveService()];

    /// <summary>
    /// The authored purse supplies the key and path and is also the default, so a missing save
    /// gives 0 coins. With object as type argument, the cast needs a back-end that restores the
    /// concrete type.
    /// </summary>
    static Purse Load(string owner = "Global")
    {
        var authored = new Purse { Owner = owner };
        return (Purse)SaveServiceRegistery.GetSave<object>(authored.SaveKey, authored.SavePath, authored, SaveServiceUsageCount.Single);
    }

    static void Save(Purse purse) => SaveServiceRegistery.Save<object>(purse.SaveKey, purse.SavePath, purse, SaveServiceUsageCount.Single);

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(2)]
    public void A_counter_survives_a_restart(int backEnd)
    {
        SaveServiceRegistery.RegisterSaveService(backEnds[backEnd]());
        var purse = Load();
        Assert.Equal(0, purse.Coins);
        purse.Coins = 12;
        Save(purse);

        Restart();
        var service = backEnds[backEnd]();
        SaveServiceRegistery.RegisterSaveService(service);
        Assert.Equal(12, Load().Coins);
        Assert.True(File.Exists(PathOf("Default" + service.ServiceFileExtension)));

        // The second call deletes a key that is already gone, which must not log an error.
        service.DeleteKey("Global-Purse", "Default");
        service.DeleteKey("Global-Purse", "Default");
        Assert.False(service.TryGetSave<object>("Global-Purse", "Default", out _));
        Assert.DoesNotContain(log, entry => entry.Kind is LogKind.Error or LogKind.Exception);
    }

    class CounterManifest : SODataSetManifest
    {
        public DSInstaller<DS_Counter> Counter = new();
        public override IEnumerable<IDataSetInstaller> GetInstallers() => [Counter];
    }

    class DS_Counter : DataSet<DS_Counter>
    {
        public int Coins;
        public DataSetKey? Currency;
    }

    /// <summary>
    /// Coins goes from 10 (authored) to 12 (saved explicitly) to 13 (saved by the shutdown), so a
    /// value from the wrong source shows in the number.
    /// </summary>
    [Fact]
    public void A_counter_from_an_authored_manifest_survives_a_killed_process_and_a_damaged_file()
    {
        Install();
        Assert.Equal(10, DS_Counter.GlobalSingle.Coins);
        DS_Counter.GlobalSingle.Coins = 12;
        DS_Counter.GlobalSingle.SaveData(null);
        SaveStore.Local.Flush();
        host.Dispose(); // without a proper shutdown
        // Changes this one file behind the store's back. A 99 after the next start would mean the
        // altered file was believed, a 10 that progress gave way to the authored value.
        File.WriteAllText(PathOf("Default.save"), File.ReadAllText(PathOf("Default.save")).Replace("12", "99"));

        Start();
        Install();
        Assert.Equal((12, "Gold"), (DS_Counter.GlobalSingle.Coins, DS_Counter.GlobalSingle.Currency!.name));
        DS_Counter.GlobalSingle.Coins = 13;

        Restart(); // shutting down saves automatically
        Install();
        Assert.Equal(13, DS_Counter.GlobalSingle.Coins);

        static void Install()
        {
            _ = StaticUpdater.Instance; // it receives the shutdown event
            SaveServiceRegistery.RegisterSaveService(new KeyFileSaveService());
            Content.Load([ContentFile.FromText("Keys.json", """{ "list": "DataSetKey", "assets": ["Gold"] }"""),
                ContentFile.FromText("Counters.json", """
                { "type": "CounterManifest", "installGlobal": true,
                  "Counter": { "isPersistent": true, "Coins": 10, "Currency": "Gold" } }
                """)], typeof(SaveServiceTests).Assembly, typeof(DataSet).Assembly);
            Assets.Find<CounterManifest>("Counters")!.Install();
        }
    }

    [Fact]
    public void Changes_reach_the_disk_with_the_frame_and_at_once_with_a_pause()
    {
        SaveServiceRegistery.RegisterSaveService(new KeyFileSaveService());
        Save(new Purse { Coins = 1 });
        Assert.False(File.Exists(PathOf("Default.save")));
        host.Frames();
        // The write may finish after the frame has returned, hence the waiting.
        Assert.True(SpinWait.SpinUntil(() => File.Exists(PathOf("Default.save")), 5000));

        Save(new Purse { Coins = 2 });
        // Losing the focus must write before the call returns, as the next line reads the disk
        // through a separate store without waiting.
        host.SetFocus(false);
        Assert.Equal(2, new SaveStore(folder).Load<Purse?>("Global-Purse", "Default.save", null)!.Coins);
    }

    [Fact]
    public void An_upload_contains_one_moment_and_later_changes_reach_the_disk()
    {
        SaveServiceRegistery.RegisterSaveService(new KeyFileSaveService());
        GlobalDataSets.SetDataSet(new DS_Counter()); // not saved, but its successor is
        var (coins, gems) = (Persistent(), Persistent());
        GlobalDataSets.SetDataSet(coins);
        GlobalDataSets.SetDataSet("Gems", gems);

        Spend(1, 9);
        Assert.Equal((1, 9), Uploaded(() => Spend(2, 8)));
        Assert.Equal((2, 8), Uploaded(() => Spend(1, 9)));
        Assert.Equal((1, 9), Uploaded(() => { })); // changed back to what was uploaded first

        Spend(3, 7);
        // Gems was last saved with 9, in the upload above. The 7 had not been saved when the data
        // set was removed and the 0 comes after that, so 9 stays, while coins gives its current 3.
        GlobalDataSets.SetDataSet<DS_Counter>("Gems", null);
        gems.Coins = 0;
        Assert.Equal((3, 9), Uploaded(() => { })); // what was last saved of a removed data set stays
        SaveStore.Local.Flush();
        Assert.Equal((3, 9), ContentOf(File.ReadAllBytes(PathOf("Default.save"))));

        static DS_Counter Persistent() => new() { IsPersistent = true, InstallType = DataSetInstallType.Key };
        void Spend(int some, int others) => (coins.Coins, gems.Coins) = (some, others);

        (int, int) Uploaded(Action meanwhile)
        {
            // The order matters: the request comes first, the frame fixes the moment, and
            // meanwhile changes the data after that.
            var reading = SaveStore.Local.ReadAll();
            host.Frames();
            meanwhile();
            Assert.True(host.Until(() => reading.IsCompleted));
            return ContentOf(reading.Result!["Default.save"]);
        }

        // Decodes the bytes without a store, so values in memory cannot hide what the file lacks.
        static (int, int) ContentOf(byte[] file)
        {
            var entries = new OrderedDictionary<string, SavedEntry>();
            Assert.True(SaveFormat.Read(file, entries));
            return (CoinsIn("Global-DS_Counter-"), CoinsIn("Global-DS_Counter-Gems"));
            int CoinsIn(string key) => ((DS_Counter)SaveJson.Read(entries[key].Json, typeof(DS_Counter))!).Coins;
        }
    }

    [Fact]
    public void Services_are_used_in_order_of_priority()
    {
        ISaveService first = new KeyFileSaveService(), second = new BinarySerializeSaveService();
        // Registered in the wrong order and one of them twice: the registry has to sort them and
        // keep each once.
        foreach (var service in (ISaveService[])[second, first, first]) SaveServiceRegistery.RegisterSaveService(service);
        Assert.Equal([first, second], SaveServiceRegistery.RegisteredSaveServices);

        SaveServiceRegistery.Save("Single", "Default", 1, SaveServiceUsageCount.Single);
        SaveServiceRegistery.Save("Both", "Default", 2, SaveServiceUsageCount.Multiple);
        Assert.Equal((true, false),
            (first.TryGetSave<int>("Single", "Default", out _), second.TryGetSave<int>("Single", "Default", out _)));
        Assert.Equal((true, true), (first.TryGetSave<int>("Both", "Default", out _), second.TryGetSave<int>("Both", "Default", out _)));

        // The 3 lies in the second service alone. Multiple goes on to it when the first has
        // nothing; Single stops at the first and returns the default 0.
        second.TrySave("Late", "Default", 3);
        Assert.Equal(3, SaveServiceRegistery.GetSave("Late", "Default", 0, SaveServiceUsageCount.Multiple));
        Assert.Equal(0, SaveServiceRegistery.GetSave("Late", "Default", 0, SaveServiceUsageCount.Single));
    }

    [Fact]
    public void Live_data_is_known_once_a_key_and_writes_itself_again_after_damage()
    {
        File.WriteAllText(PathOf("Default.save"), "no save at all");
        var service = new KeyFileSaveService();
        SaveServiceRegistery.RegisterSaveService(service);
        // old and fresh share the key Global-Purse. fresh pushes old out and is placed behind
        // other, and introducing it again changes nothing.
        Purse old = new(), other = new() { Owner = "Ada", Coins = 3 }, fresh = new() { Coins = 4 };
        foreach (var purse in (Purse[])[old, other, fresh, fresh])
            SaveServiceRegistery.IntroducePersistentData(purse, SaveServiceUsageCount.Single);
        Assert.Equal([other, fresh], SaveServiceRegistery.RegisteredPersistentData);

        Save(fresh);
        // The test does not save the Ada purse itself. It reaches the file through
        // OnCorruptedSaveFileDetected, after the unreadable text was noticed.
        Assert.True(service.TryGetSave<Purse>("Ada-Purse", "Default", out var found));
        Assert.Equal(3, found.Coins);
        host.Quit();
        Assert.Equal("no save at all", File.ReadAllText(PathOf("Default.save.damaged")));

        SaveServiceRegistery.RemovePersistentData(other);
        Assert.DoesNotContain(other, service.RegisteredPersistentData);
    }

    [Fact]
    public void A_value_that_cannot_be_read_comes_from_the_backup_alone()
    {
        ExpectError("It holds a Type");
        var service = new KeyFileSaveService();
        SaveServiceRegistery.RegisterSaveService(service);
        service.Save("Depth", "Default", 10);
        service.Save("Coins", "Default", 1);
        // The backup holds Depth 10 and Coins 1. Then Coins becomes 2 and Depth an entry of an
        // unknown type, so 10 must come from the backup and 2 from the current file; returning to
        // the whole backup would give Coins 1.
        SaveStore.Local.BackUp("Default.save");
        service.Save("Coins", "Default", 2);
        SaveStore.Local.Put("Default.save", SaveFormat.Entry("Depth", "Lost.Type", "{}"u8));

        // The second round follows another backup and a restart, neither of which may cost the 10.
        for (var start = 1; start <= 2; start++)
        {
            Assert.True(service.TryGetSave<int>("Depth", "Default", out var depth));
            Assert.True(service.TryGetSave<int>("Coins", "Default", out var coins));
            Assert.Equal((10, 2), (depth, coins));
            SaveStore.Local.BackUp("Default.save");
            Restart();
        }
    }

    [Fact]
    public void Progress_in_a_file_that_is_locked_at_the_start_is_not_overwritten()
    {
        ExpectError("could not be read in time");
        ExpectError("used by another process");
        SaveServiceRegistery.RegisterSaveService(new KeyFileSaveService());
        Save(new Purse { Coins = 500 });
        Restart();
        SaveServiceRegistery.RegisterSaveService(new KeyFileSaveService());

        // ToList opens the streams at once. A lazy query would lock nothing while Load runs.
        var locks = Directory.GetFiles(folder)
            .Select(file => new FileStream(file, FileMode.Open, FileAccess.ReadWrite, FileShare.None)).ToList();
        var begunAnew = Load();
        Assert.Equal(0, begunAnew.Coins);
        // These 0 coins stem from a file that could not be read. They must not replace the 500,
        // even though the locks are gone by the time the restart shuts the game down.
        Save(begunAnew);
        locks.ForEach(file => file.Dispose());

        Restart();
        SaveServiceRegistery.RegisterSaveService(new KeyFileSaveService());
        Assert.Equal(500, Load().Coins);
    }

    [Fact]
    public void Saves_that_cannot_be_read_for_an_upload_do_not_count_as_unsaved()
    {
        var store = SaveStore.Local;
        store.Save("Coins", "Default.save", 1);
        store.Flush();
        // The lock lasts for this one statement. Everything was flushed before, so a failed
        // reading leaves nothing unsaved and IsFailing stays false.
        using (new FileStream(PathOf("Default.save"), FileMode.Open, FileAccess.ReadWrite, FileShare.None)) Assert.Null(ReadAll());
        Assert.False(store.IsFailing);
        Assert.Equal(["Default.save"], ReadAll()!.Keys);

        Dictionary<string, byte[]>? ReadAll()
        {
            var reading = store.ReadAll();
            Assert.True(host.Until(() => reading.IsCompleted, 40));
            return reading.Result;
        }
    }

    /// <summary>
    /// The file itself wins over either leftover, .tmp.bak wins over .tmp, and a lone .tmp is taken
    /// as it is.
    /// </summary>
    [Theory]
    [InlineData(".tmp", null, "new")]
    [InlineData("", ".tmp", "first")]
    [InlineData(".tmp.bak", ".tmp", "first")]
    [InlineData(".tmp.bak", null, "first")]
    [InlineData("", ".tmp.bak", "first")]
    public void A_write_cut_short_leaves_one_whole_file(string first, string? second, string winner)
    {
        File.WriteAllText(PathOf("Map1.save" + first), first == ".tmp" ? "new" : "first");
        if (second is not null) File.WriteAllText(PathOf("Map1.save" + second), "second");
        // Without any value being loaded, setting up the service has to rename the winner and
        // delete the other file.
        SaveServiceRegistery.RegisterSaveService(new KeyFileSaveService());
        Assert.Equal(PathOf("Map1.save"), Assert.Single(Directory.GetFiles(folder)));
        Assert.Equal(winner, File.ReadAllText(PathOf("Map1.save")));
    }

    [Theory]
    [InlineData(".tmp", 7)]           // a first save that was written but not renamed
    [InlineData(".tmp .bak", 5)]      // the previous file had just been renamed
    [InlineData(" .tmp .bak", 3)]
    [InlineData(" .bak", 3)]          // an intact file does not need the backup
    [InlineData("! .bak", 5)]         // a damaged one does
    [InlineData(".tmp!", 0)]          // an incomplete first save
    [InlineData("!", 0)]
    public void Leftovers_of_older_writes_are_sorted_out(string files, int coins)
    {
        // An empty item is the save itself with 3 coins, .tmp holds 7 and .bak 5, and an
        // exclamation mark cuts the file in half. So "! .bak" gives a broken save beside a whole
        // backup, and 5 is expected; 0 means that nothing was usable.
        foreach (var end in files.Split(' '))
        {
            var (name, held) = end.Trim('!') switch { ".tmp" => (".tmp", 7), ".bak" => (".bak", 5), _ => ("", 3) };
            var store = new SaveStore(PathOf("made" + name));
            store.Save("Global-Purse", "Default.sav", new Purse { Coins = held });
            store.Flush();
            var text = File.ReadAllText(Path.Combine(store.Folder, "Default.sav"));
            File.WriteAllText(PathOf("Default.sav" + name), end.EndsWith('!') ? text[..(text.Length / 2)] : text);
        }
        SaveServiceRegistery.RegisterSaveService(new VaultlineSaveService());
        Assert.Equal(coins, Load().Coins);
        Assert.False(File.Exists(PathOf("Default.sav.tmp")));
    }

    [Fact]
    public void The_default_of_a_saved_value_is_created_once()
    {
        var made = 0;
        // The first Load runs the factory and keeps its 5. The second has to find that value, so
        // made stays at 1.
        for (var i = 0; i < 2; i++) Assert.Equal(5, 0.Load("Stat", "Daily.save", () => { made++; return 5; }));
        Assert.Equal(1, made);
    }
}
