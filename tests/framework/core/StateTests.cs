namespace Norvane.Tests;

public class StateTests : IDisposable
{
    readonly HeadlessHost game = new();
    static readonly List<string> trace = [];

    public StateTests()
    {
        trace.Clear();
        Log.ToConsole = false;
    }

    public void Dispose() => game.Dispose();

    class Step : MonoStateComponent
    {
        public float Lasts;
        public bool StopsActor;
        public bool IsDone;
        float left;

        protected override void OnEnter()
        {
            trace.Add("+" + Label);
            left = Lasts;
            if (StopsActor) Actor.StopIfNot();
            else if (Lasts == 0) FinishIfNot();
            else RegisterUpdate(UpdateMode.Update, () => { if ((left -= Clock.Delta) <= 0 || IsDone) FinishIfNot(); });
        }

        protected override void OnExit() => trace.Add("-" + Label);
        public string Label => StateKey == "" ? name : StateKey;
    }

    class SM_Lamp : MoldedStateMachineComponent
    {
        [Authored] StateField _off = new(), _on = new(), _broken = new();
        [RunTime] public bool IsOn, IsBroken;
        protected override StateField InitialState => _off;

        protected override void OnRequireAddTransitions()
        {
            AddAnyCallbackTransition(_broken, () => IsBroken);
            AddCallbackTransition(_off, _on, () => IsOn);
            AddCallbackTransition(_on, _off, () => !IsOn);
        }
    }

    class Ready : ActorStateTransition { protected override bool OnEvaluate(IActor actor) => true; }

    static CoreActor Begin(string running)
    {
        Content.Load([ContentFile.FromText("A.json", $$"""
            { "blueprint": { "components": [{ "type": "CoreActor", "beginOnEnabled": true, "onEnableBeginDelayedFrame": 0, "running": "Run" }],
              "children": [{ "name": "Run", "components": [{{running}}] }] } }
            """)], typeof(Actor).Assembly, typeof(StateTests).Assembly);
        return Objects.Clone(Assets.Find<SceneObject>("A")!).GetComponent<CoreActor>()!;
    }

    const string twoSteps = """{ "type": "Step", "stateKey": "a", "Lasts": 0.04 }, { "type": "Step", "stateKey": "b" }""";

    [Theory]
    [InlineData("""{ "type": "GOMultiState" }""", "+a +b", "+a +b -a -b")]
    [InlineData("""{ "type": "SequencedMultiState" }""", "+a", "+a +b -a -b")]                                                  // finished children run on to the end
    [InlineData("""{ "type": "SequencedMultiState", "looping": true, "loopCooldown": 10 }""", "+a", "+a -a +b -b")]
    public void Composites_run_the_states_beside_them(string composite, string atOnce, string inAll)
    {
        var actor = Begin($"{composite}, {twoSteps}");
        Assert.Equal(atOnce, string.Join(' ', trace));
        game.Frames(8);
        actor.StopIfNot();
        Assert.Equal(inAll, string.Join(' ', trace));
        actor.BeginIfNot();
        Assert.Equal(atOnce, string.Join(' ', trace[inAll.Split(' ').Length..]));
    }

    [Fact]
    public void A_state_that_stops_its_actor_leaves_nothing_running()
    {
        var actor = Begin("""{ "type": "MultiStateComponent" }, { "type": "Step", "stateKey": "a", "StopsActor": true }, { "type": "Step", "stateKey": "b", "Lasts": 1 }""");
        Assert.False(actor.IsRunning);
        game.Frames(3);
        Assert.Equal("+a -a", string.Join(' ', trace));
    }

    [Fact]
    public void A_machine_switches_by_its_conditions_and_the_one_from_any_state_wins()
    {
        var actor = Begin("""
            { "type": "SM_Lamp", "off": "Off", "on": "On", "broken": "Broken" } ],
            "children": [ { "name": "Off", "components": [{ "type": "Step", "Lasts": 9 }] },
                          { "name": "On", "components": [{ "type": "Step", "Lasts": 9 }] },
                          { "name": "Broken", "components": ["Step"] }
            """);
        var lamp = actor.GetComponentInChildren<SM_Lamp>()!;
        lamp.IsOn = true;
        game.Frames(2);
        lamp.IsBroken = true;
        game.Frames(2);
        actor.StopIfNot();
        Assert.Equal("+Off -Off +On -On +Broken -Broken", string.Join(' ', trace));
        Assert.False(lamp.StateMachine.IsRunning);
    }

    [Fact]
    public void A_circle_of_states_that_all_leave_at_once_is_cut()
    {
        var machine = new ActorStateMachine();
        AmbrelEmptyState a = new(true, "a"), b = new(true, "b");
        machine.AddFinishTransition(a, b);
        machine.AddFinishTransition(b, a);
        machine.Initialize([], null);
        machine.Start(new SceneObject("actor").AddComponent<CoreActor>(), a);
        Assert.True(machine.IsRunning);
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
        machine.Initialize([new() { FromState = first, ToState = second, Transition = new() { Transition = trigger } },
            new() { FromState = second, ToState = first, Transition = new() { Transition = DataAsset.Make<Ready>() } }], pool);
        var actor = new SceneObject("actor").AddComponent<CoreActor>();
        List<string> switches = [];
        machine.onStateTransition += (from, to, _) => switches.Add($"{from?.RealReference.name}>{to.RealReference.name}");
        machine.Start(actor, first);
        machine.EvaluateTransitions();
        Assert.NotSame(first, machine.CurrentState);
        machine.PrimeTrigger(trigger);
        machine.EvaluateTransitions();
        Assert.Equal([">first", "first>second", "second>first"], switches);
        machine.Finish();
        Assert.False(machine.ContainsTrigger(trigger));
    }
}
