/*
 * Checks aiming, launch and motion helpers against results that can be worked out by hand. The
 * first tests call pure functions and either compare numbers or put a launch back into the formula
 * of motion to see whether it hits. The later ones create a HeadlessHost first, because they need
 * scene objects, bodies, colliders or running frames, and dispose of it at the end.
 */
namespace Norvane.Tests;

public class BallisticsTests
{
    /// <summary>
    /// On level ground sin(2 * angle) = gravity * distance / speed². Speed 10 gives 0.981 and so
    /// 39.4 degrees, reported as negative. Speed 5 gives about 3.9, which no angle satisfies, so
    /// the result is false with -45.
    /// </summary>
    [Theory]
    [InlineData(10, true, -39.4f)]
    [InlineData(5, false, -45)]
    public void A_launch_angle_exists_within_reach(float speed, bool reaches, float angle)
    {
        Assert.Equal(reaches, HMath.CalculateTrajectory(Vector3.Zero, new(10, 0, 0), speed, -9.81f, out var found));
        Assert.Equal(angle, found, 0.05f);
    }

    [Fact]
    public void Both_directions_hit_the_target()
    {
        Vector3 start = new(1, 2, 0), target = new(7, 3, 2);
        Assert.True(ProjectileHelper.ComputeDirectionToHitTargetWithSpeed(start, target, -10, 12, out var steep, out var flat));
        Assert.True(steep.Y > flat.Y);
        foreach (var direction in new[] { steep, flat })
        {
            // The horizontal speed is constant, so the x distance gives the flight time. The end
            // point is then computed with half of gravity 10 and must meet the target for both
            // directions.
            var time = (target.X - start.X) / (direction.X * 12);
            var end = start + direction * 12 * time + new Vector3(0, -5 * time * time, 0);
            Assert.True(end.DistanceTo(target) < 0.01f);
        }
        Assert.False(ProjectileHelper.ComputeDirectionToHitTargetWithSpeed(start, target, -10, 2, out _, out _));
        // A target straight above has no horizontal direction to aim along, and the steep result
        // is then the zero vector.
        ProjectileHelper.ComputeDirectionToHitTargetWithSpeed(Vector3.Zero, new(0, 5, 0), -10, 20, out steep, out _);
        Assert.Equal(Vector3.Zero, steep);
    }

    /// <summary>
    /// Straight up to height 5 needs the speed √(2 * 10 * 5) = 10, and a vertical shot can't reach
    /// a target off to the side. At 45 degrees the launch line is at height 5 when x is 5, so a
    /// target at height 9 lies above it and no speed is enough.
    /// </summary>
    [Theory]
    [InlineData(MathF.PI / 2, 0, 5, true, 10)]
    [InlineData(MathF.PI / 2, 1, 5, false, 0)]
    [InlineData(MathF.PI / 4, 10, 0, true, 10)]
    [InlineData(MathF.PI / 4, 5, 9, false, 0)]
    public void A_speed_exists_below_the_launch_line(float elevation, float x, float y, bool reaches, float speed)
    {
        Assert.Equal(reaches,
            ProjectileHelper.ComputeSpeedToReachTargetWithElevation(Vector3.Zero, new(x, y, 0), elevation, -10, out var found));
        Assert.Equal(speed, found, 0.001f);
    }

    /// <summary>
    /// The comparer accepts a point less than one unit away, so this pins down the region of the
    /// aim point and not its exact value.
    /// </summary>
    [Fact]
    public void A_straight_shot_leads_its_target() =>
        Assert.Equal(new Vector3(10, 5, 0), HMath.CalculateMovingTargetProjectileAimPosition(Vector3.Zero, new(0, 5, 0), new(10, 0, 0), 10),
            (a, b) => a.DistanceTo(b) < 1);

    [Fact]
    public void Lines_meet_planes_and_lines()
    {
        Assert.True(Math3d.LinePlaneIntersection(out var point, new(1, 0, -4), new(0, 0, 2), Vector3.UnitZ, Vector3.Zero));
        Assert.Equal(new(1, 0, 0), point);
        // The direction runs parallel to the plane, so there is no meeting point.
        Assert.False(Math3d.LinePlaneIntersection(out _, Vector3.One, Vector3.UnitX, Vector3.UnitZ, Vector3.Zero));

        Assert.True(Math3d.LineLineIntersection(out point, Vector3.Zero, new(4, 0, 0), new(2, -1, 0), Vector3.UnitY));
        Assert.Equal(new(2, 0, 0), point);
        // The same lines as above cross at x = 2, but the first vector is now just 1 long. Its
        // length therefore limits the search, and a miss sets the point to zero.
        Assert.False(Math3d.LineLineIntersection(out point, Vector3.Zero, new(1, 0, 0), new(2, -1, 0), Vector3.UnitY));
        Assert.Equal(Vector3.Zero, point);
        Assert.False(Math3d.LineLineIntersection(out _, Vector3.Zero, Vector3.UnitX, Vector3.UnitY, Vector3.UnitX));
    }

