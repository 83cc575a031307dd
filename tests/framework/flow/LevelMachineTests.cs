/*
 * Drives a level's state machine by raising request events and checks the order of the events it
 * raises in answer. The constructor loads the content, subscribes a recorder to the level's
 * events, registers the level data and begins a first level. A test then hands a script to Play,
 * which empties the shared trace, carries out the steps and returns the events heard meanwhile.
 * Guests ask for a pause through the shared data set instead of an event. One flow actor serves
 * the whole test, so NextLevel stops it before it begins again.
 */
namespace Norvane.Tests;

/// <summary>The game's own level machine, controlled by requests, frame by frame.</summary>
public class LevelMachineTests : GameTest
{
    sealed class Guest : INorvaneObject;

    readonly List<string> trace = [];
    readonly GameModeDataSet level = new();
    /// <summary>
    /// Two separate requesters are needed to show that a pause lasts until the last one lets go.
    /// </summary>
    readonly Dictionary<char, Guest> guests = new() { ['A'] = new(), ['B'] = new() };
    readonly CoreActor flow;

    public LevelMachineTests()
    {
        Content.Load(
            [GameFiles.ReadSignals("signals/Application.json"), GameFiles.ReadSignals("signals/GameMode.json"),
             GameFiles.Read("startup/LevelMachine.json"), GameFiles.Read("startup/Outcomes.json"),
                GameFiles.Read("startup/OutcomeDefaults.json"),
             ContentFile.FromText("Flow.json", """
                { "blueprint": { "components": [{ "type": "CoreActor", "running": "./LevelMachine" }], "children": [{ "blueprint": "LevelMachine" }] } }
                """)], typeof(Actor).Assembly);
        // The prefix is left off in the trace, so GameModePrepared is recorded as Prepared. An
        // event missing from this list would go unnoticed by the tests.
        foreach (var moment in "Injected Prepared Greet Started EnteredRunning ExitedRunning Paused Unpaused Stopped Continued Ending Ended Finalized".Split(' '))
            EventRegistry.Register("GameMode" + moment, _ => trace.Add(moment));
        GlobalDataSets.SetDataSet(level);
        GlobalDataSets.SetDataSet(new GameSessionDataSet());
        flow = Objects.Clone(Assets.Find<SceneObject>("Flow")!).GetComponent<CoreActor>()!;
        flow.InitializeIfNot();
        NextLevel();
    }

    /// <summary>
    /// Runs from the constructor and for the step Next. At the first call there is no run to stop;
    /// later the stop must come before the begin, so that the flow starts over.
    /// </summary>
    void NextLevel()
    {
        flow.StopIfNot();
        flow.BeginIfNot();
        game.Frames(3);
        Assert.True(level.IsClear);
    }

    /// <summary>
    /// Runs a script: a request, "+A" and "-A" to request and release a pause for A, "." for a frame, or "Next" for another level.
    /// </summary>
    string Play(string script)
    {
        // Drops what came before, such as the Injected of the constructor's level.
        trace.Clear();
        // Whole words are compared first, then the first sign, and what is left becomes a request:
        // Stop raises RequestGameModeStop. Two spaces in a row would give an empty step, for which
        // step[0] throws, as does the lookup of a guest other than A or B.
        foreach (var step in script.Split(' '))
            if (step == ".") game.Frames();
            else if (step == "Next") NextLevel();
            else if (step[0] == '+') level.GameModePauseRequesters.Add(guests[step[1]]);
            else if (step[0] == '-') level.GameModePauseRequesters.Remove(guests[step[1]]);
            else EventRegistry.Raise("RequestGameMode" + step);
        return string.Join(' ', trace);
    }

