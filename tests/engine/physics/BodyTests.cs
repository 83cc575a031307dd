/*
 * Checks the physics world through its public surface: resting, sleeping, forces, contacts,
 * surfaces, parenting and the picture drawn between steps. A test opens a host, builds balls and
 * boxes with Scenery, runs frames that are mostly one fixed step long, and reads positions and
 * velocities back. The first frame of a host brings no step, so tests that measure exactly spend a
 * frame on it. ContactCounter shows whether a contact lasted or was broken and made anew.
 */
namespace Engine.Tests;

public class BodyTests
{
    /// <summary>
    /// Frame time and step in one, so 50 frames are a second. It has to be a constant because the
    /// InlineData attributes calculate with it.
    /// </summary>
    const float Step = 0.02f;

    [Fact]
    public void A_ball_rests_a_hair_above_the_ground_where_short_rays_still_reach_it()
    {
        using var game = new HeadlessHost();
        // The top of this box lies at 0, its centre at -1 plus half its height of 2. The separate
        // layer lets the ray below ask for the ground alone and ignore the ball it starts in.
        Scenery.Box(new(0, -1), new(10, 2)).sceneObject.Layer = 6;
        var ball = Scenery.Ball(new(0, 0.5f));
        game.Frames(100, Step);
        Assert.True(ball.IsSleeping);

        // The unit detects ground with rays that are only slightly longer than its own radius.
        Assert.Equal(0.2f, Physics.Raycast(ball.Position, -Vector2.UnitY, 0.21f, 1 << 6).Distance, 0.01f);
    }

    [Fact]
    public void A_body_that_is_switched_off_and_on_stays_where_it_was()
    {
        using var game = new HeadlessHost();
        var ball = Scenery.Ball(new(3, -7));
        // Without gravity, any change of place could only come from switching off and on. That is
        // why the position is compared without a tolerance.
        ball.GravityScale = 0;
        game.Frames(2, Step);
        ball.sceneObject.SetActive(false);
        ball.sceneObject.SetActive(true);
        game.Frames(2, Step);
        Assert.Equal(new(3, -7), ball.Position);
    }

    [Fact]
    public void Two_colliders_can_be_told_to_pass_through_each_other()
    {
        using var game = new HeadlessHost();
        var ground = Scenery.Box(new(0, -1), new(10, 2));
        var ball = Scenery.Ball(new(0, 0.205f));
        game.Frames(5, Step);
        ground.IgnoreContacts(ball.GetComponent<CircleCollider>()!);
        game.Frames(10, Step);
        // The centre is now closer to the ground than the radius of 0.2, which is possible only if
        // the ball sinks in.
        Assert.True(ball.Position.Y < 0.1f);

        ground.IgnoreContacts(ball.GetComponent<CircleCollider>()!, false);
        // Lifts the ball out of the ground before it has to land on it again.
        ball.Position = new(0, 0.5f);
        game.Frames(100, Step);
        Assert.Equal(0.2f, ball.Position.Y, 0.01f);
    }

    /// <summary>
    /// The top speed is a distance per step. Setting 5 reads back as 2, so the property itself is
    /// limited and not just the motion.
    /// </summary>
    [Theory]
    [InlineData(2, Step, 2)]        // the default
    [InlineData(5, Step, 2)]        // the solver's own limit
    [InlineData(1, Step, 1)]
    [InlineData(1, Step / 2, 1)]    // counted per step, not per second
    [InlineData(0.25f, Step, 0.25f)]
    public void No_body_is_faster_than_the_top_speed_of_the_world(float topSpeed, float step, float distance)
    {
        using var game = new HeadlessHost();
        Clock.FixedStep = step;
        Physics.TopSpeed = topSpeed;
        Assert.Equal(distance, Physics.TopSpeed);
        var ball = Scenery.Ball(default);
        ball.GravityScale = 0;
        // Would cover 10 in a step of 0.02 and 5 in one of 0.01, more than the limits in the rows,
        // so the limit decides the distance.
        ball.Velocity = new(500, 0);
        game.Frames(1, step);
        var start = ball.Position.X;
        game.Frames(1, step);
        Assert.Equal(distance, ball.Position.X - start, 0.01f);
        // The velocity is cut as well as the path: 2 in 0.02 seconds reads as 100 per second. The
        // tolerance is one percent of that.
        Assert.Equal(distance / step, ball.Velocity.X, 0.01f * distance / step);
    }

