/*
 * Tests which 2D colliders pair up as triggers or contacts, and which events both sides get when a
 * pair begins, lasts or ends. A Witness on an object collects the names it hears, so a test can
 * compare whole sequences and notice an event that is missing or doubled. Inside sets up the
 * common start, a ball at rest in a trigger, and clears both lists so that only later events
 * count. Changes take effect in the frames that a test runs afterwards, with a fixed step.
 */
namespace Engine.Tests;

public class TriggerAndContactTests
{
    const float Step = 0.02f;

    class Witness : Component, ITriggerListener, IContactListener
    {
        public readonly List<string> Heard = [];
        public Contact Last;
        /// <summary>
        /// Runs inside the enter event, so a test can change the scene while events are being
        /// delivered.
        /// </summary>
        public Action? Reaction;
        public int Stays;

        public void WhenTriggerEntered(Collider other) { Heard.Add("in " + other.name); Reaction?.Invoke(); }
        public void WhenTriggerStayed(Collider other) => Stays++;
        /// <summary>
        /// The name is read through the scene object, which has to work even when the other
        /// collider was just destroyed.
        /// </summary>
        public void WhenTriggerExited(Collider other) => Heard.Add("out " + other.sceneObject.name);
        public void WhenContactBegan(Contact contact) { Last = contact; Heard.Add("touch " + contact.SceneObject.name); }
        public void WhenContactEnded(Contact contact) => Heard.Add("part " + contact.SceneObject.name);
    }

    static (Witness Area, Body Ball, Witness Own) Inside(HeadlessHost game)
    {
        var area = Scenery.Box(default, new(4, 4), isTrigger: true).sceneObject.AddComponent<Witness>();
        var ball = Scenery.Ball(default);
        // Without gravity the ball stays where it is put, so overlaps end only when a test ends
        // them.
        ball.GravityScale = 0;
        var own = ball.sceneObject.AddComponent<Witness>();
        game.Frames(2, Step);
        Assert.Equal(["in ball"], area.Heard);
        Assert.Equal(["in box"], own.Heard);
        area.Heard.Clear();
        own.Heard.Clear();
        return (area, ball, own);
    }

    [Fact]
    public void Freezing_a_body_inside_a_trigger_raises_nothing_and_moving_the_frozen_one_out_does()
    {
        using var game = new HeadlessHost();
        var (area, ball, _) = Inside(game);
        ball.Type = BodyType.Static;
        game.Frames(2, Step);
        ball.Type = BodyType.Dynamic;
        game.Frames(2, Step);
        ball.Type = BodyType.Kinematic;
        // Switching off and on between two frames must leave no trace, since the overlap is the
        // same at the next step.
        ball.Simulated = false;
        ball.Simulated = true;
        game.Frames(2, Step);
        Assert.Empty(area.Heard);

        // A static body that is moved by hand still leaves and enters triggers, with one frame for
        // each event.
        ball.Type = BodyType.Static;
        ball.Position = new(9, 0);
        game.Frames(1, Step);
        ball.Position = default;
        game.Frames(1, Step);
        Assert.Equal(["out ball", "in ball"], area.Heard);
        // Stays is not cleared by Inside, but the two frames there cannot give six. Stay events
        // must have gone on through the changes of type.
        Assert.True(area.Stays >= 6);
    }

    /// <summary>
    /// Each entry ends the same overlap in another way. The name is passed along only to tell which
    /// case failed.
    /// </summary>
    public static TheoryData<string, Action<Witness2>> Ends => new()
    {
        { "other collider off", pair => pair.Ball.GetComponent<Collider>()!.enabled = false },
        { "other object off", pair => pair.Ball.sceneObject.SetActive(false) },
        { "not simulated", pair => pair.Ball.Simulated = false },
        { "no shape", pair => pair.Ball.transform.LocalScale = Vector3.Zero },
        { "destroyed", pair => Objects.Destroy(pair.Ball.sceneObject) },
        { "area off", pair => pair.Area.sceneObject.SetActive(false) },
        { "area destroyed", pair => Objects.Destroy(pair.Area.sceneObject) },
    };

    /// <summary>
    /// Public because the signature of a public test uses it. Witness is private, so the area is
    /// passed as a plain Component.
    /// </summary>
    public record Witness2(Component Area, Body Ball);

    [Theory]
    [MemberData(nameof(Ends))]
    public void Both_colliders_get_an_exit_event_however_the_overlap_ends(string how, Action<Witness2> end)
    {
        using var game = new HeadlessHost();
        var (area, ball, own) = Inside(game);
        end(new(area, ball));
        game.Frames(2, Step);
        // The patterns demand exactly one exit on each side, also for the side that was switched
        // off or destroyed.
        Assert.True(area.Heard is ["out ball"] && own.Heard is ["out box"], how);
    }

