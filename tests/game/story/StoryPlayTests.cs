namespace Blastrix.Tests;

/// <summary>The scripted player follows the story with keys and mouse. The long sections only run with BLASTRIX_STORY=all.</summary>
public class StoryPlayTests : GameStart
{
    static readonly Dictionary<string, string> legs = new()
    {
        ["Door"] = "power 1000\nstory 2\ncomplete FindEnergyCell\nput 5 -387\nautostory BringEnergyCell\nautoplay 0.5",
        ["Cell"] = "power 1000\nstory 2\nmap Dozidirer 9 -382\nautostory FindEnergyCell",
        ["Rocket"] = "power 1000\nstory 5\nmap Beach 0 -330\nautostory FindRocket\ngive RocketFuel 150\nput 0 -440\nautostory LaunchRocket\nread\nstate Base",
        ["Moon"] = "power 1000\nstory 5\ncomplete FindRocket\ncomplete LaunchRocket\nmap Moon 0 -205\nautostory FindLavaSkin\nautotravel FirstMap"
            + "\nautoplay 0 GoHome\nput 2 -797\nwait 2\ntap E\nwait 3\nautostory ReachCore",
    };

    public static TheoryData<string> Legs => Environment.GetEnvironmentVariable("BLASTRIX_STORY") == "all" ? [.. legs.Keys] : ["Cell"];

    [Theory, MemberData(nameof(Legs))]
    public void The_scripted_player_finishes_a_leg_of_the_story(string leg)
    {
        Start();
        Play($"state Release\nnolevels\ntimeout 400\n{legs[leg]}");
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

    /// <summary><see cref="CampaignTests"/> continues to the core.</summary>
    [Fact]
    public void The_scripted_player_follows_the_story_from_a_new_game()
    {
        Start();
        Play("state Release\ntimeout 600\nautostory RescueRobot");
    }
}
