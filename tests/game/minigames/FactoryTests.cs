/*
 * Runs the game beside the gold factory and checks production through the manager's data set.
 * Stock or gold is set directly, then game time is played and the counts are compared.
 */
using Engine;

namespace Blastrix.Tests;

public class FactoryTests : PlaceVisit
{
    const string Enter = "map FirstMap -18 -476.6\n";

    static F_FactoryManagerDataSet Factory =>
        Objects.FindFirst<F_FactoryManagerRunningState>()!.Actor.GetDataSet<F_FactoryManagerDataSet>();
    /// <summary>
    /// Counts one sprite more than there are bars, so 1 means an empty stack.
    /// </summary>
    static int Bars => Objects.FindFirst<F_FactoryManagerGoldSpawnerState>()!.GetComponentsInChildren<SpriteRenderer>().Length;

    [Fact]
    public void The_factory_makes_three_pieces_of_its_stock_into_a_bar()
    {
        Visit(Enter + "wait 1");
        Factory.TotalRawAmount = 6;
        var (gold, waiting) = (Factory.GoldAmount, Objects.FindAll<F_FactoryProductRunningState>().Count(product => product.IsRunning));
        Play("wait 40");
        // Six pieces give two bars. Products already on their way can add one bar per three,
        // rounded up, so four waiting allow 2 to 4.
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