    /// <summary>
    /// Preparing, stopping and continuing are answered within the request itself, as the rows
    /// without a frame show, whereas Started needs a frame. In the fourth row the stop comes before
    /// that frame, so Started is held back until the level has been continued and another frame has
    /// passed.
    /// </summary>
    [Theory]
    [InlineData("Prepare", "Prepared Greet")]
    [InlineData("Start Prepare .", "Prepared Greet EnteredRunning Started")]                          // pending until the greeting
    [InlineData("Prepare Stop Continue", "Prepared Greet Stopped Continued EnteredRunning")]
    [InlineData("Prepare Start Stop . Continue .", "Prepared Greet EnteredRunning ExitedRunning Stopped Continued EnteredRunning Started")]
    [InlineData("Prepare Start Finalize . . .", "Prepared Greet EnteredRunning ExitedRunning Finalized")]
    public void A_level_passes_through_its_phases_in_order(string script, string expected) => Assert.Equal(expected, Play(script));

    /// <summary>
    /// A request that cannot be met yet is kept. In "Pause Stop . Unpause" the stop waits for the
    /// end of the pause, so the level enters running for a moment and leaves it again. One Unpause
    /// cancels both Pause requests, but not the pause of a guest. Requests raised after Finalized,
    /// such as the second Stop and Finalize, must not reach the next level, which still gets as far
    /// as Started.
    /// </summary>
    [Theory]
    [InlineData("Stop End", "ExitedRunning Stopped Ending Ended")]
    [InlineData("End . Stop", "ExitedRunning Stopped Ending Ended")]                                  // only a stopped level can end
    [InlineData("Stop Continue", "ExitedRunning Stopped Continued EnteredRunning")]
    [InlineData("End Continue Stop", "ExitedRunning Stopped Continued EnteredRunning")]               // continuing has priority over ending
    [InlineData("+A +B -A . -B", "ExitedRunning Paused Unpaused EnteredRunning")]                     // until the last pause is released
    [InlineData("Pause Pause +A Unpause -A", "ExitedRunning Paused Unpaused EnteredRunning")]
    [InlineData("Pause Stop . Unpause", "ExitedRunning Paused Unpaused EnteredRunning ExitedRunning Stopped")]
    [InlineData("Finalize Finalize . . Finalize .", "ExitedRunning Finalized")]
    [InlineData("Stop End Finalize . Stop Finalize Next Prepare Start .",
        "ExitedRunning Stopped Ending Ended Finalized Injected Prepared Greet EnteredRunning Started")]
    [InlineData("Pause Finalize . Next Prepare Start .",
        "ExitedRunning Paused Unpaused Finalized Injected Prepared Greet EnteredRunning Started")]
    public void A_running_level_takes_requests_in_its_own_order(string script, string expected)
    {
        Play("Prepare Start .");
        Assert.Equal(expected, Play(script));
    }

    /// <summary>
    /// Nothing here asks the level to prepare or start, so the expected events show that the mock
    /// state makes those requests once it is entered.
    /// </summary>
    [Fact]
    public void A_scene_can_be_tested_without_the_rest_of_the_game()
    {
        Content.Load([ContentFile.FromText("Mock.json", """
            { "blueprint": { "components": [{ "type": "Main_MockGameModeState", "parallelState": "Idle" }],
                             "children": [{ "name": "Idle", "components": ["EmptyState"] }] } }
            """)], typeof(Actor).Assembly);
        var mock = Objects.Clone(Assets.Find<SceneObject>("Mock")!).GetComponent<Main_MockGameModeState>()!;
        mock.Initialize(null);
        trace.Clear();
        mock.CheckoutEnter(flow);
        game.Frames(5);
        Assert.Equal(["Prepared", "Greet", "EnteredRunning", "Started"], trace);
        Play("Finalize . . .");
        Assert.True(mock.IsFinished);
    }