    /// <summary>
    /// Each entry adapts one solver to a common shape that returns a launch velocity. The solver
    /// for a given speed yields two solutions, and both are tested.
    /// </summary>
    public static TheoryData<Func<Vector3, Vector3, Vector3, Vector3>> Launches => new()
    {
        (start, target, gravity) => HPhysicsUtil.HitTargetBySpeed(start, target, gravity, 15)[0],
        (start, target, gravity) => HPhysicsUtil.HitTargetBySpeed(start, target, gravity, 15)[1],
        (start, target, gravity) => HPhysicsUtil.HitTargetByAngle(start, target, gravity, 60),
        (start, target, gravity) => HPhysicsUtil.HitTargetAtTime(start, target, gravity, 1.5f),
    };

    /// <summary>
    /// Follows the flight in steps of a millisecond and keeps the smallest distance to the target.
    /// The second gravity points sideways, so a solver that takes Y for the vertical would miss.
    /// </summary>
    [Theory, MemberData(nameof(Launches))]
    public void A_launch_hits_under_any_gravity(Func<Vector3, Vector3, Vector3, Vector3> launch)
    {
        foreach (var gravity in new Vector3[] { new(0, -10, 0), new(0, 0, 8) })
        {
            Vector3 start = new(1, 1, 1), target = new(7, 2, 2);
            var velocity = launch(start, target, gravity);
            var nearest = float.MaxValue;
            for (var time = 0f; time < 5; time += 0.001f)
                nearest = MathF.Min(nearest, (start + velocity * time + gravity * (0.5f * time * time)).DistanceTo(target));
            Assert.True(nearest < 0.05f);
        }
    }

    [Fact]
    public void Bodies_are_steered_by_their_velocities()
    {
        using var game = new HeadlessHost();
        var body = new SceneObject("unit").AddComponent<Body>();
        body.GravityScale = 0;
        body.ClampVelocity2D(5, 2);
        // A body at rest has no direction to scale, and its velocity must stay zero.
        Assert.Equal(default, body.Velocity);
        body.Velocity = new(0, 9);
        body.ClampVelocity2D(5, 2);
        Assert.Equal(new(0, 5), body.Velocity);
        body.ChangeDirectionIfWorldAxis();
        // The speed is kept while the direction is turned away from the Y axis.
        Assert.Equal(5, body.Velocity.Length(), 0.001f);
        Assert.True(body.Velocity.X < -0.1f);

        Assert.Equal(Vector3.Zero, HPhysicsUtil.CalculateDeltaPlacementAngularVelocity(Quaternion.Identity, Quaternion.Identity));
        var turn = HPhysicsUtil.CalculateDeltaPlacementAngularVelocity(Quaternion.Identity, Rotations.AboutZ(270));
        // A turn of 270 degrees is taken the short way, as -90 degrees, which explains the
        // negative sign. The result covers 95 percent of it in one fixed step.
        Assert.Equal(-MathF.PI / 2 * 0.95f / Clock.FixedStep, turn.Z, 0.01f);
        Assert.Equal(3, HPhysicsUtil.ClampVelocity(new(0, 9), 3, 1, false, default).Y, 0.001f);
    }

    [Fact]
    public void A_missile_flies_around_to_a_target_behind_it()
    {
        using var game = new HeadlessHost();
        var missile = new SceneObject("missile").AddComponent<Body3D>();
        var target = new SceneObject("target").transform;
        target.Position = new(-1, 5, -5);
        var gained = 0f;
        // Gives up after 300 steps of 0.02 seconds, so a missile that circles forever fails the
        // check below instead of hanging the test. The variable gained carries its value from one
        // call to the next.
        for (var i = 0; i < 300 && missile.Position.DistanceTo(target.Position) > 0.5f; i++)
        {
            missile.HomingMovement(2, 1, 5, 1, ref gained, target);
            game.Frames(1, 0.02f);
        }
        Assert.True(missile.Position.DistanceTo(target.Position) < 0.6f);

        missile.Velocity = new(0, 2, 2);
        RotationHelper.SetRotation(missile.sceneObject, RotationHelper.Type.UseRigidbody, default, false, 0, false);
        Assert.True(missile.transform.Forward.DistanceTo(new Vector3(0, 0.707f, 0.707f)) < 0.01f);
        // Freezing Y drops the height from the direction (3, 3, 0), which leaves the X axis.
        RotationHelper.SetRotation(missile.sceneObject, RotationHelper.Type.SetDirection, new(3, 3, 0), false, 0, FreezeY: true);
        Assert.True(missile.transform.Forward.DistanceTo(Vector3.UnitX) < 0.01f);
    }

