/*
 * Checks cloud sync with no server involved: the tests themselves hand documents, bytes or results
 * to data sets, save files and requests, then look at what these hold. The constructor starts a
 * headless game whose persistent folder is a temporary directory, and a test can call Start again
 * to play a restart on the same folder. Data sets are registered with the static GlobalDataSets,
 * so this happens once the host is up and, where the sync state matters, after InstallSyncState.
 * Dispose ends the host before it deletes the folder.
 */
namespace Norvane.Tests;

public sealed class CloudSyncTests : IDisposable
{
    /// <summary>
    /// Stays the same across Start, so that a second game finds what the first one saved.
    /// </summary>
    readonly string folder = Directory.CreateTempSubdirectory("cloud").FullName;
    HeadlessHost host = null!;

    public CloudSyncTests() => Start();

    /// <summary>
    /// Begins the game, or restarts it if a host is already running. Persistent data is saved
    /// before the old host quits, as the next game can only learn of it through the folder. On the
    /// first call host is null and the two calls on it are skipped.
    /// </summary>
    void Start()
    {
        GlobalEvents.SaveAllGlobalPersistentData();
        host?.Quit();
        host?.Dispose();
        host = new();
        Folders.Persistent = folder;
        SaveServiceRegistery.RegisterSaveService(new KeyFileSaveService());
        host.Frames(2);
    }

    /// <summary>Installs the sync state, as the game does before everything that is synced.</summary>
    internal static void InstallSyncState()
    {
        const string manifest = """
            { "type": "SOManifest_GameCloudSync", "installGlobal": true, "gameSyncPersistent": { "isPersistent": true }, "syncDataSaveDates": { "isPersistent": true } }
            """;
        // Loading comes first, since Find looks the manifest up by its file name without the
        // extension.
        Content.Load([ContentFile.FromText("CloudSync.json", manifest)], typeof(DataSet).Assembly);
        Assets.Find<SOManifest_GameCloudSync>("CloudSync")!.Install();
    }

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Shares its table name with Badges, so one cloud document carries the values of both and each
    /// takes its own. Names in the document can differ from the fields: _level travels as Level,
    /// and Title as Name because its attribute says so.
    /// </summary>
    sealed class Profile : DS_CloudDatabaseSynced<Profile>
    {
        [Authored, CloudSyncedVariable] public IntSyncVar _level = new();
        [Authored, CloudSyncedVariable] public StringListSyncVar Unlocked = new();
        [Authored, CloudSyncedVariable("Name")] public StringSyncVar Title = new();

        public override string TableName => "Common";
    }

    sealed class Badges : DS_CloudDatabaseSynced<Badges>
    {
        [Authored, CloudSyncedVariable] public IntSyncVar Stars = new();

        public override string TableName => "Common";
    }

    /// <summary>
    /// Names no file of its own and is therefore found in the save file called Default.
    /// </summary>
    sealed class Notes : DS_CloudSaveFileContent
    {
        [Authored] public int Pages;
    }

    sealed class Scraps : DS_CloudSaveFileContent
    {
        [Authored] public int Pages;
    }

    /// <summary>
    /// The initial push lists all three values although none has changed, and asking for it must
    /// not touch LocalUpdatedDate. After that GetPushedData lists just the changed ones.
    /// </summary>
    [Fact]
    public void Changed_values_are_pushed_until_they_are_uploaded()
    {
        var profile = new Profile();
        GlobalDataSets.SetDataSet(profile);
        Assert.Equal(["Level", "Unlocked", "Name"], profile.GetAllDataForInitialPush().Select(pair => pair.Name));
        Assert.Equal(default, profile.LocalUpdatedDate);

        profile._level.Value = 4;
        profile.Unlocked.Add("Drill");
        Assert.Equal(["Level", "Unlocked"], profile.GetPushedData().Select(pair => pair.Name));
        Assert.NotEqual(default, profile.LocalUpdatedDate);

        // Only Level is reported as uploaded, so Unlocked stays due for the next push.
        profile.OnVariablesUploaded(new() { ["Level"] = 4 });
        Assert.Equal(["Unlocked"], profile.GetPushedData().Select(pair => pair.Name));
        Assert.True(profile.CloudUpdatedDate >= profile.LocalUpdatedDate);
    }

