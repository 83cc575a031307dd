/*
 * Runs small states on a test unit and checks what each does on entering, while running and on
 * leaving. Most tests pass the states to Unit as JSON, which hands back a unit that is already
 * running, and then stop it to see what is undone. Others enter a state on a child by hand, to
 * choose the moment at which it finishes. Data sets and events of the unit serve as inputs, and
 * child objects show the results.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class SmallStateTests : Yard
{
    /// <summary>
    /// The children start as Run, Look, A, B. Index 1 moves Run behind Look, and 5 lies beyond the
    /// last index, 3, so Run simply ends up last.
    /// </summary>
    [Theory]
    [InlineData(0, "Run")]
    [InlineData(1, "Look Run")]
    [InlineData(5, "Look A B Run")]
    public void A_thing_moves_among_its_siblings_and_back(int index, string order)
    {
        var unit = Unit($$"""
            { "type": "SetSiblingIndexState", "transform": "Run", "siblingIndex": {{index}}, "resetDefaultOnExit": true },
            { "type": "SetLocalPositionState", "setTransform": "Look", "localPosition": [1, 2, 0], "resetOnExit": true }
            """, children: """{ "name": "A" }, { "name": "B" }""");
        var look = unit.transform.Find("Look")!;
        // Moving the whole unit must not disturb Look, because its position of (1, 2, 0) is
        // relative to the parent.
        unit.transform.Position = new(9, 9, 0);
        Assert.StartsWith(order, Order());
        Assert.Equal(new(1, 2, 0), look.LocalPosition);
        unit.StopIfNot();
        // Both states have their reset flag set, so stopping restores the old order and the old
        // position.
        Assert.Equal("Run Look A B", Order());
        Assert.Equal(Vector3.Zero, look.LocalPosition);

        string Order() => string.Join(' ', unit.transform.Children.ToArray().Select(child => child.name));
    }

    [Fact]
    public void A_switch_leads_to_one_of_two_states_and_is_off_afterwards()
    {
        // The manifest's starting value of true selects On. The state machine keeps watching the
        // value while it runs, so a change to false swaps the states at once, without a frame.
        var unit = Unit("""{ "type": "BoolDatasetSM", "trueState": "On", "falseState": "Off" }""",
            """{ "type": "BrixBoolManifest", "boolVar": { "value": true } }""",
            """{ "name": "On", "components": ["EmptyState"] }, { "name": "Off", "components": ["EmptyState"] }""");
        var isOn = unit.GetDataSet<IVar<bool>>();
        Assert.Equal((true, false), Running());
        isOn.Value = false;
        Assert.Equal((false, true), Running());
        // The value is true right before the stop, so the false found afterwards comes from
        // leaving the state machine.
        isOn.Value = true;
        unit.StopIfNot();
        Assert.Equal((false, false, false), (isOn.Value, Running().Item1, Running().Item2));

        (bool, bool) Running() => (Runs("On"), Runs("Off"));
        bool Runs(string name) => unit.transform.Find(name)!.GetComponent<EmptyState>()!.IsRunning;
    }

    [Fact]
    public void An_actor_stops_a_frame_after_what_it_waited_for()
    {
        // The awaited state finishes on entering, while the unit is still beginning. The unit must
        // nevertheless be running when Unit returns; the stop follows within the next two frames.
        var unit = Unit("""{ "type": "EmptyState", "finishOnEnter": true }, { "type": "StopActorOnStateFinishedState", "state": "Run/EmptyState#2" }""");
        Assert.True(unit.IsRunning);
        game.Frames(2);
        Assert.False(unit.IsRunning);
    }

    [Fact]
    public void An_actor_is_finished_when_all_states_of_a_group_are()
    {
        var unit = Unit(children: """
            { "name": "Tasks", "components": ["GOMultiState", "State_FinishActorOnMultiStateFinish", { "type": "EmptyState", "finishOnEnter": true }] }
            """);
        var tasks = unit.GetComponentInChildren<GOMultiState>()!;
        // Nothing else starts this group, so the test initializes it, without a parent, and enters
        // it. Its EmptyState finishes on entering, and the actor ends in that same call: no frame
        // passes before the check.
        tasks.Initialize(null);
        tasks.CheckoutEnter(unit);
        Assert.False(unit.IsRunning);
    }

    [Fact]
    public void An_actor_brings_others_along_and_stops_with_a_state()
    {
        // Three states share the work: one initializes Helper with the unit as its user, one
        // begins Panel together with the unit and links it, and one stops the unit when the state
        // on Task finishes. Task lies outside the running states, so nothing happens until the
        // test enters it.
        var unit = Unit("""
            { "type": "State_InitializeActors", "mainBehaviours": ["/Helper"], "setAsUser": true },
            { "type": "BeginAndLinkToggleAblesState", "linked": ["/Panel"] },
            { "type": "StopMainOnStateFinished", "state": "/Task/EmptyState" }
            """, "\"ToggleableGroupManifest\",", """
            { "name": "Helper", "components": ["CoreActor"] }, { "name": "Panel", "components": ["ToggleableActor", { "type": "GOIDDefiner", "id": "Panel" }] },
            { "name": "Task", "components": [{ "type": "EmptyState", "finishOnEnter": true }] }
            """);
        var (helper, panel) = (unit.transform.Find("Helper")!.GetComponent<CoreActor>()!, unit.GetComponentInChildren<ToggleableActor>()!);
        var group = unit.GetDataSet<ToggleableGroupDataSet>();
        // Helper is initialized but not begun; that remains up to its user.
        Assert.Equal((true, false, unit), (helper.IsInitialized, helper.IsRunning, helper.UserActor));
        Assert.True(panel.IsRunning);
        // A linked actor is listed in the unit's toggleable group for as long as the unit runs,
        // and has to be gone from it after the stop.
        Assert.Contains(panel.sceneObject, group.Toggleables);

        unit.transform.Find("Task")!.GetComponent<EmptyState>()!.CheckoutEnter(unit);
        Assert.False(unit.IsRunning || panel.IsRunning);
        Assert.DoesNotContain(panel.sceneObject, group.Toggleables);
    }

    [Fact]
    public void A_state_that_ends_saves_the_actor_and_stops_another_one()
    {
        var unit = Unit("""{ "type": "State_StopActorOnExit", "actor": "/Helper" }, "State_SaveContextOnExit" """, children: """
            { "name": "Helper", "components": ["CoreActor"] }
            """);
        var (helper, saves) = (unit.transform.Find("Helper")!.GetComponent<CoreActor>()!, 0);
        // The handler is added after the unit has begun, so the count covers the stop alone.
        // Helper is begun by hand, for otherwise there would be nothing to stop.
        unit.onRequestSaveData += _ => saves++;
        helper.InitializeIfNot();
        helper.BeginIfNot();
        unit.StopIfNot();
        Assert.Equal((false, 1), (helper.IsRunning, saves));
    }

    [Fact]
    public void Looks_and_bodies_change_while_a_state_runs()
    {
        // Figure, Dancer and Sheet start with their components disabled, so each true value seen
        // later is the work of a state. The state for Dancer names the Animator, but the check
        // looks at the AnimationPlayer beside it.
        var unit = Unit("""
            { "type": "EnEnableAnimatorOnEnterState", "animator": "/Figure/Animator" }, { "type": "EnableAnimatorOnEnterState", "animator": "/Dancer/Animator" },
            { "type": "EnEnableCanvas", "canvas": "/Sheet", "activate": true, "deactivateOnExit": true },
            { "type": "EnSetTextFromIntVarState", "textMesh": "/Sheet/Text", "prefix": "Level " },
            { "type": "State_ChangeRb2DState", "enterType": "Kinematic", "exitType": "Static", "returnToInitialOnExit": true }
            """, """{ "type": "BrixIntegerManifest", "value": 3 },""", """
            { "name": "Figure", "components": [{ "type": "Animator", "enabled": false }] },
            { "name": "Dancer", "components": [{ "type": "Animator", "enabled": false }, { "type": "AnimationPlayer", "enabled": false }] },
            { "name": "Sheet", "components": [{ "type": "Canvas", "enabled": false }],
              "children": [{ "name": "Text", "rect": "Fill", "components": ["Label"] }] }
            """);
        var text = unit.GetComponentInChildren<Label>()!;
        Assert.Equal((true, true, true, BodyType.Kinematic, "Level 3"), Seen());
        // The text follows the number while the state runs, so it shows 4. The 5 arrives after the
        // stop and must not reach the label.
        unit.GetDataSet<IVar<int>>().Value = 4;
        unit.StopIfNot();
        unit.GetDataSet<IVar<int>>().Value = 5;
        // The body is Dynamic again although exitType says Static: returning to the initial type
        // takes precedence.
        Assert.Equal((false, false, false, BodyType.Dynamic, "Level 4"), Seen());

        (bool, bool, bool, BodyType, string) Seen() =>
            (unit.GetComponentInChildren<Animator>()!.enabled, unit.GetComponentInChildren<AnimationPlayer>()!.enabled,
                unit.GetComponentInChildren<Canvas>()!.enabled, unit.GetComponent<Body>()!.Type, text.Text);
    }

    /// <summary>
    /// Counts how often the unit's data is asked to save; it stores nothing.
    /// </summary>
    class Ledger : DataSet
    {
        [RunTime] public int Saves;
        public override void SaveData(string? category) => Saves++;
    }

    /// <summary>
    /// One state listens to plain events, the other to sequenced operations. The test triggers both
    /// kinds under the same key, and one save in total shows that each state answers to its own
    /// kind.
    /// </summary>
    [Theory]
    [InlineData("State_SaveContextOnEvent")]
    [InlineData("State_SaveContextOnDelegationEvent")]
    public void An_actor_saves_at_an_event_while_the_state_runs(string state)
    {
        var unit = Unit($$"""{ "type": "{{state}}", "saveEvent": { "key": "Save" } }""",
            others: [ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Save"] }""")]);
        var ledger = new Ledger { IsPersistent = true };
        unit.SetDataSet(ledger);
        var ends = 0;
        // The first round meets a running unit, the second a stopped one. The save must therefore
        // happen once, while the sequenced operation reports its end both times, with or without a
        // listener.
        for (var i = 0; i < 2; i++)
        {
            EventRegistry.Raise(unit, "Save");
            AsyncEventOperationRegistry.TryStartSequenced(unit, "Save", _ => ends++);
            unit.StopIfNot();
        }
        Assert.Equal((1, 2), (ledger.Saves, ends));
    }
}
