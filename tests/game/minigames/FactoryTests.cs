using Engine;

namespace Blastrix.Tests;

public class FactoryTests : PlaceVisit
{
    const string Enter = "map FirstMap -18 -476.6\n";

    static F_FactoryManagerDataSet Factory =>
        Objects.FindFirst<F_FactoryManagerRunningState>()!.Actor.GetDataSet<F_FactoryManagerDataSet>();
    static int Bars => Objects.FindFirst<F_FactoryManagerGoldSpawnerState>()!.GetComponentsInChildren<SpriteRenderer>().Length;

    [Fact]
    public void The_factory_pays_for_the_haul_at_once_and_makes_three_pieces_of_its_stock_into_a_bar()
    {
        Visit("haul Gold 9\nhaul Silver 1\n" + Enter);
        var stock = Factory.TotalRawAmount;
        // Ore that arrives later raises the price.
        Play("until \"WE PAY 154 COINS\"\nhaul Gold\nuntil \"WE PAY 170 COINS\"\nwait 0.5\npush \"Sell\"\nwait 1 frames");
        Assert.Equal(10 * 16 + 10, Count("Coin"));
        Assert.InRange(Factory.TotalRawAmount, stock - 2, stock);
        Assert.Equal(0, PlayerStatus.PiecesCarried);

        Factory.TotalRawAmount = 6;
        var (gold, waiting) = (Factory.GoldAmount, Objects.FindAll<F_FactoryProductRunningState>().Count(product => product.IsRunning));
        Play("wait 40");
        Assert.InRange(Factory.GoldAmount - gold, 2, 2 + (waiting + 2) / 3);
        Assert.Equal(Factory.GoldAmount + 1, Bars);
    }

    [Fact]
    public void The_factory_stands_still_while_the_player_is_away_and_a_full_stack_is_taken_away()
    {
        Visit(Enter + "wait 10");
        var (factory, stock) = (Factory, Factory.TotalRawAmount);
        Play("put 0 -300 0\nwait 10");
        Assert.InRange(factory.TotalRawAmount, stock - 1, stock);
        Assert.DoesNotContain(Objects.FindAll<F_FactoryProductRunningState>(), product => product.IsRunning);

        Play("put -18 -476.6 0\nwait 1");
        while (factory.GoldAmount < 59) factory.AddGold();
        Play("wait 3");
        factory.AddGold();
        Assert.Equal(1, Bars);
    }
}
