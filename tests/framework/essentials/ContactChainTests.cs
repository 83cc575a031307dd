/*
 * Follows contacts from a collider through collectors, filters, areas and detectors to the events,
 * log entries and switched objects they cause. Most tests call Meet, which loads a gate from the
 * JSON they pass and a guest that starts out of reach, and then use Move to bring the guest in or
 * take it away. Handlers add words to heard, and Heard returns and clears them, so the expected
 * text also fixes the order of the reports. States are entered and left by hand, since the gate
 * itself runs nothing but an empty state.
 */
namespace Norvane.Tests;

public class ContactChainTests : GameTest
{
    readonly List<string> heard = [];

    string Heard()
    {
        var all = string.Join(", ", heard);
        heard.Clear();
        return all;
    }

    /// <summary>Loads a gate with the given components, and a guest whose collider is a child of its body. Starts both.</summary>
    (CoreActor Gate, CoreActor Guest) Meet(string gateParts, bool inSpace = false, string guestParts = "", string children = "")
    {
        // The body is inserted as a whole JSON element and so brings its own quotes, while the
        // shape's name goes between quotes in the template. In the plane gravity is off, so that
        // the guest is not pulled away from where Move puts it.
        var (body, shape) = inSpace ? ("\"Body3D\"", "SphereCollider3D") : ("""{ "type": "Body", "gravityScale": 0 }""", "CircleCollider");
        // The parts are pasted into JSON lists. gateParts follows a comma and must not be empty,
        // while guestParts and children must be empty or start with a comma of their own.
        Content.Load(
            [ContentFile.FromText("keys.json", """{ "list": "EventKey", "assets": ["Met", "Felt", "Touched"] }"""),
             ContentFile.FromText("tags.json", """{ "list": "GenericKey", "assets": ["Wanted"] }"""),
             ContentFile.FromText("Gate.json", $$"""
                { "blueprint": { "components": [{ "type": "CoreActor", "running": "Run" }, "CoreManifest", {{gateParts}}],
                                 "children": [{ "name": "Run", "components": ["EmptyState"] } {{children}}] } }
                """),
             ContentFile.FromText("Guest.json", $$"""
                { "blueprint": { "components": [{ "type": "CoreActor", "tags": ["Wanted"] }, "CoreManifest", {{body}} {{guestParts}}],
                                 "children": [{ "name": "Foot", "components": ["{{shape}}"] }] } }
                """)], typeof(Actor).Assembly, GetType().Assembly);
        // Both clones start at the same place. The guest is moved away before Meet runs any
        // frames, and tests add their handlers after that, so they begin without a contact.
        var (gate, guest) = (Begin("Gate"), Begin("Guest"));
        Move(guest, 50);
        return (gate, guest);
    }

    static CoreActor Begin(string name)
    {
        var actor = Objects.Clone(Assets.Find<SceneObject>(name)!).GetComponent<CoreActor>()!;
        actor.InitializeIfNot();
        actor.BeginIfNot();
        return actor;
    }

    /// <summary>
    /// Sets the position directly, without a path between, and then runs six frames so that the
    /// contacts have been reported when it returns. Six frames also leave time for repeated Stay
    /// reports.
    /// </summary>
    void Move(Actor who, float x)
    {
        who.transform.Position = new(x, 0, 0);
        game.Frames(6);
    }

    /// <summary>
    /// Four kinds times three moments give twelve cases.
    /// </summary>
    public static TheoryData<string, string> KindsAndMoments()
    {
        var all = new TheoryData<string, string>();
        foreach (var kind in (string[])["Collision2D", "Trigger2D", "Collision", "Trigger"])
            foreach (var moment in (string[])["Enter", "Stay", "Exit"]) all.Add(kind, moment);
        return all;
    }

