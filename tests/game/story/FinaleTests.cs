namespace Blastrix.Tests;

/// <summary>The bed of obsidian between the lava gate and the river to the core.</summary>
public class FinaleTests : GameStart
{
    const float Bed = 865, River = 943;

    [Theory]
    [InlineData(908, Bed, 915)]       // as at the start of the act: even a full bag of the strongest bombs is not enough
    [InlineData(1400, River, River + 9)]
    public void The_way_to_the_core_takes_all_the_Power_there_is(int power, float least, float most)
    {
        Start();
        Play($"state Release\nstory 6\nnolevels\nskin LavaSkin\ncomplete PassLavaGate\npower {power}\nmap FirstMap 0 -867\nnofinds\nown DefaultBomb 200\ndown S");
        Dig("DefaultBomb", 60, 0.55f);
        foreach (var (bomb, stack) in new[] { ("ChaosWorm", 3), ("DeadlyWorm", 4), ("NuclearBomb", 1), ("ExplosiveDriller", 4) }) Dig(bomb, stack, 4);
        Assert.InRange(PlayerStatus.Depth, least, most);
    }

    [Fact]
    public void Finds_in_hard_rock_never_ask_for_more_Power_than_there_is()
    {
        Start();
        Play("state Release\nnolevels\npower 1400");
        // Their signs round it to 50.
        Assert.True(PlayerStatus.Power >= DS_MapLoad.GlobalSingle.ActiveMapItem!.PressureCurve[^1].Value.RoundToInt(50));
    }

    void Dig(string bomb, int count, float seconds)
    {
        Play($"bomb {bomb}");
        for (var left = count; left > 0 && PlayerStatus.Depth < River; left--) Play($"repair\ncharge 100\ntap Space\nwait {seconds}");
    }
}