    [Fact]
    public void Mass_does_not_depend_on_shape_or_type()
    {
        using var game = new HeadlessHost();
        var ball = Scenery.Ball(default, 0.7f);
        ball.GravityScale = 0;
        // What follows changes the type, the rotation lock, the radius and the number of
        // colliders, which are the occasions on which a solver may work out a mass of its own.
        ball.Mass = 3;
        ball.FreezeRotation = true;
        ball.Type = BodyType.Static;
        ball.Type = BodyType.Dynamic;
        ball.FreezeRotation = false;
        ball.GetComponent<CircleCollider>()!.Radius = 1;
        ball.sceneObject.AddComponent<BoxCollider>().Offset = new(2, 0);
        game.Frames(2, Step);

        ball.AddForce(new(6, 0), ForceMode.Impulse);
        // An impulse of 6 on a mass of 3 gives 2, and at once. The second collider sits off
        // centre, yet the body does not spin, so the push goes through the centre of mass.
        Assert.Equal(2, ball.Velocity.X, 3);
        Assert.Equal(0, ball.AngularVelocity, 3);

        // A force only acts in the next step.
        ball.AddForce(new(0, 150));
        Assert.Equal(0, ball.Velocity.Y, 3);
        game.Frames(3, Step);
        // 150 / 3 * 0.02 = 1. Three frames have passed, so the force acted in one step and was
        // then used up.
        Assert.Equal(1, ball.Velocity.Y, 2);
    }

