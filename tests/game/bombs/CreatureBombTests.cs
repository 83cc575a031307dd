/*
 * Plays bombs that release creatures, such as steered worms, wild worms and bugs, in a running
 * game. StartIn sets up the place, Play sends text commands for keys and waiting, and Steer
 * directs a worm. The tests then look at the active objects, the live bombs and the recorded
 * blasts. Two of them add blueprints that extend existing ones, to reach combinations of settings
 * or to start a creature without throwing a bomb.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>
/// The base class provides the running game and the blasts, which a test clears before it counts
/// those of its next step.
/// </summary>
public class CreatureBombTests : UnitAtWork
{
    /// <summary>
    /// Pooled eggs share the start of their name. A blast without a requesting actor would fail
    /// here.
    /// </summary>
    List<ExplosionSignalArgs> EggBlasts => blasts.FindAll(blast => blast.RequestingActor!.name.StartsWith("WormEgg"));

    [Theory]
    [InlineData("DeadlyWorm")]
    [InlineData("FlameGun")]
    [InlineData("ExplosiveDriller")]
    public void A_direction_key_that_stays_held_steers_on_after_the_bomb_and_the_next_one_can_be_fired(string bomb)
    {
        StartIn("nofinds\nput 0 -36 1.5");
        var unit = Unit.GetDataSet<DS_Blastrix>();
        // S is pressed once and not released in this test, so the second shot starts with a key
        // that has been down all along.
        Play($"bomb {bomb}\ndown S\nwait 0.3");
        for (var i = 0; i < 2; i++)
        {
            Play("tap Space\nwait 0.3");
            Assert.True(unit.ActiveUsableInstance.IsAlive(), $"Shot {i} is not fired.");
            Play("timeout 30\ncalm\nwait 2");
            // Asks for the input state after the creature is gone, because a bomb that takes over
            // the steering could leave the held key unheard.
            Assert.True(Unit.GetDataSet<DS_InputDataset>().HasDirectionalInput, $"The key is not heard after shot {i}.");
        }
    }

    [Fact]
    public void The_steered_worm_lays_eggs_that_go_off_in_order_and_none_is_left_behind()
    {
        StartIn("pocket 14 -30");
        var start = UnitPosition;
        Play("bomb DeadlyWorm\ntap Space\nwait 0.1");
        Steer(1, 0);
        game.Seconds(3.2f);
        var head = Assert.Single(Active("SteeredWorm")).GetDataSet<DS_BlastrixCreature>().Head;
        Assert.InRange(head.Position.X, 23, 24); // stopped by the wall
        Assert.Equal(0, Vector2.Distance(start, UnitPosition), 0.01f);
        // Sorted by position, which is also the order of laying because the worm moves to the
        // right. The comparison below therefore proves that the oldest egg goes off first.
        var eggs = Active("WormEgg").Select(egg => egg.transform.Position.X).Order().ToList();
        Assert.Equal(3, eggs.Count);
        Assert.Empty(EggBlasts);

        Play("release\ncalm");
        Assert.Equal(eggs, EggBlasts.Select(blast => blast.Position.X));

        // Interrupted between two eggs, when the worm itself is already back in its pool.
        blasts.Clear();
        Play("wait 0.5\ntap Space\nwait 0.1");
        Steer(-1, 0);
        // Stops right after the first egg, while the others still wait for their turn. Selecting
        // another bomb must then remove them without a blast.
        Assert.True(game.Until(() => EggBlasts.Count == 1));
        Play("bomb TripleExplosion\ncalm");
        Assert.Single(EggBlasts);
        Assert.Empty(Active("WormEgg"));
    }

    [Fact]
    public void A_worm_with_connected_bombs_leaves_them_armed_as_one_chain()
    {
        StartIn("pocket -10 -30",
            ContentFile.FromText("ChainEgg.json", """
                { "blueprint": { "extends": "C4Planter", "set": { "MNF_Bomb.explosionDataset.HasOwnProperties": true } } }
                """),
            ContentFile.FromText("ChainWorm.json", """
                { "blueprint": { "extends": "SteeredWorm", "set": { "MNF_SubBombSpawner.DefaultBombBlueprint": "ChainEgg",
                    "Life/State_CreatureBombDropOnMove.placingConnectedBombs": true, "Life/State_CreatureBombDropOnMove.bombPlaceDisplacement": 5 } } }
                """),
            ContentFile.FromText("ChainWormBomb.json", """
                { "blueprint": { "extends": "DeadlyWorm", "set": { "MNF_SubBombSpawner.DefaultBombBlueprint": "ChainWorm",
                    "Action/State_Bomb_ControlCreature.placingConnectedBombs": true } } }
                """));
        // Makes the normal item throw the altered bomb, which releases ChainWorm, which in turn
        // lays ChainEgg. The three blueprints depend on each other in this order.
        Item("DeadlyWorm").GetDataSet<DS_BlastrixUsableItem>().UsedObject = Assets.Find<SceneObject>("ChainWormBomb");
        Play("bomb DeadlyWorm\ntap Space\nwait 0.1");
        Steer(1, 0);
        game.Seconds(5);
        // The unit can move again although its armed bombs are still lying there.
        Assert.False(Movement.IsMovementFrozen);
        Assert.Equal(4, BombPlayCommands.LiveBombs.Count);

        blasts.Clear();
        // One tap has to set off the entire chain, with one blast for each of the four bombs.
        Play("release\ntap T\ncalm");
        Assert.Equal(4, blasts.Count);
    }

    [Fact]
    public void A_creature_follows_its_authored_spline_with_its_body_in_tow()
    {
        StartIn("pocket 0 -30", ContentFile.FromText("TrackWorm.json", """
            { "blueprint": { "extends": "Worm", "set": { "BrixItemKeyManifest.value": "ChaosWorm", "WormManifest.WormPointsDistance": 0.5 },
                "position": [0, -30], "components": [{ "type": "Spline", "points": ["Start", "End"] }],
                "children": [
                  { "name": "Life", "components": [{ "type": "State_SplineFollowingCreature", "splineController": "Head" }] },
                  { "name": "Head", "components": [{ "type": "PathFollower", "path": "..", "enabled": false }] },
                  { "name": "Body", "children": [{ "name": "Neck" }, { "name": "Tail" }] },
                  { "name": "Start" }, { "name": "End", "position": [-4, 0] } ] } }
            """));
        // Started directly, without a bomb, so the user must be set by hand before the worm
        // initializes.
        var worm = Objects.Clone(Assets.Find<SceneObject>("TrackWorm")!).GetComponent<Actor>()!;
        worm.UserActor = Unit;
        worm.InitializeIfNot();
        worm.BeginIfNot();
        game.Seconds(1.2f);

        var head = worm.GetDataSet<DS_BlastrixCreature>().Head;
        // The worm stands at x = 0 and its End point is 4 to the left. The tail is the second body
        // part, and with 0.5 between the points it trails by 2 * 0.5 = 1, at -3.
        Assert.Equal(-4, head.Position.X, 0.01f);
        Assert.Equal(-3, worm.transform.Find("Body/Tail")!.Position.X, 0.01f);
        Assert.Equal(-1, head.LocalScale.Y); // upright although it faces left
    }

    [Fact]
    public void Chaos_worms_leave_in_a_ring_and_a_nest_without_worms_ends_at_once()
    {
        StartIn("pocket 0 -30");
        Play("bomb ChaosWorm\ntap Space\nwait 0.5");
        // Adding 360 before the remainder turns negative angles into positive ones, so -90 becomes
        // 270.
        Assert.Equal([0, 90, 180, 270], Active("WildWorm").Select(worm => (MathF.Round(worm.transform.Angle) + 360) % 360).Order());
        Play("calm\nwait 0.5");

        // With nothing to release, the bomb must end by itself instead of waiting for worms that
        // never come.
        Item("ChaosWorm").GetDataSet<DS_BombAttributesItem>().BaseAttributes.SpawnCount = 0;
        Play("tap Space\nwait 0.2");
        Assert.Empty(BombPlayCommands.LiveBombs);
    }

    [Fact]
    public void Smart_bugs_blow_ore_free_and_stay_at_home_where_there_is_none()
    {
        StartIn("pocket -14 -30"); // out of reach of the first chest
        var before = OreTaken;
        Play("bomb SmartBugs\ntap Space\nwait 0.1\ncalm\nwait 1");
        // Compares with the amount before the shot, as the unit may already have taken some ore.
        Assert.True(OreTaken >= before + 8, $"The bugs freed only {OreTaken - before} pieces.");

        blasts.Clear();
        // Above the surface, where the bugs find no ore.
        Unit.MovementTransform.Position = new(0, 7, 0);
        Play("tap Space\nwait 0.2");
        Assert.Equal(48, Count("SmartBugs"));
        Assert.Empty(BombPlayCommands.LiveBombs);
        Assert.Empty(blasts);
    }
}
