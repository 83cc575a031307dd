using Engine;

namespace Blastrix.Tests;

/// <summary>The real game, from its first scene through a whole level to the next one.</summary>
public class GameFlowTests : GameStart
{
    [Fact]
    public void The_game_starts_and_plays_one_level_after_another()
    {
        Start();
        Assert.Equal("ApplicationInjected ApplicationLoadData ApplicationDataLoaded ApplicationFrameRateSet ApplicationFirstRun " +
            "GenerateMainPools ApplicationPrepared StartMainUI", Until("StartMainUI"));
        const string begin =
            "BeforeLoadScene WhileLoadingScene GameModeInjected GameModePrepared GameModeGreet GameModeEnteredRunning GameModeStarted";
        Assert.Equal(begin, Until("GameModeStarted"));
        Assert.True(GameModeStatusProvider.IsGameModeRunning);

        var level = GlobalDataSets.GetDataSet<GameModeDataSet>();
        level.GameModePauseRequesters.Add(level);
        Assert.Equal("GameModeExitedRunning GameModePaused", Until("GameModePaused"));
        level.GameModePauseRequesters.Remove(level);
        Assert.Equal("GameModeUnpaused GameModeEnteredRunning", Until("GameModeEnteredRunning"));

        GameModeRequestProvider.RequestGameModeStop();
        GameModeRequestProvider.RequestGameModeEnd();
        Assert.Equal("GameModeExitedRunning GameModeStopped GameModeEnding GameModeEnded", Until("GameModeEnded"));
        EventRegistry.Raise("RequestLoadContinue");
        Assert.Equal("GameModeFinalized", Until("GameModeFinalized"));
        Assert.Equal(begin, Until("GameModeStarted"));
        Assert.Equal(2, GlobalDataSets.GetDataSet<GameSessionDataSet>().SessionLevelAttemptCount);
        Assert.Empty(errors);
    }

    [Fact]
    public void Loaded_data_is_registered_under_the_key_it_was_saved_with()
    {
        Start();
        Until("GameModeStarted");
        GlobalEvents.SaveAllGlobalPersistentData();
        var saved = Registered();
        Quit();

        Start();
        var warnings = new List<string>();
        Log.Written += entry => { if (entry.Kind == LogKind.Warning) warnings.Add(entry.Message); };
        Until("GameModeStarted");
        Assert.Empty(warnings);
        Assert.Equal(saved, Registered());

        static string[] Registered() =>
            [.. SaveServiceRegistery.RegisteredPersistentData.Select(data => data.SavePath + "/" + data.SaveKey).Order()];
    }

    [Theory]
    [InlineData(23, 0)]
    [InlineData(36, 1)]
    public void The_next_start_remembers_the_last_one(int hoursLater, int days)
    {
        var first = new DateTime(2030, 5, 1, 20, 0, 0);
        Start(first);
        Until("ApplicationPrepared");
        GlobalDataSets.GetDataSet<ICoreGameSettingsDataSet>().MusicValue = 0.5f;
        Assert.Equal(-40, AudioMixer.Main.Music.Volume);
        Quit();

        Start(first.AddHours(hoursLater));
        Assert.DoesNotContain("ApplicationFirstRun", Until("ApplicationPrepared"));
        var application = GlobalDataSets.GetDataSet<ICoreApplicationPersistentDataSet>();
        Assert.Equal((first, first, first.AddHours(hoursLater)),
            (application.FirstTimeLaunchTime, application.PreviousLastLaunchTime, application.LastLaunchTime));
        Assert.Equal((days, 2), (application.DaysPassedSinceFirstLaunch, application.ApplicationOpenCount));
        Assert.Equal((0, -40), (AudioMixer.Main.Master.Volume, AudioMixer.Main.Music.Volume));
        Assert.Empty(errors);
    }
}
