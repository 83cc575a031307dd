/*
 * Checks states and the things that run them: composites, state machines, switches, state assets
 * and references to states. Most tests write a small blueprint as JSON, let Begin load and start
 * it, advance the game by frames and compare the static trace, where entries are written as + and
 * exits as - followed by a name. Others build machines in code and call them directly. The helper
 * states read the static flags as their condition, so a test steers them by changing it between
 * frames, and Told hands out the trace in portions.
 */
namespace Norvane.Tests;

public class StateTests : GameTest
{
    static readonly List<string> trace = [];

    /// <summary>
    /// xUnit makes a new instance for each test case, so this empties the static trace before every
    /// one.
    /// </summary>
    public StateTests() => trace.Clear();

    class Step : MonoStateComponent
    {
        public float Lasts;
        public bool StopsActor;
        public bool IsDone;
        float left;

        protected override void OnEnter()
        {
            trace.Add("+" + Label);
            // Set again on each entry, so a Step that is entered a second time lasts its full
            // time.
            left = Lasts;
            // StopsActor is looked at first, so Lasts has no effect beside it. Otherwise a Lasts
            // of 0 finishes inside OnEnter, and a longer one counts down in the updates.
            if (StopsActor) Actor.StopIfNot();
            else if (Lasts == 0) FinishIfNot();
            else RegisterUpdate(UpdateMode.Update, () => { if ((left -= Clock.Delta) <= 0 || IsDone) FinishIfNot(); });
        }

        protected override void OnExit() => trace.Add("-" + Label);
        /// <summary>
        /// A Step without a state key is traced under the name of its scene object, which is how
        /// the machine tests tell Off, On and Broken apart.
        /// </summary>
        public string Label => StateKey == "" ? name : StateKey;
    }

    class SM_Lamp : MoldedStateMachineComponent
    {
        [Authored] StateField _off = new(), _on = new(), _broken = new();
        [RunTime] public bool IsOn, IsBroken;
        protected override StateField InitialState => _off;

        protected override void OnRequireAddTransitions()
        {
            // Leads to _broken from whichever state is current, while the two below each apply to
            // one starting state.
            AddAnyCallbackTransition(_broken, () => IsBroken);
            AddCallbackTransition(_off, _on, () => IsOn);
            AddCallbackTransition(_on, _off, () => !IsOn);
        }
    }

    class Ready : ActorStateTransition { protected override bool OnEvaluate(IActor actor) => true; }

    /// <summary>
    /// Loads a blueprint and clones it. The actor begins when enabled, with no delay, so Run has
    /// been entered by the time this returns. The text in running goes inside Run's components
    /// array. A caller may close that array itself, open a children array and leave out its last
    /// bracket, because the bracket in the template then closes it.
    /// </summary>
    static CoreActor Begin(string running)
    {
        Content.Load([ContentFile.FromText("A.json", $$"""
            { "blueprint": { "components": [{ "type": "CoreActor", "beginOnEnabled": true, "onEnableBeginDelayedFrame": 0, "running": "Run" }],
              "children": [{ "name": "Run", "components": [{{running}}] }] } }
            """)], typeof(Actor).Assembly, typeof(StateTests).Assembly);
        return Objects.Clone(Assets.Find<SceneObject>("A")!).GetComponent<CoreActor>()!;
    }

    /// <summary>
    /// Here a takes 0.04 seconds, while b has no Lasts and finishes as it is entered.
    /// </summary>
    const string twoSteps = """{ "type": "Step", "stateKey": "a", "Lasts": 0.04 }, { "type": "Step", "stateKey": "b" }""";

    /// <summary>
    /// Each row gives the trace right after the begin and the whole trace after the stop. In the
    /// looping row each state is exited before the next is entered, and the cooldown of 10 keeps a
    /// second round out of the 8 frames.
    /// </summary>
    [Theory]
    [InlineData("""{ "type": "GOMultiState" }""", "+a +b", "+a +b -a -b")]
    // Finished children keep running until the end.
    [InlineData("""{ "type": "SequencedMultiState" }""", "+a", "+a +b -a -b")]
    [InlineData("""{ "type": "SequencedMultiState", "looping": true, "loopCooldown": 10 }""", "+a", "+a -a +b -b")]
    public void Composites_run_the_states_beside_them(string composite, string atOnce, string inAll)
    {
        var actor = Begin($"{composite}, {twoSteps}");
        Assert.Equal(atOnce, string.Join(' ', trace));
        game.Frames(8);
        actor.StopIfNot();
        Assert.Equal(inAll, string.Join(' ', trace));
        actor.BeginIfNot();
        // The second begin must start with the first child again. The slice skips what the first
        // run wrote, which is 4 entries in each row.
        Assert.Equal(atOnce, string.Join(' ', trace[inAll.Split(' ').Length..]));
    }

