using System.Diagnostics;
using Engine;

namespace Blastrix.Tests;

public sealed class DownloadedSaveTests : SavedDig
{
    /// <summary>Data that belongs to the computer; everything else is synced with the account.</summary>
    static readonly string[] stays =
    [
        nameof(DS_AuthenticationPersistent), nameof(DS_GameCloudSyncPersistent), nameof(DS_SyncDataSaveDates),
        nameof(DS_UserConsent_Persistent), nameof(DS_AdaptiveQuality), nameof(DS_LeaderboardPersistent), nameof(DS_PlayerJourney),
    ];

    Dictionary<CloudSaveFile, byte[]> Upload()
    {
        var reading = GlobalDataSets.GetDataSet<DS_CloudSaveFiles>().ReadAll();
        // The files are written and read on other threads, which take real time.
        for (var time = Stopwatch.StartNew(); !reading.IsCompleted && time.Elapsed.TotalSeconds < 60; Thread.Sleep(1)) game.Frames();
        return reading.Result!;
    }

    static CloudDownload DownloadOf(Dictionary<CloudSaveFile, byte[]> files)
    {
        var download = new CloudDownload();
        foreach (var (file, content) in files) download.Add(file, content);
        return download;
    }

    static DownloadRefusal RefusalOf(Dictionary<CloudSaveFile, byte[]> files)
    {
        var download = DownloadOf(files);
        Assert.False(download.WriteAndRestart());
        return download.Refusal;
    }

    static IEnumerable<string> LocalTypes => new[] { typeof(DataSet), typeof(DS_AdaptiveQuality) }
        .SelectMany(type => type.Assembly.GetTypes()).Where(type => type.IsDefined(typeof(LocalSaveAttribute), false))
        .Select(type => type.Name);

    static string[] Entries(string folder)
    {
        var store = new SaveStore(folder);
        return [.. store.FilesEndingIn(".save")
            .SelectMany(file => store.KeysOf(file).Select(key => store.TryGet(key, file, out var entry) ? (file, entry) : default))
            .Where(at => at.entry is { Key: not "SaveDate" } && !stays.Contains(at.entry.Type.Split('.')[^1]))
            .Select(at => $"{at.file}: {at.entry!.Key} {System.Text.Encoding.UTF8.GetString(at.entry.Json.Span)}").Order()];
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // all migrations must then run
    public void A_save_follows_as_a_whole_and_replaces_one_that_was_further_ahead(bool isOfTheFirstVersion)
    {
        Assert.Equal(stays.Order(), LocalTypes.Order());
        StartFromAct(3);
        game.Seconds(1);
        var (files, coins, level) = (Upload(), Coins, GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel);
        Quit();
        var uploaded = Directory.CreateDirectory(Path.Combine(saves, "uploaded")).FullName;
        foreach (var (file, content) in files) File.WriteAllBytes(Path.Combine(uploaded, file.CloudFilePath), content);
        if (isOfTheFirstVersion)
        {
            var old = new SaveStore(uploaded);
            old.WriteAs(1);
            Assert.True(old.Flush());
            foreach (var file in files.Keys) files[file] = File.ReadAllBytes(Path.Combine(uploaded, file.CloudFilePath));
        }

        foreach (var file in Directory.GetFiles(saves)) File.Delete(file);
        StartFromAct(6);
        Assert.NotEqual(level, GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel);
        SaveStore.Local.Flush();
        var replaced = Entries(saves);
        // New save files must be listed in CloudSync.json.
        Assert.Empty(SaveStore.Local.FilesEndingIn(".save")
            .Except(GlobalDataSets.GetDataSet<DS_GameCloudSync>().KnownSaveFilesNamesInCloud.Select(name => name + ".save")));
        Assert.True(DownloadOf(files).WriteAndRestart());
        Assert.Equal(replaced, Entries(Assert.Single(Directory.GetDirectories(Path.Combine(saves, ReplacedSaves.FolderName)))));
        GlobalDataSets.GetDataSet<DS_AuthenticationPersistent>().SignInSaveProcessCompleted = true;
        game.Frames(30); // anything that the old game still saves is ignored
        Assert.True(App.WantsToRestart);
        Quit();
        Assert.Equal(Entries(uploaded), Entries(saves));

        Start();
        Assert.True(game.Until(() => PlayerStatus.IsInRun || PlayerStatus.IsAtBase, 30));
        Assert.Equal((coins, level), (Coins, GlobalDataSets.GetDataSet<DS_PlayerExpGlobalPersistent>().PlayerLevel));
        Assert.True(GlobalDataSets.GetDataSet<DS_AuthenticationPersistent>().SignInSaveProcessCompleted);
    }

    [Fact]
    public void The_quality_setting_stays_with_its_computer()
    {
        static IBlastrixSettingsService Settings() => GlobalServices.GetService<IBlastrixSettingsService>();
        StartFromAct(3);
        Assert.True(Settings().IsHighQuality);
        var files = Upload();
        Settings().IsHighQuality = false;
        Assert.True(DownloadOf(files).WriteAndRestart());
        Quit();
        Start();
        Until("ApplicationPrepared");
        Assert.False(Settings().IsHighQuality);
    }

    [Fact]
    public void A_save_that_is_incomplete_or_cannot_be_written_changes_nothing()
    {
        StartFromAct(3);
        var older = Upload();
        Assert.True(GlobalDataSets.GetDataSet<DS_MiniMapGlobalPersistent>().AddDiscoveredItem("Something new"));
        var files = Upload();
        var map = files.Keys.Single(file => file.FileName == "MiniMap");
        Assert.NotEqual(older[map], files[map]);

        files[map] = older[map];
        Assert.Equal(DownloadRefusal.CutOff, RefusalOf(files));
        files.Remove(map);
        Assert.Equal(DownloadRefusal.CutOff, RefusalOf(files));

        files = Upload();
        SaveStore.Local.Flush(); // its writer uses the same file
        AllowError("cannot be saved");
        var inTheWay = Directory.CreateDirectory(Path.Combine(saves, "unfinished.saves"));
        Assert.Equal(DownloadRefusal.Disk, RefusalOf(files));
        Assert.False(App.WantsToRestart);
        Assert.Empty(Directory.GetDirectories(Path.Combine(saves, ReplacedSaves.FolderName)));
        inTheWay.Delete();
        Assert.True(DownloadOf(files).WriteAndRestart());
    }
}
