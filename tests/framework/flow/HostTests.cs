/*
 * Tests how components follow the start of the application and the phases of a level. Both are
 * described by a data set with flags, which the constructor installs globally, and by events that
 * the tests raise by hand. Components that are present hear the events, while those added later
 * catch up from the flags, so a test sets a flag before it raises the matching event where both
 * matter. Small nested components write what they are told into the static trace, and Traced
 * returns and empties it. Other tests build actors from JSON and check which states run.
 */
namespace Norvane.Tests;

/// <summary>Components that respond to events of the application's start and of a level.</summary>
public class HostTests : GameTest
{
    readonly MainFlowDataSet application = new();
    readonly GameModeDataSet level = new();
    /// <summary>
    /// Static because components write to it, some of them cloned from content without any
    /// reference to the test.
    /// </summary>
    static readonly List<string> trace = [];

    public HostTests()
    {
        trace.Clear();
        // The keys of the events and outcomes have to be loaded before a test can raise an event
        // or look up "Win".
        Content.Load([GameFiles.ReadSignals("signals/Application.json"), GameFiles.ReadSignals("signals/GameMode.json"),
            GameFiles.Read("startup/Outcomes.json"), GameFiles.Read("startup/OutcomeDefaults.json")], typeof(Actor).Assembly);
        GlobalDataSets.SetDataSet(application);
        GlobalDataSets.SetDataSet(level);
    }

    static string Traced()
    {
        var text = string.Join(' ', trace);
        trace.Clear();
        return text;
    }

    /// <summary>
    /// The component is added to an inactive object and setUp runs before the object is activated,
    /// so values such as Rank or To are in place when the component starts its work.
    /// </summary>
    T Add<T>(string name = "", Action<T>? setUp = null) where T : Component, new()
    {
        var home = new SceneObject(name);
        home.SetActive(false);
        var component = home.AddComponent<T>();
        setUp?.Invoke(component);
        home.SetActive(true);
        return component;
    }

    class Feature : AmbrelApplicationBehaviour
    {
        [RunTime] public int Rank;
        public override int Priority => Rank;
        public override void Configure(ISOPool? soPool, IGOPool? goPool) => trace.Add(name + "Configure");
        public override void OnApplicationInjected(bool wasInjected) => trace.Add($"{name}Injected{wasInjected}");
        public override void OnApplicationFirstTimeRun() => trace.Add($"{name}First");
        public override void OnApplicationPrepare(bool wasPrepared)
        {
            trace.Add($"{name}Prepare{wasPrepared}");
            // Thrown after the entry is logged. Second and Last come later and must still be
            // prepared.
            if (name == "Breaks") throw new InvalidOperationException();
        }
    }

    [Fact]
    public void Features_hear_of_the_start_by_rank_and_late_ones_at_once()
    {
        ExpectError("InvalidOperationException");
        Add<AmbrelApplicationBehaviourController>();
        // Created in an order that differs from the ranks, so the log can tell the two apart.
        // Breaks and Second share rank 5 and keep their order of creation.
        foreach (var (name, rank) in (ReadOnlySpan<(string, int)>)[("Breaks", 5), ("Last", 0), ("Second", 5), ("First", 10)])
            Add<Feature>(name, feature => feature.Rank = rank);
        game.Frames();
        // Frames alone tell the features nothing as long as neither a flag nor an event announces
        // a phase.
        Assert.Equal("", Traced());

        application.IsApplicationInjected = true;
        EventRegistry.Raise("ApplicationInjected");
        Assert.Equal("FirstInjectedTrue BreaksInjectedTrue SecondInjectedTrue LastInjectedTrue", Hooks());
        EventRegistry.Raise("ApplicationFirstRun");
        // The first run goes by order of creation and not by rank, unlike the other two phases.
        Assert.Equal("BreaksFirst LastFirst SecondFirst FirstFirst", Hooks());
        application.IsApplicationPrepared = true;
        EventRegistry.Raise("ApplicationPrepared");
        // The argument is False for features that hear the event itself, although the flag is
        // already set. A late one gets True.
        Assert.Equal("FirstPrepareFalse BreaksPrepareFalse SecondPrepareFalse LastPrepareFalse", Hooks());

        // Both flags are set by now, so a frame is enough for the late feature to catch up without
        // an event. Configure comes before each of the two phases, and the first run is not
        // repeated for it.
        Add<Feature>("Late");
        game.Frames();
        Assert.Equal("LateConfigure LateInjectedTrue LateConfigure LatePrepareTrue", Traced());

        static string Hooks()
        {
            // Configure calls are left out here so that only the order of the hooks is compared;
            // the late feature below shows where they fall.
            trace.RemoveAll(step => step.EndsWith("Configure"));
            return Traced();
        }
    }

    class Chime : MonoStateComponent
    {
        /// <summary>
        /// Lets a test end the state from outside, as nothing in the state itself does so.
        /// </summary>
        public void End() => FinishIfNot();
        protected override void OnEnter() => trace.Add("+" + name);
        protected override void OnExit() => trace.Add("-" + name);
    }

