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
        new(miner, miner, target, miner, new() { SourcePoint = miner.transform.Position, OtherCollider = part, Point = target.transform.Position }));

    NumericAttributeDataSet Strength => dummy.GetDataSet<NumericAttributeDataSet>("DummyStrength");

    bool IsDoorOpen => Objects.FindAll<Shutter>().Single().IsOpen;

    [Fact]
    public void The_guard_helps_a_dummy_up_that_the_miner_has_knocked_over()
    {
        Enter();
        var life = dummy.GetDataSet<ILivingDataSet>();
        Put(3.3f, -1.7f);
        for (var blow = 1; life.IsAlive; blow++)
        {
            Assert.True(blow <= 6, "It still stands after six blows.");
            Swing(0.9f);
        }
        // Its arms may have pushed him while it was spinning.
        var place = miner.transform.Position;
        Assert.True(game.Until(() => life.IsReviving, 10));
        Assert.True(Vector3.Distance(guard.transform.Position, dummy.transform.Position) < 2);
        Assert.True(game.Until(() => life.IsAlive, 2));

        // It does not push anybody away while it gets up.
        Assert.Equal(0, Vector3.Distance(place, miner.transform.Position), 0.1f);
    }

    [Theory]
    [InlineData("Head", 2)]
    [InlineData("Arms", 1)]
    public void The_dummy_tells_its_parts_apart(string part, int strength)
    {
        Enter();
        var struck = dummy.transform.Find("Post/" + part)!.GetComponent<Collider3D>()!;
        Hit(dummy, struck);
        Assert.Equal(6 - strength, Strength.Current);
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
    public void Whoever_is_pushed_aside_does_not_fly_on()
    {
        Enter();
        Put(-8, -5);
        var wall = new SceneObject("Wall").AddComponent<BoxCollider3D>();
        (wall.Size, wall.transform.Position) = (new(1, 3, 1), new(-8.6f, 1, -5));
        game.Seconds(0.5f);
        Assert.Equal(-7.8f, miner.transform.Position.X, 0.05f);
    }

    [Fact]
    public void A_miner_out_of_breath_neither_swings_nor_runs_and_has_no_hand_for_the_pickaxe()
    {
        Enter();
        Put(3.3f, -1.7f);
        var pickaxe = miner.GetDataSet<RelationDataSet>().GetRelativeAtAddress([Assets.Find<RelationKey>("Tool")!])!;
        var slots = miner.GetDataSet<OccupiableSlotDataSet>();
        var breath = miner.GetDataSet<NumericAttributeDataSet>("FigureBreath");
        bool Holds() => slots.IsSlotOccupiedByOccupier(Assets.Find<GenericKey>("FigureHand")!, pickaxe.GetDataSet<SlotOccupierDataSet>());

        breath.Current = 1;
        Assert.True(Holds());
        Swing(0.9f);
        Assert.Equal(0, breath.Current);
        Swing(0.1f);
        Devices.Set(Key.LeftShift, true);
        game.Frames(2);
        Assert.Equal((false, false, 1.5f), (miner.ContainsTag("IsSwinging"), Holds(), miner.GetDataSet<NumericAttributeDataSet>("FigureMoveSpeed").Current));

        game.Seconds(2.5f);
        Assert.Equal((6, true, 3.75f), (breath.Current, Holds(), miner.GetDataSet<NumericAttributeDataSet>("FigureMoveSpeed").Current));
        Swing(0.1f);
        Assert.True(miner.ContainsTag("IsSwinging"));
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
        Assert.Equal((false, false, strength), (miner.ContainsTag("IsSwinging"), miner.ContainsTag("IsLoud"), Strength.Current));

        // The legs are free again.
        Devices.Set(Key.S, true);
        game.Seconds(0.5f);
        Assert.True(miner.transform.Position.Z < -2);
    }

    [Fact]
    public void The_guard_locks_the_room_and_looks_for_an_intruder_until_it_loses_interest()
    {
        Enter();
        Put(2.4f, 1.6f);
        Assert.True(game.Until(() => guard.ContainsTag("IsAlarmed") && !IsDoorOpen, 1));
        // From now on, nobody can see him.
        miner.transform.Find("Hull")!.sceneObject.SetActive(false);
        game.Seconds(0.5f);
        Put(-9, -2);
        Assert.True(game.Until(() => Vector3.Distance(guard.transform.Position, new(2.4f, 0, 1.6f)) < 1.7f, 5));
        Assert.False(guard.ContainsTag("SeesIntruder"));
        Assert.True(game.Until(() => IsDoorOpen, 8));

        // Then it returns to its post.
        Assert.True(game.Until(() => Vector3.Distance(guard.transform.Position, new(3.4f, 0, 4.6f)) < 0.2f, 8));
    }

    [Fact]
    public void The_guard_hears_blows_and_turns_to_whoever_hits_it()
    {
        Enter();
        Put(6, -1);     // outside its cone
        Swing(0.5f);
        Assert.True(game.Until(() => guard.ContainsTag("IsAlarmed"), 1));
        Assert.False(guard.ContainsTag("SeesIntruder"));

        Put(guard.transform.Position.X, guard.transform.Position.Z - 0.9f);
        guard.transform.EulerAngles = default;
        Hit(guard);
        Assert.True(game.Until(() => guard.transform.Forward.Z < -0.8f, 1));
    }

    [Fact]
    public void Three_lumps_of_gold_in_the_cart_win_a_golden_pickaxe()
    {
        Enter();
        miner.transform.Find("Hull")!.sceneObject.SetActive(false); // nobody can see him
        for (var lump = 1; lump <= 3; lump++)
        {
            Assert.False(miner.ContainsTag("HasGoldenPickaxe"));
            Put(0, 6);
            Put(0, 10.4f);
            Assert.True(game.Until(() => miner.ContainsTag("CarriesGold"), 1));
            Put(3.5f, -4.5f);
            Assert.False(miner.ContainsTag("CarriesGold"));
        }
        Assert.True(miner.ContainsTag("HasGoldenPickaxe"));

        // Then the chest is empty.
        Put(0, 6);
        Put(0, 10.4f);
        Assert.False(miner.ContainsTag("CarriesGold"));
    }

    [Fact]
    public void The_guard_takes_gold_back_and_rests()
    {
        Enter();
        Put(0, 10.4f);
        Assert.True(game.Until(() => miner.ContainsTag("CarriesGold"), 1));
        Put(2.4f, 1.6f);
        Assert.True(game.Until(() => !miner.ContainsTag("CarriesGold"), 5));
        Assert.True(game.Until(() => !guard.ContainsTag("IsAlarmed") && IsDoorOpen, 4));
        game.Seconds(2);
        Assert.False(guard.ContainsTag("SeesIntruder"));
    }

    [Fact]
    public void The_door_shuts_nobody_in()
    {
        Enter();
        Put(0, 10.4f);
        game.Seconds(1);
        Hit(guard);
        game.Seconds(2);
        Assert.True(guard.ContainsTag("IsAlarmed"));
        Assert.True(Objects.FindAll<Shutter>().Single().transform.LocalScale.Y < 0.3f);
    }

    [Theory]
    [InlineData(1.5f, 1.9f)]        // a crate
    [InlineData(-2.6f, -2.9f)]      // a sign
    [InlineData(3.5f, -0.6f)]       // the dummy
    public void What_hides_the_miner_from_the_camera_fades(float x, float z)
    {
        Enter();
        var thing = Objects.FindAll<Solid>().Where(solid => solid.Bounds.Center is var center && MathF.Abs(center.X - x) + MathF.Abs(center.Z - z) < 0.3f).ToList();
        Assert.All(thing, solid => Assert.Equal(1, solid.Opacity));
        Put(x, z + 0.9f);
        game.Seconds(0.5f);
        Assert.Contains(thing, solid => solid.Opacity < 0.5f);
        Put(x, z - 4);
        game.Seconds(0.5f);
        Assert.All(thing, solid => Assert.Equal(1, solid.Opacity));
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
        Assert.True(game.Until(() => Vector3.Distance(guard.transform.Position, miner.transform.Position) < 1.7f, 7));
    }

    [Theory]
    [InlineData(-7, "")]    // the start
    [InlineData(-5, "RoomWalls")]
    [InlineData(-3, "RoomWalls RoomTreasure")]
    [InlineData(4, "RoomWalls RoomTreasure RoomLight")]
    public void The_room_appears_by_its_distance(float z, string parts)
    {
        Enter();
        Put(0, 5);
        Put(0, z);
        Assert.Equal(parts, string.Join(' ', new[] { "RoomWalls", "RoomTreasure", "RoomLight" }.Where(Exists)));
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
