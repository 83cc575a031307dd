/*
 * Checks how units use the physics engine: the data set that wraps body and collider, the length
 * of the fixed step, and states that freeze a body, record its speed, turn a look or move a
 * follower. Most tests set values through the data set or the body, let frames pass and compare.
 * Where a state reads its input on entering, the unit is stopped first, prepared and begun again.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class PhysicsTests : Yard
{
    [Fact]
    public void The_physics_data_set_forwards_to_the_body()
    {
        var unit = Unit();
        var physics = unit.GetDataSet<BasePhysicsDataSet>();
        Assert.Same(unit.GetComponent<Body>(), physics.Rigidbody);
        Assert.Same(unit.GetComponent<CircleCollider>(), physics.Collider);
        Assert.Same(physics, unit.GetDataSet<IPhysicsComponentsDataset2D>());

        // A static body ignores the velocity of 3, so it still stands at its position after five
        // frames. The depth of 9 is dropped, since the body lives in two dimensions.
        physics.IsStatic = true;
        physics.Velocity = new(3, 0, 0);
        physics.Position = new(1, 2, 9);
        game.Frames(5);
        Assert.Equal((new Vector3(1, 2, 0), default), (physics.Position, physics.Velocity));

        // Leaving the static mode makes the body Dynamic, whatever type was set in the meantime;
        // Kinematic is not kept.
        physics.Rigidbody!.Type = BodyType.Kinematic;
        physics.IsStatic = false;
        Assert.Equal(BodyType.Dynamic, physics.Rigidbody.Type);
    }

    [Fact]
    public void Steps_are_finer_while_anyone_wants_them()
    {
        var (fly, pinball) = (new object(), new object());
        // Releasing without a request must do no harm. After that fly asks twice but lets go once,
        // which is enough, as requests count per owner. The fine step then hangs on pinball alone,
        // and its release brings back the default.
        BlastrixPhysicsTimeScale.ReleaseHighQualityPhysics(fly);
        BlastrixPhysicsTimeScale.RequestHighQualityPhysics(fly);
        BlastrixPhysicsTimeScale.RequestHighQualityPhysics(fly);
        BlastrixPhysicsTimeScale.RequestHighQualityPhysics(pinball);
        BlastrixPhysicsTimeScale.ReleaseHighQualityPhysics(fly);
        Assert.Equal(BlastrixPhysicsTimeScale.HighQualityFixedDeltaTime, Clock.FixedStep);
        BlastrixPhysicsTimeScale.ReleaseHighQualityPhysics(pinball);
        Assert.Equal(BlastrixPhysicsTimeScale.DefaultFixedDeltaTime, Clock.FixedStep);
    }

    [Fact]
    public void A_frozen_body_flies_on_as_it_came()
    {
        var unit = Unit(""" { "type": "State_FreezeTimePhysics" } """);
        // The state takes over the velocities when it begins, so the body gets them while the unit
        // is stopped.
        unit.StopIfNot();
        var body = unit.GetComponent<Body>()!;
        body.Velocity = new(2, 1);
        body.AngularVelocity = 45;
        unit.BeginIfNot();
        Assert.Equal((true, default), (body.IsStatic, body.Velocity));
        unit.StopIfNot();
        // Rounding keeps tiny float errors in the angular velocity from failing the comparison.
        Assert.Equal((false, new Vector2(2, 1), 45f), (body.IsStatic, body.Velocity, MathF.Round(body.AngularVelocity, 3)));
    }

    [Fact]
    public void The_speed_before_an_impact_is_remembered_and_the_look_turns_into_the_flight()
    {
        var unit = Unit(""" "SavePhysicStatsState", { "type": "LootAtRigidbodyVelocityState", "transform": "Look" } """);
        var physics = unit.GetDataSet<BasePhysicsDataSet>();
        var look = unit.transform.Find("Look")!;
        physics.Velocity = new(-4, 0, 0);
        game.Seconds(2);
        Assert.Equal(new(-4, 0, 0), unit.GetDataSet<BasePhysicsStatsDataset>().LatestVelocity);
        // An angle of 0 means up, so flight to the left is a quarter turn, 90 degrees. The two
        // seconds give the look time to turn, and without speed it returns to 0.
        Assert.Equal(90, look.Angle, 0.5f);
        physics.Velocity = default;
        game.Seconds(2);
        Assert.Equal(0, look.Angle, 0.5f);
    }

    /// <summary>
    /// The body goes to 6 and the offset adds 0.5, so the goal is 6.5. Without gliding the follower
    /// is there after the frame; with it, it covers a fifth of the 6 units from 0.5, which makes
    /// 1.7.
    /// </summary>
    [Theory]
    [InlineData(false, 6.5f)]
    [InlineData(true, 1.7f)] // a fifth of the remaining way per frame
    public void A_follower_keeps_its_distance(bool glides, float after)
    {
        var unit =
            Unit($$""" { "type": "State_FollowPhysicsRigidbody", "lerp": {{(glides ? "true" : "false")}}, "offset": [0.5, 0, 0] } """);
        var follower = new SceneObject("Follower").transform;
        // Follower and starting point must be in place before the state begins.
        unit.StopIfNot();
        unit.MovementTransform = follower;
        unit.transform.Position = default;
        unit.BeginIfNot();
        // On beginning the follower takes its offset at once, even when it glides later.
        Assert.Equal(0.5f, follower.Position.X);
        unit.GetDataSet<BasePhysicsDataSet>().Position = new(6, 0, 0);
        game.Frames();
        Assert.Equal(after, follower.Position.X, 0.001f);
    }
}
