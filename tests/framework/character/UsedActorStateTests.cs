namespace Norvane.Tests;

/// <summary>A boss with hands and legs, and workers that occupy them.</summary>
public class UsedActorStateTests : Workshop
{
    const string slots = """ { "type": "OccupiableSlotManifest" }, """;
    const string rules = """ "GOMultiState", "TarvosDMRSlotValidatorState", "TarvosDMRSlotOccupyAndReleaseState", "TarvosTestMindState" """;

    class FillIn : MonoStateComponent
    {
        protected override void OnEnter() => trace.Add("+" + name);
        protected override void OnExit() => trace.Add("-" + name);
    }

    class Tool : MBDataSetManifest
    {
        [Authored] DSInstaller<RefVar<SceneObject?>> _tool = new();

        public override void OnInstallManifestData(IActor? actor) => _tool.InstallField(actor);
    }

    static ContentFile Worker(string name, string slots, string states = "", string children = "") =>
        ContentFile.FromText(name + ".json", $$"""
        { "blueprint": {
            "components": [{ "type": "CoreActor", "running": "Work", "stopActions": "ReturnPool", "poolMember": "." }, "GOPoolMember", "CoreManifest",
              { "type": "SlotOccupierManifest", "occupiedSlots": [{{slots}}] }],
            "children": [{ "name": "Work", "components": ["GOMultiState", { "type": "Job", "Lasts": -1 } {{states}}] } {{children}}] } }
        """);

    static readonly ContentFile[] workers =
    [
        ContentFile.FromText("slots.json", """{ "list": "GenericKey", "assets": ["Hands", "Legs", "Busy", "Chain", "Input"] }"""),
        // Walking swings the arms, if they are free.
        Worker("Walk", """{ "slot": "Hands", "IsOptional": true }, { "slot": "Legs", "Priority": 1 }""", """
            , { "type": "TarvosOnReleaseSlotTryReOccupyState", "slotDataSet": { "address": "ContextUser" } },
            { "type": "TarvosRunStateIfSlotOccupiedState", "slotDataSet": { "address": "ContextUser" }, "availableSetups": [{ "Slots": ["Hands", "Legs"], "StateField": "StiffArms" }] }
            """, """, { "name": "StiffArms", "components": ["FillIn"] }"""),
        Worker("Dig", """{ "slot": "Hands", "Priority": 2 }"""),
        Worker("Hammer", """{ "slot": "Hands", "Priority": 2 }"""),
        Worker("Wave", """{ "slot": "Hands", "Priority": 1 }"""),
    ];

    CoreActor Body(string states = rules, string children = "", string components = "")
    {
        var boss = Boss(states, children, slots + components
            + """ { "type": "ConfiguredUpdateHandler", "updateConfiguration": ["Input"], "initializeAtAwake": true }, """, workers);
        boss.ConfiguredUpdateHandler = boss.GetComponent<ConfiguredUpdateHandler>();
        boss.BeginIfNot();
        return boss;
    }

    [Fact]
    public void A_worker_displaces_equals_and_cannot_displace_stronger_ones()
    {
        var boss = Body();
        var staff = boss.GetDataSet<ActorUserDataSet>();
        staff.onActorCancelled += args => trace.Add(args.EventID!);
        boss.StartAnActor(Blueprint("Dig"));
        Assert.Null(boss.StartAnActor(Blueprint("Wave")));
        var hammer = boss.StartAnActor(Blueprint("Hammer"))!;
        Assert.Equal("+Dig CancelForOverride -Dig +Hammer", Traced());

        hammer.CheckoutFinished("Done");
        boss.StartAnActor(Blueprint("Wave"));
        boss.StartAnActor(Blueprint("Short"));    // occupies nothing
        Assert.Equal("-Hammer +Wave +Short", Traced());

        boss.GetComponentInChildren<TarvosTestMindState>()!.CancelAllOccupiers();
        Assert.Equal("Testing -Wave", Traced());
        Assert.Empty(boss.GetDataSet<OccupiableSlotDataSet>().OccupierList);
    }

