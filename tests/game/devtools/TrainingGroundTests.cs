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

    [Fact]
    public void The_guard_helps_a_dummy_up_that_the_miner_has_knocked_over()
    {
        Enter();
        var life = dummy.GetDataSet<ILivingDataSet>();
        Put(3.3f, -1.7f);
        for (var blow = 1; blow <= 6; blow++)
        {
            Assert.True(life.IsAlive, $"It fell before blow {blow}.");
            Swing(0.9f);
        }
        Assert.True(life.IsDying || life.IsDead);
        Put(-9, -7);
        Assert.True(game.Until(() => life.IsReviving, 8));
        Assert.True(Vector3.Distance(guard.transform.Position, dummy.transform.Position) < 1.3f);
        Assert.True(game.Until(() => life.IsAlive, 2));

        // Then it returns to its post.
        Assert.True(game.Until(() => Vector3.Distance(guard.transform.Position, new(3.4f, 0, 4.6f)) < 0.1f, 8));
    }

    [Fact]
    public void An_interrupted_swing_leaves_nothing_behind()
    {
        Enter();
        Put(3.3f, -1.7f);
        Swing(0.25f);
        Assert.True(miner.ContainsTag("IsSwinging"));
        miner.GetDataSet<ActorUserDataSet>().RequestCancelAnActor(Assets.Find<SceneObject>("PickaxeSwing")!);
        var strength = dummy.GetDataSet<NumericAttributeDataSet>("DummyStrength").Current;
        game.Seconds(1);
        Assert.Equal((false, strength), (miner.ContainsTag("IsSwinging"), dummy.GetDataSet<NumericAttributeDataSet>("DummyStrength").Current));

        // The legs are free again.
        Devices.Set(Key.S, true);
        game.Seconds(0.5f);
        Assert.True(miner.transform.Position.Z < -2);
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
