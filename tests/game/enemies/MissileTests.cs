using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class MissileTests : Yard
{
    static readonly Vector3 target = new(8, -3, 0);

    /// <summary>Creates a missile at the origin that points up and is aimed at the target, without starting it.</summary>
    CoreActor Missile(string states, string components = "")
    {
        var missile = Unit("", $$"""
            { "type": "AttributeHandleManifest", "attributeDataset": { "current": 1, "max": 10 } },
            { "type": "LockableLaunchedEnemyManifest", "targetedMissileDataset": { "TargetingStrength": 0.3, "MaxRedirectTime": 3 },
              "lockableDataset": { "TrustVFX": "Look" } }, {{components}}
            """, $$"""{ "name": "Flight", "components": ["MultiStateComponent", {{states}}] }""");
        missile.GetDataSet<TargetedLaunchedEnemyDataset>().HitPoint = target;
        return missile;
    }

    static MultiStateComponent Launch(CoreActor missile)
    {
        var flight = missile.transform.Find("Flight")!.GetComponent<MultiStateComponent>()!;
        if (flight.IsRunning) flight.CheckoutExit();
        flight.Initialize(null);
        flight.CheckoutEnter(missile);
        return flight;
    }

    [Theory]
    [InlineData("Targeted", "", 0)]
    [InlineData("Redirected", """{ "type": "RedirectedMissileManifest", "RedirectDelay": 0.5, "InitialAcceleration": 1 }""", 5)]
    [InlineData("Waving", """{ "type": "WavingMissileManifest", "VerticalSpeed": 3, "HorizontalSpeed": 6, "WavingLength": 1 }""", 3)]
    [InlineData("Waving", """{ "type": "WavingMissileManifest", "VerticalSpeed": 3, "WavingLength": 1 }""", 0, 0)] // stops where it starts
    [InlineData("Circling",
        """{ "type": "CirclingMissileManifest", "InitialAcceleration": 1, "CircleRadius": 2, "CircilingAcceleration": 1, "BreakLoopAngle": 10 }""", 6)]
    [InlineData("Circling", """{ "type": "CirclingMissileManifest", "InitialAcceleration": 1, "CircleRadius": 0 }""", 5)]
    public void Every_homing_kind_flies_its_own_way_to_the_target_twice(string kind, string data, float leastHeight, float middleHeight = 6)
    {
        var missile = Missile($""" "{kind}MissileMovementState", "RotateThroughVelocityState" """, data);
        var (body, homing) = (missile.GetComponent<Body>()!, missile.GetComponentInChildren<TargetedMissileMovementState>()!);
        missile.TryGetDataSet<WavingMissileDataset>()?.WavingStopPoint = new(0, middleHeight);
        missile.TryGetDataSet<CirclingMissileDataset>()?.CirclingStartPoint = new(-3, middleHeight);
        for (var launch = 0; launch < 2; launch++)
        {
            (body.Position, body.Rotation, body.Velocity) = (default, 0, default);
            var height = 0f;
            Launch(missile);
            Assert.True(game.Until(() => (height = MathF.Max(height, body.Position.Y)) >= 0 && homing.IsFinished, 8));
            Assert.InRange(Vector2.Distance(body.Position, target.XY()), 0, 1.3f);
            Assert.InRange(height, leastHeight, leastHeight + 5);
            game.Seconds(0.1f);
        }
    }

    [Theory]
    [InlineData(2, 10)]
    [InlineData(0.05f, 5)] // smaller than a step, so it crosses the circle
    public void A_loop_step_stays_on_its_circle(float radius, float speed)
    {
        var position = new Vector2(radius, 0);
        var velocity = MissileSteps.Circle(position, default, radius, 10, turn: 1, pull: 0, stepTime: 0.02f);
        Assert.Equal(speed, velocity.Length(), 0.01f);
        Assert.Equal(radius, (position + velocity * 0.02f).Length(), 0.001f);
    }

    [Fact]
    public void A_lockable_missile_slows_down_then_chases_the_nearest_enemy_that_is_left()
    {
        var missile = Missile(""" "LockableMissileMovementState" """);
        var (data, speed) = (missile.GetDataSet<LockableLaunchedEnemyDataset>(), missile.GetDataSet<NumericAttributeDataSet>());
        var (far, near) = (Place(-60, 0), Place(40, 0));
        (data.Enemies, data.LaunchDirection) = (new(), Vector3.UnitY);
        data.Enemies.Add(far);
        data.Enemies.Add(near);

        var flight = Launch(missile);
        game.Seconds(0.6f);
        Assert.InRange(speed.Current, 0.1f, 0.3f);
        Assert.False(data.TrustVFX.ActiveSelf);
        flight.CheckoutExit();
        Assert.Equal(1, speed.Current, 0.001f);

        Launch(missile);
        game.Seconds(1);
        Assert.True(data.TrustVFX.ActiveSelf);
        Assert.Same(near.transform, data.LockedTarget);
        data.Enemies.Remove(near);
        near.sceneObject.SetActive(false);
        game.Seconds(0.5f);
        Assert.Same(far.transform, data.LockedTarget);
        Assert.InRange(missile.GetComponent<Body>()!.Velocity.X, -10, -8);
    }

    [Fact]
    public void A_speed_curve_brakes_the_missile_scales_it_and_ends_it()
    {
        var missile = Missile("""
            "IronSpeedOverTimeMovementState", { "type": "IronSpeedOverTimeScaleState", "scaledTransform": "/Look", "scaleCurve": [[0, 0], [1, 4, "Linear"]] }
            """, """{ "type": "SpeedOverTimeMovementMissileManifest", "timer": { "duration": 1 }, "speedCurve": [[0, 1], [0.4, 1, "Linear"], [0.5, 0, "Linear"]] }""");
        Launch(missile);
        game.Seconds(0.75f);
        Assert.InRange(missile.transform.Position.Y, 3.5f, 5);
        Assert.Equal(1.5f, missile.transform.Find("Look")!.LocalScale.X, 0.1f);
        game.Seconds(0.35f);
        Assert.False(missile.IsRunning);
    }

    [Fact]
    public void A_damage_collider_trails_behind_its_actor()
    {
        var missile = Missile("""{ "type": "IronDamagerOverlapColliderFollowState", "followSpeed": 5, "followOffset": [0, -1] }""",
            """ "GlobalDamagerManifest" """);
        var area = missile.GetDataSet<GlobalDamagerDataset>().OverlapCollider = new SceneObject("Area").AddComponent<CircleCollider>();
        area.IsTrigger = true;
        Launch(missile);
        missile.transform.Position = new(10, 0, 0);
        game.Seconds(0.2f);
        Assert.InRange(area.transform.Position.X, 6, 7);
        Assert.Equal(-1, area.transform.Position.Y, 0.001f);
    }

    [Fact]
    public void A_dead_missile_is_hidden_a_frame_later_unless_it_was_launched_again()
    {
        var missile = Missile(""" "ResetVisualAndPhysicsState", "DeactiveVisualAndPhysicsOnDeadState" """,
            """ "SpriteRenderer", { "type": "RendererManifest", "Renderer": "SpriteRenderer" } """);
        var health = missile.GetDataSet<NumericAttributeDataSet>();
        Launch(missile);
        health.Current = 0;
        AssertPresent(true);
        game.Frames(2);
        AssertPresent(false);

        health.Current = 5;
        Launch(missile);
        health.Current = 0;
        Launch(missile);
        game.Frames(2);
        AssertPresent(true);

        void AssertPresent(bool isPresent)
        {
            Assert.Equal(isPresent, missile.GetComponent<SpriteRenderer>()!.enabled);
            Assert.Equal(isPresent, missile.GetComponent<Collider>()!.enabled);
            Assert.Equal(!isPresent, missile.GetComponent<Body>()!.IsStatic);
        }
    }
}
