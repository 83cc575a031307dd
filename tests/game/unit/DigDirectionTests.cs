/*
 * Checks that digging follows the held keys, by comparing the unit's position before and after a
 * series of blasts. Every test first releases the unit, stocks 50 default bombs, puts the unit at
 * a chosen place and waits for it to settle. The ranges are wide because the path depends on the
 * ground, so they bound the direction and the reach, not the exact place.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>Digs long tunnels in the real ground, with the keys held down between the explosions.</summary>
public class DigDirectionTests : GameStart
{
    [Theory]
    [InlineData("D", -2.2f, 2.2f)]
    [InlineData("D S", -10, -2)]
    [InlineData("A W", 0.7f, 6)]
    public void The_unit_digs_where_the_player_points(string keys, float lowest, float highest)
    {
        Start();
        Play("state Release\nwait 1\nnofinds\nnolevels\nown DefaultBomb 50\nput 0 -9\nwait 0.5");
        var unit = BRIXPlayerHelper_Blastrix.MovementTransform;
        var start = unit.Position;
        foreach (var key in keys.Split(' ')) Play($"down {key}");
        for (var blast = 0; blast < 8; blast++) Play("tap Space\nwait 0.6"); // after fewer, a stone in the way can hide the direction

        // The absolute value lets the rows for A and D share one range. The height below tells
        // level, falling and rising tunnels apart.
        Assert.InRange(MathF.Abs(unit.Position.X - start.X), 4, 11);
        Assert.InRange(unit.Position.Y - start.Y, lowest, highest);
    }

    [Theory]
    [InlineData(0.4f)]
    [InlineData(0.9f)]
    [InlineData(2)]
    public void Steering_sideways_digs_level_whatever_the_rhythm(float rhythm)
    {
        Start();
        Play("state Release\nwait 1\nnofinds\nnolevels\nown DefaultBomb 50\nput 12 -9\nwait 0.5");
        var unit = BRIXPlayerHelper_Blastrix.MovementTransform;
        var start = unit.Position;
        Play("down A");
        for (var blast = 0; blast < 12; blast++)
        {
            Play($"tap Space\nwait {rhythm}");
            // Checked after every blast, so that a tunnel that strays and comes back also fails.
            Assert.InRange(unit.Position.Y - start.Y, -1, 3.5f); // it jumps into the new hole, or climbs the end of the tunnel
        }
        Assert.InRange(start.X - unit.Position.X, 7, 15);
    }

    [Theory]
    [InlineData(-23.2f)]
    [InlineData(-23.6f)]
    [InlineData(-24)]
    public void A_tunnel_that_falls_into_a_cave_goes_on_from_its_floor(float height)
    {
        Start();
        Play($"state Release\nwait 1\nnofinds\nnolevels\nown DefaultBomb 50\nput -4 {height}\nwait 0.5\ndown A");
        var unit = BRIXPlayerHelper_Blastrix.MovementTransform;
        for (var blast = 0; blast < 18; blast++) Play("tap Space\nwait 0.9"); // the cave lies between -14 and -6
        // The unit starts at -4 and digs left. Anything below -14 lies beyond the cave, so it has
        // crossed the floor and dug on.
        Assert.InRange(unit.Position.X, -24, -15);
    }

    [Fact]
    public void Up_alone_leads_out_of_a_dug_shaft()
    {
        Start();
        Play("state Release\nwait 1\nnofinds\nnolevels\nown DefaultBomb 50\nput 0 -20\nwait 0.5\ndown S");
        for (var blast = 0; blast < 8; blast++) Play("tap Space\nwait 0.6");
        // The key is released first, so that the unit rests in the shaft before it has to climb.
        Play("up S\nwait 1");
        var unit = BRIXPlayerHelper_Blastrix.MovementTransform;
        Assert.InRange(unit.Position.Y, -41, -24);
        Play("down W");
        // -20 is the height at which the shaft began. The message is built after the wait, so it
        // shows where the unit got stuck.
        Assert.True(game.Until(() => unit.Position.Y > -20, 15), $"The unit is still at {unit.Position}.");
    }
}
