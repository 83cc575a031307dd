using Engine;

namespace Blastrix.Tests;

/// <summary>Whole tunnels in the real ground, with the keys held down between the blasts.</summary>
public class DigDirectionTests : GameStart
{
    [Theory]
    [InlineData("D", -2.2f, 2.2f)]
    [InlineData("D S", -8, -2)]
    [InlineData("A W", 0.7f, 6)]
    public void The_unit_digs_where_the_player_points(string keys, float lowest, float highest)
    {
        Start();
        Play("state Release\nwait 1\nnofinds\nnolevels\nown DefaultBomb 50\nput 0 -9\nwait 0.5");
        var unit = BRIXPlayerHelper_Blastrix.MovementTransform;
        var start = unit.Position;
        foreach (var key in keys.Split(' ')) Play($"down {key}");
        for (var blast = 0; blast < 6; blast++) Play("tap Space\nwait 0.6");

        Assert.InRange(MathF.Abs(unit.Position.X - start.X), 3, 9);
        Assert.InRange(unit.Position.Y - start.Y, lowest, highest);
    }
}
