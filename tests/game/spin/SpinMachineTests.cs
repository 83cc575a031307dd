using Engine;
using Norvane;

namespace Blastrix.Tests;

public class SpinMachineTests : GameStart
{
    static IInventory Owed => GlobalDataSets.GetDataSet<IInventory>(OwedPrizes.InventoryKey);
    /// <summary>Unlike the shared Count, this takes the key of an inventory's entry.</summary>
    static int CountOf(string key) => DefaultPlayerInventory.Data.GetItemCount(key);
    static int Spins => DefaultPlayerInventory.GetItemCount(DS_BlastrixCurrencyProvider.SpinKey);
    static IActor Machine => GlobalDataSets.GetDataSet<DS_Spin>().Actor!;

    void OpenMachine(int spins)
    {
        Start();
        Play($"state Release\nnolevels\nnofinds\nown Spin {spins}\npush GoHome\nstate Base\nwait 2\nshow SpinPanel\nwait 1");
    }

    [Fact]
    public void A_spin_gives_what_was_decided_when_it_began()
    {
        OpenMachine(2);
        Play("push Able/Spin\nwait 0.3");
        var promised = Owed.Dictionary.ToDictionary(entry => entry.Key, entry => entry.Value + CountOf(entry.Key));
        Assert.Equal(1, Spins);
        Assert.NotEmpty(promised);

        // Neither a second press nor Escape has an effect until the prizes are collected.
        Play("tap Space\ntap Escape\nwait 6");
        Assert.Equal(1, Spins);
        Assert.Equal(0, Owed.TotalItemCount);
        Assert.Equal(promised, promised.Keys.ToDictionary(key => key, CountOf));

        Play("push Able/Spin\nwait 6");
        AssertReelsAreInOrder();
        Play("push SpinPanel/Close\nwait 0.5");
        Assert.NotEmpty(Objects.FindAll<SpinContainerFlying>());
        Assert.Equal(0, Spins);
    }

    /// <summary>Each cell shows a prize at its place, in its normal size unless it has been won.</summary>
    static void AssertReelsAreInOrder()
    {
        var grid = Machine.GetDataSet<DS_GridXYSystem>();
        foreach (var (cell, place) in Machine.GetDataSet<DS_SpinPanel>().SpawnAnchoredPositions.Where(entry => entry.Key.Y is >= 0 and < 3))
        {
            var prize = grid.GetGridObject(cell)!.GridSlot!.OccupiedActor!;
            Assert.True(prize.IsRunning);
            Assert.Equal(place, ((RectTransform)prize.transform).AnchoredPosition);
            if (cell.Y != 1) Assert.Equal(1, prize.GetDataSet<DS_SpinItemDisplay>().Images[0].transform.LocalScale.X);
        }
    }

    [Fact]
    public void A_machine_that_is_closed_during_a_spin_pays_it_and_can_be_opened_again_at_once()
    {
        OpenMachine(1);
        Play("push SpinPanel/Close\nwait 1");
        var provider = GlobalServices.GetService<ISpinPanelRequestProvider>();
        provider.OpenSpinPanel();
        Play("push Able/Spin\nwait 0.3");
        var promised = Owed.Dictionary.ToDictionary(entry => entry.Key, entry => entry.Value + CountOf(entry.Key));
        ToggleableRequestProvider.CloseToggleable("SpinPanel");
        Play("wait 0.5");
        provider.OpenSpinPanel();
        Play("wait 4");
        Assert.Equal(promised, promised.Keys.ToDictionary(key => key, CountOf));
        AssertReelsAreInOrder();
    }

    [Fact]
    public void Steering_down_before_the_run_has_begun_does_not_open_the_machine()
    {
        Start();
        Play("state Release\nlevel 1\nnolevels\npush GoHome\npush LevelUpPanel/Collect\npush Great\nuntil SpinMachine/Look\nwait 2\ndown S\nwait 1\nup S");
        Assert.Empty(OnScreen.FindShowing("SpinPanel"));
        Play("tap Digit7\nuntil SpinPanel/Close");
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Killing_or_quitting_the_game_neither_changes_nor_repeats_a_spin(bool isKilled)
    {
        OpenMachine(1);
        Play("push Able/Spin\nwait 0.3");
        var promised = Owed.Dictionary.ToDictionary(entry => entry.Key, entry => entry.Value + CountOf(entry.Key));
        if (isKilled) Kill();
        else Quit();
        for (var i = 0; i < 2; i++)
        {
            Start();
            Play("state Base");
            Assert.Equal(0, Spins);
            Assert.Equal(promised, promised.Keys.ToDictionary(key => key, CountOf));
            Kill();
        }
    }

    [Fact]
    public void A_clip_gives_one_spin_a_day()
    {
        OpenMachine(0);
        Play("push FreeSpin\nuntil Clip\nuntil gone Clip\nwait 1");
        Assert.Equal(1, Spins);
        Play("push Able/Spin\ntimeout 1\nuntil gone FreeSpin\ntimeout 15\nwait 6");
        Assert.False(SpinTimes.IsAbleToSpin);
        Play("until NotAble\nlater 24 hours\nwait 1\nuntil FreeSpin");

        DS_BlastrixSpinPersistent.GlobalSingle.NextSpinDrop = Clock.LocalTime.AddYears(1);
        Assert.True(SpinTimes.IsAbleToSpin); // the computer's clock was wrong
    }

    [Fact]
    public void A_machine_in_the_rock_gives_its_spin_once()
    {
        Start();
        Play("state Release\nnolevels\nnofinds\nown JokerFuelCell 0\nmap FirstMap 16.6 -45.5\nuntil OpenMachine\ntap E\nwait 3");
        Assert.Equal(0, Spins); // without a cell it stays closed

        Play("own JokerFuelCell 1\npush OpenMachine\nwait 0.2\nput 10 -45\nwait 0.2\nput 16.6 -45.5\nwait 0.1\ntap E\nuntil QuarrySpin1/Count");
        Play("wait 1.5\nput 10 -45\nuntil Able/Spin");
        Assert.Equal((1, 1), (Spins, DefaultPlayerInventory.GetItemCount(DS_BlastrixCurrencyProvider.JokerFuelCellKey)));
        Assert.Equal(["QuarrySpin1_SpinChest"],
            GlobalDataSets.GetDataSet<DS_UniqueTerrainSpawnedGlobalPersistent>().CollectedTerrainSpawns);
        Play("push Able/Spin\nwait 6\npush SpinPanel/Close\nuntil gone QuarrySpin1/Count");
        Assert.Equal(0, Spins);

        Play("put 16.6 -45.5\nwait 1\nuntil gone OpenMachine");
    }

    [Theory]
    [InlineData(1)]
    [InlineData(6)]
    [InlineData(12)]
    [InlineData(20)]
    public void An_average_spin_is_worth_a_quarter_of_a_haul(int level)
    {
        Start();
        Play($"state Release\nlevel {level}");
        Assert.Equal(0.25f, AverageSpin(), 0.06f);
    }

    /// <summary>Returns the worth of its three prizes.</summary>
    internal static float AverageSpin()
    {
        var rules = Assets.Find<ItemRepresentationList>("SpinPrizes")!.Pairs
            .Select(pair => pair.KeyProvider!.GetDataSet<DS_ItemBoxGivenItem>())
            .Where(rule => rule.CanGiveItem(1)).ToList();
        return 3 * rules.Sum(rule => rule.GetBaseFrequency(1) * Worth.Average(() => Worth.InHauls(rule.GetGivenItem(1))))
            / rules.Sum(rule => rule.GetBaseFrequency(1));
    }
}