    [Fact]
    public void A_state_that_stops_its_actor_leaves_nothing_running()
    {
        // The first Step stops the actor from within its own OnEnter, while the composite is still
        // starting its children. After that b must not be entered, neither at once nor in later
        // frames.
        var actor = Begin("""{ "type": "MultiStateComponent" }, { "type": "Step", "stateKey": "a", "StopsActor": true }, { "type": "Step", "stateKey": "b", "Lasts": 1 }""");
        Assert.False(actor.IsRunning);
        game.Frames(3);
        Assert.Equal("+a -a", string.Join(' ', trace));
    }

    [Fact]
    public void A_machine_switches_by_its_conditions_and_the_one_from_any_state_wins()
    {
        // The text ends Run's components array and adds its children, as Begin allows.
        var actor = Begin("""
            { "type": "SM_Lamp", "off": "Off", "on": "On", "broken": "Broken" } ],
            "children": [ { "name": "Off", "components": [{ "type": "Step", "Lasts": 9 }] },
                          { "name": "On", "components": [{ "type": "Step", "Lasts": 9 }] },
                          { "name": "Broken", "components": ["Step"] }
            """);
        var lamp = actor.GetComponentInChildren<SM_Lamp>()!;
        lamp.IsOn = true;
        game.Frames(2);
        // IsOn is still true, so the edge back to Off stays shut and the machine can only go to
        // Broken. IsBroken stays true as well, yet Broken is entered just once.
        lamp.IsBroken = true;
        game.Frames(2);
        actor.StopIfNot();
        Assert.Equal("+Off -Off +On -On +Broken -Broken", string.Join(' ', trace));
        Assert.False(lamp.StateMachine.IsRunning);
    }

    [Fact]
    public void A_circle_of_states_that_all_leave_at_once_is_cut()
    {
        // Both states finish as they are entered, so a leads to b and b to a without end. The
        // machine has to report this, stop following the edges and still count as running.
        ExpectError("endless loop of states");
        var machine = new ActorStateMachine();
        AmbrelEmptyState a = new(true, "a"), b = new(true, "b");
        machine.AddFinishTransition(a, b);
        machine.AddFinishTransition(b, a);
        machine.Initialize([], null);
        machine.Start(new SceneObject("actor").AddComponent<CoreActor>(), a);
        Assert.True(machine.IsRunning);
        // Finish has to work after the cut as well, and leave no current state behind.
        machine.Finish();
        Assert.Null(machine.CurrentState);
    }

    [Fact]
    public void Declared_edges_run_on_clones_and_wait_for_triggers_and_finishes()
    {
        var pool = new SceneObject("pool").AddComponent<GeneralDataAssetPool>();
        var first = DataAsset.Make<EmptySOActorState>("first");
        var second = DataAsset.Make<EmptySOActorState>("second");
        var trigger = DataAsset.Make<TriggerActorStateTransition>("go");
        var machine = new ActorStateMachine();
        // The edge out of first waits for the trigger; the edge back uses Ready, whose condition
        // is always true.
        machine.Initialize([new() { FromState = first, ToState = second, Transition = new() { Transition = trigger } },
            new() { FromState = second, ToState = first, Transition = new() { Transition = DataAsset.Make<Ready>() } }], pool);
        var actor = new SceneObject("actor").AddComponent<CoreActor>();
        List<string> switches = [];
        machine.onStateTransition += (from, to, _) => switches.Add($"{from?.RealReference.name}>{to.RealReference.name}");
        machine.Start(actor, first);
        // No trigger is primed yet, so this evaluation must leave the machine in first.
        machine.EvaluateTransitions();
        // The machine runs a clone and not the asset itself; the names in switches are read
        // through RealReference and are those of the assets.
        Assert.NotSame(first, machine.CurrentState);
        // The primed trigger opens the first edge, and Ready then leads straight back without a
        // further evaluation. The machine rests there: one priming does not open the first edge
        // twice.
        machine.PrimeTrigger(trigger);
        machine.EvaluateTransitions();
        // The opening entry has no state to come from, so the text before its > is empty.
        Assert.Equal([">first", "first>second", "second>first"], switches);
        machine.Finish();
        Assert.False(machine.ContainsTrigger(trigger));
    }