    [Fact]
    public void A_document_from_the_cloud_also_reaches_data_that_comes_later()
    {
        var sync = new DS_GameCloudSync();
        var profile = new Profile();
        var heard = new List<string>();
        // Set before the handlers are attached, so these three items do not show up in heard.
        profile.Unlocked.Value = ["Drill", "Hook", "Saw"];
        profile.Unlocked.onElementRemoved += item => heard.Add("-" + item);
        profile.Unlocked.onElementAdded += item => heard.Add("+" + item);
        GlobalDataSets.SetDataSet(profile);
        GlobalDataSets.SetDataSet(sync);
        Assert.Equal(3, profile.Unlocked.Count);

        // The long 7 becomes an int and leaves the variable clean, so it is not taken for a local
        // change. In the list, null is dropped and 3 becomes text. Hook is in the old and the new
        // list and raises no event, while Drill and Saw are removed before 3 is added.
        profile.OnVariablesFetched(new() { ["UpdateTime"] = 1L, ["Level"] = 7L, ["Unlocked"] = new List<object?> { "Hook", null, 3L } });
        Assert.Equal((7, false), (profile._level.Value, profile._level.IsDirty));
        Assert.Equal(["Hook", "3"], profile.Unlocked);
        Assert.Equal(["-Drill", "-Saw", "+3"], heard);

        // A fetched document is kept under its table name and applied when a data set of that
        // table registers, here a new Profile. The text 12 is read as a number.
        sync.LastFetchedDatabaseData["Common"] = new() { ["Level"] = "12" };
        GlobalDataSets.SetDataSet(profile = new Profile());
        Assert.Equal(12, profile._level.Value);
    }

    [Fact]
    public void A_save_file_from_the_cloud_replaces_what_its_data_sets_hold()
    {
        var notes = new Notes { IsPersistent = true, Pages = 3 };
        GlobalDataSets.SetDataSet(notes);
        var unsaved = new Scraps { Pages = 5 };
        GlobalDataSets.SetDataSet(unsaved);
        var file = GlobalDataSets.GetDataSet<DS_CloudSaveFiles>().GetSaveFile("Default")!;
        var bytes = file.SaveAndGetFileData()!;

        notes.Pages = 8;
        // Saved as well as set, so the received bytes, which hold 3, must win over both the value
        // in memory and the local save.
        notes.SaveData(null);
        file.OnFileReceived(bytes);
        // Scraps was not marked as persistent and keeps its 5 when the file arrives.
        Assert.Equal((3, 5), (notes.Pages, unsaved.Pages));
    }

    sealed class Sketch : CloudSaveFileContentBasicImplementation
    {
        public int Lines;
    }

    /// <summary>
    /// The same bytes, which hold 3, arrive twice. While the sketch is registered they turn its 8
    /// back into 3; once it is unregistered they leave the 8 alone.
    /// </summary>
    [Fact]
    public void An_object_that_is_no_data_set_travels_in_a_save_file_while_it_is_registered()
    {
        var sketch = new Sketch { FileKey = "Sketch", FileName = "Drawings", Lines = 3 };
        sketch.RegisterToGlobal();
        var file = GlobalDataSets.GetDataSet<DS_CloudSaveFiles>().GetSaveFile("Drawings")!;
        var bytes = file.SaveAndGetFileData()!;

        sketch.Lines = 8;
        file.OnFileReceived(bytes);
        Assert.Equal(3, sketch.Lines);

        sketch.UnRegisterFromGlobal();
        sketch.Lines = 8;
        file.OnFileReceived(bytes);
        Assert.Equal(8, sketch.Lines);
    }

    /// <summary>
    /// The dates decide for each data set, even within one table. Profile was changed here a day
    /// before its cloud date, so it takes Level 7; Badges was changed a day after its cloud date,
    /// so it keeps 0 stars although the document says 1.
    /// </summary>
    [Fact]
    public void A_document_replaces_only_what_is_older_here_and_does_so_once()
    {
        InstallSyncState();
        var (profile, badges) = (new Profile(), new Badges());
        GlobalDataSets.SetDataSet(profile);
        GlobalDataSets.SetDataSet(badges);
        (badges.LocalUpdatedDate, badges.CloudUpdatedDate) = (Clock.UtcTime, Clock.UtcTime.AddDays(-1));
        (profile.LocalUpdatedDate, profile.CloudUpdatedDate) = (Clock.UtcTime.AddDays(-1), Clock.UtcTime);
        var download = new CloudDownload();
        download.Add("Common", new() { ["Level"] = 7L, ["Stars"] = 1L });
        Assert.True(download.WriteAndRestart());
        // The document is only written for the next start, so the running game still shows its old
        // values.
        Assert.Equal((0, 0), (profile._level.Value, badges.Stars.Value));

        Start();
        InstallSyncState();
        GlobalDataSets.SetDataSet(profile = new());
        GlobalDataSets.SetDataSet(badges = new());
        Assert.Equal((7, 0), (profile._level.Value, badges.Stars.Value));

        // The first Profile used the document up: neither another one in this session nor one
        // after a further restart gets the 7 again.
        GlobalDataSets.SetDataSet(profile = new());
        Assert.Equal(0, profile._level.Value);
        Start();
        InstallSyncState();
        GlobalDataSets.SetDataSet(profile = new());
        Assert.Equal(0, profile._level.Value);
    }

    [Fact]
    public void Only_plain_names_of_save_files_are_taken_from_the_cloud()
    {
        var files = GlobalDataSets.GetOrAddDataset<DS_CloudSaveFiles>();
        // Repeated names count once. Left out are names with a path, another extension or nothing
        // before the extension, and "..save", which would leave a single dot as the name.
        files.AddListedFiles(["FirstMap.save", "FirstMap.save", "../Moon.save", "/tmp/Moon.save", "C:\\Moon.save", "a/Moon.save", "..save",
            ".save", "Store.ledger", ""]);
        Assert.Equal(["FirstMap"], files.SaveFiles.Select(file => file.FileName));
        // Asking for such a name directly throws, whereas in a list it is skipped.
        Assert.Throws<ArgumentException>(() => files.GetOrAddSaveFile("../Moon"));
    }

