/*
 * Tests how fuel cells refill with time, are thrown away when empty, survive a restart and let an
 * empty unit dig again. Own sets up a supply and the time it has been refilling; the tests then
 * call Fuel or run a play script and check the total.
 */
using Engine;

namespace Blastrix.Tests;

/// <summary>The real cells. A fuel cell holds 100, and at most five are refilled.</summary>
public class EnergyCellTests : MenuGame
{
    static DS_BlastrixSkinFuelHandler Fuel => Item("StandardSkin").GetDataSet<DS_BlastrixSkinFuelHandler>();

    /// <summary>
    /// The total is 100 for each cell but the one in use, plus what that has left: 3 cells with 40
    /// make 240. Moving the start time back makes the earned energy due now; a negative amount
    /// moves it ahead.
    /// </summary>
    static void Own(int cells, float left, float earned = 0)
    {
        Owned.SetItemCount(Fuel.FuelCellKey, cells, false);
        Fuel.FuelCellPersistent.RemainingEnergy = left;
        Fuel.FuelCellPersistent.EnergyRefillStartTime = Clock.UtcTime.AddMinutes(-earned / Fuel.FuelCellItem.EnergyRefillPerMinute);
    }

    [Fact]
    public void Cells_refill_up_to_their_cap_and_empty_ones_are_thrown_away()
    {
        Start();
        Play("state Release");
        Assert.Equal(500, Fuel.TotalEnergy); // the amount of a new player

        (int Cells, float Left, float Earned, float Total)[] refills =
        [
            (3, 40, 100, 340),
            (3, 40, 30, 270),
            (5, 40, 100, 500),
            (4, 40, 300, 500),
            (7, 40, 10, 650),    // cells above the limit are kept
            (0, 100, 10, 10),    // the last cell was removed
            (3, 40, -900, 240),  // the clock was set back
        ];
        foreach (var (cells, left, earned, total) in refills)
        {
            Own(cells, left, earned);
            Fuel.RefillEnergy(save: false);
            Assert.Equal(total, Fuel.TotalEnergy, 0.01f);
        }

        Own(2, 1.01f);
        Fuel.RemoveEmptyCells();
        Assert.Equal(2, Fuel.ShellFuelCellCount);
        // A cell with 1 left counts as empty, one with 1.01 does not. One full cell remains, hence
        // the 100 below.
        Own(2, 1);
        Owned.SetItemCount(Fuel.JokerCell, 1, false);
        Fuel.JokerCellPersistent.RemainingEnergy = 0;
        Fuel.RemoveEmptyCells();
        Assert.Equal(0, Fuel.JokerFuelCellCount);
        Assert.Equal(100, Fuel.TotalEnergy);
    }

    [Fact]
    public void Gained_cells_are_saved_with_the_time_that_paid_for_them()
    {
        Start();
        Play("state Release");
        Own(1, 40, earned: 200);
        Fuel.RefillEnergy(save: false);
        var time = Fuel.FuelCellPersistent.EnergyRefillStartTime;
        Play("wait 2 frames");
        Kill();

        Start();
        Until("ApplicationPrepared");
        // 40 and the 200 earned make 240. With the old start time in the save, the 200 would be
        // paid again, giving 440.
        Assert.Equal(240, Fuel.TotalEnergy, 0.01f);
        Assert.Equal(time, Fuel.FuelCellPersistent.EnergyRefillStartTime);
    }

    [Fact]
    public void An_empty_unit_charges_at_the_base_until_it_may_dig()
    {
        Start();
        Play("state Release\nwait 1\nown FuelCell 1\ncharge 0");
        Assert.Equal(0, Fuel.ShellFuelCellCount);
        Fuel.FuelCellPersistent.EnergyRefillStartTime = Clock.UtcTime.AddHours(1); // nothing is earned on the way home
        Play("push GoHome\nstate Base\nuntil Recharge\nuntil EnergyCells/Charging");
        Assert.True(Fuel.TotalEnergy < 20);
        // This also replaces the start time that lies an hour ahead with the present one.
        Own(1, 0.5f);
        Play("until \"60 s\"");
        Play("until Dig");
        // Digging starts at about 20, not when the cell is full.
        Assert.InRange(Fuel.TotalEnergy, 20, 25);
        Assert.Empty(errors);
    }
}
