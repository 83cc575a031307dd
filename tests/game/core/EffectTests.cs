/*
 * Checks the life of an effect, from being accepted or refused by its target to undoing its
 * changes and being reused from the pool. Effect writes a blueprint whose Run state leads to
 * Passed or Denied, and Apply puts a copy of it on a target. Tell states and event handlers write
 * into the shared list told, which Told reads and empties, so an assertion on it covers just what
 * happened since the last reading. The constructor clears that list and registers a new pool
 * before each test case. The delegation test stands apart and needs no actor.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class EffectTests : Yard
{
    const string takesEffects = """
        "EffectApplyAbleManifest", { "type": "AttributeHandleManifest", "useSuperClass": true, "superClass": { "current": 100, "max": 100 } },
        """;

    /// <summary>
    /// Static because Tell components are created from content by their type name and hold no
    /// reference to the test object.
    /// </summary>
    static readonly List<string> told = [];

    public EffectTests()
    {
        told.Clear();
        GlobalDataSets.SetDataSet<IGOPool>(new SceneObject("Pools").AddComponent<PMDefaultHandledSceneObjectPool>());
    }

    /// <summary>
    /// Writes the name of the scene object it sits on, so entering the state "Passed" appears as
    /// "+Passed" and leaving it as "-Passed".
    /// </summary>
    class Tell : MonoStateComponent
    {
        protected override void OnEnter() => told.Add("+" + name);
        protected override void OnExit() => told.Add("-" + name);
    }

    static string Told()
    {
        var text = string.Join(' ', told);
        told.Clear();
        return text;
    }

    /// <summary>Creates an effect "Effect" under the key "Kind" that runs the given states on its target.</summary>
    static ContentFile[] Effect(string states, string components = "") =>
        [ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Kind", "Stunned"] }"""),
         ContentFile.FromText("Effect.json", $$"""
            { "blueprint": {
                "components": [{ "type": "CoreActor", "running": "Run", "stopActions": "ReturnPool", "poolMember": "." }, "GOPoolMember",
                    { "type": "EffectApplierManifest", "EffectGK": ["Kind"] }, {{components}} ],
                "children": [
                    { "name": "Run", "components": [{ "type": "EffectApplierSM", "effectPassed": "Passed", "effectDenied": "Denied" }] },
                    { "name": "Passed", "components": ["MultiStateComponent", {{states}}] },
                    { "name": "Denied", "components": ["Tell"] }] } }
            """)];

    /// <summary>
    /// The target also stands in for both other actors. TryAddEffect gives null for an actor that
    /// cannot take effects, so this helper is only for targets built with takesEffects.
    /// </summary>
    static IActor Apply(IActor target, float duration = 0) =>
        target.TryAddEffect(target, target, Assets.Find<SceneObject>("Effect")!, duration, beginEffect: true, setParentOnEnter: true,
            snapPosRotToParent: true)!;

    static INumericAttribute Health(IActor unit) => unit.GetDataSet<INumericAttribute>();

    [Fact]
    public void An_effect_works_until_its_time_is_over_or_its_target_stops()
    {
        var unit = Unit(components: takesEffects, others: Effect(""" "Tell" """));
        var effects = unit.GetDataSet<EffectApplyAbleDataset>();
        effects.onEffectAdded += _ => told.Add("added");
        effects.onEffectRemoved += _ => told.Add("removed");

        Assert.False(Apply(unit).IsRunning);
        // With a duration of 0 the whole life passes within the call. The target hears of the
        // effect before its state enters, and of the removal before the state exits.
        Assert.Equal("added +Passed removed -Passed", Told());

        // A reused effect that was interrupted gets its full duration again.
        var effect = Apply(unit, 1);
        game.Seconds(0.7f);
        unit.StopIfNot();
        Assert.False(effect.IsRunning);
        var other = Place(3);
        // Stopping the first target returned the copy to the pool, so the next application has to
        // hand out the same object.
        Assert.Same(effect, Apply(other, 1));
        Assert.Equal(other.transform, effect.transform.Parent);
        // A clock carried over from the first target would run out after another 0.3 seconds. The
        // effect still runs after 0.7 and is over by 1.1.
        game.Seconds(0.7f);
        Assert.True(effect.IsRunning);
        game.Seconds(0.4f);
        Assert.False(effect.IsRunning);
        Assert.Empty(errors);
    }

    [Fact]
    public void A_handler_of_the_target_can_refuse_an_effect()
    {
        var unit = Unit(components: takesEffects, others: Effect(""" "Tell" """));
        var effects = unit.GetDataSet<EffectApplyAbleDataset>();
        effects.onEffectAdded += _ => told.Add("added");
        // Handlers are asked in order until one refuses: the second gate ends the questioning, so
        // "asked Kind" appears twice and not three times. "added" is missing too, as a refused
        // effect is never announced to the target.
        effects.ActiveHandlers.AddRange([new Gate(true), new Gate(false), new Gate(true)]);
        Assert.False(Apply(unit, 1).IsRunning);
        Assert.Equal("asked Kind asked Kind +Denied -Denied", Told());
        // An actor without the effect dataset yields null, which differs from a refusal: that
        // returns an effect which has already stopped.
        Assert.Null(new SceneObject("Stone").AddComponent<StatelessActor>()
            .TryAddEffect(unit, unit, Assets.Find<SceneObject>("Effect")!, true, true, true));
    }

    /// <summary>
    /// Records the tags of the effect it is asked about, which shows that the key from EffectGK is
    /// in place before the handlers decide.
    /// </summary>
    class Gate(bool opens) : IEffectApplierHandler
    {
        public bool HandleEffect(IActor effectActor)
        {
            told.Add("asked " + string.Join(',', effectActor.Tags));
            return opens;
        }
    }

    [Fact]
    public void A_lethal_effect_is_at_once_free_for_the_next_target()
    {
        // The order of states matters for the expected text: the damage comes first and Tell last,
        // so an effect that kills its target on entering has not reached Tell yet.
        var unit = Unit(components: takesEffects, others: Effect(""" "FloatApplierState", "State_EffectTimer", "Tell" """,
            """ { "type": "FloatEffectApplierManifest", "Value": -100 }, """));
        var next = Place(3);
        // Lifted above the maximum of 100, the second target survives the same 100 damage with 50
        // left.
        Health(next).SetCurrentOverflowing(150);
        // When the first target dies, the same copy is applied to the second one while it is still starting.
        IActor? second = null;
        // Runs inside the outer Apply: stopping the unit frees the copy, and the nested Apply
        // takes it straight from the pool.
        Health(unit).onMinimumReached += (_, _, _) =>
        {
            unit.StopIfNot();
            second = Apply(next);
        };
        // Arguments are evaluated from left to right, so the handler has already set second when
        // it is read.
        Assert.Same(Apply(unit), second);
        // A single "+Passed" means that the interrupted first run did not go on to its remaining
        // states after the copy had moved to the second target.
        Assert.Equal((0f, 50f, "+Passed"), (Health(unit).Current, Health(next).Current, Told()));
        Assert.Empty(unit.GetDataSet<EffectApplyAbleDataset>().ActiveEffects.Values.SelectMany(list => list));
        // State_EffectTimer keeps the effect for about a second, counted for the second target: it
        // runs at 0.9 seconds and has ended at 1.1.
        game.Seconds(0.9f);
        Assert.True(second!.IsRunning);
        game.Seconds(0.2f);
        Assert.False(second.IsRunning);
        Assert.Empty(errors);
    }

    [Fact]
    public void All_effects_of_a_kind_can_be_removed_even_if_one_ends_another()
    {
        var unit = Unit(components: takesEffects, others: Effect(""" "Tell" """));
        var running = new[] { Apply(unit, 9), Apply(unit, 9), Apply(unit, 9) };
        // Stopping the third effect also stops the first, so the collection changes while
        // RemoveAllTypeOfEffects is working through it.
        running[2].onActorStop += _ => running[0].StopIfNot();
        unit.GetDataSet<EffectApplyAbleDataset>().RemoveAllTypeOfEffects(Assets.Find<GenericKey>("Kind")!);
        Assert.All(running, effect => Assert.False(effect.IsRunning));
        Assert.Empty(errors);
    }

    /// <summary>
    /// Prints its name only while it may act, so joining the texts of several turns shows which of
    /// them are active.
    /// </summary>
    class Turn(string name, int priority) : SimpleDelegationObject(priority)
    {
        public override string ToString() => CanDelegate ? name : "";
    }

    /// <summary>
    /// In parallel, A, B and the late C are active together and drop out one by one. In sequence, B
    /// goes first with priority 5, then C with the same priority but registered later, and A with
    /// priority 1 comes last.
    /// </summary>
    [Theory]
    [InlineData(false, "ABC", "BC", "C", "")]
    [InlineData(true, "B", "C", "A", "")]   // by priority, then in the order in which they were applied
    public void The_delegates_of_an_effect_run_in_parallel_or_in_sequence(bool isSequenced, params string[] steps)
    {
        var ends = 0;
        var delegation = new DelegationClass(isSequenced, _ => ends++);
        Turn[] turns = [new("A", 1), new("B", 5)];
        foreach (var turn in turns) delegation.Register(turn);
        delegation.BeginDelegation();
        // Registered after the beginning on purpose: in parallel it becomes active at once, in
        // sequence it has to queue.
        var late = new Turn("C", 5);
        delegation.Register(late);
        turns = [.. turns, late];
        foreach (var step in steps)
        {
            // The end callback may come only when nobody is left, so ends is 0 at each named step
            // and 1 at the empty one.
            Assert.Equal((step, step == "" ? 1 : 0), (string.Concat(turns.Select(turn => turn.ToString())), ends));
            if (Array.Find(turns, turn => turn.CanDelegate) is not { } done) continue;
            done.EndDelegation();
            turns = [.. turns.Except([done])];
        }
        // Nobody is registered any more, so this beginning ends immediately and raises the count
        // to 2.
        delegation.BeginDelegation();
        Assert.Equal(2, ends);
    }

    /// <summary>
    /// The gain of 30 shows only if the maximum grows with it; otherwise the cap of 100 swallows
    /// it. Spread over 2 seconds it stands at 115 halfway. Both factor states take their change
    /// back at the end, whereas the damage over time stays.
    /// </summary>
    [Theory]
    [InlineData("FloatFactorApplierState", "\"increaseMaxValue\": true", 130, 130, 130, 100)]
    [InlineData("FloatFactorApplierState", "", 100, 100, 100, 100)]
    [InlineData("FloatOverTimeFactorApplierState", "\"duration\": 2, \"increaseMaxValue\": true", 100, 115, 130, 100)]
    [InlineData("FloatOverTimeApplierState", "", 100, 98, 94, 94)]   // 4 damage per second, every half second, starting after half a second
    public void Attributes_change_for_a_while_or_for_good(string state, string settings, float atOnce, float after1, float after2,
        float atEnd)
    {
        // Both manifests are present in every case, so the cases differ only in the state that is
        // run and its settings.
        var unit = Unit(components: takesEffects, others: Effect($$""" { "type": "{{state}}", {{settings}} } """, """
            { "type": "FloatEffectApplierManifest", "Value": 30 },
            { "type": "FloatOverTimeEffectApplierManifest", "ValueAdditionPerSecond": -4, "AdditionInterval": 0.5, "InitialDelay": 0.5 },
            """));
        var effect = Apply(unit, 9);
        Assert.Equal(atOnce, Health(unit).Current, 0.1f);
        // Just past a full second, so that a tick due at 1.0 has surely happened. A tick takes 4 *
        // 0.5 = 2 health: 98 now means one tick, and 94 after 2.12 seconds means three. The
        // tolerance of 1 still tells neighbouring ticks apart.
        game.Seconds(1.06f);
        Assert.Equal(after1, Health(unit).Current, 1f);
        game.Seconds(1.06f);
        Assert.Equal(after2, Health(unit).Current, 1f);
        effect.StopIfNot();
        game.Seconds(1);
        Assert.Equal((atEnd, 100f), (Health(unit).Current, Health(unit).CurrentMax));
    }

    [Fact]
    public void Bodies_and_tags_are_as_before_once_the_last_effect_has_ended()
    {
        var unit = Unit(components: takesEffects, others: Effect("""
            "Rigidbody2DEffectApplierState", { "type": "State_TagEffectApplier", "appliedContext": { "address": "ContextUser" } }
            """, """
            { "type": "RigidbodyEffectApplierManifest", "DragMultiply": 2, "DragAddition": 1, "SetStatic": true },
            { "type": "MNF_TagEffectApplier", "AppliedTags": ["Stunned"], "AppliedGlobalTags": ["Stunned"] },
            """));
        // These values are set before any effect is applied, because they are what must come back
        // at the end.
        var body = unit.GetComponent<Body>()!;
        (body.Type, body.Drag) = (BodyType.Kinematic, 3);
        var first = Apply(unit, 9);
        var second = Apply(unit, 9);
        // The effects stack in turn: 3 * 2 + 1 = 7, then 7 * 2 + 1 = 15.
        Assert.Equal((15f, true), (body.Drag, body.IsStatic));
        // The older effect ends first, so restoring the value it found would give 3. What counts
        // is the original drag with the remaining effect on it, 3 * 2 + 1 = 7.
        first.StopIfNot();
        Assert.Equal((7f, true, true), (body.Drag, body.IsStatic, unit.ContainsTag("Stunned")));
        // Two effects applied the global tag, yet the unit is listed once, and it stays listed
        // until the second effect ends.
        Assert.Equal([unit], ActorUtility.GetGlobalList("Stunned")!);
        second.StopIfNot();
        Assert.Equal((3f, BodyType.Kinematic, false), (body.Drag, body.Type, unit.ContainsTag("Stunned")));
        Assert.Empty(ActorUtility.GetGlobalList("Stunned")!);
    }

    /// <summary>
    /// The force of 5 acts along the line from the causer at the origin to the target: (3, 4) / 5 *
    /// 5 = (3, 4). Without the height only the sign of x remains, giving (5, 0), and a target
    /// straight above gets no push at all.
    /// </summary>
    [Theory]
    [InlineData(3, 4, false, 3, 4)]
    [InlineData(3, 4, true, 5, 0)]
    [InlineData(0, 4, true, 0, 0)]
    public void A_push_leads_away_from_whoever_caused_it(float x, float y, bool ignoresHeight, float pushedX, float pushedY)
    {
        var unit = Unit(components: takesEffects, others: Effect($$"""
            { "type": "State_Effect_RigidbodyForce", "force": [5, 5], "resetVelocityOnForce": true, "ignoreY": {{(ignoresHeight ? "true" : "false")}} }
            """));
        var target = Place(x, y);
        var body = target.GetComponent<Body>()!;
        // An opposing speed that must be gone afterwards, since the state resets the velocity
        // before it pushes.
        body.Velocity = new(-9, 0);
        target.TryAddEffect(unit, unit, Assets.Find<SceneObject>("Effect")!, true, true, true);
        var pushed = new Vector2(pushedX, pushedY);
        // The strength may vary by 21 percent either way. For an expected push of zero the range
        // shrinks to exactly 0.
        Assert.InRange(body.Velocity.Length(), pushed.Length() * 0.79f, pushed.Length() * 1.21f);
        // The cross product of two parallel vectors is 0, so this checks the line of the push
        // independently of its strength.
        Assert.Equal(0, body.Velocity.X * pushed.Y - body.Velocity.Y * pushed.X, 0.01f);
    }

    [Fact]
    public void Listeners_can_change_the_attribute_themselves_and_hear_once_that_it_is_empty()
    {
        var unit = Unit("""{ "type": "EventOnAttributeMinState", "eventField": { "key": "Empty", "address": "Global" } }""",
            takesEffects, others: [
                .. Effect("""{ "type": "NumericAttributeEffectApplierState", "modifyEvent": { "key": "Modify", "address": "Global" } }""",
                    """ { "type": "FloatEffectApplierManifest", "Value": -60 }, """),
                ContentFile.FromText("events.json", """{ "list": "EventKey", "assets": ["Empty", "Modify"] }""")]);
        var handler = unit.GetDataSet<IAttributeModificationHandler>();
        EventRegistry<AttributeModificationArgs>.Register("Modify", (_, change) =>
        {
            // Reads the health before the change is carried out; the minus sign in the text comes
            // from the negative modification itself.
            told.Add($"{Health(unit).Current}{change.Modification}");
            // The change takes effect through this request and only once: 100 falls to 40, not to
            // -20.
            handler.RequestHandle(change);
        });
        EventRegistry<IActor>.Register("Empty", (_, _) => told.Add("empty"));
        for (var i = 0; i < 3; i++) Apply(unit);
        // The second change would lead to -20 but stops at 0 and raises "Empty". The third finds
        // the attribute already at 0, so the event does not come again.
        Assert.Equal("100-60 40-60 empty 0-60", Told());
    }
}
