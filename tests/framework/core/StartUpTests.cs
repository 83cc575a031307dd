/*
 * Tests what happens between starting the program and having a playable scene: processes,
 * services, the log and the dependencies of scenes. Work is a process that finishes at once, later
 * or not at all, and writes its name and frame to a static trace. The service classes write when
 * they begin and stop. Run loads the content for a full start-up, while the other tests load just
 * the files they need and call the processes themselves.
 */
namespace Norvane.Tests;

public class StartUpTests : GameTest
{
    static readonly List<string> trace = [];

    public StartUpTests() => trace.Clear();

    class Work : InitializeProcess
    {
        public float Lasts;
        public bool Breaks;
        protected override void OnProcess()
        {
            // Written first, so a process that breaks is still seen to have started.
            trace.Add($"{name}@{Clock.Frame}");
            // The exception skips the notification, so only the time limit can end such a process.
            if (Breaks) throw new InvalidOperationException(name);
            // Without a duration it finishes within the call, so the next one can start in the
            // same frame.
            if (Lasts == 0) TryNotifyFinished();
            else StaticUpdater.StartStaticRoutine(Later());
        }

        IEnumerator Later()
        {
            yield return Wait.RealSeconds(Lasts);
            TryNotifyFinished();
        }
    }

    interface IClock { int Time { get; } }

    class ACS_Clock : ActorMonoService<IClock>, IClock
    {
        public int Time => 5;
        protected override IClock Service => this;
        public override void OnServiceBegin() => trace.Add("begin");
        public override void OnServiceStop() => trace.Add("stop");
    }

    class Needed : DataSet<Needed>;

    /// <summary>
    /// Needs a data set besides its actor, and names the type it was given to show that the data
    /// was there when it began.
    /// </summary>
    class ACS_Alarm : ActorMonoService<ACS_Alarm, Needed>
    {
        protected override ACS_Alarm Service => this;
        public override void OnServiceBegin() => trace.Add($"begin with {RequiredData_1.GetType().Name}");
        public override void OnServiceStop() => trace.Add("stop");
    }

    /// <summary>
    /// Offers the same service as ACS_Clock without an actor. The different time, 6 and not 5,
    /// shows which of the two was found.
    /// </summary>
    class Helper : AwakeMonoService<IClock, Needed>, IClock
    {
        public int Time => 6;
        protected override IClock Service => this;
        public override void OnServiceBegin() => trace.Add("begin");
        public override void OnServiceStop() => trace.Add("stop");
    }

    /// <summary>
    /// The first argument is the order of the processes by name, the second the definitions of
    /// those processes. The blueprint P_Main is part of the content because the start-up is
    /// expected to create it.
    /// </summary>
    static void Run(string processes, string more) => Content.Load([ContentFile.FromText("InitializeReferences.json", $$"""
        { "type": "NorvaneInitializeReferences", "SaveServiceReferences": [], "InitializeProcesses": [{{processes}}] }
        """), ContentFile.FromText("work.json", $$"""{ "list": "Work", "assets": [{{more}}] }"""),
        ContentFile.FromText("Start.json", """{ "scene": [{ "name": "Start", "components": ["PreloadSceneProcess"] }] }"""),
        ContentFile.FromText("Blueprint/Main/P_Main.json", """{ "blueprint": { "components": ["ACS_Clock"] } }""")], typeof(Actor).Assembly,
        typeof(StartUpTests).Assembly);

    [Fact]
    public void The_start_up_goes_on_whatever_a_process_does()
    {
        ExpectError("Broken");
        ExpectError("Process Slow timed out");
        // Slow would need 9 seconds but is given 0.5, and Broken ends after 0.1. The wait of at
        // most 3 seconds below succeeds only if the start-up does not wait for Slow itself.
        Run("\"Quick\", \"Broken\", \"Slow\", \"Last\"", """
            "Quick", { "name": "Broken", "Breaks": true, "processTimeOut": 0.1 }, { "name": "Slow", "Lasts": 9, "processTimeOut": 0.5 }, "Last"
            """);
        Scenes.Load("Start");
        Assert.True(game.Until(() => RuntimeInitializer.IsFinished, 3));
        Assert.Equal(["Quick", "Broken", "Slow", "Last"], trace.Select(step => step.Split('@')[0]));
        // Broken causes two errors, first its exception and then the time limit, as it did not
        // report its finish.
        Assert.Equal(["InvalidOperationException: Broken", "Process Broken timed out!", "Process Slow timed out!"], errors);
        Assert.True(GlobalBlueprints.Contains(Assets.Find<SceneObject>("Blueprint/Main/P_Main")!));
    }