    /// <summary>
    /// A state asset that traces its entries and exits. It takes the name from Asset, so a clone
    /// from the pool is logged as Quick, Slow or Guard.
    /// </summary>
    class Post : SOActorState
    {
        [Authored] bool _finishesAtOnce;

        protected override void OnEnter()
        {
            trace.Add("+" + Asset!.name);
            if (_finishesAtOnce) Finish();
        }

        protected override void OnExit() => trace.Add("-" + Asset!.name);
    }

    /// <summary>
    /// Written without outer braces, so that a row can append further properties. Quick finishes at
    /// once, and Slow, which does not, takes over on that finish.
    /// </summary>
    const string quickToSlow = """
        "type": "SubStateMachineSOActorState", "actorStateMachine": { "graph": {
            "InitialState": "Quick", "Bindings": [{ "FromState": "Quick", "ToState": "Slow", "Transition": { "TransitionOnFinish": true } }] } }
        """;

    /// <summary>
    /// With finishIfAnyFinish the finish of Quick marks the whole as finished, but Quick and Slow
    /// both stay entered until CheckoutExit. In the last row Guard is entered before Quick,
    /// outlasts the switch to Slow and is exited first.
    /// </summary>
    [Theory]
    [InlineData(""" "type": "MultiSOActorState", "actorStates": ["Quick", "Slow"] """, false, "+Quick +Slow", "-Quick -Slow")]
    [InlineData(""" "type": "MultiSOActorState", "actorStates": ["Quick", "Slow"], "finishIfAnyFinish": true """, true, "+Quick +Slow",
        "-Quick -Slow")]
    [InlineData(quickToSlow + """, "parallelStates": ["Guard"] """, false, "+Guard +Quick -Quick +Slow", "-Guard -Slow")]
    public void Assets_run_clones_of_others_and_give_them_back(string composite, bool finishes, string entered, string exited)
    {
        var pool = new SceneObject("pool").AddComponent<GeneralDataAssetPool>();
        GlobalDataSets.SetDataSet<ISOPool>(pool);
        Content.Load([ContentFile.FromText("posts.json",
            """{ "list": "Post", "assets": [{ "name": "Quick", "finishesAtOnce": true }, "Slow", "Guard"] }"""),
            ContentFile.FromText("Whole.json", $"{{ {composite} }}")], typeof(Actor).Assembly, typeof(StateTests).Assembly);
        var actor = new SceneObject("actor").AddComponent<CoreActor>();
        actor.InitializeIfNot();
        // The second round retrieves from the same pool after Return, so a clone that kept its
        // finished mark or its children from the first round would fail here.
        for (var run = 0; run < 2; run++)
        {
            var whole = (SOActorState)pool.Retrieve(Assets.Find<SOActorState>("Whole")!)!;
            whole.CheckoutEnter(actor);
            game.Frames(2);
            // Told empties the trace, so the check after the exit sees only what came later than
            // this one.
            Assert.Equal((entered, finishes), (Told(), whole.IsFinished));
            whole.CheckoutExit();
            pool.Return(whole);
            game.Frames(2);
            Assert.Equal(exited, Told());
        }
    }

    [Fact]
    public void A_machine_made_in_code_runs_beside_its_parallel_states()
    {
        AmbrelEmptyState first = new(true, "first"), second = new(false, "second");
        var guard = new AmbrelCallbackState();
        guard.onEnter += () => trace.Add("+guard");
        guard.onExit += () => trace.Add("-guard");
        var whole = new AmbrelSubStateMachineState { InitialState = first };
        // The machine runs the very objects given here and no clones, so first and second can be
        // asked directly whether they are running.
        whole.Initialize(null, [new() { FromState = first, ToState = second, Transition = new() { TransitionOnFinish = true } }], [guard]);
        whole.CheckoutEnter(new SceneObject("actor").AddComponent<CoreActor>());
        game.Frames(2);
        // The switch from first to second leaves guard alone: it has been entered once and not
        // exited.
        Assert.Equal(("+guard", false, true), (Told(), first.IsRunning, second.IsRunning));
        whole.CheckoutExit();
        Assert.Equal(("-guard", false), (Told(), second.IsRunning));
    }