    [Theory]
    [MemberData(nameof(KindsAndMoments))]
    public void Every_phase_of_every_kind_of_contact_can_raise_an_event(string kind, string moment)
    {
        // Just the names ending in 2D belong to the plane. "Trigger2D" gives false here and
        // isTrigger "true", "Collision" gives true and "false".
        var inSpace = !kind.EndsWith("2D");
        var isTrigger = kind.StartsWith("Trigger") ? "true" : "false";
        // Type names are put together from kind and moment: Trigger2D with Enter needs
        // Trigger2DEnterCollector, Trigger2DFilter and ACMTrigger2D_RaiseEvent. The three
        // listeners find the filter on their own object through the path ".".
        var (gate, guest) = Meet($$"""
            { "type": "{{(inSpace ? "SphereCollider3D" : "CircleCollider")}}", "isTrigger": {{isTrigger}} },
            "{{kind}}{{moment}}Collector", "{{kind}}Filter",
            { "type": "ACM{{kind}}_RaiseEvent", "interactionFilter": ".", "useActorEvent": true, "actorEvent": { "key": "Met", "address": "Context" } },
            { "type": "Mono{{kind}}_RaiseEvent", "interactionFilter": ".", "useNoArgsEvent": true, "noArgsEvent": { "key": "Felt", "address": "Context" } },
            { "type": "Mono{{kind}}_LogActor", "interactionFilter": ".", "log": { "prefix": "Ouch!" } }
            """, inSpace);
        // came is the count after the guest has arrived, met the count after it has left again.
        // The difference tells the moments apart.
        var (met, felt, came, logged) = (0, 0, 0, 0);
        Log.Written += entry => logged += entry.Message.StartsWith("Ouch!") ? 1 : 0;
        // The same address "Context" leads to different actors: the ACM listener raises its event
        // on the gate with the guest as argument, the Mono listener raises its own on the guest.
        // Registering both on one actor would leave a count at zero.
        EventRegistry<IActor?>.Register(gate, "Met", (_, who) => met += who == guest ? 1 : 0);
        EventRegistry.Register(guest, "Felt", _ => felt++);

        Move(guest, 0.1f);
        came = met;
        Move(guest, 50);
        // Enter counts once on arrival and no more, giving (1, 1). Stay counts several times
        // during the six frames, and Exit gives (0, 1). Another pair becomes a text with both
        // counts, so that a failure shows them.
        Assert.Equal(moment, (came, met) switch { (1, 1) => "Enter", ( > 1, _) => "Stay", (0, 1) => "Exit", _ => $"{came} then {met}" });
        // The event without arguments and the log entry must come as often as the event with the
        // actor.
        Assert.Equal((met, met), (felt, logged));
    }

    /// <summary>
    /// Each case pairs a kind of contact with the JSON of one response. Responses that switch the
    /// lamp add nothing to heard, and those that raise events leave the lamp on, so a single word
    /// is enough to tell what happened.
    /// </summary>
    [Theory]
    [InlineData("Collision2D", """{ "type": "IPC2D_SetActiveSceneObject", "sceneObject": "/Lamp" }""", "dark")]
    [InlineData("Collision", """{ "type": "IPC_SetActiveSceneObject", "sceneObject": "/Lamp" }""", "dark")]
    [InlineData("Trigger", """{ "type": "IPT_SetActiveSceneObject", "deactivatedSceneObjects": ["/Lamp"] }""", "dark")]
    [InlineData("Trigger", """{ "type": "IPT_RaiseEventNonActor", "eventToTrigger": { "key": "Felt", "address": "Context" } }""", "felt")]
    [InlineData("Trigger", """{ "type": "IPT_RaiseEvent", "eventToTrigger": { "key": "Met", "address": "Context" } }""", "met")]
    [InlineData("Collision", """{ "type": "IPC_RaiseEvent", "eventToTrigger": { "key": "Met", "address": "Context" } }""", "met")]
    public void A_state_answers_contacts_while_it_runs(string kind, string response, string expected)
    {
        var inSpace = !kind.EndsWith("2D");
        // The state sits on a child of the gate and so reaches the filter through "..", while
        // "/Lamp" names another child of the gate.
        var (gate, guest) = Meet($$"""
            { "type": "{{(inSpace ? "SphereCollider3D" : "CircleCollider")}}", "isTrigger": {{(kind.StartsWith("Trigger") ? "true" : "false")}} },
            "{{kind}}EnterCollector", "{{kind}}Filter"
            """, inSpace, children: $$"""
            , { "name": "Lamp" }, { "name": "Answer", "components": [{ "type": "State_InteractionResponse",
                "collection": { "type": "InteractionCollection_{{kind}}", "TriggerFilter": "..", "TriggerResponse": {{response}} } }] }
            """);
        EventRegistry.Register(guest, "Felt", _ => heard.Add("felt"));
        EventRegistry<IActor?>.Register(guest, "Met", (_, who) => heard.Add(who == guest ? "met" : "met another"));
        var (state, lamp) = (gate.GetComponentInChildren<State_InteractionResponse>()!, gate.transform.Find("Lamp")!.sceneObject);
        // This contact comes before the state is entered and must stay without a response.
        Move(guest, 0.1f);
        Assert.Equal("lit", Answer());
        // The collector passes on the start of a contact, so the guest has to leave before a
        // second arrival can count.
        Move(guest, 50);
        state.CheckoutEnter(gate);
        Move(guest, 0.1f);
        state.CheckoutExit();
        Assert.Equal(expected, Answer());

        // Events are looked at first, and reading them clears them. The lamp decides when nothing
        // was heard.
        string Answer() => heard.Count > 0 ? Heard() : lamp.ActiveSelf ? "lit" : "dark";
    }

