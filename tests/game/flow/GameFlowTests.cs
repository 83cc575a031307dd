using Engine;

namespace Blastrix.Tests;

/// <summary>The real game, from its first scene through a whole level into the next one.</summary>
public class GameFlowTests : IDisposable
{
    readonly HeadlessHost game = new();
    readonly List<string> trace = [];
    readonly List<string> errors = [];

    public GameFlowTests()
    {
        Log.ToConsole = false;
        Log.Written += entry => { if (entry.Kind is LogKind.Error or LogKind.Exception) errors.Add(entry.Message); };
        Folders.Persistent = Directory.CreateTempSubdirectory("flow").FullName;
        Content.Load(Folders.Content, System.Reflection.Assembly.Load("Norvane"), System.Reflection.Assembly.Load("Blastrix"));
        foreach (var key in Assets.FindAll<EventKey>("signals/Application").Concat(Assets.FindAll<EventKey>("signals/GameMode")))
            if (!key.ID.StartsWith("Request", StringComparison.Ordinal)) EventRegistry.Register(key.ID, _ => trace.Add(key.ID));
        Scenes.Load("Preload");
    }

    public void Dispose()
    {
        var folder = Folders.Persistent;
        game.Quit();
        game.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    string Until(string moment)
    {
        Assert.True(game.Until(() => trace.Contains(moment), 5), $"{moment} never comes after {string.Join(' ', trace)}. {string.Join('\n', errors)}");
        var text = string.Join(' ', trace);
        trace.Clear();
        return text;
    }

    [Fact]
    public void The_game_starts_and_plays_one_level_after_another()
    {
        Assert.Equal("ApplicationInjected ApplicationLoadData ApplicationDataLoaded ApplicationFrameRateSet ApplicationFirstRun " +
            "GenerateMainPools ApplicationPrepared StartMainUI", Until("StartMainUI"));
        const string begin = "BeforeLoadScene WhileLoadingScene GameModeInjected GameModePrepared GameModeGreet GameModeEnteredRunning GameModeStarted";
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
}