    [Fact]
    public void Services_are_found_where_they_belong_and_stop_with_their_owner()
    {
        var home = new SceneObject("home");
        // The object stays inactive until both components are on it, so the actor does not wake up
        // before its service is there.
        home.SetActive(false);
        var actor = home.AddComponent<CoreActor>();
        home.AddComponent<ACS_Clock>();
        home.SetActive(true);
        actor.InitializeIfNot();
        // The service can be found after the initialization alone; it begins and stops with the
        // actor.
        Assert.Equal(5, actor.GetService<IClock>().Time);
        actor.BeginIfNot();
        actor.StopIfNot();
        Assert.Equal(["begin", "stop"], trace);

        var helper = new SceneObject("helper").AddComponent<Helper>();
        // The Helper exists but lacks its data, so its service is not offered yet. Setting the
        // data set is enough to start it.
        Assert.Throws<ArgumentException>(() => GlobalServices.GetService<IClock>());
        GlobalDataSets.SetDataSet(new Needed());
        Assert.Equal(6, GlobalServices.GetService<IClock>().Time);
        Objects.DestroyNow(helper.sceneObject);
        // The service has to leave the registry with its object, or callers would get a destroyed
        // component.
        Assert.False(GlobalServices.TryGetService<IClock>(out _));
    }

    [Fact]
    public void An_actors_service_can_need_data_that_comes_after_it()
    {
        var home = new SceneObject("home");
        home.SetActive(false);
        var actor = home.AddComponent<CoreActor>();
        home.AddComponent<ACS_Alarm>();
        home.SetActive(true);
        // The data is added in the middle of the initialization, after the service has been
        // attached, which is the case under test.
        actor.onAllowAdditionalDataOnInitialize += _ => actor.SetDataSet(new Needed());
        actor.InitializeIfNot();
        Assert.NotNull(actor.TryGetDataSet<ACS_Alarm>());
        actor.BeginIfNot();
        // The actor is not stopped before it is destroyed, yet the service must still get its
        // stop.
        Objects.DestroyNow(home);
        Assert.Equal(["begin with Needed", "stop"], trace);
    }

    [Fact]
    public void The_log_is_kept_for_reports()
    {
        ExpectError("it is not");
        LogCollection.Initialize();
        Log.Info("all is well");
        Log.Error("it is not");
        LogCollection.PrependMessage("help");
        var log = LogCollection.GetLogs();
        // The message is added last but stands at the front, ahead of the header of the session.
        Assert.StartsWith("--- Report Message ---\nhelp\n--- End of Report Message ---\n--- Session Started: ", log);
        Assert.Contains("[Log] all is well\n", log);
        Assert.Contains("[Error] it is not\n", log);
    }

    [Fact]
    public void The_kept_log_skips_repeats_and_drops_its_oldest_lines_when_full()
    {
        ExpectError("stuck");
        LogCollection.Initialize();
        for (var i = 0; i < 100; i++) Log.Error("stuck");
        // A hundred equal errors in a row leave one line.
        Assert.Single(LogCollection.GetLogs().Split('\n'), line => line.EndsWith("[Error] stuck"));

        // The number makes each line different, so none is skipped as a repeat. Together they come
        // to about 10 million characters, far above the 3 million allowed below.
        for (var i = 0; i < 10_000; i++) Log.Info($"{new string('.', 1000)} {i}");
        var log = LogCollection.GetLogs();
        Assert.InRange(log.Length, 500_000, 3_000_000);
        // The header has to survive although the oldest lines are dropped, and the newest line has
        // to be the last.
        Assert.Contains($"ID: {LogCollection.SessionId}", log);
        Assert.EndsWith(" 9999\n", log);
    }

