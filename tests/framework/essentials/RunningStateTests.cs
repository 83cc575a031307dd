/*
 * Checks states that start other actors while their own actor, the boss, is running. Boss builds
 * that actor around the JSON of a state, and Traced returns what the blueprints Flash, Short and
 * Long have reported since the last call, with + for a start and - for a stop. Flash ends while it
 * starts, Short ends within four frames, and Long lasts until it is stopped. Most tests begin the
 * boss, compare the trace, advance some frames, then stop the boss and check what that ended.
 */
namespace Norvane.Tests;

public class RunningStateTests : Workshop
{
    /// <summary>
    /// The event named here is raised for each actor before it starts; the test in which an actor
    /// ends the list hooks into it.
    /// </summary>
    const string sequence = "\"type\": \"State_RunTransientActorListInSequence\", \"onBeforeStartActor\": \"Starting\"";
    const string together = "\"type\": \"State_RunTransientUsableActorList\"";

    /// <summary>
    /// The three traces cover the call that begins the boss, the next four frames, and the call
    /// that stops it. A looped Flash gives four pairs in four frames, so it cannot keep the program
    /// in an endless loop within one frame. When run through the user data, the next actor starts
    /// before the stop of the previous one is traced, hence "+Long -Short".
    /// </summary>
    [Theory]
    // In sequence; actors that end while they start don't delay the others.
    [InlineData(sequence, "\"transientRunners\": [\"Flash\", \"Short\", \"Long\"]", "+Flash -Flash +Short", "-Short +Long", "-Long", false)]
    [InlineData(sequence, "\"transientRunners\": [\"Short\", \"Flash\"], \"reachedEndHandling\": \"FinishState\"", "+Short",
        "-Short +Flash -Flash", "", true)]
    // A loop of lasting actors continues immediately, even with the same copy; with actors that end at once, it runs once per frame.
    [InlineData(sequence, "\"transientRunners\": [\"Short\"], \"reachedEndHandling\": \"Loop\"", "+Short", "-Short +Short",
        "-Short", false)]
    [InlineData(sequence, "\"transientRunners\": [\"Flash\"], \"reachedEndHandling\": \"Loop\"", "+Flash -Flash",
        "+Flash -Flash +Flash -Flash +Flash -Flash +Flash -Flash", "", false)]
    // Through the user data.
    [InlineData(sequence, "\"transientRunners\": [{ \"blueprint\": \"Short\", \"runByActorUser\": true }, { \"blueprint\": \"Long\", \"runByActorUser\": true }]",
        "+Short", "+Long -Short", "-Long", false)]
    // All at the same time.
    [InlineData(together, "\"blueprintOrInstanceList\": [\"Short\", \"Flash\", \"Long\"]", "+Short +Flash -Flash +Long", "-Short",
        "-Long", false)]
    [InlineData(together, "\"blueprintOrInstanceList\": [\"Short\", \"Flash\"]", "+Short +Flash -Flash", "-Short", "", true)]
    [InlineData(together, "\"blueprintOrInstanceList\": [\"Flash\", \"Flash\"]", "+Flash -Flash +Flash -Flash", "", "", true)]
    [InlineData(together, "\"blueprintOrInstanceList\": [\"Flash\"], \"endHandling\": \"Loop\"", "+Flash -Flash",
        "+Flash -Flash +Flash -Flash +Flash -Flash +Flash -Flash", "", false)]
    public void Actor_lists_run_all_at_once_or_one_after_another(string type, string settings, string atOnce, string inFourFrames,
        string atExit, bool isFinished)
    {
        var boss = Boss($"{{ {type}, {settings} }}");
        boss.BeginIfNot();
        Assert.Equal(atOnce, Traced());
        game.Frames(4);
        Assert.Equal(inFourFrames, Traced());
        Assert.Equal(isFinished, boss.GetComponentInChildren<ActorListState>()!.IsFinished);
        boss.StopIfNot();
        Assert.Equal(atExit, Traced());
        // Some frames after the exit, nothing may start any more, which matters most for the lists
        // that loop.
        game.Frames(2);
        Assert.Equal("", Traced());
    }

    [Fact]
    public void A_list_can_finish_its_actor_and_an_actor_of_the_list_can_end_the_list()
    {
        var boss = Boss($$"""{ {{sequence}}, "transientRunners": ["Flash", "Long"], "reachedEndHandling": "FinishActor" }""");
        // The boss is stopped from inside the event for Long, while the list is still in the
        // middle of starting it. Long must still be stopped again, or it would go on running
        // without anyone to end it. All of this happens within BeginIfNot.
        EventRegistry<IActor>.Register(boss, "Starting", (_, actor) =>
        {
            if (actor.ActorID == "Long") boss.StopIfNot();
        });
        boss.BeginIfNot();
        Assert.Equal("+Flash -Flash +Long -Long", Traced());

        var ends = "";
        boss = Boss($$"""{ {{sequence}}, "transientRunners": ["Flash"], "reachedEndHandling": "FinishActor" }""");
        // Registered before the boss begins because the list reaches its end, and finishes the
        // boss, during that very call. The event ID tells this ending from others.
        boss.onActorFinished += args => ends += args.EventID;
        boss.BeginIfNot();
        Assert.Equal(("FinishByTransientList", false), (ends, boss.IsRunning));
    }

