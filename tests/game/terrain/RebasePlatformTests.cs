using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>Platforms and pipes, in the real maps.</summary>
public class RebasePlatformTests : SavedDig
{
    const string AtSecondRuin = "map FirstMap\nnolevels\npower 70\nput 2 -89 0\n";
    const string RideUp = "push RideUp\nuntil gone GoHome";

    static Vector2 Unit => PlayerStatus.Position;
    static string Base => KnownPlatform.All.Single(platform => platform.IsBase).Key.name;
    static bool IsTraveling => GlobalDataSets.GetDataSet<DS_TerrainSectionsControl>().IsTraveling;

    [Fact]
    public void A_repaired_platform_is_paid_once_and_each_map_keeps_its_base()
    {
        Start();
        Play(AtSecondRuin + "own Coin 250\nuntil \"REPAIR\"\ntap Digit9\nuntil \"NEW BASE\"\npush GoHome\nstate Base");
        Assert.Equal(50, Coins);
        AssertUnitAt(0.6f, -89.17f);

        Play("map Dozidirer");
        Assert.Equal("DozidirerSection1", Base);
        Play("give Coin 1800\nput 2 -215 0\npush Establish\nuntil \"NEW BASE\"");
        Kill();

        Start();
        Play("state Base");
        AssertUnitAt(0.6f, -215.17f);
        Play("map FirstMap\nwait 1");
        AssertUnitAt(0.6f, -89.17f);

        Play("put 0.6 0.4 0\nuntil \"REBASE\"\npush Establish\nuntil \"NEW BASE\"\npush GoHome\nstate Base");
        AssertUnitAt(0.6f, 0.33f);
        Assert.Equal(50, Coins);
        Assert.True(GlobalDataSets.GetDataSet<DS_TerrainSectionsGlobalPersistent>().IsTerrainSectionExplored(Item("DozidirerSection2")));
    }

    [Fact]
    public void An_unpaid_platform_never_becomes_the_base()
    {
        Start();
        Play(AtSecondRuin + "own Coin 199\nuntil \"REPAIR\"\ntap Digit9\nwait 3");
        Assert.Equal("FirstMapSection1", Base);

        // The coins have been spent when the last brick is in place.
        Play("own Coin 200\npush Establish\nown Coin 10\nwait 3");
        Assert.Equal("FirstMapSection1", Base);
        Assert.Equal(0, Count("FirstMapSection2"));

        // When the player goes home, the button is closed too.
        Play("own Coin 200\nput 6 -94 1\nwait 0.5\nput 5 -89 0\nuntil Establish\npush GoHome\nstate Base\nuntil gone Establish");

        // Going home stops a repair.
        Play(AtSecondRuin + "push Establish\npush GoHome\nstate Base");
        Assert.Equal(200, Coins);

        // Moving away does not. Afterwards, the HUD returns.
        Play(AtSecondRuin + "push Establish\nput 6 -89 0\nuntil \"NEW BASE\"\nuntil GoHome");
        Assert.Equal("FirstMapSection2", Base);
        Assert.Equal(0, Coins);
    }

    [Fact]
    public void A_pipe_leads_to_the_nearest_owned_section_and_nothing_is_fired_on_the_way()
    {
        Start();
        Play("map FirstMap\nnolevels\npower 300\nput -3.8 -383 0");
        Assert.Null(Shown("RideUp"));

        Play("give FirstMapSection2\ngive FirstMapSection4\n" + RideUp);
        var bombs = PlayerStatus.DefaultBombsLeft;
        Play("wait 6\ntap Space\ntimeout 30\nuntil GoHome\nwait 1");
        Assert.Equal(bombs, PlayerStatus.DefaultBombsLeft);
        Assert.InRange(Unit.Y, -89.5f, -88.5f);
        AssertUnitIsFree();

        // The transport ends above the other platform, and the unit only flies past it.
        for (Play("put -3.8 -89 0\n" + RideUp); IsTraveling; Play("wait 0.3")) Assert.Null(Shown("Establish"));
        Play("until GoHome\nwait 1");
        Assert.InRange(Unit.Y, 0, 1);
        AssertUnitIsFree();
    }

    [Fact]
    public void The_pipe_and_the_base_have_keys_of_their_own()
    {
        Start();
        Play("map FirstMap\nnolevels\ngive FirstMapSection2\nput -3.8 -89 0\nuntil RideUp\nuntil Establish");
        var home = Base;
        Play("tap E\nwait 1");
        Assert.False(IsTraveling);
        Play("tap R\nuntil gone GoHome");
        Assert.True(IsTraveling);
        Assert.Equal(home, Base);
    }

    [Fact]
    public void A_run_over_a_dug_shaft_starts_on_the_hatch_within_reach_of_the_pipe()
    {
        Start();
        Play(AtSecondRuin + "nofinds\nown Coin 250\npush Establish\nuntil \"NEW BASE\"\nput 0.6 -91 2\npush GoHome\nstate Base\npush Dig\nuntil GoHome\nwait 3");
        AssertUnitAt(0.6f, -89.17f);
        Play("down A\nuntil RideUp\nup A\npush GoHome\nstate Base\npush Dig\nuntil GoHome\ndown S\nwait 1");
        Assert.True(Unit.Y < -90.5f, $"The unit is at {Unit}.");
    }