    [Fact]
    public void An_area_knows_who_is_inside()
    {
        // The guest gets a second collider on its own object, beside the one on its foot, so that
        // one actor can be inside twice.
        var (gate, guest) = Meet("""
            { "type": "CircleCollider", "isTrigger": true }, { "type": "TriggerArea2D", "interactionFilter": { "mustHaveTags": ["Wanted"] } }
            """, guestParts: """, "CircleCollider" """);
        var area = gate.GetComponent<TriggerArea2D>()!;
        area.onTriggerEnterEvent += (other, _) => heard.Add("+" + other.name);
        area.onTriggerExitEvent += (other, _) => heard.Add("-" + other.name);

        // The foot has no owner of its own.
        Move(guest, 0);
        // Both colliders overlap the area, but just the one on the guest's own object leads to an
        // actor.
        Assert.Equal("+Guest(Clone)", Heard());
        Assert.Equal([guest], area.TriggeredActors.Values);
        Move(guest, 50);
        // The pointer is added while the guest is away, so that the foot counts from the next
        // arrival on. The actor is then listed once for each of its two colliders.
        guest.transform.Find("Foot")!.sceneObject.AddComponent<ColliderOwnerPointer>();
        Move(guest, 0);
        Assert.Equal([guest, guest], area.TriggeredActors.Values);

        // Switching the area off must empty it and report an exit for both colliders, although
        // nobody has moved.
        area.sceneObject.SetActive(false);
        game.Frames(3);
        Assert.Empty(area.TriggeredActors);
        // The first exit comes from the move to 50, the two entries from the return, and the last
        // two exits from switching the area off.
        Assert.Equal("-Guest(Clone), +Guest(Clone), +Foot, -Guest(Clone), -Foot", Heard());
    }

    [Fact]
    public void A_solid_area_reports_what_bumps_into_it()
    {
        var (gate, guest) = Meet(""" "CircleCollider", "CollisionArea2D" """, guestParts: """, "CircleCollider" """);
        var area = gate.GetComponent<CollisionArea2D>()!;
        // Writes whether the actor is the guest, so a missing or wrong actor would show as False.
        area.onCollisionEnterEvent += (_, who) => heard.Add("+" + (who == guest));
        area.onCollisionExitEvent += (_, who) => heard.Add("-" + (who == guest));
        Move(guest, 0.1f);
        // Both colliders end their contact for the same body.
        Move(guest, 50);
        // Two colliders touch the gate, yet the arrival is reported once and the departure twice.
        // Listeners that count must not expect pairs.
        Assert.Equal("+True, -True, -True", Heard());
    }

