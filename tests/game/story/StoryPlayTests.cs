namespace Blastrix.Tests;

/// <summary>The scripted player follows the story with keys and mouse. <see cref="CampaignTests"/> plays all of it.</summary>
public class StoryPlayTests : GameStart
{
    [Fact]
    public void The_scripted_player_finds_the_great_cell()
    {
        Start();
        Play("state Release\nnolevels\ntimeout 400\npower 1000\nstory 2\nmap Dozidirer 9 -382\nautostory FindEnergyCell");
    }

    [Fact]
    public void The_teleporter_to_the_rocket_can_be_taken_over_a_dug_shaft()
    {
        Start();
        Play("state Release\nnolevels\nnofinds\npower 1000\nstory 5\ncomplete FindRocket\nmap Beach");
        Play($"wait 1\n{string.Concat(Enumerable.Repeat("tap Space\nwait 1\n", 6))}");
        Assert.True(PlayerStatus.Depth > 4, $"The shaft ends at {PlayerStatus.Depth}.");
        Play("tap H\nwait 3\nautoplay 0 Dig\ngive RocketFuel 210\nmap Beach\nwait 2");
        // On a slow machine, the unit arrives before the silo has been activated.
        Assert.True(Engine.Physics.Raycast(new(-0.6f, -365), new(0, -1), 1.5f,
            BrixLayersHelper.GetLayer(BrixLayersHelper.KnownLayers.Environment)));
        Play("push ConfirmPrompt/Confirm\nwait 4");
        Assert.Equal(365, PlayerStatus.Depth, 2f);
    }

    [Fact]
    public void The_scripted_player_follows_the_story_from_a_new_game()
    {
        Start();
        Play("state Release\ntimeout 600\nautostory RescueRobot");
    }
}
