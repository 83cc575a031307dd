/*
 * Fires bombs that move or use the unit and checks the place, order and number of their blasts.
 * Take starts the game, digs a pocket, selects the bomb, begins to collect blasts and returns the
 * bomb's values. Tests then either call Fire or play their own input when the timing of the keys
 * matters. Signals requested by a TerrainDigger are kept out of the list, so it holds what the
 * bombs cause.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>Where and how often bombs that act through the unit explode, on the real map.</summary>
public class UnitBombTests : SavedDig
{
    const float Depth = -30;

    readonly List<ExplosionSignalArgs> blasts = [];

    static Actor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;

    [Theory]
    [InlineData("tap Space", 7, 11)]
    [InlineData("down S\nwait 0.1\ntap Space", 7, 11)]  // a key that was already held is not a new touch
    [InlineData("tap Space\nwait 0.6\ndown S", 1, 4)]
    public void The_drill_bomb_explodes_at_its_depth_or_when_the_player_touches(string input, float least, float most)
    {
        Take("ExplosiveDriller");
        Play($"{input}\nwait 0.1\ncalm");
        // Measured as the drop below the starting height: 7 to 11 means a blast between -37 and
        // -41. The touch in the last case ends the drilling earlier.
        Assert.InRange(Depth - Assert.Single(blasts).Position.Y, least, most);
    }

    [Fact]
    public void Demolition_charges_go_off_from_the_top_down_and_spread_over_the_well()
    {
        var numbers = Take("DemolitionDriller", level: 3);
        Fire();
        Assert.Equal(numbers.SpawnCount, blasts.Count);
        // Each charge lies at least 1 below the one before it, but no more than 1.5 times that
        // one's radius: with a radius of 2, at most 3 lower.
        Assert.All(blasts.Zip(blasts.Skip(1)),
            pair => Assert.InRange(pair.First.Position.Y - pair.Second.Position.Y, 1, pair.First.ExplosionRadius * 1.5f));
    }

    [Theory]
    [InlineData(0.15f)]
    [InlineData(0.6f)]
    public void Dynamite_that_is_thrown_at_the_ground_sticks_to_it_however_thin_it_is(float ledge)
    {
        Take("DynamiteLauncher");
        // Two holes with a thin floor between them. The lower one, with radius 2, reaches up to
        // Depth - 3, and the upper one, with radius 1, reaches down to Depth - 3 + ledge.
        Play($"put -8 {Depth - 5} 2\nput -8 {Depth - 2 + ledge} 1\nwait 1");
        var ground = PlayerStatus.Position.Y;
        Play("down S\nwait 0.3\ntap Space\nwait 0.3\nup S");
        // A bomb that slipped through the ledge would lie well below the unit, in the lower hole.
        Assert.InRange(ground - Assert.Single(BombPlayCommands.LiveBombs).MovementTransform.Position.Y, -0.2f, 0.6f);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(3)]
    public void Each_blow_of_the_hammer_hits_twice_and_harder_than_the_last(int blows)
    {
        // At level 0 the bomb works with the returned object itself, so this sets the number of
        // blows.
        Take("Hammer").SpawnCount = blows;
        Fire();
        Assert.Equal(2 * blows, blasts.Count);
        Assert.All(blasts, blast => Assert.InRange(blast.ExplosionRadius, 1, 5));
        // Skipping two compares each hit with the same hit of the next blow. With 0 or 1 blows
        // there are no pairs, and only the count is tested.
        Assert.All(blasts.Zip(blasts.Skip(2)), pair => Assert.True(pair.Second.ExplosionRadius > pair.First.ExplosionRadius));
    }

    [Fact]
    public void The_side_driller_blasts_inwards_and_leaves_out_a_side_without_rock()
    {
        Take("HorizontalDriller");
        Fire();
        foreach (var side in new[] { -1, 1 })
        {
            // Multiplying by the side turns positions on that side into positive distances and
            // filters out the other side. The last blast is not part of this sequence.
            var distances = blasts.SkipLast(1).Select(blast => blast.Position.X * side).Where(x => x > 0).ToList();
            Assert.True(distances.Count >= 3);
            // The list must already be in falling order, which means that the outermost blast
            // comes first.
            Assert.Equal(distances.OrderDescending(), distances);
        }

        // From the right end of that tunnel, the left wall is out of reach.
        Play($"pocket 5 {Depth - 0.5f}\nwait 0.3");
        blasts.Clear();
        // Without this, the cooldown of the first shot could block the second one.
        Unit.GetDataSet<DS_Blastrix>().RemainingCooldown = 0;
        var body = Unit.GetDataSet<BasePhysicsDataSet>().Rigidbody!;
        (body.Position, body.GravityScale) = (new(5, Depth - 0.8f), 0);
        Fire();
        Assert.True(blasts.Count > 1);
        // The unit is at 5, so a blast at 4 or less would belong to the left side.
        Assert.All(blasts, blast => Assert.True(blast.Position.X > 4));
    }

    [Theory]
    [InlineData(Depth, 2)]
    [InlineData(0.4f, 1)] // under the open sky
    public void The_dual_burst_explodes_again_only_if_the_unit_hits_something(float height, int count)
    {
        Take("Dualburst", height: height);
        Fire();
        Assert.Equal(count, blasts.Count);
    }

    /// <summary>
    /// The first three bombs must lift the unit by 0.4 to 2 even though it is stuck, and the last
    /// two must keep it within 0.01 of its height.
    /// </summary>
    [Theory]
    [InlineData("Dualburst", 0.2f, 0.4f, 2)]
    [InlineData("LaserTurret", 1, 0.4f, 2)]
    [InlineData("MobileLaserGun", 1, 0.4f, 2)]
    [InlineData("NuclearBomb", 1.5f, -0.01f, 0.01f)]
    [InlineData("LaserBeamMania", 1, -0.01f, 0.01f)]
    public void A_bomb_also_moves_or_holds_a_unit_that_stuck_to_rock_until_the_shot(string bomb, float seconds, float leastRise,
        float mostRise)
    {
        Take(bomb);
        Play("wait 0.5");
        var place = Unit.MovementTransform;
        // Set just before the effect, so that the rise is measured from exactly Depth.
        place.Position = new(0, Depth, 0);
        Unit.TryAddEffect(Unit, Unit, Assets.Find<SceneObject>("HardLanding")!, beginEffect: true, setParentOnEnter: true,
            snapPosRotToParent: true);
        Play($"wait 0.2\ntap Space\nwait {seconds}");
        Assert.InRange(place.Position.Y - Depth, leastRise, mostRise);
    }

    [Fact]
    public void The_saw_cuts_where_it_is_steered_also_after_it_was_put_away_half_grown()
    {
        Take("Sawing");
        // The saw is put away 0.15 seconds after the shot and selected again a second later. It
        // must not have cut anything by then.
        Play("tap Space\nwait 0.15\nbomb DefaultBomb\nwait 1\nbomb Sawing\nwait 0.1");
        Assert.Empty(blasts);
        Play("tap Space\nwait 0.1\ndown A\ncalm");
        Assert.True(blasts[^1].Position.X < -6);
        Assert.Equal(6, Objects.FindAll<BrokenSawBlade>().Count(piece => piece.IsActiveAndEnabled));
    }

    [Fact]
    public void While_a_stronger_module_drives_the_unit_these_bombs_end_without_a_blast()
    {
        Take("Hammer");
        var (movement, slots) = (Unit.GetDataSet<IBlastrixMovementController>(), Unit.GetDataSet<DS_Blastrix>());
        // Raises the priority of the module that is driving now, so the modules of the bombs
        // cannot replace it.
        movement.ActiveModuleData!.ModulePriority = MovementModulePriority.GameMode;
        var uses = 0;
        slots.onBlastrixUsedUsableItem += _ => uses++;
        foreach (var bomb in new[] { "Hammer", "ExplosiveDriller", "DemolitionDriller", "HorizontalDriller" })
        {
            Play($"bomb {bomb}\nwait 1\ntap Space\nwait 0.3");
            Assert.Null(slots.ActiveUsableInstance);
            // Only the default module may be left, so a bomb that was refused must not leave its
            // own module in the list.
            Assert.Same(movement.DefaultModule, Assert.Single(((ACS_BlastrixMovementController)movement).MovementModules));
        }
        // Shows that all four bombs were really used, so the empty list of blasts does not come
        // from shots that failed.
        Assert.Equal(4, uses);
        Assert.Empty(blasts);
    }

    /// <summary>Places the unit in a hole with the bomb selected. At level 0, the returned values can be changed.</summary>
    BombAttributes Take(string bomb, int level = 0, float height = Depth)
    {
        Start(null);
        Play($"state Release\ntimeout 30\npocket 0 {height}\nwait 1\nbomb {bomb} {level}\nwait 0.1");
        // Registered after the pocket is finished; holes that a test digs later are sorted out by
        // the check of the requesting actor.
        EventRegistry<ExplosionSignalArgs>.Register("ExplosionRequest", (_, blast) =>
        {
            if (blast.RequestingActor is not TerrainDigger) blasts.Add(blast);
        });
        var item = Item(bomb).GetDataSet<DS_BombAttributesItem>();
        return level == 0 ? item.BaseAttributes : item.GetBaseBomAttributesAtLevel(level);
    }

    void Fire() => Play("tap Space\nwait 0.1\ncalm");
}