    /// <summary>
    /// Overrides all three update hooks. Which of them are called depends on the options of the
    /// component, which are on unless the JSON turns them off.
    /// </summary>
    class Beats : UpdatedMonoStateComponent
    {
        protected override void OnFixedUpdate() => trace.Add("fixed");
        protected override void OnUpdate() => trace.Add("update");
        protected override void OnLateUpdate() => trace.Add("late");
    }

    [Theory]
    [InlineData("", "fixed update late")]
    [InlineData(""", "fixedUpdateEnabled": false, "lateUpdateEnabled": false""", "update")]
    public void A_state_only_gets_the_update_types_it_has_registered_for(string options, string expected)
    {
        var actor = Begin($$"""{ "type": "Beats" {{options}} }""");
        game.Frames(3, Clock.FixedStep);
        // Compares only the end of the trace, as many entries as expected has words. In the first
        // row these are the fixed, update and late of the last frame.
        Assert.Equal(expected, string.Join(' ', trace.TakeLast(expected.Split(' ').Length)));
        actor.StopIfNot();
        trace.Clear();
        game.Frames(3, Clock.FixedStep);
        Assert.Empty(trace);
    }

    /// <summary>
    /// The condition read by the helper states below. The constructor does not reset it, so a test
    /// that depends on it has to set it before it starts anything.
    /// </summary>
    static string flags = "";

    class SidewaysSwitch : ConditionalMultiState
    {
        [Authored] List<StateField> _states = [];
        protected override IEnumerable<TarvosDictionaryPair<StateField, Func<bool>>> OnGetStates() => PairsOf(_states);
        /// <summary>
        /// A condition holds while flags contains the name of its state, so "ab" makes both a and b
        /// true. The lambda reads flags at each call and so follows later changes.
        /// </summary>
        internal static IEnumerable<TarvosDictionaryPair<StateField, Func<bool>>> PairsOf(List<StateField> states) =>
            states.Select(
                state => new TarvosDictionaryPair<StateField, Func<bool>> { Key = state, Value = () => flags.Contains(state.State.name) });
    }

    /// <summary>
    /// Runs the first state in list order whose condition is true, so "ab" gives a alone, where
    /// SidewaysSwitch runs both.
    /// </summary>
    class FirstOfAll : OrderedBooleanFSM
    {
        [Authored] List<StateField> _states = [];
        protected override IEnumerable<TarvosDictionaryPair<StateField, Func<bool>>> OnGetStates() => SidewaysSwitch.PairsOf(_states);
    }

    /// <summary>
    /// Compares the whole value and not a part of it: "ab" equals neither a nor b, so the running
    /// child is exited and none takes its place.
    /// </summary>
    class ByWord : SwitchMonoStateComponent<string>
    {
        protected override string SwitchValue => flags;
        protected override bool EvaluateOnUpdate => true;
    }

    // For each step: the condition, followed by the states that are exited and entered because of it.
    [Theory]
    [InlineData("{ \"type\": \"SidewaysSwitch\", \"states\": [\"a\", \"b\"] }", "ab", "+a +b", "b", "-a", "", "-b", "")]
    [InlineData("{ \"type\": \"FirstOfAll\", \"states\": [\"a\", \"b\"] }", "ab", "+a", "b", "-a +b", "", "", "-b")]
    [InlineData("{ \"type\": \"ByWord\", \"setupPairs\": [{ \"Key\": \"a\", \"Value\": \"a\" }, { \"Key\": \"b\", \"Value\": \"b\" }] }",
        "a", "+a", "b", "-a +b", "ab", "-b", "")]
    public void Switching_states_run_the_child_whose_condition_is_true(string type, string first, string entered, string second,
        string then, string third, string last, string atStop)
    {
        flags = first;
        var actor = Begin(type + """
             ], "children": [{ "name": "a", "components": [{ "type": "Step", "Lasts": 9 }] }, { "name": "b", "components": [{ "type": "Step", "Lasts": 9 }]
            """ + "}");
        Assert.Equal(entered, Told());
        flags = second;
        game.Frames(3);
        Assert.Equal(then, Told());
        flags = third;
        game.Frames(3);
        Assert.Equal(last, Told());
        actor.StopIfNot();
        Assert.Equal(atStop, Told());
    }