    [Fact]
    public void A_flame_that_is_lit_meets_who_stands_in_it_and_handlers_may_do_as_they_like()
    {
        using var game = new HeadlessHost();
        var flame = Scenery.Box(default, new(4, 4), isTrigger: true);
        var witness = flame.sceneObject.AddComponent<Witness>();
        var ball = Scenery.Ball(default);
        ball.GravityScale = 0;
        // The zone is a trigger too, but it is a child of the ball and moves with its body, so the
        // flame reports it as well.
        var zone = new SceneObject("zone", ball.transform).AddComponent<CircleCollider>();
        zone.IsTrigger = true;
        for (var cycle = 0; cycle < 2; cycle++)
        {
            // In the first cycle the flame goes out before any frame has run, so there are no
            // exits yet. Only the second cycle adds them.
            flame.enabled = false;
            game.Frames(2, Step);
            flame.enabled = true;
            game.Frames(2, Step);
        }
        Assert.Equal(["in ball", "in zone", "out ball", "out zone", "in ball", "in zone"], witness.Heard);

        // The handler destroys the ball, and its zone with it, in the middle of the event and puts
        // a new ball in the flame. The frames must still run through without an exception.
        witness.Reaction = () =>
        {
            Objects.DestroyNow(ball.sceneObject);
            Scenery.Ball(default);
        };
        flame.enabled = false;
        game.Frames(1, Step);
        flame.enabled = true;
        game.Frames(3, Step);
        Assert.False(ball.IsAlive());
    }

    [Fact]
    public void Areas_without_a_body_and_colliders_for_queries_only_pair_with_nothing()
    {
        using var game = new HeadlessHost();
        var area = Scenery.Box(default, new(4, 4), isTrigger: true).sceneObject.AddComponent<Witness>();
        Scenery.Box(default, new(2, 2));
        var cell = Scenery.Box(default, new(6, 6), isTrigger: true);
        cell.OnlyForQueries = true;
        var ball = Scenery.Ball(new(0, 5));
        var own = ball.sceneObject.AddComponent<Witness>();
        ball.GravityScale = 0;
        // At x = 2.5 the ball's centre is past the area, which ends at 2, but within the cell,
        // which ends at 3. The silence of its witness shows that the cell takes no part in events.
        ball.Position = new(2.5f, 0);
        game.Frames(3, Step);
        Assert.Empty(area.Heard);
        Assert.Empty(own.Heard);
        // Area, box and cell cover the origin, while the plain layer mask leaves out both triggers
        // and finds only the box.
        Assert.Equal(3, Physics.OverlapPoint(default, QueryFilter.Everything, new Collider[9]));
        Assert.Equal(1, Physics.OverlapPoint(default, 1, new Collider[9]));
    }

    [Fact]
    public void Each_collider_gets_the_contact_from_its_own_side()
    {
        using var game = new HeadlessHost();
        var ground = Scenery.Box(new(0, -1), new(10, 2)).sceneObject.AddComponent<Witness>();
        var ball = Scenery.Ball(new(0, 0.5f));
        // The limb has a collider but no body of its own, so its contacts count for the ball: both
        // sides hear two touches under the ball's and the box's names.
        var limb = new SceneObject("limb", ball.transform);
        limb.AddComponent<CircleCollider>().Radius = 0.2f;
        limb.transform.LocalPosition = new(0.5f, 0, 0);
        ball.FreezeRotation = true;
        var own = ball.sceneObject.AddComponent<Witness>();
        game.Frames(60, Step);

        Assert.Equal(["touch ball", "touch ball"], ground.Heard);
        Assert.Equal(["touch box", "touch box"], own.Heard);
        // The normal points from the listener's own collider to the other one, down for the ball
        // and up for the ground.
        Assert.Equal(-1, own.Last.Normal.Y, 3);
        Assert.Equal(1, ground.Last.Normal.Y, 3);
        // The ball falls, yet the value is positive: it is the velocity of the other side as seen
        // from the listener.
        Assert.True(own.Last.RelativeVelocity.Y > 1);
        Assert.Equal(ball, ground.Last.Body);
        Assert.Null(own.Last.Body);

        // Freezing the resting ball must neither end nor repeat its contacts. Lifting it to y = 3
        // then adds one part for each of the two.
        ball.Type = BodyType.Static;
        game.Frames(3, Step);
        Assert.Equal(2, ground.Heard.Count);
        ball.Position = new(0, 3);
        game.Frames(1, Step);
        Assert.Equal(4, ground.Heard.Count);
    }

    [Fact]
    public void Layers_decide_who_is_solid_to_whom()
    {
        using var game = new HeadlessHost();
        LayerRules.TouchNone();
        LayerRules.Touch(7, 6);
        var ground = Scenery.Box(new(0, -1), new(10, 2));
        var ball = Scenery.Ball(new(0, 0.5f));
        ball.sceneObject.Layer = 7;
        ground.sceneObject.Layer = 6;
        // In this one second a ball that nothing holds would fall about 5 units, so a height above
        // 0 proves that the ground carries it.
        game.Frames(50, Step);
        Assert.True(ball.Position.Y > 0);
        ground.sceneObject.Layer = 5;
        game.Frames(20, Step);
        Assert.True(ball.Position.Y < 0);

        // A collider that initially collides with nothing can still become solid.
        var other = Scenery.Box(new(20, -1), new(10, 2));
        other.sceneObject.Layer = 5;
        game.Frames(1, Step);
        other.sceneObject.Layer = 6;
        (ball.Position, ball.Velocity) = (new(20, 0.5f), default);
        game.Frames(50, Step);
        Assert.True(ball.Position.Y > 0);
    }
}