    [Fact]
    public void In_space_areas_states_and_plain_listeners_report_what_bumps_into_them()
    {
        var (gate, guest) = Meet(""" "SphereCollider3D", "CollisionArea", "CollisionEventSender", "CollisionEnterCollector" """, inSpace: true,
            children: """
            , { "name": "Send", "components": [{ "type": "State_SendEventOnCollision", "collisionCollector": "..",
                "sendNoInputEvent": true, "noInputEventField": { "key": "Felt", "address": "Context" } }] }
            """);
        // The foot is the guest's sole collider here and has no actor, so the area needs this
        // pointer to name the guest.
        guest.transform.Find("Foot")!.sceneObject.AddComponent<ColliderOwnerPointer>();
        gate.GetComponent<CollisionArea>()!.onCollisionEnterEvent += (_, who) => heard.Add("area " + (who == guest));
        gate.GetComponent<CollisionEventSender>()!.onCollisionEnter += _ => heard.Add("listener");
        EventRegistry.Register(gate, "Felt", _ => heard.Add("state"));
        gate.GetComponentInChildren<State_SendEventOnCollision>()!.CheckoutEnter(gate);
        Move(guest, 0.1f);
        // The reports come in the order in which area, sender and collector stand in the gate's
        // component list, and the state hears of the contact from the collector.
        Assert.Equal("area True, listener, state", Heard());
    }

    [Fact]
    public void Collections_and_states_listen_to_a_filter_or_to_all()
    {
        // The collection is given a collector and no filter, so that it hears all contacts. "Both"
        // stands in both lists and must end inactive, which means that deactivation has the last
        // word.
        var (gate, guest) = Meet("""
            { "type": "CircleCollider", "isTrigger": true }, "Trigger2DEnterCollector",
            { "type": "Mono_InteractionResponse", "collection": { "type": "InteractionCollection_Trigger2D", "Collector": ".",
                "TriggerResponse": { "type": "IPT2D_SetActiveSceneObject", "activatedSceneObjects": ["Lamp", "Both"], "deactivatedSceneObjects": ["Both"] } } }
            """, children: """
            , { "name": "Lamp", "active": false }, { "name": "Both" }, { "name": "Send", "components": [{ "type": "State_SendEventOnTrigger2D", "triggerCollector": "..",
                "sendNoInputEvent": true, "noInputEventField": { "key": "Felt", "address": "Context" },
                "sendActorEvent": true, "actorInputEventField": { "key": "Met", "address": "Context" },
                "sendColliderEvent": true, "colliderInputEventField": { "key": "Touched", "address": "Context" } }] }
            """);
        EventRegistry.Register(gate, "Felt", _ => heard.Add("felt"));
        EventRegistry<IActor>.Register(gate, "Met", (_, _) => heard.Add("met"));
        EventRegistry<Collider>.Register(gate, "Touched", (_, other) => heard.Add(other.name));
        var state = gate.GetComponentInChildren<State_SendEventOnTrigger2D>()!;
        state.CheckoutEnter(gate);
        // The state counts as finished right after it is entered but keeps listening until
        // CheckoutExit.
        Assert.True(state.IsFinished);

        // The state is set to send three events, but "met" stays out because no filter has looked
        // for an actor.
        Move(guest, 0);
        // Unfiltered contacts have no actor.
        Assert.Equal("felt, Foot", Heard());
        Assert.True(gate.transform.Find("Lamp")!.sceneObject.ActiveSelf);
        Assert.False(gate.transform.Find("Both")!.sceneObject.ActiveSelf);

        // After the exit a new arrival must raise nothing, so the state has to give up its
        // subscription to the collector.
        state.CheckoutExit();
        Move(guest, 50);
        Move(guest, 0);
        Assert.Equal("", Heard());
    }