    [Fact]
    public void Who_falls_past_a_ruin_or_comes_from_below_climbs_back_up_to_it()
    {
        Start();
        Play("state Release\nmap FirstMap\nnolevels\nnofinds\npower 70\nput 0.6 -84 1.2\nput 0.6 -90 1.3\nput 0.6 -91.5 1.3\nput 0.6 -84 0\nwait 2\nuntil \"REPAIR\"");
        AssertUnitAt(0.6f, -89.17f); // on the hatch
        Play("down S\nwait 1\nup S");
        Assert.True(Unit.Y < -91, $"The unit is at {Unit}.");
        Play("down W\nwait 4\nup W\nwait 1\nuntil \"REPAIR\"");
        Assert.InRange(Unit.Y, -89.3f, -87);

        Play("put 4 -90.2 0.8\nput 4 -91.2 0.8\ndown D\ndown W\nwait 4\nup W\nup D\nwait 1"); // below the deck
        Assert.InRange(Unit.Y, -89.3f, -87);
    }

    [Fact]
    public void A_ride_that_is_cut_short_gives_everything_back()
    {
        Start();
        Play("map FirstMap\nnolevels\ngive FirstMapSection2");
        foreach (var seconds in new[] { 0, 1, 3, 6 })
        {
            Play($"put -3.8 -89 0\n{RideUp}\nwait {seconds}");
            Assert.True(IsTraveling);
            Play("raise RequestRebase\nstate Base\npush Dig\nuntil GoHome\nwait 1");
            AssertUnitAt(0.6f, 0.33f);
            AssertUnitIsFree();
        }

        Play($"haul Gold 3\nput -3.8 -89 0\n{RideUp}\nwait 6");
        Quit();
        Start();
        Play("state Base");
        Assert.Equal(3, Haul.GetItemCount(Item("Gold").Key));
        AssertUnitAt(0.6f, 0.33f);
    }

    [Fact]
    public void A_skin_changes_at_the_bottom_of_the_lift_or_when_the_change_is_cut_short()
    {
        Start();
        Play("map FirstMap\npush GoHome\nstate Base\nwait 1.5");
        var owner = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<DS_BlastrixSkinOwner>();
        var skins = Assets.FindAll<ItemKeyProvider>("unit/skins").Where(item => item.Key != "" && item != Worn()).ToArray();

        Request(skins[0]);
        Assert.NotSame(skins[0], Worn());
        Assert.True(game.Until(() => Worn() == skins[0]));
        Assert.Equal(-0.85f, owner.ActiveSkinInstance!.MovementTransform.LocalPosition.Y, 0.02f);

        var replaced = Request(skins[1]);
        Request(skins[2]);
        Assert.False(replaced.IsChanging);
        Play("raise RequestRelease\nstate Release");
        Assert.Same(skins[2], Worn());
        Assert.Equal(Vector3.Zero, owner.ActiveSkinInstance!.MovementTransform.LocalPosition);

        ItemKeyProvider Worn() => owner.ActiveSkinInstance!.GetVariable<ItemKeyProvider>().Value;

        static ChangeBlastrixRequest Request(ItemKeyProvider skin)
        {
            var request = new ChangeBlastrixRequest { RequestedSkinKey = skin, TargetedActor = BRIXPlayerHelper_Blastrix.BlastrixActor };
            EventRegistry<ChangeBlastrixRequest>.Raise("ChangeSkin", request);
            request.StartChanging();
            return request;
        }
    }

    [Fact]
    public void A_gated_platform_appears_when_its_condition_is_met()
    {
        Start(more: ContentFile.FromText("terrain/platforms/SurfaceSection.json", """
            { "blueprint": { "extends": "PlatformSection", "position": [0.6, 0], "set": { "States/RedirectedState.state": "Locked" },
                "children": [{ "name": "Locked", "components": [
                    { "type": "State_EquipmentLockedRebasePlatform", "equipmentKey": "JumpAbility",
                      "platformToRun": "/Platform", "pipeToRun": "/Pipe", "relationKey": "RebasePlatform" } ] }] } }
            """));
        Play("map FirstMap");
        Assert.Empty(Objects.FindAll<Actor_PlatformEstablished>());
        Assert.DoesNotContain(KnownPlatform.All, platform => platform.IsBase);

        Play("unlock JumpAbility\nwait 2 frames");
        Assert.Single(Objects.FindAll<Actor_PlatformEstablished>());
        Assert.Equal("FirstMapSection1", Base);

        Play("push Great\nmap Dozidirer 2 -425");
        Assert.Empty(Objects.FindAll<Actor_PlatformNotEstablished>());
        Play("open-section RazivodStory\nuntil \"REPAIR\"");
    }

    static void AssertUnitAt(float x, float y) => Assert.True(Vector2.Distance(new(x, y), Unit) < 0.3f, $"The unit is at {Unit}.");

    static void AssertUnitIsFree()
    {
        var physics = BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<BasePhysicsDataSet>();
        Assert.False(IsTraveling);
        Assert.False(physics.IsStatic);
        Assert.True(physics.IsAllEnabled);
        Assert.Equal(Vector3.One, physics.Rigidbody!.transform.LocalScale);
        Assert.Empty(physics.ActorDetectingAreaInvisibleRequesters);
        Assert.Empty(PlayerStatus.Unit.ExplosionBlockers);
        Assert.DoesNotContain(DataSets<DS_CommandTile>(), tile => tile.CommandsBlocked);
    }
}