    [Fact]
    public void A_switch_that_its_child_has_ended_does_not_go_on()
    {
        flags = "a";
        Begin("""
            { "type": "ByWord", "setupPairs": [{ "Key": "a", "Value": "a" }, { "Key": "b", "Value": "b" }] } ],
            "children": [{ "name": "a", "components": [{ "type": "Step", "StopsActor": true }] }, { "name": "b", "components": ["Step"] }
            """);
        // The child a stopped the actor during Begin, so the switch is over and must not answer a
        // value that would otherwise enter b.
        flags = "b";
        game.Frames(3);
        Assert.Equal("+a -a", Told());
    }

    /// <summary>
    /// Returns the trace so far and empties it, so each call covers what has happened since the
    /// last one.
    /// </summary>
    static string Told()
    {
        var text = string.Join(' ', trace);
        trace.Clear();
        return text;
    }

    [Fact]
    public void A_switch_follows_the_last_event_and_takes_no_notice_of_its_repetition()
    {
        Content.Load([ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Up", "Down"] }""")], typeof(Actor).Assembly);
        var actor = Begin("""
            { "type": "MultiEventBasedStateSwitch", "hasInitialState": true, "initialState": "b",
              "setup": [{ "Key": { "key": "Up", "address": "Context" }, "Value": "a" }, { "Key": { "key": "Down", "address": "Context" }, "Value": "b" }] } ],
            "children": [{ "name": "a", "components": [{ "type": "Step", "Lasts": 9 }] }, { "name": "b", "components": [{ "type": "Step", "Lasts": 9 }] }
            """);
        // The begin enters b. The first Down enters it afresh, as no event had chosen it yet; the
        // second Down repeats the last event and changes nothing; Up exits b and enters a.
        foreach (var key in new[] { "Down", "Down", "Up" }) EventRegistry.Raise(actor, key);
        Assert.Equal("+b -b +b -b +a", Told());
        actor.StopIfNot();
        // After the stop the event must not reach the switch, so the trace holds the exit of a and
        // nothing more.
        EventRegistry.Raise(actor, "Down");
        Assert.Equal("-a", Told());
    }

    class Rooms : Component { public StateField Field = StateField.Optional(); public NorqState Record = new(); }

    /// <summary>
    /// The column field is the name expected from Field, where Rooms stands for a placeholder named
    /// Empty. A record that is empty or null leaves Record out of both the JSON and the checks.
    /// </summary>
    [Theory]
    [InlineData("{}", "Rooms", "")]
    [InlineData("{ \"isImmediate\": true, \"emptyName\": \"Hall\" }", "Hall", "")]
    [InlineData("\"a\"", "a", "a")]
    [InlineData("{ \"asset\": \"Idle\" }", "Idle", "Idle")]
    [InlineData("{ \"useTransform\": true, \"stateTransform\": \"b\" }", "b", null)]
    [InlineData("{ \"retrieveByStateKey\": true, \"retrievalKey\": \"two\", \"retrieveTransform\": \"b\" }", "b", null)]
    public void A_reference_leads_to_its_state_or_to_a_placeholder(string written, string field, string? record)
    {
        Content.Load([ContentFile.FromText("Idle.json", """{ "type": "EmptySOActorState" }"""), ContentFile.FromText("A.json", $$"""
            { "blueprint": { "components": [{ "type": "Rooms", "Field": {{written}} {{(record is null or "" ? "" : $", \"Record\": {written}")}} }], "children": [
                { "name": "a", "components": ["EmptyState"] }, { "name": "b", "components": [{ "type": "EmptyState", "stateKey": "one" }, { "type": "EmptyState", "stateKey": "two" }] }] } }
            """)], typeof(Actor).Assembly, typeof(StateTests).Assembly);
        var rooms = Objects.Clone(Assets.Find<SceneObject>("A")!).GetComponent<Rooms>()!;
        var state = rooms.Field.State;
        Assert.Equal(field == "Rooms" ? "Empty" : field, state.name);
        // Asked again, the field must give the same object, even if that is a placeholder.
        Assert.Same(state, rooms.Field.State);
        // Both states on b share the name of their object, so only the state key shows that the
        // second one was picked.
        if (written.Contains("two")) Assert.Equal("two", ((MonoStateComponent)state).StateKey);
        if (!string.IsNullOrEmpty(record)) Assert.Equal(record, rooms.Record.State.name);
    }

    class Watch : StateMachineComponent
    {
        [RunTime] public List<int> Frames = [];
        protected override void OnAfterEvaluate() => Frames.Add(Clock.Frame);
    }

    [Fact]
    public void A_machine_is_asked_at_its_intervals_and_can_run_inside_another_one()
    {
        var actor = Begin("""
            { "type": "Watch", "evaluateWaitTime": 0.5, "machine": { "graph": { "InitialState": "Inner" } } } ],
            "children": [{ "name": "Inner", "components": [{ "type": "StateMachineComponent", "machine": { "graph": { "InitialState": "Step" } } }],
                "children": [{ "name": "Step", "components": [{ "type": "Step", "Lasts": 9 }] }] }
            """);
        // The wait of 0.5 equals four frames of 0.125, and the evaluations come five frames apart,
        // so 12 frames hold three of them. Both numbers are exact in binary, so rounding cannot
        // shift the count.
        game.Frames(12, 0.125f);
        var first = actor.GetComponentInChildren<Watch>()!.Frames;
        // Frame numbers are taken relative to the first evaluation, so the test does not depend on
        // where the clock stood.
        Assert.Equal([0, 5, 10], first.Select(frame => frame - first[0]));
        actor.StopIfNot();
        // Step sits two machines deep, so this shows that the begin and the stop both pass through
        // the inner machine.
        Assert.Equal("+Step -Step", Told());
    }

    /// <summary>
    /// The function next is asked at each evaluation and returns the id of the state to go to, or
    /// an empty string to stay.
    /// </summary>
    class Light(string name, Func<string> next) : LightState<string>(name)
    {
        public override void OnEnter() => trace.Add("+" + UniqueID);
        public override void OnExit() => trace.Add("-" + UniqueID);
        public override string EvaluateTransition() => next();
    }

    class Alarm : LightAnyStateSwitch<string> { public override string EvaluateTransition() => flags == "fire" ? "Out" : ""; }

    [Fact]
    public void A_light_state_machine_checks_global_transitions_before_those_of_the_state()
    {
        flags = "";
        Light walk = new("Walk", () => flags == "tired" ? "Rest" : flags == "lost" ? "Nowhere" : ""), rest = new("Rest", () => ""),
            outside = new("Out", () => "");
        var machine = new LightStateMachine<string>("", walk, [new Alarm()], [rest, outside]);
        machine.onStateChanged += (from, to) => trace.Add($"{from}>{to}");
        // The empty word moves nothing. "lost" names Nowhere, which is not among the states, so
        // Walk stays. "tired" leads to Rest, and "fire" leads to Out through Alarm, although Rest
        // itself asks for no change. onStateChanged comes after both the exit and the entry.
        foreach (var word in new[] { "", "lost", "tired", "fire" })
        {
            flags = word;
            machine.Update();
        }
        Assert.Equal("+Walk -Walk +Rest Walk>Rest -Rest +Out Rest>Out", Told());

        var owner = new StateMachine<string>("door");
        State<string> open = new(owner, "open"), shut = new(owner, "shut");
        // The condition receives the machine and can read its Owner. The second edge has no
        // condition and leads from open back to itself.
        owner.AddTransition(new(open, shut, machine => machine.Owner == "door"));
        owner.AddTransition(new(open, open));
        owner.Start(open);
        // The edges count only after Initialize: this Update leaves the machine in open, and the
        // next one moves it to shut.
        owner.Update();
        Assert.Same(open, owner.CurrentState);
        owner.Initialize();
        owner.Update();
        Assert.Same(shut, owner.CurrentState);
    }
}
