namespace Norvane.Tests;

public sealed class CloudSyncTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("cloud").FullName;
    readonly HeadlessHost host = new();

    public CloudSyncTests()
    {
        Folders.Persistent = folder;
        SaveServiceRegistery.RegisterSaveService(new KeyFileSaveService());
        host.Frames(2);
    }

    public void Dispose()
    {
        host.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    sealed class Profile : DS_CloudDatabaseSynced<Profile>
    {
        [Authored, CloudSyncedVariable] public IntSyncVar _level = new();
        [Authored, CloudSyncedVariable] public StringListSyncVar Unlocked = new();
        [Authored, CloudSyncedVariable("Name")] public StringSyncVar Title = new();

        public override string TableName => "Common";
    }

    sealed class Notes : DS_CloudSaveFileContent
    {
        [Authored] public int Pages;
    }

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
        profile.Unlocked.Value = ["Drill", "Hook", "Saw"];
        profile.Unlocked.onElementRemoved += item => heard.Add("-" + item);
        profile.Unlocked.onElementAdded += item => heard.Add("+" + item);
        GlobalDataSets.SetDataSet(profile);
        GlobalDataSets.SetDataSet(sync);
        Assert.Equal(3, profile.Unlocked.Count);

        profile.OnVariablesFetched(new() { ["UpdateTime"] = 1L, ["Level"] = 7L, ["Unlocked"] = new List<object?> { "Hook", null, 3L } });
        Assert.Equal((7, false), (profile._level.Value, profile._level.IsDirty));
        Assert.Equal(["Hook", "3"], profile.Unlocked);
        Assert.Equal(["-Drill", "-Saw", "+3"], heard);

        sync.LastFetchedDatabaseData["Common"] = new() { ["Level"] = "12" };
        GlobalDataSets.SetDataSet(profile = new Profile());
        Assert.Equal(12, profile._level.Value);
    }

    [Fact]
    public void A_save_file_from_the_cloud_replaces_what_its_data_sets_hold()
    {
        var notes = new Notes { IsPersistent = true, Pages = 3 };
        GlobalDataSets.SetDataSet(notes);
        var file = GlobalDataSets.GetDataSet<DS_CloudSaveFiles>().GetSaveFile("Default")!;
        var bytes = file.SaveAndGetFileData()!;

        notes.Pages = 8;
        notes.SaveData(null);
        file.OnFileReceived(bytes);
        Assert.Equal(3, notes.Pages);
    }
}