    [Fact]
    public void Developers_can_jump_to_any_level()
    {
        Content.Load([ContentFile.FromText("A.json", """{ "scene": [] }"""), ContentFile.FromText("B.json", """{ "scene": [] }"""),
            ContentFile.FromText("Levels.json", """{ "type": "LevelListConfig", "levelScenes": ["A", "B"] }"""),
            ContentFile.FromText("Jumper.json",
                """{ "blueprint": { "components": [{ "type": "DebugLevelLoader", "levelListConfig": "Levels" }] } }""")],
            typeof(Actor).Assembly);
        var progress = new ProgressionDataSet();
        GlobalDataSets.SetDataSet(progress);
        var jumper = Objects.Clone(Assets.Find<SceneObject>("Jumper")!).GetComponent<DebugLevelLoader>()!;
        game.Frames();
        // Too early: ApplicationPrepared has not been raised and no level runs, so the call must
        // leave the progress untouched.
        jumper.SetLevel(3);
        Assert.Equal(0, progress.CurrentLevelIndex);

        EventRegistry.Raise("ApplicationPrepared");
        Play("Prepare Start .");
        trace.Clear();
        // The list holds two scenes, so index 3 lies beyond it: the loaded index becomes 1, while
        // the current index keeps the 3 and the count is one higher. The jump also has to take the
        // running level through stopping and ending to Finalized by itself.
        jumper.SetLevel(3);
        game.Frames(3);
        Assert.Equal((1, 3, 4), (progress.LoadedLevelIndex, progress.CurrentLevelIndex, progress.CurrentLevelCount));
        Assert.Equal(["ExitedRunning", "Stopped", "Ending", "Ended", "Finalized"], trace);
    }

    [Fact]
    public void The_marks_of_a_level_go_with_it()
    {
        var changes = new List<string>();
        Play("Prepare Start . Stop End");
        // The outcome is to outlive the finalization and to go only with the next level.
        level.OutcomeKey = Assets.Find<GenericKey>("Win");
        Assert.True(level is { IsClear: true, IsInjected: true, IsPrepared: true, IsGreet: true, IsStopped: true, IsEnded: true });

        level.onIsFinalizedChanged += (_, _, value) => changes.Add("Finalized" + value);
        level.onIsFinalizingChanged += (_, _, value) => changes.Add("Finalizing" + value);
        level.onIsGreetChanged += (_, _, value) => changes.Add("Greet" + value);
        // Finalized is set while Finalizing still holds, and the greet mark falls only after
        // Finalizing has ended.
        Play("Finalize .");
        Assert.Equal(["FinalizingTrue", "FinalizedTrue", "FinalizingFalse", "GreetFalse"], changes);
        Assert.False(level.IsClear || level.IsInjected || level.IsPrepared || level.IsStopped || level.IsEnded || level.IsRunning);
        Assert.NotNull(level.OutcomeKey);
        Play("Next");
        Assert.True(level is { IsFinalized: false, IsInjected: true, OutcomeKey: null });
    }

    /// <summary>
    /// Each worker holds one stage open until its Finish. The stage then moves on in a later frame,
    /// which is why the next script starts with one: an event raised inside Finish would be lost to
    /// the clearing in Play. Started, for instance, is missing from the second script, though Start
    /// was requested, and opens the third.
    /// </summary>
    [Fact]
    public void A_stage_waits_for_those_who_have_work_in_it()
    {
        var work = new Dictionary<string, Worker>();
        foreach (var stage in (string[])["PrepareGameMode", "StartGameMode", "EndGameMode", "FinalizeGameMode"]) work[stage] = new(stage);
        Assert.Equal("", Play("Prepare ."));
        work["PrepareGameMode"].Finish();
        Assert.Equal("Prepared Greet EnteredRunning", Play(". Start . ."));
        work["StartGameMode"].Finish();
        Assert.Equal("Started ExitedRunning Stopped Ending", Play(". Stop End ."));
        work["EndGameMode"].Finish();
        Assert.Equal("Ended", Play(". Finalize . ."));
        work["FinalizeGameMode"].Finish();
        Assert.Equal("Finalized", Play(". ."));
    }

    /// <summary>
    /// Signs up for its stage on construction and does nothing when the operation starts, so the
    /// stage stays open until the test calls Finish.
    /// </summary>
    sealed class Worker : IAsyncEventOpMember
    {
        public Worker(string key) => AsyncEventOperationRegistry.TryRegister(key, this);

        public event Action<IAsyncEventOpMemberBase>? OnOperationFinished;
        public int OperationPriority { get; set; }
        public string? DebugName { get; set; }
        public void Finish() => OnOperationFinished?.Invoke(this);
        public void OnOperationStarted(AsyncEventOperation op, IEventContext? context) { }
        public void OnOperationForcedToStop(AsyncEventOperation op, IEventContext? context) { }
    }
}
