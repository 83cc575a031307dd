/*
 * Tests components that react to actors near or inside them: detecting areas, a state machine
 * driven by an area, a force field and an activator for nearby players. A last test covers placing
 * a blueprint under a parent. The scenes are built from JSON, actors are moved by setting their
 * positions, and frames or fixed steps are run until the component has looked again. Events are
 * written to told as short texts, and Told returns and clears them, so each check sees only what
 * is new.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class AreaTests : Yard
{
    /// <summary>
    /// Creates the group key and the tag key that the blueprints below refer to by name.
    /// </summary>
    static readonly ContentFile keys = ContentFile.FromText("keys.json", """{ "list": "GenericKey", "assets": ["Players", "Light"] }""");
    readonly List<string> told = [];

    /// <summary>Creates a member of the watched group.</summary>
    static CoreActor Player(string name, float x, float y = 0)
    {
        var player = Place(x, y);
        player.name = name;
        ActorUtility.AddToGroup("Players", player);
        return player;
    }

    string Told()
    {
        var text = string.Join(' ', told);
        told.Clear();
        return text;
    }

    /// <summary>
    /// Notation: + for entering, - for leaving, and a question mark if an actor entered without a
    /// collider. True or False with a name tells that the area got its first actor or lost its
    /// last.
    /// </summary>
    ActorDetectingArea Watched(ActorDetectingArea area)
    {
        area.onActorEnter += (actor, collider) => told.Add("+" + actor.name + (collider is null ? "?" : ""));
        area.onActorExit += (actor, _) => told.Add("-" + actor.name);
        area.onHasAnyDetectedActorChanged += (any, actor) => told.Add(any + ":" + actor.name);
        return area;
    }

    /// <summary>
    /// The area takes its shape from a trigger collider or, without one, from its scale: 4 by 4
    /// reaches 2 to each side.
    /// </summary>
    [Theory]
    [InlineData(""" "components": [{ "type": "CircleCollider", "radius": 2, "isTrigger": true }, """)]
    [InlineData(""" "scale": [4, 4, 1], "components": [ """)]
    public void An_area_reports_actors_that_enter_and_leave(string shape)
    {
        // The area starts inactive, so that the listeners are attached before its first check. The
        // unit that comes with the setup is switched off.
        Unit(others: [keys, ContentFile.FromText("Area.json", $$"""
            { "blueprint": { "active": false, {{shape}} { "type": "ActorDetectingArea", "detectedActorGroupKey": "Players" }] } }
            """)]).sceneObject.SetActive(false);
        var area = Watched(Objects.Clone(Assets.Find<SceneObject>("Area")!).GetComponent<ActorDetectingArea>()!);
        CoreActor a = Player("A", 1), b = Player("B", 9), c = Player("C", 9);
        // Without a collider, C can only be found by its position, and is reported with a question
        // mark.
        Objects.DestroyNow(c.GetComponent<Collider>()!);
        area.sceneObject.SetActive(true);
        // A is already inside, so switching the area on must report it without waiting for a
        // frame.
        Assert.Equal("+A True:A", Told());

        // The area checks again after at most ten frames.
        b.transform.Position = new(0, 2.2f, 0);
        c.transform.Position = new(0, 1, 0);
        game.Frames(10);
        Assert.Equal("+B +C?", Told());

        // An actor with such a requester counts as gone, although it has not moved.
        a.GetDataSet<BasePhysicsDataSet>().ActorDetectingAreaInvisibleRequesters.Add(this);
        ActorUtility.RemoveFromGroup("Players", b); // stays until the area is disabled
        game.Frames(10);
        Assert.Equal("-A", Told());
        c.transform.Position = new(0, 9, 0);
        game.Frames(10);
        Assert.Equal("-C", Told());

        // Relative to the area, this covers -1 to 1 across and 8 to 10 up, so C at a height of 9
        // is inside.
        area.SetCustomDetectionArea(new(-1, 8, 2, 2)); // counts from the next move
        game.Frames(10);
        Assert.Equal("", Told());
        area.transform.Position += new Vector3(0.1f, 0, 0);
        game.Frames(10);
        Assert.Equal("+C?", Told());
        area.sceneObject.SetActive(false);
        // B and C leave first, in either order, so the third entry tells that the area is empty.
        Assert.StartsWith("False:", Told().Split(" ")[2]);
    }

    [Fact]
    public void A_state_follows_the_area()
    {
        var guard = Unit("""{ "type": "SM_ActorDetectionArea", "actorDetectingArea": "ActorDetectingArea", "hasAnyActorInAreaState": "Awake", "noActorInAreaState": "Asleep" }""",
            """{ "type": "ActorDetectingArea", "detectedActorGroupKey": "Players", "runFrequency": "HighFrequency" }""",
            """{ "name": "Awake", "components": ["EmptyState"] }, { "name": "Asleep", "components": ["EmptyState"] }""", keys);
        var player = Player("A", 9);
        (bool, bool) State() => (Runs("Awake"), Runs("Asleep"));
        bool Runs(string name) => guard.transform.Find(name)!.GetComponent<EmptyState>()!.IsRunning;

        Assert.Equal((false, true), State());
        player.transform.Position = default;
        // At high frequency, two frames are enough, instead of the ten in the test above.
        game.Frames(2);
        Assert.Equal((true, false), State());
        // Stopping the guard must end both states, not switch to the one for an empty area.
        guard.StopIfNot();
        Assert.Equal((false, false), State());
    }

    [Theory]
    [InlineData(false, 1)]
    [InlineData(true, 10)]   // at each of ten steps
    public void Bodies_are_pushed_once_or_as_long_as_they_are_inside(bool continuous, int pushes)
    {
        // The force is local and the area is turned by 90 degrees, so a push of 0.1 to the right
        // becomes one of 0.1 upwards.
        Unit(others: [keys, ContentFile.FromText("Wind.json", $$"""
            { "blueprint": { "rotation": 90, "components": [{ "type": "BoxCollider", "size": [4, 4], "isTrigger": true },
                { "type": "DirectionalForceArea2D", "force": [0.1, 0], "localSpace": true, "forceMode2D": "Impulse", "continuousForce": {{(continuous ? "true" : "false")}},
                  "filter": { "mustHaveTags": ["Light"] } }] } }
            """)]);
        CoreActor light = Place(9), heavy = Place(-9);
        light.AddTag("Light");
        Objects.Clone(Assets.Find<SceneObject>("Wind")!);
        var body = light.GetComponent<Body>()!;
        game.Frames(2);
        (light.transform.Position, heavy.transform.Position) = (new(1.2f, 0, 0), new(-1.2f, 0, 0));
        // This step only detects the bodies. If it pushed as well, the continuous case would reach
        // 1.1 instead of 1.
        StepOnce(); // the change is detected
        for (var step = 0; step < 10; step++) StepOnce();
        Assert.Equal((0f, pushes * 0.1f), (MathF.Round(body.Velocity.X, 3), MathF.Round(body.Velocity.Y, 3)));
        Assert.Equal(default, heavy.GetComponent<Body>()!.Velocity);

        // An object that loses its tag inside is released when it leaves.
        light.RemoveTag("Light");
        light.transform.Position = new(9, 0, 0);
        // Two steps let the area notice that the body has left; after that its speed must stay the
        // same.
        StepOnce();
        StepOnce();
        var speed = body.Velocity;
        for (var step = 0; step < 5; step++) StepOnce();
        Assert.Equal(speed, body.Velocity);
    }

    /// <summary>
    /// Advances the game until a fixed update has run, for at most a second. The counter is removed
    /// again, so repeated calls do not pile up handlers.
    /// </summary>
    void StepOnce()
    {
        var steps = 0;
        void Count() => steps++;
        StaticUpdater.onFixedUpdate += Count;
        game.Until(() => steps > 0, 1);
        StaticUpdater.onFixedUpdate -= Count;
    }

    /// <summary>
    /// The settings are inserted last into the component. Changes of the near flag go to told.
    /// </summary>
    ACM_PlayerCloseStateAndSceneObjectActivator Sleeper(string settings)
    {
        var unit = Unit(components: $$"""
            { "type": "ACM_PlayerCloseStateAndSceneObjectActivator", "playerBlastrixKey": "Players", "container": "Treasure", "playerCloseState": "Near", {{settings}} }
            """, children: """{ "name": "Treasure", "active": false }, { "name": "Near", "components": ["EmptyState"] }""", others: keys);
        var sleeper = unit.GetComponent<ACM_PlayerCloseStateAndSceneObjectActivator>()!;
        sleeper.onIsPlayerCloseChanged += close => told.Add(close.ToString());
        return sleeper;
    }

    static (bool Flag, bool Container, bool State) Look(ACM_PlayerCloseStateAndSceneObjectActivator sleeper) =>
        (sleeper.IsPlayerClose, sleeper.Container!.ActiveSelf, sleeper.transform.Find("Near")!.GetComponent<EmptyState>()!.IsRunning);

    /// <summary>
    /// Without bounds, only the height counts: 99 to the side is near, and the limit lies between
    /// 9.9 and 10. Bounds of [-2, -1, 4, 2] include their lower left corner, but not the right edge
    /// at 2.
    /// </summary>
    [Theory]
    [InlineData("", 99, -9.9f, true)]
    [InlineData("", 0, 10, false)]
    [InlineData("\"checkWithBounds\": true, \"bounds\": [-2, -1, 4, 2]", -2, -1, true)]
    [InlineData("\"checkWithBounds\": true, \"bounds\": [-2, -1, 4, 2]", 2, 0, false)]
    public void An_object_is_activated_when_the_player_is_near(string settings, float x, float y, bool isClose)
    {
        var sleeper = Sleeper($"\"autoStart\": true, {settings}");
        // The first wait runs without a player and must not report anything.
        game.Seconds(1.1f);
        Player("A", x, y);
        game.Seconds(1.1f);
        Assert.Equal((isClose, isClose, isClose), Look(sleeper));
        ((CoreActor)sleeper.Actor).StopIfNot();
        Assert.Equal((false, false, false), Look(sleeper));
        Assert.Equal(isClose ? "True False" : "", Told());
    }

    /// <summary>
    /// Forgetting clears the flag and stops the state. The container is hidden only if both
    /// arguments are true; hiding alone changes nothing.
    /// </summary>
    [Theory]
    [InlineData(true, false, true, true, true)]
    [InlineData(false, true, false, true, false)]
    [InlineData(true, true, false, false, false)]
    public void StopChecking_can_leave_the_object_in_its_current_state(bool hides, bool forgets, bool flag, bool container, bool state)
    {
        var sleeper = Sleeper("\"moveBelowPlayerOnActivated\": true");
        var player = Player("A", 3, 4);
        sleeper.StartChecking();
        // The object moves to 5 below the player: from a height of 4 to -1.
        Assert.Equal(new(3, -1, 0), sleeper.transform.Position);
        sleeper.StopChecking(hides, forgets);
        // If checking went on, the distance would clear the flag, and the first case would fail.
        player.transform.Position = new(0, 99, 0);
        game.Seconds(2.2f);
        Assert.Equal((flag, container, state), Look(sleeper));
    }

    [Fact]
    public void A_blueprint_appears_once_in_its_place()
    {
        var parent = Unit().transform;
        var data = new BlueprintInstantiateData
        {
            Blueprint = Assets.Find<SceneObject>("Unit"), LocalPosition = new(1, 2, 0), LocalScale = new(2)
        };
        data.Instantiate(parent);
        // The second call must not create another copy.
        data.Instantiate(parent);
        var made = data.ActorInstance!.transform;
        Assert.Equal((parent, new Vector3(1, 2, 0), new Vector3(2)), (made.Parent, made.LocalPosition, made.LocalScale));
        // The search includes the parent itself, so its own actor is left out of the count.
        Assert.Single(parent.GetComponentsInChildren<CoreActor>(), actor => actor != parent.GetComponent<CoreActor>());
    }
}