    [Fact]
    public void A_floor_that_turns_keeps_its_contacts_and_makes_no_garbage()
    {
        using var game = new HeadlessHost();
        var floor = Scenery.Box(new(0, -1), new(10, 2));
        var ball = Scenery.Ball(new(0, 0.2f));
        ball.FreezeRotation = true;
        var witness = ball.sceneObject.AddComponent<ContactCounter>();
        game.Frames(60, Step);

        var before = 0L;
        for (var i = 0; i < 50; i++)
        {
            // The first ten turns are left out of the count, so that buffers and caches can reach
            // their size.
            if (i == 10) before = GC.GetAllocatedBytesForCurrentThread();
            floor.transform.Rotation = Rotations.AboutZ(0.02f * i);
            game.Frames(1, Step);
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        // One beginning and no end in 50 changes of angle: the shape was turned in place. Had it
        // been removed and added again, both numbers would have grown.
        Assert.Equal((1, 0), (witness.Begun, witness.Ended));

        // Upright, the box reaches from -6 to 4 in height and from -1 to 1 in width, so the first
        // point lies inside and the second outside. No frame runs in between; queries see the new
        // pose at once.
        floor.transform.Rotation = Rotations.AboutZ(90);
        Assert.True(Physics.OverlapPoint(new(0, 3.9f), 1) == floor && Physics.OverlapPoint(new(4, -1), 1) is null);
    }

    [Fact]
    public void A_ball_that_grows_keeps_its_contact_and_makes_no_garbage()
    {
        using var game = new HeadlessHost();
        Scenery.Box(new(0, -1), new(10, 2));
        var ball = Scenery.Ball(new(0, 0.2f));
        var witness = ball.sceneObject.AddComponent<ContactCounter>();
        game.Frames(60, Step);

        var before = 0L;
        for (var i = 0; i < 50; i++)
        {
            if (i == 10) before = GC.GetAllocatedBytesForCurrentThread();
            ball.transform.LocalScale = new(1 + 0.01f * i);
            game.Frames(1, Step);
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        // The last scale is 1.49, which makes the radius 0.298, and the ball has been lifted by
        // its own growth.
        Assert.Equal(0.3f, ball.Position.Y, 0.02f);
        Assert.Equal((1, 0), (witness.Begun, witness.Ended));

        // Shrinking leaves the ball in the air with a radius of 0.1, so it has to fall to the new
        // height and not stay asleep.
        ball.transform.LocalScale = new(0.5f);
        game.Frames(60, Step);
        Assert.Equal(0.1f, ball.Position.Y, 0.01f);
    }

    [Theory]
    [InlineData(ForceMode.Force)]
    [InlineData(ForceMode.Impulse)]
    public void A_force_wakes_a_sleeping_body(ForceMode mode)
    {
        using var game = new HeadlessHost();
        Scenery.Box(new(0, -1), new(10, 2));
        var ball = Scenery.Ball(new(0, 0.25f));
        game.Frames(100, Step);
        Assert.True(ball.IsSleeping);
        ball.AddForce(new(0, 100), mode);
        game.Frames(2, Step);
        // A body that stayed asleep would still have no velocity here.
        Assert.True(ball.Velocity.Y > 1);
    }

    [Fact]
    public void A_collider_belongs_to_the_nearest_body_among_its_parents()
    {
        using var game = new HeadlessHost();
        Body[] bodies = [Scenery.Ball(new(0, 0)), Scenery.Ball(new(10, 0))];
        // Has a collider but no body of its own, so it counts towards the body above it, which
        // then owns two colliders.
        var limb = new SceneObject("limb", bodies[0].transform).AddComponent<CircleCollider>();
        limb.transform.Position = new(5, 5, 0);
        // The first pass sets the parent that the limb already has, which must not register the
        // collider twice. The others move it across and back.
        foreach (var body in (Body[])[bodies[0], bodies[1], bodies[0]])
        {
            limb.transform.SetParent(body.transform);
            Assert.Equal((body, 2), (limb.Body, body.Colliders.Count));
            body.Position += new Vector2(0, 3);
            // The limb has moved up by 3 with its body, and the query finds it there without a
            // frame in between.
            Assert.Equal(limb, Physics.OverlapPoint(limb.transform.Position.XY(), 1));
        }
        limb.transform.SetParent(null);
        Assert.Null(limb.Body);
        Assert.Single(bodies[0].Colliders);
    }

    [Theory]
    [InlineData(0, 0, 5, 0)]
    [InlineData(0.2f, 0, 3, 0)]     // 0.2 g for a second
    [InlineData(0, 0.8f, 5, 0.65f)]
    public void A_surface_exchanged_at_run_time_slides_and_bounces_at_once(float friction, float bounce, float speed, float height)
    {
        using var game = new HeadlessHost();
        var ground = Scenery.Box(new(0, -1), new(40, 2));
        // For the bounce the ball falls 1, from a centre of 1.2 to its radius of 0.2. A bounce of
        // 0.8 returns 0.8 * 0.8 = 0.64 of that height. In the sliding rows it starts practically
        // on the ground.
        var ball = Scenery.Ball(new(0, height > 0 ? 1.2f : 0.205f));
        ball.FreezeRotation = true;
        game.Frames(2, Step);
        var surface = DataAsset.Make<Surface>();
        (surface.Friction, surface.Bounce) = (friction, bounce);
        // Assigned after two frames, when the shapes already exist, so the change has to reach
        // them and not just later ones. Both partners get the same surface.
        ground.Surface = ball.GetComponent<CircleCollider>()!.Surface = surface;
        ball.Velocity = new(5, 0);

        var highest = 0f;
        for (var i = 0; i < 50; i++)
        {
            game.Frames(1, Step);
            // Counts rising alone, or the height from which the ball was dropped would win.
            if (ball.Velocity.Y > 0) highest = Math.Max(highest, ball.Position.Y - 0.2f);
        }
        Assert.Equal(speed, ball.Velocity.X, 0.15f);
        Assert.Equal(height, highest, 0.1f);
    }

    [Theory]
    [InlineData(1, -9.81f)]
    [InlineData(0.5f, -4.905f)]
    [InlineData(-2, 19.62f)]
    public void GravityScale_multiplies_the_gravity(float scale, float speed)
    {
        using var game = new HeadlessHost();
        var ball = Scenery.Ball(default);
        ball.GravityScale = scale;
        // One frame without a step and 50 with one make a second. A further step would give about
        // -10.0 in the first row, outside the tolerance.
        game.Frames(51, Step);
        Assert.Equal(speed, ball.Velocity.Y, 0.1f);
    }

    [Fact]
    public void Frozen_and_static_bodies_stay_and_still_hold_others()
    {
        using var game = new HeadlessHost();
        var held = Scenery.Ball(default, 0.5f);
        held.FreezePosition = true;
        // Slightly off centre, so the frozen ball turns the fall aside. The sideways velocity
        // checked below proves that there was a contact.
        var fallen = Scenery.Ball(new(0.05f, 2), 0.2f);
        game.Frames(30, Step);
        Assert.Equal(default, held.Position);
        Assert.NotEqual(0, fallen.Velocity.X);

        held.FreezePosition = false;
        held.Type = BodyType.Static;
        held.Velocity = new(5, 0);
        held.AngularVelocity = 5;
        // A static body does not accept velocities, though it can still be placed, as the next
        // lines show.
        Assert.Equal((default, 0), (held.Velocity, held.AngularVelocity));
        held.Position = new(7, 7);
        game.Frames(2, Step);
        Assert.Equal(new(7, 7), held.Position);
    }

    [Fact]
    public void A_moved_object_takes_its_body_along_and_a_moving_body_goes_its_own_way()
    {
        using var game = new HeadlessHost();
        var room = new SceneObject("room").transform;
        var upper = Scenery.Ball(new(1, 1), parent: room);
        var lower = Scenery.Ball(new(5, 1), parent: upper.transform);
        upper.GravityScale = lower.GravityScale = 0;
        game.Frames(2, Step);

        room.Position = new(0, 10, 0);
        // The move reaches a body two levels down without a frame in between, and the query finds
        // its collider there too.
        Assert.Equal(new(5, 11), lower.Position);
        Assert.NotNull(Physics.OverlapPoint(new(5, 11), 1));

        upper.Velocity = new(1, 0);
        game.Frames(50, Step);
        Assert.Equal(2, upper.Position.X, 2);
        // Still at 5 although its parent has moved on by 1: motion from the simulation is not
        // handed down to a child with a body of its own.
        Assert.Equal(5, lower.Position.X, 2);
    }

    [Fact]
    public void Rotation_counts_on_and_is_taken_from_the_turn_about_z_alone()
    {
        using var game = new HeadlessHost();
        var wheel = Scenery.Ball(default);
        wheel.GravityScale = wheel.AngularDrag = 0;
        wheel.transform.Rotation = Rotations.FromEuler(new(0, 180, 0));
        wheel.AngularVelocity = 500;
        game.Frames(51, Step);
        // The angle is not wrapped; 500 degrees do not become 140. The half turn about y does not
        // enter the number, and the next line shows that the simulation has not undone it.
        Assert.Equal(500, wheel.Rotation, 0.5f);
        Assert.True(Vector3.Transform(Vector3.UnitZ, wheel.transform.Rotation).Z < -0.99f);

        wheel.AngularVelocity = 0;
        wheel.MoveRotation(90);
        // MoveRotation takes effect in the next step, so the old angle is still read here.
        Assert.Equal(500, wheel.Rotation, 0.5f);
        game.Frames(1, Step);
        Assert.Equal(90, wheel.Rotation, 2);
    }

    [Fact]
    public void The_picture_lies_between_two_steps()
    {
        using var game = new HeadlessHost();
        var ball = Scenery.Ball(default);
        ball.GravityScale = 0;
        ball.Velocity = new(1, 0);
        ball.AngularVelocity = 900;
        var flag = new SceneObject("Flag", ball.transform).transform;
        game.Frames(1);
        game.Frames(2, 0.03f);
        Assert.Equal(0.06f, ball.Position.X, 4);
        // The picture is one step behind: 0.06 seconds have been simulated and 0.04 are shown,
        // which at 900 degrees per second makes the 36 below.
        Assert.Equal(0.04f, ball.transform.DrawnPosition.X, 4);
        Assert.Equal(36, Planar(ball.transform), 1f);
        flag.DrawnRotation = Quaternion.Identity;
        Assert.Equal(0, Planar(flag), 0.01f);
        game.Frames(1, 0.01f);
        // At 0.07 seconds the picture shows 0.05, halfway between the steps at 0.04 and 0.06.
        Assert.Equal(0.05f, ball.transform.DrawnPosition.X, 4);

        ball.Position = new(50, 0);
        game.Frames(1, 0);
        // A position that is set is a jump. It is shown at once, even in a frame of no length, and
        // not blended from the old place.
        Assert.Equal(50, ball.transform.DrawnPosition.X, 4);

        // Reads the angle from where the matrix sends the x axis, which System.Numerics keeps in
        // the first row.
        static float Planar(Transform seen) => MathF.Atan2(seen.DrawnToWorld.M12, seen.DrawnToWorld.M11) * (180 / MathF.PI);
    }

    [Fact]
    public void Sleepers_wake_when_what_carries_them_is_moved_or_switched_off()
    {
        foreach (var isMoved in (bool[])[true, false])
        {
            using var game = new HeadlessHost();
            var floor = Scenery.Box(new(0, -1), new(10, 2));
            var ball = Scenery.Ball(new(0, 0.25f));
            game.Frames(100, Step);
            Assert.True(ball.IsSleeping);
            if (isMoved) floor.transform.Position = new(0, -9, 0);
            else floor.enabled = false;
            game.Frames(20, Step);
            // The ball has to be asleep before the floor goes. A sleeper that nobody woke would
            // still hang at 0.2.
            Assert.True(ball.Position.Y < -0.1f);
        }
    }
}

/// <summary>
/// Sits on the ball's object and has to be added before the first contact. A lasting contact gives
/// one beginning and no end.
/// </summary>
sealed class ContactCounter : Component, IContactListener
{
    public int Begun, Ended;
    public void WhenContactBegan(Contact contact) => Begun++;
    public void WhenContactEnded(Contact contact) => Ended++;
}

/// <summary>Creates small objects for physics tests.</summary>
static class Scenery
{
    /// <summary>
    /// The position is meant in the world, even with a parent, because it is set after the parent.
    /// The radius is local, so the scale of the object multiplies it. The collider is reached
    /// through GetComponent, since the body is what is returned.
    /// </summary>
    public static Body Ball(Vector2 position, float radius = 0.2f, Transform? parent = null)
    {
        var ball = new SceneObject("ball", parent);
        ball.transform.Position = position.XYZ();
        ball.AddComponent<CircleCollider>().Radius = radius;
        return ball.AddComponent<Body>();
    }

    /// <summary>
    /// Has no body, so it stays where it is put and serves as ground. The size is the full width
    /// and height, not half of it.
    /// </summary>
    public static BoxCollider Box(Vector2 center, Vector2 size, bool isTrigger = false)
    {
        var box = new SceneObject("box");
        box.transform.Position = center.XYZ();
        var collider = box.AddComponent<BoxCollider>();
        collider.Size = size;
        collider.IsTrigger = isTrigger;
        return collider;
    }
}
