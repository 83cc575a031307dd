/*
 * Supplies the base class for tests that place and steer the unit, then uses it to play through
 * the plinko, ring and platformer rooms. A test calls Visit first, to start the game and run its
 * set-up commands, and may call Restart later to kill the game and go on from what was saved. In
 * between, commands given to Play move time on, while the static properties read the unit's
 * current state. Several checks rest on the saved record of collected prizes, since a prize may be
 * paid only once.
 */
using System.Numerics;
using Engine;

namespace Blastrix.Tests;

/// <summary>The real game with places that control the unit.</summary>
public abstract class PlaceVisit : GameStart
{
    /// <summary>
    /// These are looked up on each use rather than kept, so that they hold for the game that runs
    /// after Restart.
    /// </summary>
    protected static IActor Unit => BRIXPlayerHelper_Blastrix.BlastrixActor!;
    protected static Body Body => Unit.MovementTransform.GetComponent<Body>()!;
    protected static IBlastrixMovementController Movement => Unit.GetDataSet<IBlastrixMovementController>();
    protected static Vector2 Position => PlayerStatus.Position;
    protected static float Health => Unit.GetDataSet<INumericAttribute>().Current;

    protected void Visit(string commands, params ContentFile[] more)
    {
        Start(more: more);
        Play($"state Release\nnolevels\npower 1000\n{commands}");
    }

    /// <summary>
    /// Ends the game with Kill, so the new start only has what was saved by then.
    /// </summary>
    protected void Restart(string commands)
    {
        Kill();
        Start();
        Play($"wait 1\n{commands}");
    }

    /// <summary>
    /// Corrects the course every three frames until the time is up, without stopping at the target.
    /// The position is judged 0.15 s ahead, so the unit brakes early: for x = -7.1, a unit at -6
    /// with a speed of -8 counts as -7.2, and D is pressed against the motion.
    /// </summary>
    protected void SteerTo(float x, float seconds)
    {
        for (var end = Clock.RealNow + seconds; Clock.RealNow < end;)
        {
            // A prize won on the way opens this panel, which has to be closed before the steering
            // can go on.
            if (OnScreen.FindShowing("InGameObtainedPanel/Great").Any()) Play("push InGameObtainedPanel/Great\nwait 0.5");
            var key = Position.X + Body.Velocity.X * 0.15f > x ? "A" : "D";
            Play($"down {key}\nwait 3 frames\nup {key}");
        }
    }

    /// <summary>Moves from the first ledge of the platformer room to its last.</summary>
    protected void CrossLedges()
    {
        // Each pair is the x to shoot off from and the x of the ledge to land on. The order
        // matters, as a jump starts where the last one ended.
        foreach (var (edge, ledge) in new[] { (-7.1f, -10f), (-10.9f, -13.7f), (-14.7f, -17.7f), (-18.7f, -21f) })
        {
            SteerTo(edge, 2);
            Play("down S\nwait 0.4\ntap Space\nup S\ndown A\nwait 0.2");
            // Just after the shot the unit is in the air, where it must not be able to fire again.
            Assert.NotEmpty(PlayerStatus.Unit.ExplosionBlockers);
            Play("wait 0.6\nup A\nwait 0.6");
            Assert.True(MathF.Abs(ledge - Position.X) < 1.4f && Position.Y > -285.5f,
                $"missed the ledge at {ledge}: the unit is at {Position}");
        }
    }


    /// <summary>
    /// Holds once a room has given back what it took over: movement module, bomb, gravity and the
    /// freedom to set off explosions.
    /// </summary>
    protected static void AssertFree()
    {
        Assert.False(Movement.IsMovementFrozen);
        Assert.Same(Movement.DefaultModule, Movement.ActiveModule);
        Assert.Empty(PlayerStatus.Unit.ExplosionBlockers);
        Assert.Equal(PlayerStatus.Unit.DefaultBomb, PlayerStatus.Unit.SelectedBombKey);
        Assert.Equal(1, Body.GravityScale);
    }
}

public class HiddenRoomTests : PlaceVisit
{
    /// <summary>
    /// Walks left towards the room for two seconds. While the cover stands, the unit stays right of
    /// x = -12; after a blast it goes on inside.
    /// </summary>
    const string IntoPlinko = "put -10 -144 0\ndown A\nwait 2\nup A\n";
    const string Drop = "wait 0.3\ntap Space\nuntil DropAgain\n";

    [Fact]
    public void Rooms_are_built_in_the_colour_of_the_stratum_around_them()
    {
        Visit("wait 1");
        foreach (var (stratum, top, bottom) in new[] { ("RockGround", -141, -155), ("EmberGround", -613, -632) })
        {
            var walls = Objects.FindAll<MasonryTint>()
                .Where(wall => wall.transform.Position.Y < top && wall.transform.Position.Y > bottom).ToList();
            Assert.NotEmpty(walls);
            Assert.All(walls, wall => Assert.Equal(Assets.Find<GroundKind>(stratum)!.Masonry, wall.GetComponent<SpriteRenderer>()!.Color));
        }
    }