    [Fact]
    public void A_worker_fills_in_for_a_slot_until_it_gets_it()
    {
        var boss = Body();
        var dig = boss.StartAnActor(Blueprint("Dig"))!;
        var walk = boss.StartAnActor(Blueprint("Walk"))!;
        Assert.Equal("+Dig +Walk +StiffArms", Traced());
        dig.CheckoutFinished("Done");
        Assert.Equal("-StiffArms -Dig", Traced());
        Assert.True(boss.GetDataSet<OccupiableSlotDataSet>()
            .IsSlotOccupiedByOccupier(Assets.Find<GenericKey>("Hands")!, walk.GetDataSet<SlotOccupierDataSet>()));

        // When it releases its own slots, it must not occupy them again.
        walk.CheckoutFinished("Done");
        Assert.Empty(boss.GetDataSet<OccupiableSlotDataSet>().OccupierList);
    }

    [Fact]
    public void The_worker_in_a_variable_is_replaced_with_it_and_outlives_the_state()
    {
        var boss = Body(""" "TarvosDMRBlueprintStarterState" """, components: """ "Tool", """);
        var tool = boss.GetVariable<SceneObject?>();
        tool.Value = Blueprint("Dig");
        tool.Value = Blueprint("Hammer");
        Assert.Equal("+Dig -Dig +Hammer", Traced());
        var state = boss.GetComponentInChildren<TarvosDMRBlueprintStarterState>()!;
        state.CheckoutExit();
        tool.Value = null;
        Assert.Equal("", Traced());
        tool.Value = Blueprint("Dig");
        state.CheckoutEnter(boss);
        tool.Value = null;
        Assert.Equal("+Dig -Dig", Traced());
    }

    [Fact]
    public void Workers_run_for_as_long_as_their_state_does()
    {
        const string events = """ "requestStartMain": "Hire", "requestStopMain": "Dismiss" """;
        var boss = Boss($$"""
            "GOMultiState",
            { "type": "DMRSimpleRunBlueprintState", "requester": { {{events}} }, "blueprint": "Dig" },
            { "type": "DMRSimpleRunBlueprintState", "isOptional": true },
            { "type": "State_DMRSimpleRunBlueprintList", {{events}}, "runPacks": [{ "blueprint": "Hammer" }, { "getActorsFromParent": true, "parent": "Crew" }] }
            """, """, { "name": "Crew", "children": [{ "name": "Ann", "blueprint": "Walk" }, { "name": "Bob", "blueprint": "Wave" }] }""",
            slots, workers);
        var staff = boss.GetDataSet<ActorUserDataSet>();
        boss.BeginIfNot();
        Assert.Equal(4, staff.RunningList.Count);
        // The workers were started below their parent object and have moved to the boss.
        foreach (var state in boss.GetComponentsInChildren<MonoStateComponent>()
            .Where(state => state is DMRSimpleRunBlueprintState or State_DMRSimpleRunBlueprintList)) state.CheckoutExit();
        Assert.Equal(0, staff.RunningList.Count);
    }

    [Fact]
    public void Repeated_presses_start_the_abilities_of_a_combo_in_order()
    {
        var boss = Body("""
            "GOMultiState", "TarvosDMRSlotOccupyAndReleaseState",
            { "type": "TarvosSimplePlayerAbilityInput", "inputName": "Fire1", "inputUpdate": "Input", "abilityBlueprints": ["Dig", "Hammer"],
              "isBusyUsingAbilityCheck": { "tag": "Busy" }, "allowChainCheck": { "tag": "Chain" } }
            """);
        Assert.Equal("+Dig", Press());
        boss.AddTag("Busy");
        Assert.Equal("", Press());
        boss.AddTag("Chain");
        Assert.Equal("-Dig +Hammer", Press());
        Assert.Equal("-Hammer +Dig", Press());
        boss.RemoveTag("Busy");
        Assert.Equal("-Dig +Dig", Press());

        string Press()
        {
            Devices.Set(MouseButton.Left, true);
            game.Frames(2);
            Devices.Set(MouseButton.Left, false);
            game.Frames(2);
            return Traced();
        }
    }
}