    // For each call: the resulting velocities and turns of the machine and of its wheel.
    public static TheoryData<Action<Body3D>, Vector3, Vector3, Vector3, Vector3> Pushes => new()
    {
        { body => body.SetRigidbodyVelocities(new(0, 0, 3), RigidbodyExtension.VelocityMode.Velocity), new(0, 0, 3), default,
            new(0, 0, 3), default },
        { body => body.AddVelocity(new(0, MathF.PI, 0), RigidbodyExtension.VelocityMode.AngularVelocity), default, new(0, 180, 0), default,
            new(0, 180, 0) },
        { body => body.ApplyAngularVelocityTowards(Vector3.UnitX, 2), default, new(0, 90, 0), default, default },
        { body => body.AddAngularVelocity(new(0, 60, 0), 1, ForceMode.VelocityChange), default, new(0, 30, 0), default, default },
        { body =>
        {
            // After this call the added velocity reaches the machine but not the wheel, while the
            // angular velocity in the second entry reaches both.
            body.SetRigidbodyKinematics(true, false, false);
            body.AddVelocity(Vector3.UnitX, RigidbodyExtension.VelocityMode.Velocity);
        }, Vector3.UnitX, default, default, default },
    };

    /// <summary>
    /// Turns are compared in degrees, so π radians appear as 180. The wheel must be a child before
    /// the push, and the velocities are read without running a frame, so the calls have to act at
    /// once.
    /// </summary>
    [Theory, MemberData(nameof(Pushes))]
    public void Bodies_below_an_object_are_moved_together(Action<Body3D> push, Vector3 velocity, Vector3 turn, Vector3 wheelVelocity,
        Vector3 wheelTurn)
    {
        using var game = new HeadlessHost();
        var machine = new SceneObject("machine").AddComponent<Body3D>();
        var wheel = new SceneObject("wheel").AddComponent<Body3D>();
        wheel.transform.SetParent(machine.transform);
        push(machine);
        Vector3[] expected = [velocity, turn, wheelVelocity, wheelTurn];
        Vector3[] actual = [machine.Velocity, machine.AngularVelocity, wheel.Velocity, wheel.AngularVelocity];
        Assert.Equal(expected, actual, (a, b) => a.DistanceTo(b) < 0.01f);
    }

    [Fact]
    public void A_shot_is_followed_to_the_ground()
    {
        using var game = new HeadlessHost();
        var ground = new SceneObject("ground").AddComponent<BoxCollider3D>();
        ground.Size = new(100, 2, 100);
        ground.transform.Position = new(0, -6, 0);
        // The box is 2 high around -6, so its top, where the shot lands, is at -5.
        Assert.Equal(-5, HMath.GetHitPosition(Vector3.Zero, new(0.6f, 0, 0.8f), 5).Y, 0.001f);
        Assert.Equal(Vector3.Zero, HMath.GetHitPosition(Vector3.Zero, Vector3.UnitY * 50, 50));

        var path = HMath.GetBallisticPath(Vector3.Zero, Vector3.Normalize(new(1, 1, 0)), 10, 0.1f, -9.81f);
        // The shot rises at 7.07 and is back at its height after 2 * 7.07 / 9.81 = 1.44 seconds,
        // which is 14 full steps of 0.1 and a part of another. A shot straight up gives no path.
        Assert.Equal(15, path.Length);
        Assert.Empty(HMath.GetBallisticPath(Vector3.Zero, Vector3.UnitY, 10, 0.1f, -9.81f));
    }

    [Fact]
    public void A_flight_is_foreseen()
    {
        using var game = new HeadlessHost();
        var motion = new SceneObject("aim").AddComponent<ProjectileMotion>();
        Assert.Same(motion, ProjectileMotion.Instance);
        Vector3 start = new(0, 1, 0), velocity = new(3, 10, 0);
        // With gravity 10 the flight lasts 2 seconds and covers 2 * 3 = 6. Its peak is 1 + 10² /
        // 20 = 6, reached after one second at x = 3, so the hit position above that point has the
        // same height.
        Assert.Equal(new(6, 1, 0), motion.PredictDropPosition(start, velocity, 10));
        Assert.Equal(6, motion.PredictMaxHeight(start, velocity, 10));
        Assert.Equal(new(3, 6, 0), motion.PredictHitPosition(start, velocity, 10, new(3, 0, 0)));

        var angle = motion.CalcAngleOfElevation(Vector3.Zero, new(8, 0, 0), 10, 10, 0.1f, out var dropsInRange);
        Assert.True(dropsInRange);
        var body = new SceneObject("ball").AddComponent<Body3D>();
        var launch = motion.LaunchToPositionWithDegree(body.sceneObject, angle, Vector3.Zero, new(8, 0, 0), 10);
        // The angle was computed for speed 10, so launching at that angle must give back the same
        // speed.
        Assert.Equal(10, launch.Length(), 0.001f);
        Assert.Equal(launch, body.Velocity);
        // Speed 10 reaches 10² / 10 = 10 units at most, and for a target at 80 the answer is 45
        // degrees.
        Assert.Equal(45, motion.CalcAngleOfElevation(Vector3.Zero, new(80, 0, 0), 10, 10));
    }
}