    [Fact]
    public void The_plinko_room_opens_to_a_blast_pays_each_cell_once_and_lets_go_at_home()
    {
        Visit(IntoPlinko);
        // Kept to check that the collider has its old size after both ways out of the room, going
        // home and Leave.
        var radius = Body.GetComponent<CircleCollider>()!.Radius;
        Assert.True(Position.X > -12, "the cover is solid");

        Play("tap Space\nuntil \"2870m\"\nwait 1\n" + IntoPlinko + Drop);
        var paid = Count("Coin");
        Assert.Contains(paid, new[] { 200, 400, 900 });
        var cell = Position;

        // It can't stay on a peg.
        Play("push DropAgain\nwait 1\ntap Space\nwait 0.1");
        Body.Position = new(-17.5f, -145.1f);
        Body.ResetVelocities();
        Play("until DropAgain\nhaul Gold\ntap H\npush Sell\nstate Base");
        Assert.Same(Movement.DefaultModule, Movement.ActiveModule);
        Assert.Equal(radius, Body.GetComponent<CircleCollider>()!.Radius);

        paid = Count("Coin");
        Restart("map FirstMap\n" + IntoPlinko + Drop);
        // The new drop may hit a cell that has paid already, so the count may stay the same but
        // not fall.
        Assert.True(Count("Coin") >= paid);
        paid = Count("Coin");
        // Enters the cell that paid before the restart. Its mark was saved, so it must pay
        // nothing.
        Play($"put {cell.X} {cell.Y + 2} 0\nput {cell.X} {cell.Y} 0\nuntil DropAgain");
        Assert.Equal(paid, Count("Coin"));

        // The unit can leave and come back, also when there is nothing left to win.
        Play("push Leave\nwait 1");
        Assert.Same(Movement.DefaultModule, Movement.ActiveModule);
        Assert.Equal(radius, Body.GetComponent<CircleCollider>()!.Radius);
        Assert.True(Position.X > -12.1f, "It is in the doorway.");
        Play(IntoPlinko + Drop);
        var record = GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>();
        // Marks all cells as collected, which leaves the board without prizes. A drop must still
        // reach DropAgain, and Leave must still work.
        foreach (var each in Objects.FindAll<HiddenTilePlinkoCell>()) record.AddCollectedTerrainSpawn(each.ID);
        Play("push DropAgain\nwait 0.3\n" + Drop);
        Play("push Leave\nwait 1");
        Assert.Same(Movement.DefaultModule, Movement.ActiveModule);
    }

    [Fact]
    public void Who_lets_go_over_the_middle_cell_of_the_plinko_board_mostly_lands_there()
    {
        const int drops = 10;
        Visit("nolevels\n" + IntoPlinko);
        Play("tap Space\nuntil \"2870m\"\nwait 1\n" + IntoPlinko);
        var cells = Objects.FindAll<HiddenTilePlinkoCell>().Select(cell => cell.transform.Position.X).Order().ToArray();
        var hits = 0;
        for (var drop = 0; drop < drops; drop++)
        {
            var rail = Position.Y;
            Play("wait 0.5\ntap Space\nwait 1 frames");
            // Spreads the starting points evenly around the cell, from (0 - 4.5) * 0.1 = -0.45 for
            // the first drop to 0.45 for the last.
            Body.Position = new(cells[2] + (drop - 4.5f) * 0.1f, rail);
            Body.ResetVelocities();
            Play("until DropAgain\nwait 0.3");
            if (MathF.Abs(Position.X - cells[2]) < (cells[3] - cells[2]) / 2) hits++;
            // This drop might have won the last prize.
            GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>().CollectedTerrainSpawns.Clear();
            Play("push DropAgain\nwait 0.5");
        }
        Assert.InRange(hits, drops * 0.6f, drops);
    }

    [Fact]
    public void The_sonar_and_a_marker_lead_to_a_discovered_room_until_the_unit_is_inside()
    {
        Visit("put -10 -144 0\ntap Space\nwait 1");
        var room = DS_MiniMapGlobal.GlobalSingle.FindContentById("FirstMap_PlinkoRoom")!;
        Assert.Null(DS_MiniMapGlobal.GlobalSingle.FindContentById("FirstMap_PlinkoRoom_Revealer")); // the tablet has nothing left to tell
        Play("put 0 -140\nwait 1.2");
        var markers = GlobalDataSets.GetDataSet<DS_MiniMapGlobalPersistent>();
        markers.AddSelectedNavigationContent(room.ContentID);
        game.Seconds(1);
        Assert.Equal((true, true), Guides());
        Play("put -17.5 -146 0\nwait 1.2");
        Assert.Equal((false, false), Guides());

        (bool Sonar, bool Marker) Guides() =>
            (!room.IsInvisibleInSonar, markers.GetSelectedNavigationContentsForActiveMap()?.Contains(room.ContentID!) is true);
    }


