/*
 * Checks what drains the unit's energy, in which order its cells are used and what happens when
 * they run out. The tests drive a saved game by commands and read the tank and the cell counts
 * afresh at each check. A cell count includes the one being burnt, so an emptied tank lowers it by
 * one and is full again if a cell remains.
 */
using Engine;

namespace Blastrix.Tests;

public class EnergyTests : SavedDig
{
    static IBlastrixAttributeProvider Attributes => BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixAttributeProvider>();
    static float Tank => Attributes.FuelAttribute!.Current;
    static (int Joker, int Own) Cells => (Count("JokerFuelCell"), Count("FuelCell"));

    [Fact]
    public void Only_steering_a_free_unit_away_from_the_base_burns_energy()
    {
        Start();
        Play("state Release\nwait 0.5\ndown D\nwait 0.5\nup D");
        Assert.Equal(100, Tank);

        Play("put 0 -20 3\nwait 1");
        Assert.Equal(100, Tank);
        Play("down D\nwait 2");
        // Two seconds of steering at 2 per second take 4 from 100.
        Assert.Equal(96, Tank, 0.2f);

        var before = Tank;
        BRIXPlayerHelper_Blastrix.BlastrixActor!.GetDataSet<IBlastrixMovementController>()
            .RequestFreezeMovement("Test", resetVelocity: true);
        // D is still held, so the freeze alone must stop the use.
        Play("wait 1");
        Assert.Equal(before, Tank);
    }

    [Fact]
    public void Joker_cells_burn_first_and_a_later_one_is_not_mistaken_for_empty()
    {
        Start();
        Play("state Release\nown JokerFuelCell 2\npush GoHome\nstate Base\npush Dig\nstate Release");
        // From 2 and 5 cells, each emptied tank takes a joker first, and an own cell when no joker
        // is left.
        foreach (var expected in new[] { (1, 5), (0, 5), (0, 4) })
        {
            Play("charge 0");
            Assert.Equal(expected, Cells);
            Assert.Equal(100, Tank);
        }
        Play("give JokerFuelCell\npush GoHome\nstate Base");
        Assert.Equal(1, Cells.Joker);
    }

    [Fact]
    public void A_dry_unit_can_neither_move_nor_fire_but_comes_home_to_full_cells()
    {
        Start();
        Play("state Release\nput 0 -20 3\nwait 1\nown FuelCell 1\ncharge 0.5");
        // Read before the energy runs out, as the values to compare with afterwards.
        var (speed, bombs) = (Attributes.MoveSpeedAttribute!.Current, PlayerStatus.DefaultBombsLeft);
        // At 2 per second, 0.5 lasts about a quarter of a second. The single cell was the one in
        // use, so nothing refills the tank.
        Play("down D\nwait 1\nup D\ntap Space\nwait 0.5");
        Assert.Equal((0, 0), Cells);
        Assert.Equal(0, Attributes.MoveSpeedAttribute.Current);
        Assert.Equal(bombs, PlayerStatus.DefaultBombsLeft);

        Play("later 1 hours\npush GoHome\nstate Base\npush Dig\nstate Release");
        Assert.Equal((0, 5), Cells);
        Assert.Equal(100, Tank);
        Assert.Equal(speed, Attributes.MoveSpeedAttribute.Current);
    }

    [Fact]
    public void The_first_skin_has_its_reserve_in_every_run()
    {
        Start();
        Play("state Release\npush GoHome\nstate Base\nskin RustySkin\npush Dig\nstate Release");
        // The skin is chosen at the base and a new run begins after it, with 1100 instead of the
        // usual 100.
        Assert.Equal(1100, Tank);
    }
}
