using System.Numerics;
using Engine;
using Norvane;

namespace Blastrix.Tests;

/// <summary>What the miner does on the training ground, and what the others there make of it.</summary>
public sealed class TrainingGroundTests : GameTest
{
    CoreActor miner = null!, dummy = null!, guard = null!;

    void Enter()
    {
        GameContent.Load();
        Scenes.Load("FigureShow");
        game.Seconds(0.5f);
        (miner, dummy, guard) = (Find("Miner"), Find("TrainingDummy"), Find("Guard"));
    }

    static CoreActor Find(string name) => Objects.FindAll<CoreActor>().Single(actor => actor.name == name);

    static bool Exists(string name) => Objects.FindAll<CoreActor>().Any(actor => actor.name.StartsWith(name) && actor.IsRunning);

    /// <summary>Puts the miner there, looking to the north.</summary>
    void Put(float x, float z)
    {
        miner.transform.Position = new(x, 0, z);
        game.Seconds(0.1f);
    }

    void Swing(float seconds)
    {
        Devices.Set(MouseButton.Left, true);
        game.Frames(2);
        Devices.Set(MouseButton.Left, false);
        game.Seconds(seconds);
    }

    void Hit(CoreActor target, Collider3D? part = null) => EventRegistry<InteractionArgs>.Raise("WeaponHit",
        new(miner, miner, target, miner,
            new() { SourcePoint = miner.transform.Position, OtherCollider = part, Point = target.transform.Position }));

    NumericAttributeDataSet Strength => dummy.GetDataSet<NumericAttributeDataSet>("DummyStrength");

    [Fact]
    public void A_dummy_that_the_miner_has_knocked_over_gets_up_again()
    {
        Enter();
        var life = dummy.GetDataSet<ILivingDataSet>();
        Put(3.3f, -1.7f);
        for (var blow = 1; life.IsAlive; blow++)
        {
            Assert.True(blow <= 5, "It still stands after five blows.");
            Swing(0.9f);
        }
        // Measured here, because the dummy's arms may have pushed the miner while it was spinning.
        var place = miner.transform.Position;
        Assert.True(game.Until(() => life.IsReviving, 5));
        Assert.True(game.Until(() => life.IsAlive, 2));
        Assert.Equal(5, Strength.Current);

        // The dummy must not push the miner away while it gets up.
        Assert.Equal(0, Vector3.Distance(place, miner.transform.Position), 0.1f);
    }

    [Theory]
    [InlineData(0.7f)]      // as close as one can get
    [InlineData(1.2f)]
    [InlineData(1.7f)]
    public void A_blow_hits_the_dummy_in_front_of_the_miner(float distance)
    {
        Enter();
        Put(3.5f, -0.6f - distance);
        Swing(0.9f);
        Assert.Equal(4, Strength.Current);
    }

    [Fact]
    public void A_dummy_that_has_been_hit_comes_to_rest_upright()
    {
        Enter();
        Hit(dummy, dummy.transform.Find("Post/Chest")!.GetComponent<Collider3D>());
        game.Seconds(40);
        Assert.Equal(0, Vector3.Distance(Vector3.UnitY, dummy.transform.Find("Post")!.Up), 0.001f);
    }

    [Fact]
    public void A_dummy_falls_onto_the_ground_and_not_through_it()
    {
        Enter();
        var post = dummy.transform.Find("Post")!;
        for (var blow = 0; blow < 5; blow++) Hit(dummy, post.Find("Chest")!.GetComponent<Collider3D>());
        for (var frame = 0; frame < 60; frame++)
        {
            game.Frames(1);
            Assert.True(post.Up.Y > 0.1f);
        }
        Assert.True(post.Up.Y < 0.2f);
    }

    [Fact]
    public void A_miner_who_is_pushed_aside_does_not_keep_moving()
    {
        Enter();
        Put(-8, -5);
        var wall = new SceneObject("Wall").AddComponent<BoxCollider3D>();
        (wall.Size, wall.transform.Position) = (new(1, 3, 1), new(-8.6f, 1, -5));
        game.Seconds(0.5f);
        Assert.Equal(-7.8f, miner.transform.Position.X, 0.05f);
    }