    [Fact]
    public void States_and_actors_run_from_the_start_of_the_application()
    {
        // The second AppFlowActorBeginner names no actor, which canBeNull allows. Keeper carries
        // its own running state, so its Chime logs under the name Keeper.
        Content.Load([ContentFile.FromText("Features.json", """
            { "blueprint": {
                "components": [
                  { "type": "ApplicationOperationsHandler", "firstTimeRun": ["First"], "applicationPrepare": ["Each"] },
                  { "type": "AppFlowActorBeginner", "actor": "Keeper" }, { "type": "AppFlowActorBeginner", "canBeNull": true },
                  { "type": "StateSAB", "monoState": "Always" }],
                "children": [{ "name": "First", "components": ["Chime"] }, { "name": "Each", "components": ["Chime"] }, { "name": "Always", "components": ["Chime"] },
                  { "name": "Keeper", "components": [{ "type": "CoreActor", "running": "." }, "Chime"] }] } }
            """)], typeof(Actor).Assembly, typeof(HostTests).Assembly);
        Add<AmbrelApplicationBehaviourController>();
        var features = Objects.Clone(Assets.Find<SceneObject>("Features")!);
        game.Frames();
        EventRegistry.Raise("ApplicationFirstRun");
        // The state for the first run is entered and left at once, without a frame in between.
        Assert.Equal("+First -First", Traced());
        application.IsApplicationPrepared = true;
        EventRegistry.Raise("ApplicationPrepared");
        // Each is over at once like First, while Keeper and Always go on running.
        Assert.Equal("+Each -Each +Keeper +Always", Traced());
        Objects.DestroyNow(features);
        // Destroying the tree ends the state of the running actor, but Always logs no exit.
        Assert.Equal("-Keeper", Traced());
    }

    [Fact]
    public void Scenes_are_chosen_and_run_in_turns()
    {
        Content.Load([ContentFile.FromText("Flow.json", """
            { "blueprint": { "components": [{ "type": "CoreActor", "running": "Turns" }], "children": [
                { "name": "Turns", "components": [{ "type": "Main_SwitchableSceneFSM", "evaluateState": "Choose", "executeState": "Play" }] },
                { "name": "Choose", "components": ["Chime"] }, { "name": "Play", "components": ["Chime"] }] } }
            """)], typeof(Actor).Assembly, typeof(HostTests).Assembly);
        var flow = Objects.Clone(Assets.Find<SceneObject>("Flow")!).GetComponent<CoreActor>()!;
        flow.InitializeIfNot();
        flow.BeginIfNot();
        foreach (var name in new[] { "Choose", "Play" })
        {
            // Gives the machine time to enter the next state before its Chime is ended; a state
            // that has not been entered has nothing to finish.
            game.Frames(2);
            flow.transform.Find(name)!.GetComponent<Chime>()!.End();
        }
        game.Frames(2);
        // After Play the turns begin again with Choose, which is still running and so has no "-"
        // entry.
        Assert.Equal("+Choose -Choose +Play -Play +Choose", Traced());
    }

    [Fact]
    public void A_picture_blinks_while_a_level_is_ending()
    {
        Content.Load([ContentFile.FromText("Lamp.json", """
            { "blueprint": { "rect": [0, 0, 9, 9], "components": [
                { "type": "Image", "color": "#000000" }, { "type": "ImageEndingBlinkAnimation", "image": "." }] } }
            """)], typeof(Actor).Assembly);
        Add<AmbrelGameModeBehaviourController>();
        var image = Objects.Clone(Assets.Find<SceneObject>("Lamp")!).GetComponent<Image>()!;
        game.Frames();
        // From here the black picture is bright after half a second and black again after a whole
        // one.
        EventRegistry.Raise("GameModeEnding");
        game.Seconds(0.5f);
        Assert.True(image.Color.R > 0.9f);
        game.Seconds(0.5f);
        Assert.True(image.Color.R < 0.1f);
        EventRegistry.Raise("GameModeEnded");
        // If the blinking went on, the picture would be bright again after this half second. It
        // stays dark because the level has ended.
        game.Seconds(0.5f);
        Assert.True(image.Color.R < 0.1f);
    }

    class Guest : AmbrelGameModeBehaviour
    {
        public override void OnGameModeInjected(bool was) => trace.Add($"Injected{was}");
        public override void OnGameModeInitialize(bool was) => trace.Add($"Prepared{was}");
        public override void OnGameModeGreet(bool was) => trace.Add($"Greet{was}");
        public override void OnGameModeStart(bool was) => trace.Add($"Start{was}");
        public override void OnGameModeEnd(bool was)
        {
            // The outcome is read during the callback, so the test must set OutcomeKey before it
            // raises the event.
            trace.Add($"End{was}{(IsGameModeWin ? "Won" : "Lost")}");
            // Both branches change the set of listeners while the event is being delivered. The
            // other guests must still be told exactly once.
            if (name == "Leaves") Objects.DestroyNow(sceneObject);
            else if (name == "Brings") new SceneObject("").AddComponent<Guest>();
        }
        protected override void OnStart() => trace.Add("Ready");
    }

