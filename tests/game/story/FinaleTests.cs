namespace Blastrix.Tests;

/// <summary>The bed of obsidian between the lava gate and the river to the core.</summary>
public class FinaleTests : GameStart
{
    const float Bed = 865, River = 967;

    [Theory]
    [InlineData(908, Bed, 918)]       // as at the start of the act: even a full bag of the strongest bombs is not enough
    [InlineData(1330, Bed, River - 1)] // nor is the second to last level of Power
    [InlineData(1450, River, River + 40)]
    public void The_way_to_the_core_takes_all_the_Power_there_is(int power, float least, float most)
    {
        DigBed(power);
        foreach (var (bomb, stack) in new[] { ("ChaosWorm", 3), ("DeadlyWorm", 4), ("NuclearBomb", 1), ("ExplosiveDriller", 4),
            ("DemolitionDriller", 4) }) Dig(bomb, stack, 4);
        Assert.InRange(PlayerStatus.Depth, least, most);
    }

    [Theory]
    [InlineData("DemolitionDriller", 8)]
    [InlineData("HorizontalDriller", 8)]
    [InlineData("ExplosiveDriller", 4)]
    public void A_full_bag_of_drills_gets_no_deeper_than_another_level_of_Power(string drill, float seconds)
    {
        DigBed(power: 1115);
        var (start, line) = (PlayerStatus.Depth, DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth);
        // With all upgrades.
        Dig($"{drill} 4", Item(drill).GetDataSet<DS_BombAttributesItem>().GetBaseBomAttributesAtLevel(4).MaxStack, seconds);
        var drilled = PlayerStatus.Depth - start;
        Play($"bomb DefaultBomb\npower {PlayerStatus.Power + 1}\nwait 0.1");
        Assert.InRange(drilled, 2, DS_PlayerLogic.GlobalSingle.UpgradeRequiredDepth - line + 0.25f);
    }

    /// <summary>After such a fall, a unit sticks to the ground until the player lets go of the keys.</summary>
    [Fact]
    public void A_unit_that_drops_into_the_river_from_far_above_sinks_at_once()
    {
        Start();
        Play("state Release\nstory 6\nnolevels\nskin LavaSkin\ncomplete PassLavaGate\nmap FirstMap 0 -820\nnofinds");
        foreach (var x in new[] { -1.8f, -0.6f, 0, 1, 2.1f })
        {
            Play($"put {x} -832 5\nput {x} -824 5\nput {x} -816 5\nrepair\ndown S");
            Assert.True(game.Until(() => PlayerStatus.Depth > 843, 20), $"It hangs at {PlayerStatus.Position}.");
            Play("up S");
        }
    }

    [Fact]
    public void The_scripted_player_looks_for_no_other_way_through_the_bedrock_than_the_gate()
    {
        Start();
        Play("state Release\nstory 6\nnolevels\nskin LavaSkin\ncomplete PassLavaGate\npower 1450\nmap FirstMap 0 -838\nnofinds\nwait 0.5");
        var player = new ScriptedPlayer();
        player.Tick();
        foreach (var depth in new[] { 850, 844, 838 })
        {
            Play($"put 0 {-depth} 0");
            player.Mine.Look();
        }
        player.Mine.MarkSlip(new(0, -855)); // makes it look for another way: it has slipped there before
        Play("put -15 -838.5 1");
        Assert.True(game.Until(() => { player.Tick(); return PlayerStatus.Depth > 850; }, 40), $"It is still at {PlayerStatus.Position}.");
    }

    [Theory]
    [InlineData("NuclearBomb")]
    [InlineData("HorizontalDriller")]
    public void Special_bombs_work_in_lava(string bomb)
    {
        Start();
        Play($"state Release\nstory 6\nnolevels\nskin LavaSkin\ncomplete PassLavaGate\npower 1450\nmap FirstMap 0 -842\nnofinds\nbomb {bomb}\nwait 0.3\ntap Space");
        Assert.True(game.Until(() => PlayerStatus.PiecesCarried > 0, 10));
    }

    [Theory]
    [InlineData(-3, -990)]  // from the river
    [InlineData(12, -1009)] // from far beside it
    public void A_unit_that_is_steered_during_the_ending_stands_on_the_ledge(float x, float y)
    {
        Start();
        Play($"state Release\nstory 6\nnolevels\nskin LavaSkin\ncomplete PassLavaGate\nmap FirstMap\nput {x} {y} 0\ndown S\ndown A\nuntil DialoguePanel/Bubble\nwait 3");
        Assert.InRange(PlayerStatus.Depth, 1012, 1014);
        Assert.InRange(PlayerStatus.Position.X, -5, 5);
    }

    [Fact]
    public void Finds_in_hard_rock_never_ask_for_more_Power_than_there_is()
    {
        Start();
        Play("state Release\nnolevels\npower 1450");
        // Their signs round it to 50.
        Assert.True(PlayerStatus.Power >= DS_MapLoad.GlobalSingle.ActiveMapItem!.PressureCurve[^1].Value.RoundToInt(50));
    }

    /// <summary>Digs down from the lava gate with the basic bomb, as far as the rock gives way.</summary>
    void DigBed(int power)
    {
        Start();
        Play($"state Release\nstory 6\nnolevels\nskin LavaSkin\ncomplete PassLavaGate\npower {power}\nmap FirstMap 0 -867\nnofinds\nown DefaultBomb 200\ndown S");
        Dig("DefaultBomb", 60, 0.55f);
    }

    void Dig(string bomb, int count, float seconds)
    {
        Play($"bomb {bomb}");
        for (var left = count; left > 0 && PlayerStatus.Depth < River; left--) Play($"repair\ncharge 100\ntap Space\nwait {seconds}");
    }
}