    [Fact]
    public void An_interrupted_swing_leaves_nothing_behind()
    {
        Enter();
        Put(3.3f, -1.7f);
        Swing(0.25f);
        Assert.True(miner.ContainsTag("IsSwinging"));
        miner.GetDataSet<ActorUserDataSet>().RequestCancelAnActor(Assets.Find<SceneObject>("PickaxeSwing")!);
        var strength = Strength.Current;
        game.Seconds(1);
        Assert.Equal((false, strength), (miner.ContainsTag("IsSwinging"), Strength.Current));

        // The legs are free again.
        Devices.Set(Key.S, true);
        game.Seconds(0.5f);
        Assert.True(miner.transform.Position.Z < -2);
    }

    [Fact]
    public void The_guard_comes_closer_to_an_intruder_and_looks_for_him_until_it_loses_interest()
    {
        Enter();
        Put(2.4f, 0.6f);
        Assert.True(game.Until(() => guard.ContainsTag("IsAlarmed"), 1));
        // From now on, nobody can see him.
        miner.transform.Find("Hull")!.sceneObject.SetActive(false);
        game.Seconds(0.5f);
        Put(-9, -2);
        Assert.True(game.Until(() => Vector3.Distance(guard.transform.Position, new(2.4f, 0, 0.6f)) < 2.1f, 5));
        Assert.Equal((true, false), (guard.ContainsTag("IsAlarmed"), guard.ContainsTag("SeesIntruder")));

        // Then it returns to its post.
        Assert.True(game.Until(() => !guard.ContainsTag("IsAlarmed"), 7));
        Assert.True(game.Until(() => Vector3.Distance(guard.transform.Position, new(3.4f, 0, 4.6f)) < 0.2f, 8));
    }

    [Fact]
    public void The_guard_turns_to_whoever_hits_it()
    {
        Enter();
        Put(guard.transform.Position.X, guard.transform.Position.Z - 1.5f);
        guard.transform.EulerAngles = default;
        Hit(guard);
        Assert.True(game.Until(() => guard.transform.Forward.Z < -0.8f, 1));
    }

    [Fact]
    public void The_door_shuts_nobody_in()
    {
        Enter();
        var door = Objects.FindAll<Shutter>().Single().transform;
        Put(0, 10.4f);
        game.Seconds(1);
        guard.transform.Position = new(0, 0, 11);
        Put(0, -7);
        game.Seconds(1);
        Assert.InRange(door.LocalScale.Y, 0, 0.3f);
        guard.transform.Position = new(3.4f, 0, 4.6f);
        game.Seconds(1);
        Assert.Equal(1, door.LocalScale.Y);
    }

    [Theory]
    [InlineData(1.5f, 1.9f)]        // a crate
    [InlineData(-2.6f, -2.9f)]      // a sign
    [InlineData(3.5f, -0.6f)]       // the dummy
    public void Objects_that_hide_the_miner_from_the_camera_fade(float x, float z)
    {
        Enter();
        var thing = Objects.FindAll<Solid>()
            .Where(solid => solid.Bounds.Center is var center && MathF.Abs(center.X - x) + MathF.Abs(center.Z - z) < 0.3f).ToList();
        Assert.All(thing, solid => Assert.Equal(1, solid.Opacity));
        Put(x, z + 0.9f);
        game.Seconds(0.5f);
        Assert.Contains(thing, solid => solid.Opacity < 0.5f);
        Put(x, z - 4);
        game.Seconds(0.5f);
        Assert.All(thing, solid => Assert.Equal(1, solid.Opacity));
    }

