/*
 * Tests what happens to the level counters and the flow between two levels. The constructor loads
 * five empty scenes, a list of them and several actors from JSON, and installs data sets for the
 * level, the progress and the session, through which the tests set the situation and read the
 * result. One theory raises the player's choice after an outcome and checks index, scene, text and
 * counters. The other runs a level through its machine up to the end and checks reports, panels
 * and whether the flow goes on. Begin creates and starts the actors for both.
 */
namespace Norvane.Tests;

/// <summary>Counting levels after a win or a loss, and selecting the next one.</summary>
public class LevelCountTests : GameTest
{
    readonly List<string> trace = [];
    readonly GameModeDataSet level = new();
    readonly ProgressionDataSet progression = new();
    readonly GameSessionDataSet session = new();

    public LevelCountTests()
    {
        // Counter changes the level by itself. Delegating and Always extend it and hand the change
        // over through the global event Delegated, which a component on the same actor answers:
        // one picks a random scene beyond the list, the other counts on even after a loss.
        Content.Load(
            [GameFiles.ReadSignals("signals/Application.json"), GameFiles.ReadSignals("signals/GameMode.json"),
                GameFiles.ReadSignals("signals/Levels.json", "GameWon", "GameLost"), GameFiles.ReadSignals("signals/Panels.json"),
             GameFiles.Read("startup/LevelMachine.json"), GameFiles.Read("startup/Outcomes.json"),
                GameFiles.Read("startup/OutcomeDefaults.json"),
             .. "ABCDE".Select(name => ContentFile.FromText(name + ".json", """{ "scene": [] }""")),
             ContentFile.FromText("LevelList.json", """{ "type": "LevelListConfig", "levelScenes": ["A", "B", "C", "D", "E"] }"""),
             ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Delegated"] }"""),
             ContentFile.FromText("Counter.json", """
                { "blueprint": {
                    "components": [
                      { "type": "CoreActor", "running": "Run" },
                      { "type": "TestLevelLoad", "load": { "installGlobal": true, "DataSet": { "levelListConfig": "LevelList" } } } ],
                    "children": [
                      { "name": "Run", "components": ["MultiStateComponent", "LevelCompletedContinueNextFlowHandlerState", "Main_DefaultLevelIncrementState",
                          { "type": "LevelTextDisplayer", "addition": 1, "prefixText": "Level ", "suffixText": "!", "text": "/Text" }] },
                      { "name": "Text", "components": ["TarvosText"] } ] } }
                """),
             ContentFile.FromText("Delegating.json", """
                { "blueprint": { "extends": "Counter", "set": { "Run/Main_DefaultLevelIncrementState.levelChangeDelegate": { "key": "Delegated", "address": "Global" } },
                    "components": [{ "type": "RandomIfOutOfLevelsLevelIncrementSAB", "levelListConfig": "LevelList", "overrideLevelIncrementEvent": { "key": "Delegated", "address": "Global" } }] } }
                """),
             ContentFile.FromText("Always.json", """
                { "blueprint": { "extends": "Counter", "set": { "Run/Main_DefaultLevelIncrementState.levelChangeDelegate": { "key": "Delegated", "address": "Global" } },
                    "components": [{ "type": "DefaultLevelIncrementSAB", "levelListConfig": "LevelList", "overrideLevelIncrementEvent": { "key": "Delegated", "address": "Global" } }] } }
                """),
             ContentFile.FromText("Flow.json", """
                { "blueprint": { "components": [{ "type": "CoreActor", "running": "./LevelMachine" }], "children": [{ "blueprint": "LevelMachine" }] } }
                """)], typeof(Actor).Assembly, typeof(LevelCountTests).Assembly);
        // The application counts as started already, so components that wait for it can catch up
        // without its events.
        GlobalDataSets.SetDataSet(new MainFlowDataSet { IsApplicationInjected = true, IsApplicationPrepared = true });
        GlobalDataSets.SetDataSet(level);
        GlobalDataSets.SetDataSet(progression);
        GlobalDataSets.SetDataSet(session);
    }

    /// <summary>
    /// Installs the level list globally from the JSON of the actor, where the states that change
    /// the level can find it.
    /// </summary>
    class TestLevelLoad : MBDataSetManifest
    {
        public DSInstaller<MainLoadDataSet> load = new();
        public override void OnInstallManifestData(IActor? actor) => load.InstallField(actor);
    }

    static CoreActor Begin(string blueprint)
    {
        var actor = Objects.Clone(Assets.Find<SceneObject>(blueprint)!).GetComponent<CoreActor>()!;
        // Initialization has to come before the start, as in the game's other actors here.
        actor.InitializeIfNot();
        actor.BeginIfNot();
        return actor;
    }

    /// <summary>
    /// The index counts on without limit while the scene comes from the list. With five scenes, a
    /// win at index 4 gives index 5 and scene 5 - 5 = 0. Where the scene is null it is random, and
    /// only its range is checked.
    /// </summary>
    [Theory]
    [InlineData("Counter", 2, "Win", "ContinueToNextLevel", 3, 3, true)]
    [InlineData("Counter", 4, "Win", "ContinueToNextLevel", 5, 0, true)]      // the first scene again
    [InlineData("Counter", 4, "Lose", "ContinueToNextLevel", 4, 4, true)]     // reported, but the level does not change
    [InlineData("Counter", 4, "Win", "RestartLevel", 4, 4, false)]
    [InlineData("Delegating", 2, "Win", "ContinueToNextLevel", 3, 3, true)]
    [InlineData("Delegating", 4, "Win", "ContinueToNextLevel", 5, null, true)] // any of the five
    [InlineData("Delegating", 4, "Lose", "ContinueToNextLevel", 4, 4, true)]
    [InlineData("Always", 4, "Lose", "ContinueToNextLevel", 5, 0, true)]
    public void The_next_level_comes_after_a_win(string blueprint, int index, string outcome, string choice, int expected, int? scene,
        bool isTold)
    {
        new SceneObject("Application").AddComponent<AmbrelApplicationBehaviourController>();
        (progression.CurrentLevelIndex, progression.LoadedLevelIndex, session.SessionLevelAttemptCount) = (index, index, 3);
        var counter = Begin(blueprint);
        game.Frames(2);
        // Registered after the actor has started, so that the trace holds only what the choice
        // below causes.
        EventRegistry.Register("LevelIncremented", _ => trace.Add("told"));
        EventRegistry.Register("RequestLoadContinue", _ => trace.Add("on"));

        // Set before the choice is raised, because the choice to continue is judged by the outcome
        // at that moment.
        level.OutcomeKey = Assets.Find<GenericKey>(outcome);
        EventRegistry.Raise(choice);
        // The displayer adds 1 to the index and reacts without a further frame: index 3 is shown
        // as "Level 4!".
        Assert.Equal((expected, $"Level {expected + 1}!"),
            (progression.CurrentLevelIndex, counter.GetComponentInChildren<TarvosText>()!.Text));
        if (scene is { } place) Assert.Equal(place, progression.LoadedLevelIndex);
        else Assert.InRange(progression.LoadedLevelIndex, 0, 4);
        // The report of the change comes before the request to load. A restart skips the report
        // but still loads.
        Assert.Equal(isTold ? ["told", "on"] : ["on"], trace);
        Assert.True(level is { AutoStartNextTrigger: true, IsDesireRestart: false });
        // Applies where the index has grown. For a win at index 2 the count is 4, the latest
        // completed level is 2, and the 3 attempts move to the completed level while the running
        // count returns to 0.
        if (expected > index) Assert.Equal((expected + 1, index, 3, 0),
            (progression.CurrentLevelCount, progression.LatestCompletedLevelIndex, session.SessionLatestCompletedLevelAttempt,
                session.SessionLevelAttemptCount));
    }

    class Reporter : ProgressionAnalyticsEventHandlerState
    {
        /// <summary>
        /// Static, so it outlives a test; the theory empties it before it begins.
        /// </summary>
        public static readonly List<string> Sent = [];
        protected override void OnSendLevelStart(int startedLevelIndex) => Sent.Add("start " + startedLevelIndex);
        protected override void OnSendLevelComplete(int finishedLevelIndex) => Sent.Add("complete " + finishedLevelIndex);
        protected override void OnSendLevelFail(int failedLevelIndex) => Sent.Add("fail " + failedLevelIndex);
    }

    /// <summary>
    /// A restart sets no outcome and sends no report of an end, but opens the same panel as a loss.
    /// It is also the one case that goes on to load without waiting for a choice.
    /// </summary>
    [Theory]
    [InlineData("GameWon", "Win", "start 7 complete 7", "Gameplay LevelComplete", false)]
    [InlineData("GameLost", "Lose", "start 7 fail 7", "Gameplay LevelFail", false)]
    [InlineData("GameRestarted", null, "start 7", "Gameplay LevelFail", true)]
    public void The_end_of_a_level_opens_the_panel_for_a_win_or_a_loss(string said, string? outcome, string reports, string panels,
        bool goesOn)
    {
        Reporter.Sent.Clear();
        new SceneObject("Events").AddComponent<GameModeEventProvider>();
        new SceneObject("Scene").AddComponent<AmbrelGameModeBehaviourController>();
        new SceneObject("Ender").AddComponent<StandardHypercasualGameModeEnder>();
        var opened = new List<string>();
        // Collects the IDs of the panels in the order in which they are requested, starting with
        // the one for the game itself.
        EventRegistry<ToggleableRequestArgs>.Register("OpenPanel", (_, request) => opened.Add(request.MainID));
        EventRegistry.Register("RequestLoadContinue", _ => trace.Add("on"));
        progression.CurrentLevelIndex = 7;
        var flow = Begin("Flow");
        var reporter = new SceneObject("Reporter").AddComponent<Reporter>();
        var screens = new SceneObject("Screens").AddComponent<MainCanvasUIOperations>();
        // Both states are entered by hand with the flow as their actor, since they are not part of
        // its blueprint. They must be active before the level starts, or its start would be
        // missed.
        reporter.CheckoutEnter(flow);
        screens.CheckoutEnter(flow);
        game.Frames(3);
        // The level is prepared before it is started, after the flow has had some frames to reach
        // the state that waits for this.
        GameModeRequestProvider.RequestGameModePrepare();
        GameModeRequestProvider.RequestGameModeStart();
        game.Frames(2);
        // Makes sure that the level really runs; otherwise the end raised below would prove
        // nothing.
        Assert.True(HypercasualStatusProvider.IsGameModeRunning);

        progression.CurrentLevelIndex = 8; // the report still refers to the level that was started
        EventRegistry.Raise(said);
        Assert.True(level.IsEnded);
        // A restart leaves the outcome key null, and null does not count as a win.
        Assert.Equal((outcome, outcome == "Win"), (level.OutcomeKey?.ID, HypercasualStatusProvider.IsCurrentOutcomeWin));
        Assert.Equal((reports, panels), (string.Join(' ', Reporter.Sent), string.Join(' ', opened)));
        game.Frames(2);
        // The frames above give the flow time to go on. Only after a restart has it asked for the
        // next load, exactly once, and set the trigger to start by itself.
        Assert.Equal((goesOn, goesOn), (level.AutoStartNextTrigger, trace.Count == 1));
    }
}
