using Engine;

namespace Blastrix.Tests;

/// <summary>Blasts objects in the real mine that no bomb can break.</summary>
public class UnbreakableTests : GameStart
{
    static int Bombs => Assets.Find<ItemKeyProvider>("DefaultBomb")!.GetCountInDefaultInventory();

    [Fact]
    public void The_first_blast_at_a_platform_says_that_it_holds_and_the_auto_mode_waits_until_the_player_steers_elsewhere()
    {
        Start();
        Play("state Release\nnolevels\nnofinds\npower 240\nput 4 -88 0\nwait 1\ntap Space\nuntil \"Dig beside it\"\nuntil gone \"Dig beside it\"");

        // The explosion of a jump has no target.
        Play("unlock JumpAbility\npush AbilityUnlockedPanel/Great\nwait 1\ntap Digit1\nwait 0.5");
        Assert.Empty(OnScreen.FindShowing("\"Dig beside it\""));

        Play("put 4 -88 0\nwait 1\ntap F\ndown S\nwait 1.5");
        var left = Bombs;
        Play("wait 3\nuntil \"‖ AUTO\"");
        Assert.Equal(left, Bombs);

        Play("down D\nup S\nwait 3\nuntil gone \"‖ AUTO\"\nup D");
        Assert.True(Bombs < left);
    }

    [Fact]
    public void Automatic_fire_does_not_stop_at_a_grate_that_lets_the_unit_pass()
    {
        Start();
        Play("state Release\nstory 6\nnolevels\nskin LavaSkin\npower 1000\ncomplete PassLavaGate\nmap FirstMap 0 -830\nnofinds\nwait 0.5\ntap F\ndown S");
        for (var left = 40; left > 0 && PlayerStatus.Depth < 850; left--)
        {
            Play("wait 0.2");
            Assert.Empty(OnScreen.FindShowing("\"The grate holds.\""));
        }
        Assert.True(PlayerStatus.Depth > 850);
    }
}