    [Fact]
    public void A_faded_part_of_the_room_can_be_seen_again_after_it_has_been_away()
    {
        Enter();
        Put(0, 12.5f);
        var light = Objects.FindAll<CoreActor>().Single(actor => actor.name.StartsWith("RoomLight"));
        foreach (var solid in light.GetComponentsInChildren<Solid>()) solid.Opacity = 0;
        Put(0, -6.6f);
        game.Seconds(1);
        Put(0, 4);
        game.Seconds(1);
        Assert.All(Objects.FindAll<CoreActor>().Single(actor => actor.name.StartsWith("RoomLight")).transform.Find("BackWall")!
            .GetComponentsInChildren<Solid>(),
            solid => Assert.Equal(1, solid.Opacity));
    }

    [Fact]
    public void The_sign_over_a_guard_fades_with_it()
    {
        Enter();
        Put(-3, 0.5f);
        guard.transform.Position = new(-3, 0, -0.8f);
        Assert.True(game.Until(() => guard.ContainsTag("SeesIntruder"), 1));
        game.Seconds(0.3f);
        Assert.All(guard.GetComponentsInChildren<Solid>(), solid => Assert.InRange(solid.Opacity, 0, 0.5f));
    }

    [Theory]
    [InlineData(0, 0, -3, 1)]           // on flat ground
    [InlineData(-7, 0.75f, 3.1f, 2)]    // on the edge of a step
    [InlineData(-7, 1, 6, 1)]
    public void A_shadow_lies_on_the_ground(float x, float y, float z, int heights)
    {
        Enter();
        miner.transform.Position = new(x, y, z);
        game.Seconds(0.5f);
        var shadow = miner.transform.Find("Shadow")!;
        var found = shadow.GetComponent<MeshRenderer>()!.Mesh!.Vertices.Select(vertex => MathF.Round(shadow.TransformPoint(vertex).Y, 2))
            .Distinct();
        Assert.Equal(heights, found.Count());
    }

    [Theory]
    [InlineData(1.5f, 3.6f, 0)]         // a crate stands in its way
    [InlineData(-2.6f, 6, 2.6f)]        // a sign
    [InlineData(3.5f, 1.2f, -2.2f)]     // the dummy
    public void A_guard_finds_its_way_around_obstacles(float x, float z, float goalZ)
    {
        Enter();
        guard.transform.Position = new(x, 0, z);
        Put(x, goalZ);
        Hit(guard);
        Assert.True(game.Until(() => Vector3.Distance(guard.transform.Position, miner.transform.Position) < 2.1f, 7));
    }

    [Theory]
    [InlineData(0, -6.6f, "")]      // the start
    [InlineData(0, -5, "RoomWalls")]
    [InlineData(0, -3, "RoomWalls RoomTreasure")]
    [InlineData(0, 4, "RoomWalls RoomTreasure RoomLight")]
    [InlineData(2.2f, 12.6f, "RoomWalls RoomTreasure RoomLight")]       // in a corner of the room
    public void The_room_appears_by_its_distance(float x, float z, string parts)
    {
        Enter();
        Put(0, 5);
        Put(x, z);
        Assert.Equal(parts, string.Join(' ', new[] { "RoomWalls", "RoomTreasure", "RoomLight" }.Where(Exists)));
    }

    [Fact]
    public void The_guard_does_not_lose_whoever_climbs_a_crate_in_front_of_it()
    {
        Enter();
        guard.transform.Position = new(1.5f, 0, 3.9f);
        miner.transform.Position = new(1.5f, 1, 1.9f);
        game.Seconds(1);
        Assert.True(guard.ContainsTag("SeesIntruder"));
    }

    [Theory]
    [InlineData(2.4f, 1.6f, true)]
    [InlineData(1.2f, 0.4f, false)]     // behind a crate
    [InlineData(5, 6.5f, false)]        // behind its back
    [InlineData(3.9f, 5.4f, true)]      // it hears steps there
    public void The_guard_notices_what_it_can_see_or_hear(float x, float z, bool isNoticed)
    {
        Enter();
        Put(x, z);
        Assert.Equal(isNoticed, guard.ContainsTag("SeesIntruder"));
    }
}