    [Fact]
    public void Scene_components_hear_of_a_level_and_late_ones_catch_up()
    {
        // The flags are set before the guest exists, so it catches up on all four phases in their
        // order, and only then comes its own start.
        level.IsInjected = level.IsPrepared = level.IsGreet = level.IsRunning = true;
        Add<AmbrelGameModeBehaviourController>();
        Add<Guest>("Leaves");
        game.Frames();
        Assert.Equal("InjectedTrue PreparedTrue GreetTrue StartTrue Ready", Traced());

        Add<Guest>("Brings");
        Add<Guest>("Stays");
        game.Frames();
        // Drops the entries of the two new guests catching up, which were checked above.
        Traced();
        level.OutcomeKey = Assets.Find<GenericKey>("Win");
        EventRegistry.Raise("GameModeEnded");
        // Leaves, Brings and Stays are told. The guest created during the event is not, as it came
        // too late for it.
        Assert.Equal("EndFalseWon EndFalseWon EndFalseWon", Traced());
        EventRegistry.Raise("GameModeGreet");
        // Leaves is gone, which leaves Brings and Stays. No frame has passed since the new guest
        // was created, so it does not hear this event either.
        Assert.Equal("GreetFalse GreetFalse", Traced());
    }

    /// <summary>
    /// The actor and the state run from GameModeStarted until GameModeEnded. Stopping and ending
    /// alone do not end them, and preparing and greeting do not start them.
    /// </summary>
    [Theory]
    [InlineData("GameModePrepared GameModeGreet GameModeStarted", true)]
    [InlineData("GameModePrepared GameModeGreet GameModeStarted GameModeStopped GameModeEnding", true)]
    [InlineData("GameModeStarted GameModeEnding GameModeEnded", false)]
    [InlineData("GameModePrepared GameModeGreet", false)]
    public void An_actor_runs_with_the_level(string events, bool isRunning)
    {
        Content.Load([ContentFile.FromText("Runner.json", """
            { "blueprint": { "components": [{ "type": "CoreActor", "running": "EmptyState" }, "EmptyState", { "type": "GameModeActorBeginner", "actor": "." },
                { "type": "RunningGameModeStateSGMB", "monoState": "Tune" }], "children": [{ "name": "Tune", "components": ["EmptyState"] }] } }
            """)], typeof(Actor).Assembly);
        Add<AmbrelGameModeBehaviourController>();
        var runner = Objects.Clone(Assets.Find<SceneObject>("Runner")!).GetComponent<CoreActor>()!;
        game.Frames();
        foreach (var moment in events.Split(' ')) EventRegistry.Raise(moment);
        // Compared as a pair, since the actor and the state Tune are started by different
        // components and must agree.
        Assert.Equal((isRunning, isRunning), (runner.IsRunning, runner.transform.Find("Tune")!.GetComponent<EmptyState>()!.IsRunning));
    }

    class Lamp : GameModeMonoService<Lamp>
    {
        /// <summary>
        /// The default phases, from the greeting to the finalizing. They are fields so that setUp
        /// in Add can change them before the component is active.
        /// </summary>
        [RunTime] public GameModeEventType From = GameModeEventType.GameModeGreet, To = GameModeEventType.GameModeFinalize;
        protected override GameModeEventType ServiceStart => From;
        protected override GameModeEventType ServiceEnd => To;
        protected override Lamp Service => this;
        public override void OnServiceBegin() => trace.Add("On");
        public override void OnServiceStop() => trace.Add("Off");
    }

    [Fact]
    public void A_service_is_registered_only_during_its_phases_of_the_level()
    {
        Add<Lamp>();
        level.IsPrepared = true;
        Assert.False(GlobalServices.TryGetService<Lamp>(out _));
        // No event is raised in this test: setting the flag is enough to register the service at
        // once.
        level.IsGreet = true;
        Assert.True(GlobalServices.TryGetService<Lamp>(out _));
        level.IsRunning = true;
        level.IsEnded = true;
        // The phases between start and end do not begin the service again, so there is a single
        // entry.
        Assert.Equal("On", Traced());
        level.IsFinalized = true;
        Assert.Equal("Off", Traced());
        Assert.False(GlobalServices.TryGetService<Lamp>(out _));
        // Takes the level back to its beginning, so the same service can serve another round.
        // Entries from the reset itself are of no interest and are dropped below.
        level.IsEnded = level.IsRunning = level.IsPrepared = level.IsGreet = false;
        level.IsFinalized = false;
        Traced();
        level.IsGreet = true;
        Assert.Equal("On", Traced());

        level.IsEnded = true;
        // Greeting and end have both passed for this lamp, so it begins and stops as soon as it is
        // added. The first lamp lasts until the finalizing and adds nothing.
        Add<Lamp>(setUp: lamp => lamp.To = GameModeEventType.GameModeEnded);
        Assert.Equal("On Off", Traced());
    }
}
