using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The player walks over the training ground with the keys.</summary>
public sealed class FigureShowTests : GameTest
{
    Transform miner = null!;

    void Enter(float x, float z, float heading = 0)
    {
        GameContent.Load();
        Scenes.Load("FigureShow");
        game.Frames(10);
        miner = Objects.FindAll<CoreActor>().Single(actor => actor.name == "Miner").transform;
        miner.SetPositionAndRotation(new(x, 0, z), Quaternion.Identity);
        // One degree for each 1.5 / 10 points.
        Devices.Move(Mouse.Position + new Vector2(heading / 0.15f, 0));
        game.Frames(2);
    }

    [Theory]
    [InlineData(-7, 0, 0, -7, 1, 6.7f)]      // up the steps
    [InlineData(-5, 0, 0, -5, 1, 6.7f)]      // up the ramp
    [InlineData(-10, 0, 0, -10, 0, 7.7f)]    // to the wall
    [InlineData(1.5f, 0, 0, 1.5f, 0, 1.1f)]  // a crate is too high to walk on
    [InlineData(0, -7, 180, 0, 0, -7.7f)]    // the ground ends here
    public void Walking_ends_at_walls_and_climbs_steps(float x, float z, float heading, float endX, float endY, float endZ)
    {
        Enter(x, z, heading);
        Devices.Set(Key.W, true);
        Devices.Set(Key.LeftShift, true);
        game.Until(() => miner.Position.Z >= 6.7f && endY > 0, 3);
        Assert.Equal(0, Vector3.Distance(new(endX, endY, endZ), miner.Position), 0.12f);
    }

    [Fact]
    public void A_jump_leads_onto_a_crate()
    {
        Enter(1.5f, 0);
        Devices.Set(Key.W, true);
        game.Seconds(1);
        Assert.Equal(0, miner.Position.Y, 0.01f);
        Devices.Set(Key.Space, true);
        game.Until(() => miner.Position.Z > 1.8f, 2);
        Devices.Set(Key.W, false);
        Devices.Set(Key.Space, false);
        game.Seconds(1);
        Assert.Equal(1, miner.Position.Y, 0.01f);
    }

    [Theory]
    [InlineData(10, -5, 90, 8)]         // a low wall
    [InlineData(-6, 6, 0, 8)]           // from the platform over the high one
    [InlineData(-0.15f, 10.3f, 0, 13)]  // from the chest onto the roof of the room
    public void The_miner_cannot_jump_out_of_the_training_ground(float x, float z, float heading, float end)
    {
        Enter(x, z, heading);
        miner.Position = new(x, 1, z);
        foreach (var key in new[] { Key.W, Key.LeftShift, Key.Space }) Devices.Set(key, true);
        game.Seconds(3);
        Assert.InRange(miner.Position.X, -11, 11);
        Assert.InRange(miner.Position.Z, -8, end);
    }

    [Fact]
    public void The_cursor_is_free_when_the_scene_ends()
    {
        Enter(0, 0);
        Assert.True(Cursor.IsLocked);
        Scenes.Load("BallThrowing");
        game.Frames(5);
        Assert.False(Cursor.IsLocked);
    }
}
