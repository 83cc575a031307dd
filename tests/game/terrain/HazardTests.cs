using System.Numerics;
using Engine;

namespace Blastrix.Tests;

public class HazardTests : PlaceVisit
{
    [Fact]
    public void Belts_wind_and_currents_carry_the_unit_their_way_and_only_while_it_is_in_them()
    {
        Visit("put -9 -411 0\nwait 1.2");
        Assert.True(Position.X > -7, $"the belt left it at {Position}");
        var unsteered = Position.X;
        Play("down S\nput -9 -411 0\nwait 1.2\nup S");
        Assert.Equal(unsteered, Position.X, 0.5f);

        Play("map Dozidirer 7 -510\nwait 2");
        Assert.True(Position.Y > -505, $"the wind left it at {Position}");
        Play("put 7 -300\nput 7 -505 0\nput 7 0.5 0\nwait 1");
        Assert.True(Position.Y < 1, "the wind still blows after its place has slept");

        Play("map Beach\nput 8 -62 0\nwait 1");
        Assert.True(Position.X < 5, $"the current left it at {Position}");
    }

    [Fact]
    public void A_flame_jet_hurts_once_in_each_cycle()
    {
        Visit("put 4.5 -650.2 0");
        var before = Health;
        game.Seconds(3.8f); // smoke, flame and pause
        Assert.Equal(before - 25, Health, 1f);
    }

    [Fact]
    public void The_void_is_crossed_by_hook_and_leaves_nothing_behind()
    {
        Visit("unlock JumpAbility\npush AbilityUnlockedPanel/Great\nunlock HookAbility\npush AbilityUnlockedPanel/Great\nmap Moon\nput 0 -86 0\npush Okay\nwait 1");
        Assert.Equal(0, Body.GravityScale);
        Assert.NotEmpty(PlayerStatus.Unit.ExplosionBlockers);
        Play("tap Digit1\ntap Space\nwait 0.2");
        Assert.True(PlayerStatus.CanUse("JumpAbility"), "A jump that can't lift the unit was used up.");
        Assert.Equal(-86, Position.Y, 0.5f);

        CrossVoid();
        Play("put 23 -133.6 0\ndown S\nwait 6\nup S"); // on a rock at the side wall
        Assert.True(Position.Y < -138, $"stuck at {Position}");

        Play("put 0 -86 0\nuntil gone Okay\ntap H\nstate Base\nmap Moon");
        AssertFree();
        Play("wait 1\ntap Digit1\ntap Space\nwait 0.2");
        Assert.False(PlayerStatus.CanUse("JumpAbility"));
    }

    [Theory]
    [InlineData(2.75f)]  // between two columns of rocks
    [InlineData(-8.25f)]
    [InlineData(0.6f)]   // straight below the hatch
    public void A_hook_shot_straight_down_into_the_void_finds_a_rock(float x)
    {
        Visit($"unlock HookAbility\npush AbilityUnlockedPanel/Great\nmap Moon\nput {x} -86 0\npush Okay\nwait 1");
        Play("down S\nwait 0.6\nup S\nwait 2.5");
        Assert.True(Position.Y < -89, $"still at {Position}");
    }

    void CrossVoid()
    {
        var player = new ScriptedPlayer { Destination = DS_MapLoad.GlobalSingle.ActiveMap };
        for (var second = 0; second < 126 && !game.Until(() => { player.Tick(); return Position.Y <= -160; }, 1); second++) Play("repair");
        player.Hands.Steer(Vector2.Zero);
        Assert.True(Position.Y <= -160, $"stranded at {Position}");
        game.Seconds(1);
        AssertFree();
    }

    [Fact]
    public void Coins_taken_in_the_void_stay_taken()
    {
        static List<Actor_CollectableItem> Coins() =>
            Objects.FindAll<Actor_CollectableItem>().FindAll(coin => coin is { IsRunning: true, IsCollected: false });
        Visit("map Moon\nput 0 -86 0\npush Okay");
        Assert.Equal(48, Coins().Count);
        foreach (var coin in Coins().Take(3)) coin.Collect(null);

        Restart("map Moon\nput 0 -86 0\nwait 1");
        Assert.Equal(45, Coins().Count);
        Assert.Equal(7500, Count("Coin"));
    }

    [Fact]
    public void The_transporter_delivers_the_unit_unless_the_player_goes_home_on_the_way()
    {
        const string StepIn = "put 11.5 -180.6 0\ndown D\nwait 1\nup D\n";
        Visit("map Moon\n" + StepIn + "wait 2.5");
        Assert.True(Vector2.Distance(new(16, -226), Position) < 3, $"it arrived at {Position}");
        AssertFree();

        Play(StepIn + "tap H\nstate Base\nwait 2");
        Assert.True(Position.Y > -5);
    }
}