    /// <summary>
    /// Offers a list and a variable to the actor's data, where the states look up what to run. Each
    /// test fills in the one it needs from JSON.
    /// </summary>
    class Menu : MBDataSetManifest
    {
        [Authored] DSInstaller<ListDataSet<RunnableBlueprintEntry>> _list = new();
        [Authored] DSInstaller<RefVar<SceneObject?>> _choice = new();

        public override void OnInstallManifestData(IActor? actor)
        {
            _list.InstallField(actor);
            _choice.InstallField(actor);
        }
    }

    [Fact]
    public void A_shared_list_says_what_to_run()
    {
        var boss = Boss(""" "State_RunUsableActorList" """,
            components: """{ "type": "Menu", "list": { "list": ["Short", { "Blueprint": "Long", "RunByActorUser": true }] } },""");
        boss.BeginIfNot();
        game.Frames(4);
        Assert.Equal("+Short -Short +Long", Traced());
        // Short has ended and Long was started through the user data, so Long is the one entry
        // left there.
        Assert.Single(boss.GetDataSet<ActorUserDataSet>().RunningList.List);
        boss.StopIfNot();
        Assert.Equal("-Long", Traced());
    }

    [Theory]
    [InlineData("{ \"type\": \"State_RunTransientActor\", \"fromVariable\": true, \"relation\": \"Worker\" }")]
    [InlineData("\"RunUsableActorState\"")]
    public void A_variable_says_what_to_run(string state)
    {
        var boss = Boss(state, components: """{ "type": "Menu", "choice": { "value": "Long" } },""");
        var choice = boss.GetVariable<SceneObject?>();
        boss.BeginIfNot();
        // Changing the variable exchanges the running actor at once: Long stops and Short starts
        // before another frame has run.
        choice.Value = Blueprint("Short");
        Assert.Equal("+Long -Long +Short", Traced());
        game.Frames(4);
        Assert.Equal("-Short", Traced());

        // The copy that has ended is used by another actor now.
        var other = new SceneObject("Other").AddComponent<StatelessActor>();
        other.StartTransientUsedActor(Blueprint("Short"));
        // Neither clearing the variable nor stopping the boss may touch that copy. The trace would
        // show "-Short" if the state still held on to it.
        choice.Value = null;
        boss.StopIfNot();
        Assert.Equal("+Short", Traced());
    }

    [Fact]
    public void Leaving_a_state_cancels_whom_its_list_holds_even_if_they_stay_listed()
    {
        var boss = Boss("\"OnExitStopRunningActorsState\"");
        boss.BeginIfNot();
        var kept = boss.StartTransientUsedActor(Blueprint("Long"))!;
        // Nothing in this test takes this entry out of the list when its actor stops. Leaving the
        // state must therefore stop both copies without waiting for the list to become empty.
        boss.GetDataSet<ListDataSet<IActor>>().Add(kept);
        boss.StartAnActor(Blueprint("Long"));
        boss.StopIfNot();
        Assert.Equal("+Long +Long -Long -Long", Traced());
    }

    [Fact]
    public void A_finished_actor_stops_after_a_delay_or_when_its_group_of_states_has_finished()
    {
        var boss = Boss("""{ "type": "AutoStopAfterFinish", "autoStopDelay": 0.1 }""");
        // Otherwise finishing could stop the boss by itself and the delay would not be tested.
        // After 0.05 seconds it still runs; after 0.15 in total, the delay of 0.1 is over.
        boss.StopOnFinish = false;
        boss.BeginIfNot();
        boss.CheckoutFinished("Done");
        game.Seconds(0.05f);
        Assert.True(boss.IsRunning);
        game.Seconds(0.1f);
        Assert.False(boss.IsRunning);

        // The end is passed on step by step: Short ends, which finishes the list state, which
        // finishes the group, which stops the boss.
        boss = Boss("""
            "GOMultiState", "State_StopActorOnGOMultiStateFinish",
            { "type": "State_RunTransientUsableActorList", "blueprintOrInstanceList": ["Short"] }
            """);
        boss.BeginIfNot();
        Assert.True(boss.IsRunning);
        game.Frames(4);
        Assert.False(boss.IsRunning);
    }
}