    [Fact]
    public void The_ring_room_is_solved_by_steering_and_opens_again_on_a_later_visit()
    {
        var centre = new Vector2(-14, -622);
        static bool AreRingsBreakable() => Objects.FindAll<HiddenTileCircle>().TrueForAll(ring => ring.DestructionEnabled);
        static bool IsSeenWhole() => Objects.FindAll<RigCamera>()
            .Exists(camera => camera.IsActiveAndEnabled && Math.Abs(camera.transform.Position.Y + 621.6f) < 0.1f);
        Visit("nofinds\nput -6 -615.6 0\ntap Space\nwait 1.5\nput -8 -615.4 0");

        // Stay on top of each ring until its gap arrives.
        for (var i = 0; i < 120 && Vector2.Distance(Position, centre) > 1.2f; i++) SteerTo(centre.X, 0.5f);
        game.Seconds(1);
        Assert.All(Objects.FindAll<HiddenTileCircleGate>(), gate => Assert.True(gate.IsGateClosed, $"the unit is at {Position}"));
        Assert.True(AreRingsBreakable());
        Assert.True(IsSeenWhole());

        Restart("");
        // Sold before the coins are counted, so that the sale can't blur the check that the second
        // visit pays nothing.
        SellAnyHaul();
        Play("map FirstMap\nput -8 -615.4 0");
        var coins = Count("Coin");
        Assert.False(AreRingsBreakable());

        // A unit that slips off a ring can climb back up on the ring outside.
        Play("put -14 -626.3 0\ndown D");
        Assert.True(game.Until(() => Position.Y > centre.Y + 1, 8), $"the unit climbs no higher than {Position}");
        Play("up D\ndown A");
        Assert.True(game.Until(() => Position.Y > centre.Y + 3.5f || Vector2.Distance(Position, centre) < 3, 8),
            $"the unit is at {Position}");
        Play("up A");

        Play($"put {centre.X} {centre.Y} 0");
        // From the centre, at most eight blasts must open the way out below y = -629, where the
        // room's camera lets go.
        for (var i = 0; i < 8 && Position.Y > -629; i++) Play("tap Space\nwait 2");
        Assert.True(Position.Y < -629, $"the unit is at {Position}");
        Assert.False(IsSeenWhole());
        Assert.Equal(coins, Count("Coin"));
    }

    [Fact]
    public void A_kill_in_the_frame_that_pays_a_rooms_prize_keeps_both_the_items_and_the_mark()
    {
        Visit("put -6 -615.6 0\ntap Space\nwait 1.5");
        Dictionary<string, int> paid = [];
        // Records the total of an item after each addition, so the last one wins. These are the
        // counts that the save must show.
        DefaultPlayerInventory.Data.onItemAdded += (item, _) => paid[item] = DefaultPlayerInventory.Data.GetItemCount(item);
        Unit.MovementTransform.Position = new(-14, -622, 0);
        Assert.True(game.Until(() => paid.Count > 0, 3));

        // Goes back to the centre after the kill. The saved mark must keep the prize from being
        // paid again, which would raise the counts.
        Restart("map FirstMap\nput -14 -622 0\nwait 2");
        Assert.Contains(GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>().CollectedTerrainSpawns,
            id => id.EndsWith("RingPrize"));
        Assert.All(paid, item => Assert.Equal(item.Value, DefaultPlayerInventory.Data.GetItemCount(item.Key)));
    }

    [Fact]
    public void The_platformer_room_is_crossed_by_recoil_and_gives_the_bombs_back()
    {
        Visit("map Beach -2.4 -285\ntap Space\nwait 1.5\nput -6 -285 0");
        Assert.Equal("RoomShotgun", PlayerStatus.Unit.SelectedBombKey!.name);

        var health = Health;
        Play("down A\nwait 0.8\nup A\nwait 2.5");
        Assert.Equal(health - 10, Health, 1f);
        Assert.Equal(-6.1f, Position.X, 0.5f); // returned from the lava

        CrossLedges();
        // The marks are joined into one text because an ID only has to contain this name.
        Assert.Contains("PlatformerPrize",
            string.Join(' ', GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>().CollectedTerrainSpawns));

        // The transporter carries the unit out through the air, where the gun is blocked.
        Play("push InGameObtainedPanel/Great\nwait 3\nput -22.2 -283.9 0\nwait 3");
        Assert.True(Position.X > -3.5f, $"the unit is at {Position}");
        AssertFree();
    }
}