    [Fact]
    public void A_state_passes_on_whole_collisions()
    {
        var (gate, guest) = Meet(""" "CircleCollider", "Collision2DEnterCollector" """, children: """
            , { "name": "Send", "components": [{ "type": "State_SendEventOnCollision2D", "collisionCollector": "..",
                "sendColliderEvent": true, "colliderInputEventField": { "key": "Felt", "address": "Context" },
                "sendCollisionEvent": true, "collisonInputEventField": { "key": "Touched", "address": "Context" } }] }
            """);
        EventRegistry<Collider>.Register(gate, "Felt", (_, other) => heard.Add(other.name));
        // The collider event names the foot that touched, while the contact leads to the body,
        // which sits on the guest itself.
        EventRegistry<Contact>.Register(gate, "Touched", (_, contact) => heard.Add("by " + contact.Body!.name));
        gate.GetComponentInChildren<State_SendEventOnCollision2D>()!.CheckoutEnter(gate);
        Move(guest, 0);
        Assert.Equal("Foot, by Guest(Clone)", Heard());
    }

    [Fact]
    public void A_contact_with_an_object_without_an_actor_only_raises_global_events()
    {
        // The event is addressed to the context and globally. A stone without an actor offers no
        // context, so the global handler is the one that hears it.
        var (gate, guest) = Meet("""
            { "type": "CircleCollider", "isTrigger": true }, "Trigger2DEnterCollector", "Trigger2DFilter",
            { "type": "MonoTrigger2D_RaiseEvent", "interactionFilter": ".", "useNoArgsEvent": true, "noArgsEvent": { "key": "Felt", "address": ["Context", "Global"] } }
            """);
        EventRegistry.Register("Felt", _ => heard.Add("felt"));
        var stone = new SceneObject("Stone");
        stone.AddComponent<Body>();
        stone.AddComponent<CircleCollider>();
        // The stone lies on the gate from the start but has neither an actor nor tags, and the
        // filter lets nothing through.
        game.Frames(3);
        Assert.Equal("", Heard());
        // A tag container is enough to pass the filter. The stone must leave and return because
        // the collector reports new contacts, and 90 keeps it clear of the guest at 50.
        stone.AddComponent<MonoTagContainer>();
        stone.transform.Position = new(90, 0, 0);
        game.Frames(3);
        stone.transform.Position = default;
        game.Frames(3);
        Assert.Equal("felt", Heard());
    }

    [Fact]
    public void Tags_of_plain_objects_tell_of_every_call_but_flags_only_of_changes()
    {
        var tags = new SceneObject("Stone").AddComponent<MonoTagContainer>();
        tags.onTagAdded += (_, tag) => heard.Add("+" + tag);
        tags.onTagRemoved += (_, tag) => heard.Add("-" + tag);
        // Two AddTag calls are both reported, although the tag is there after the first. Setting
        // the flag then adds no third report, and of the three calls that take the tag away two
        // are heard.
        tags.AddTag("Hot");
        tags.AddTag("Hot");
        tags.ModifyFlagTag("Hot", true);
        tags.ModifyFlagTag("Hot", false);
        tags.ModifyFlagTag("Hot", false);
        tags.RemoveTag("Hot");
        Assert.Equal("+Hot, +Hot, -Hot, -Hot", Heard());
    }

    [Fact]
    public void A_detector_in_space_reports_marked_objects_of_others()
    {
        var (gate, guest) = Meet(""" "SphereCollider3D", "CollisionDetector" """, inSpace: true);
        var detector = gate.GetComponent<CollisionDetector>()!;
        // "any" comes for all arrivals of the guest, "marked" just for those that pass the
        // detector's further conditions.
        detector.onAnyCollisionEnter += _ => heard.Add("any");
        detector.onCollisionEnter += args => heard.Add("marked " + (args.CollidedMain == guest));
        Move(guest, 0);
        var foot = guest.transform.Find("Foot")!.sceneObject;
        // The pointer tells whose foot it is and CollisionDetectable marks it. The guest then
        // leaves and returns to make a new contact.
        foot.AddComponent<ColliderOwnerPointer>();
        foot.AddComponent<CollisionDetectable>();
        Move(guest, 50);
        Move(guest, 0);
        // With the guest as its owner the detector treats the foot as its own, so the last arrival
        // gives "any" alone.
        detector.OwnerBehaviour = guest;
        Move(guest, 50);
        Move(guest, 0);
        Assert.Equal("any, any, marked True, any", Heard());
    }
}
