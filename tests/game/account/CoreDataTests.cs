using Engine;

namespace Blastrix.Tests;

/// <summary>Level, launches, settings and ad counts are synced, and kept when an older save is loaded.</summary>
public class CoreDataTests : GameStart
{
    static ICoreApplicationPersistentDataSet Launches => GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>();
    static ICoreGameSettingsDataSet Settings => GlobalDataSets.GetDataSet<ICoreGameSettingsDataSet>();
    static IPersistentAdDataSet Ads => GlobalDataSets.GetDataSet<IPersistentAdDataSet>();

    void StartAndPrepare()
    {
        Start();
        Until("ApplicationPrepared");
    }

    [Fact]
    public void A_new_save_has_the_expected_values_and_one_document_for_all_of_them()
    {
        StartAndPrepare();
        Assert.Equal(1, Launches.ApplicationOpenCount);
        Assert.Equal(1, GlobalDataSets.GetDataSet<IProgressionDataSet>().CurrentLevelCount);
        Assert.True(Settings.IsHapticEnabled);
        Assert.Equal((1, 1, 1), (Settings.MasterSound, Settings.SFXValue, Settings.MusicValue));

        DS_CloudSyncedCore[] core = [.. GlobalDataSets.GetDataSet<ListDataSet<ICloudDatabaseSynced>>().List.OfType<DS_CloudSyncedCore>()];
        Assert.Equal(4, core.Length);
        var names = core.SelectMany(data => data.GetAllDataForInitialPush()).Select(field => field.Name).ToArray();
        Assert.Equal(21, names.Distinct().Count());

        var changes = 0;
        Settings.MasterSound = 0.5f;
        Settings.onMasterSoundChanged += _ => changes++;
        Settings.MasterSound = 0.5000001f;
        Assert.Equal(0, changes);
        Settings.MasterSound = 0.6f;
        Assert.Equal(1, changes);

        Ads.InterstitialAdDisplayCount = 3;
        Assert.Contains(core.SelectMany(data => data.GetPushedData()), field => field is ("InterstitialAdDisplayCount", 3));

        Quit();
        StartAndPrepare();
        Assert.Equal(2, Launches.ApplicationOpenCount);
        Assert.Equal((0.6f, 3), (Settings.MasterSound, Ads.InterstitialAdDisplayCount));
    }

    [Fact]
    public void A_save_from_before_the_sync_keeps_its_values()
    {
        var old = Path.Combine(Folders.Content, "../tests/game/flow/old-saves/second-level/Default.save");
        var store = new SaveStore(saves);
        File.Copy(old, Path.Combine(saves, "Default.save"));
        store.Save("Global-ApplicationPersistentDataSet", "Default.save", new ApplicationPersistentDataSet
        {
            FirstTimeLaunchTime = new(2026, 1, 2), TotalApplicationPlayDuration = 5000, IsFirstTimeRun = false,
        });
        store.Save("Global-GameSettingsDataSet", "Default.save", new GameSettingsDataSet { MusicValue = 0 });
        store.Save("Global-PersistentAdDataSet", "Default.save", new PersistentAdDataSet { RewardedReceivedRewardCountInSession = 7 });
        store.WriteAs(1);
        Assert.True(store.Flush());

        StartAndPrepare();
        Assert.Equal((new DateTime(2026, 1, 2), false), (Launches.FirstTimeLaunchTime, Launches.IsFirstTimeRun));
        Assert.True(Launches.ApplicationPlayDuration >= 5000);
        Assert.Equal((1, 0), (Settings.SFXValue, Settings.MusicValue));
        Assert.Equal(7, Ads.RewardedReceivedRewardCountInSession);
        Assert.False(SaveStore.Local.Contains("Global-GameSettingsDataSet", "Default.save"));
    }
}