    /// <summary>
    /// Of 30 saves replaced a minute apart, 10 copies remain, among them the first and the latest.
    /// With 60, 10 and 20 the first is also the longest played; with 10, 60 and 5 it is the third,
    /// which must then survive too.
    /// </summary>
    [Theory]
    [InlineData(60, 10, 20)] // a server replaces the save every minute, even by saves that claim to be further ahead
    [InlineData(10, 60, 5)]
    public void The_save_that_was_played_the_longest_and_the_first_are_not_crowded_out(int first, int third, int others)
    {
        InstallSyncState();
        GlobalDataSets.SetDataSet(new DS_AuthenticationPersistent());
        var application = new DS_CloudSyncedApplicationPersistent();
        GlobalDataSets.SetDataSet(application);
        var now = new DateTimeOffset(2031, 4, 5, 12, 0, 0, TimeSpan.Zero);
        // The test moves the clock itself, so half an hour of saves takes no waiting.
        Clock.WallClock = () => now;
        for (var number = 1; number <= 30; number++)
        {
            application.ApplicationPlayDuration = number switch { 1 => first, 3 => third, _ => others };
            SaveStore.Local.Save(application.SaveKey, application.SavePath + ".save", application);
            SaveStore.Local.Save("Number", "Default.save", number);
            // Keep works on the folder, so the save has to be on disk before it is called.
            Assert.True(SaveStore.Local.Flush());
            ReplacedSaves.Keep(folder);
            ReplacedSaves.DropSurplus(folder);
            now = now.AddMinutes(1);
        }
        // Opens each copy as a store of its own and reads the number that tells which round it
        // came from.
        var kept = Directory.GetDirectories(Path.Combine(folder, ReplacedSaves.FolderName))
            .Select(copy => new SaveStore(copy).Load("Number", "Default.save", 0)).ToList();
        Assert.Equal(10, kept.Count);
        Assert.Contains(1, kept);
        Assert.Contains(30, kept);
        if (third > first) Assert.Contains(3, kept);
    }

    [Fact]
    public void A_request_tells_how_each_stage_went()
    {
        var request = new CloudDataSyncRequest();
        // A request that asks for nothing is invalid; one wanted stage is enough to change that.
        Assert.True(request.InValid);
        request.UploadSaveFiles = true;
        Assert.False(request.InValid);

        var heard = new List<string>();
        // The results are made without a request, so the comparison shows that the trigger fills
        // it in.
        request.OnSuccessSignalReceived = result => heard.Add($"+{result.RespondedBy} {result.Request == request}");
        request.OnFailSignalReceived = result => heard.Add($"-{result.RespondedBy}");
        request.OnRequestCompleted = (_, isSucceed) => heard.Add(isSucceed.ToString());
        request.TriggerSuccessSignal(new(CloudSyncRequestType.UploadDatabase));
        request.TriggerRequestCompleted();
        // One failed stage makes the completion report False, even though the stage before it
        // succeeded.
        request.TriggerFailSignal(new(CloudSyncRequestType.UploadSaveFiles));
        request.TriggerRequestCompleted();
        Assert.Equal(["+UploadDatabase True", "True", "-UploadSaveFiles", "False"], heard);
    }

    [Fact]
    public void A_transfer_succeeds_only_if_every_table_did()
    {
        var download = new CloudDatabaseDataDownloadRequest();
        download.DownloadedRequestedData.AddTableToDownload("Common");
        // An empty list of fields stands for the whole table, so adding Level afterwards must not
        // narrow it down.
        download.DownloadedRequestedData.AddTableToDownload("Common", "Level");
        download.DownloadedRequestedData.AddTableToDownload("Badge", "Stars");
        Assert.Equal(["Common:", "Badge:Stars"],
            download.DownloadedRequestedData.DatabaseTablesToDownload.Select(table => $"{table.Key}:{string.Join(',', table.Value)}"));
        // Success depends on an answer for each table that was asked for, not on its content:
        // empty answers count, but Common alone is not enough while Badge is missing.
        download.DownloadedData.Add(new("Common", []));
        Assert.False(download.IsSucceeded);
        download.DownloadedData.Add(new("Badge", []));
        Assert.True(download.IsSucceeded);

        var upload = new UploadDatabaseDataToCloudRequest();
        Assert.Same(upload.UploadedData.GetOrCreateTable("Common"), upload.UploadedData.GetOrCreateTable("Common"));
        upload.UploadedData.GetOrCreateTable("Badge");
        upload.UploadCompletedData.Add(new("Common", []));
        Assert.False(upload.IsSucceed);
        upload.UploadCompletedData.Add(new("Badge", []));
        Assert.True(upload.IsSucceed);
    }
}