    /// <summary>
    /// The numbers are frames, and 0.1 seconds take 6 of them. In sequence, Slow ends at 6, Quick
    /// ends in the frame it starts, Broken runs into its limit at 13, and Last ends at 19. Side by
    /// side, the longest decides, which gives 6.
    /// </summary>
    [Theory]
    [InlineData("true", "Slow@0 Quick@6 Broken@6 Last@13", 19)]   // in sequence, each until it has finished or timed out
    [InlineData("false", "Slow@0 Quick@0 Broken@0 Last@0", 6)]
    public void Processes_of_a_list_share_its_time_or_take_turns(string isSequenced, string order, int lasts)
    {
        ExpectError("Broken");
        Content.Load([ContentFile.FromText("All.json",
            $$"""{ "type": "InitializeProcessList", "isSequenced": {{isSequenced}}, "processes": ["Slow", "Quick", "Broken", "Last"] }"""),
            ContentFile.FromText("work.json", """
                { "list": "Work", "assets": [{ "name": "Slow", "Lasts": 0.1 }, "Quick", { "name": "Broken", "Breaks": true, "processTimeOut": 0.1 }, { "name": "Last", "Lasts": 0.1 }] }
                """)], typeof(Actor).Assembly, typeof(StartUpTests).Assembly);
        // The list starts in frame 1, hence the 1 taken off the frame numbers below.
        game.Frames();
        var list = Assets.Find<InitializeProcessList>("All")!;
        list.Process();
        Assert.True(game.Until(() => list.IsFinished, 1));
        Assert.Equal(order, string.Join(' ', trace.Select(step => step.Split('@')).Select(step => $"{step[0]}@{int.Parse(step[1]) - 1}")));
        // Leaves a few frames of room, since the end is seen by polling.
        Assert.InRange(Clock.Frame - 1, lasts - 1, lasts + 2);
        Assert.Equal(["InvalidOperationException: Broken", "Process Broken timed out!"], errors);
    }

    [Fact]
    public void A_process_can_wait_for_an_event_without_holding_up_the_start()
    {
        Content.Load([ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Go"] }"""),
            ContentFile.FromText("Quick.json", """{ "type": "Work" }"""),
            ContentFile.FromText("Later.json",
                """{ "type": "EventProcess", "event": { "key": "Go", "address": "Global" }, "process": "Quick" }""")],
            typeof(Actor).Assembly, typeof(StartUpTests).Assembly);
        var later = Assets.Find<EventProcess>("Later")!;
        later.Process();
        // The process counts as finished as soon as it listens, so a list would go on while Quick
        // has not run yet.
        Assert.Equal((true, 0), (later.IsFinished, trace.Count));
        EventRegistry.Raise("Go");
        // The second event must not run the process again.
        EventRegistry.Raise("Go");
        Assert.Single(trace);
    }

    [Fact]
    public void A_scene_opened_by_itself_brings_what_it_depends_on_and_takes_it_along()
    {
        // Each dependency exists in a real and a mock form, to show which one is taken when the
        // scene is opened without the usual start-up.
        Content.Load([
            ContentFile.FromText("InitializeReferences.json", """{ "type": "NorvaneInitializeReferences", "SaveServiceReferences": [] }"""),
            ContentFile.FromText("Blueprint/Main/P_Main_Mock.json", """{ "blueprint": {} }"""),
            ContentFile.FromText("RealSky.json", """{ "blueprint": {} }"""),
            ContentFile.FromText("MockSky.json", """{ "blueprint": {} }"""),
            ContentFile.FromText("Cave.json", """
                { "scene": [{ "name": "Needs", "components": [{ "type": "SceneDependencyHandler", "sceneDependencyList": [{ "SceneName": "Sounds" }, { "SceneName": "Lights" }],
                    "blueprintDependencyList": [{ "RealBlueprint": "RealSky", "MockBlueprint": "MockSky" }] }] }] }
                """),
            ContentFile.FromText("Sounds.json", """{ "scene": [{ "name": "Here", "components": [{ "type": "SceneRegistry", "isMockScene": true, "realSceneName": "RealSounds" }] }] }"""),
            ContentFile.FromText("Lights.json", """{ "scene": [] }"""), ContentFile.FromText("Home.json", """{ "scene": [] }""")],
            typeof(Actor).Assembly);
        Scenes.Load("Cave");
        game.Frames(2);
        var handler = Objects.FindFirst<SceneDependencyHandler>()!;
        // Two scenes have to be loaded, and the value reaches 2 when both are there, not 1 or 100.
        Assert.True(game.Until(() => handler.LoadPercentage == 2, 1));
        Assert.Equal(["Cave", "Sounds", "Lights"], Scenes.Loaded.Select(scene => scene.Name));
        // Sounds registers under the name of the scene it replaces, so code that asks for
        // RealSounds finds it.
        Assert.True(SceneRegistry.ContainsScene("RealSounds") && !SceneRegistry.ContainsScene("Sounds"));
        Assert.Equal([true, true, false],
            new[] { "P_Main_Mock", "MockSky", "RealSky" }.Select(name => GlobalBlueprints.Contains(Assets.Find<SceneObject>(name)!)));

        Scenes.Unload("Cave");
        // Unloading Cave alone must also remove the scenes it brought along, together with their
        // entries in the registry.
        Assert.Empty(Scenes.Loaded);
        Assert.False(SceneRegistry.ContainsScene("RealSounds"));
    }
}
